/*
 * Turns the catalog of record types into a JSON file, keyed by full class name, with the
 * interfaces, authorization strategies and registry data of each type. A build emits it as an
 * asset, while the development server answers the same path with content made on request. Both use
 * one function, so pages get the same data either way.
 */
import type { Plugin } from 'vite'
import type { InterfaceName } from '../src/catalog/recordTypes/interfaceNames.ts'
import { fullClassName, type RecordType, registryEntry } from '../src/catalog/recordTypes/recordType.ts'
import { recordTypes } from '../src/catalog/recordTypes/index.ts'

const fileName = 'asset/json/entity-interfaces.json'

/** The server's classes that decide who may delete a record, change it and move it to another state. */
function strategiesOf({ interfaces, stateRule }: RecordType): Record<string, string> {
  const own = interfaces.flat()
  // The first owner in the list that the type has decides, so the order matters: a type with both
  // HealthStateOwner and ProhibitionStateOwner gets HealthStateOwnerDeletion. With neither it gets
  // GenericDeletionEntity.
  const rule = (action: string, owners: InterfaceName[]) => {
    const owner = owners.find((name) => own.includes(name))
    return owner ? owner + action : `Generic${action}Entity`
  }
  // The operation names serve twice, as keys of the result and as a part of the class path.
  // Without a state rule there is no state key at all.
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

/** Ships the record types as the file that the pages read at run time. */
export function entityRegistryPlugin(): Plugin {
  return {
    name: 'tulan-entity-registry',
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
