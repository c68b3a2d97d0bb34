import { readFileSync, readdirSync } from 'node:fs'
import { dirname, join, normalize, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Each layer may import from itself and from those behind it. */
const layers = ['shell', 'features', 'framework', 'offline', 'core', 'ui']

export interface Import {
  from: string
  to: string
}

/** What is wrong with an import between two files, both relative to `src/`; nothing when it is fine. */
export function importFault({ from, to }: Import): string | undefined {
  const [fromLayer = '', fromArea] = from.split('/')
  const [toLayer = '', toArea, ...rest] = to.split('/')
  if (layers.indexOf(toLayer) < layers.indexOf(fromLayer))
    return `${fromLayer} may not import from ${toLayer}`
  const inside = rest.join('/').replace(/\.ts$/, '')
  const own = fromLayer === 'features' && fromArea === toArea
  if (toLayer === 'features' && !own && inside && inside !== 'index')
    return 'another feature is used through its index.ts only'
  return undefined
}

const statement = /(?:^|[\s;{(])(?:import|export)\s*\(?\s*(?:[\w$*\s{},]+?\s+from\s+)?['"]([^'"\n]+)['"]/g

export function importsOf(file: string, code: string): Import[] {
  return [...code.matchAll(statement)]
    .map(([, address = '']) => address)
    .filter((address) => address.startsWith('@/') || address.startsWith('.'))
    .map((address) => ({
      from: file,
      to: (address.startsWith('@/') ? address.slice(2) : normalize(join(dirname(file), address)))
        .split(sep)
        .join('/'),
    }))
}

function filesIn(folder: string): string[] {
  return readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((entry) => entry.isFile() && /\.(ts|vue)$/.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const source = fileURLToPath(new URL('../src', import.meta.url))
  const faults = filesIn(source).flatMap((file) => {
    const name = relative(source, file).split(sep).join('/')
    return importsOf(name, readFileSync(file, 'utf8')).flatMap((found) => {
      const fault = importFault(found)
      return fault ? [`src/${found.from}: "${found.to}": ${fault}`] : []
    })
  })
  for (const fault of faults) console.error(fault)
  if (faults.length) process.exit(1)
}
