import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { readSources } from './styles/usedNames.ts'
import type { InterfaceName } from '../src/catalog/recordTypes/interfaceNames.ts'
import { fullClassName, type RecordType, registryEntry } from '../src/catalog/recordTypes/recordType.ts'
import { recordTypes } from '../src/catalog/recordTypes/index.ts'

const fileName = 'asset/json/entity-interfaces.json'

/** The server's classes that decide who may delete a record, change it and move it to another state. */
function strategiesOf({ interfaces, stateRule }: RecordType): Record<string, string> {
  const own = interfaces.flat()
  const rule = (action: string, owners: InterfaceName[]) => {
    const owner = owners.find((name) => own.includes(name))
    return owner ? owner + action : `Generic${action}Entity`
  }
  const rules = {
    delete: rule('Deletion', ['HealthStateOwner', 'ProhibitionStateOwner']),
    modify: rule('Modification', ['HealthStateOwner', 'PublishStateOwner']),
    ...(stateRule && { state: `${stateRule}StateChangeEntity` }),
  }
  const address = 'com.halvestor.tulan.service.business.authorization.entity'
  return Object.fromEntries(
    Object.entries(rules).map(([operation, name]) => [
      operation,
      `${address}.${operation}.${name}AuthorizationStrategy`,
    ]),
  )
}

function content(): string {
  const entries = recordTypes.map((type) => {
    const { interfaces, registry } = registryEntry(type)
    const entry = { interfaces: interfaces.toSorted(), authStragies: strategiesOf(type), registry }
    return [fullClassName(type.class), entry]
  })
  return JSON.stringify(Object.fromEntries(entries))
}

const source = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url))
const asking = ['core', 'features', 'framework', 'offline', 'shell'].map(source)

/** The interfaces that no code of the pages names; only the shipped file tells of them. */
function unaskedInterfaces(): Set<string> {
  const names = readFileSync(source('catalog/recordTypes/interfaceNames.ts'), 'utf8').matchAll(/'(\w+)'/g)
  const words = new Set(readSources(...asking).flatMap((text) => text.match(/\b[A-Z]\w+/g) ?? []))
  return new Set([...names].flatMap(([, name]) => (words.has(name!) ? [] : [name!])))
}

/** Ships the record types as the file that the pages read at run time. */
export function entityRegistryPlugin(): Plugin {
  let unasked = new Set<string>()
  return {
    name: 'tulan-entity-registry',
    enforce: 'pre',
    configResolved: ({ command }) => void (unasked = command === 'build' ? unaskedInterfaces() : unasked),
    transform: {
      filter: { id: /\/src\/catalog\/recordTypes\/(areas\/\w+|interfaceGroups|recordType)\.ts$/ },
      handler: (code) => ({
        code: code.replace(/'(\w+)',?/g, (quoted, name: string) => (unasked.has(name) ? '' : quoted)),
        map: null,
      }),
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName, source: content() })
    },
    configureServer(server) {
      server.middlewares.use(`/${fileName}`, (_request, response) => {
        response.setHeader('Content-Type', 'application/json')
        response.end(content())
      })
    },
  }
}
