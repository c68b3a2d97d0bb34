import { readFileSync, readdirSync } from 'node:fs'
import { dirname, join, normalize, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Each layer may import from itself and from those behind it. */
const layers = ['shell', 'features', 'framework', 'offline', 'core', 'ui', 'catalog']

export interface Import {
  from: string
  to: string
  /** False for `import()` and for types. */
  isEager?: boolean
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

const statement =
  /(?:^|[\s;{(])(?:import|export)\s*(\(|type\s)?\s*(?:[\w$*\s{},]+?\s+from\s+)?['"]([^'"\n]+)['"]/g

const addressesIn = (code: string) =>
  [...code.matchAll(statement)].map(([, deferral, address = '']) => ({ address, isEager: !deferral }))

const isOwn = (address: string): boolean => address.startsWith('@/') || address.startsWith('.')

export function importsOf(file: string, code: string): Import[] {
  return addressesIn(code)
    .filter(({ address }) => isOwn(address))
    .map(({ address, isEager }) => ({
      from: file,
      to: (address.startsWith('@/') ? address.slice(2) : normalize(join(dirname(file), address)))
        .split(sep)
        .join('/'),
      isEager,
    }))
}

/** The code of the files by their paths below `src/`. */
export type Sources = ReadonlyMap<string, string>

const isTest = (file: string): boolean => /\.test\.ts$|\/test[A-Z]\w*\.ts$/.test(file)

const frameworkFolder = (file: string) => /^framework\/([^/.]+)/.exec(file)?.[1]

/** Folders of `framework/` may use each other in one direction only, types included. */
export function folderCycles(sources: Sources): string[] {
  const edges = new Map<string, Map<string, Import>>()
  for (const [file, code] of sources) {
    const folder = frameworkFolder(file)
    if (!folder || isTest(file)) continue
    for (const found of importsOf(file, code)) {
      const other = frameworkFolder(found.to)
      if (other && other !== folder) edges.set(folder, (edges.get(folder) ?? new Map()).set(other, found))
    }
  }

  const faults: string[] = []
  const finished = new Set<string>()
  function visit(folder: string, path: Import[]): void {
    const start = path.findIndex(({ from }) => frameworkFolder(from) === folder)
    if (start >= 0) {
      const steps = path.slice(start).map(({ from, to }) => `\n  src/${from} imports ${to}`)
      faults.push(`Folders of the framework import each other:${steps.join('')}`)
    } else if (!finished.has(folder)) {
      for (const [other, found] of edges.get(folder) ?? []) visit(other, [...path, found])
      finished.add(folder)
    }
  }
  for (const folder of edges.keys()) visit(folder, [])
  return faults
}

/** The first page has these anyway. */
const basePackages = /^(vue|dayjs|@uirouter\/core)$/

/**
 * Every `module.ts` loads with the first page, and an area's `index.ts` with every page that uses it. Neither
 * may bring components, libraries or a feature's styles along, directly or through files of features and framework.
 */
export function eagerWeight(sources: Sources): string[] {
  const faults: string[] = []
  const visited = new Set<string>()
  function visit(file: string, chain: string[]): void {
    const code = sources.get(file)
    if (code === undefined || visited.has(file) || /^(core|ui|catalog|offline)\//.test(file)) return
    visited.add(file)
    const refuse = (what: string) =>
      faults.push(`src/${[...chain, file].join(' > ')}: "${what}" must be loaded lazily, with import()`)
    for (const { address, isEager } of addressesIn(code))
      if (isEager && !isOwn(address) && !basePackages.test(address)) refuse(address)
    for (const { to } of importsOf(file, code).filter(({ isEager }) => isEager)) {
      if (/\.vue$|^features\/.*\.css$/.test(to)) refuse(to)
      else for (const next of [to, `${to}.ts`, `${to}/index.ts`]) visit(next, [...chain, file])
    }
  }
  for (const file of sources.keys())
    if (/\/module\.ts$|^features\/[^/]+\/index\.ts$/.test(file)) visit(file, [])
  return faults
}

/** What a feature adds belongs in its declaration, so none of its files makes a call just by being imported. */
export function importTimeCalls(sources: Sources): string[] {
  return [...sources]
    .filter(([file]) => /^features\/.*(?<!\.worker)\.ts$/.test(file) && !isTest(file))
    .flatMap(([file, code]) =>
      [...code.matchAll(/^(?:void )?([\w$.]+)\(/gm)].map(
        ([, name]) => `src/${file}: ${name}() runs at import time; declare it in module.ts`,
      ),
    )
}

function layerFaults(sources: Sources): string[] {
  return [...sources]
    .flatMap(([file, code]) => importsOf(file, code))
    .flatMap((found) => {
      const fault = importFault(found)
      return fault ? [`src/${found.from}: "${found.to}": ${fault}`] : []
    })
}

function filesIn(folder: string): string[] {
  return readdirSync(folder, { withFileTypes: true, recursive: true })
    .filter((entry) => entry.isFile() && /\.(ts|vue)$/.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const source = fileURLToPath(new URL('../src', import.meta.url))
  const sources: Sources = new Map(
    filesIn(source).map((file) => [relative(source, file).split(sep).join('/'), readFileSync(file, 'utf8')]),
  )
  const faults = [layerFaults, folderCycles, eagerWeight, importTimeCalls].flatMap((check) => check(sources))
  for (const fault of faults) console.error(fault)
  if (faults.length) process.exit(1)
}
