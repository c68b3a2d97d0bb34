import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path/posix'
import type { Plugin } from 'vite'

const declaration = /^.*\/src\/(?:features\/[^/]+|shell)\/(?:.+\/)?(\w*[sS]tates|module)\.ts$/
const area = /^.*\/src\/(?:features\/[^/]+|shell)\//
const lazyImport = /\(\)\s*=>\s*import\('(\.[^']+)'\)/g
/** Both are named after their declarations: "/src/features/incidents/module.table". */
const made = /\/\w+\.(table|opener)$/

/** The files that the declarations of one name load later, in a fixed order. */
function readLines(table: string): string[] {
  const name = `${basename(table, '.table')}.ts`
  const files = readdirSync(dirname(table), { recursive: true, encoding: 'utf8' })
    .map((file) => join(dirname(table), file.replaceAll('\\', '/')))
    .filter((file) => basename(file) === name)
  const loaded = files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(lazyImport)].map(([, path]) => join(dirname(file), path!)),
  )
  return [...new Set(loaded)].toSorted()
}

/**
 * Every `module.ts` loads with the first page, and the names of the files behind its `() => import('./X.vue')`
 * hardly compress. So a build moves these imports into one table an area, which loads with the first page of that
 * area. The declaration keeps the number of its line: `() => openLine(7)`.
 */
export function pageTablesPlugin(): Plugin {
  const tables = new Map<string, string[]>()
  const linesOf = (table: string) => {
    if (!tables.has(table)) tables.set(table, readLines(table))
    return tables.get(table)!
  }
  return {
    name: 'tulan-page-tables',
    apply: 'build',
    enforce: 'pre',
    buildStart: () => tables.clear(),
    resolveId: { filter: { id: made }, handler: (id) => id },
    load: {
      filter: { id: made },
      handler(id) {
        if (id.endsWith('.table'))
          return `export default [${linesOf(id).map((file) => `() => import('${file}')`)}]`
        const table = id.replace(/opener$/, 'table')
        return `export const openLine = (line) => import('${table}').then((table) => table.default[line]())`
      },
    },
    transform: {
      filter: { id: declaration },
      handler(code, id) {
        const name = area.exec(id)![0] + basename(id, '.ts')
        const lines = linesOf(`${name}.table`)
        const numbered = code.replace(
          lazyImport,
          (_, path: string) => `() => openLine(${lines.indexOf(join(dirname(id), path))})`,
        )
        return { code: `import { openLine } from '${name}.opener';${numbered}`, map: null }
      },
    },
  }
}
