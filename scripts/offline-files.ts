import type { Rolldown } from 'vite'

/** The folders whose own pages work without a connection, also when they were never opened before. */
const offlineFolders =
  /\/src\/(shell|features\/incidents\/(ncr|ncrSet|nearMiss)|features\/inspections\/inspection)\//
/** Of other record types only the pickers, sections and dialogs are needed. */
const wholePage = /(Page|List|Import|Step|Wizard)\.vue$/
/** Charts, maps, drawings, exports, video and push: none of them has a use without the server. */
const heavyLibrary =
  /\/node_modules\/(echarts|zrender|leaflet|d3-[\w-]+|pdfmake|pdfjs-dist|write-excel-file|fabric|@fullcalendar|fullcalendar|media-chrome|hls\.js|@?firebase|atmosphere\.js)\//
const shippedFiles = /^(start\/|asset\/json\/(entity-interfaces|translations\/)|asset\/images\/site\/)/
const pages = ['main.html', 'login.html']

export interface ModuleGraph {
  getModuleInfo(id: string): { importedIds: string[]; dynamicallyImportedIds: string[] } | null
}

/** The modules that the entries load, at once or later, on the way to a page that works offline. */
export function offlineModules(graph: ModuleGraph, entries: string[]): Set<string> {
  const withImports = (id: string) => {
    const all = new Set([id])
    for (const one of all) for (const next of graph.getModuleInfo(one)?.importedIds ?? []) all.add(next)
    return [...all]
  }
  const isForeignPage = (from: string, id: string) =>
    from.endsWith('/module.ts') && wholePage.test(id) && !offlineFolders.test(id)

  const reached = new Set(entries.flatMap(withImports))
  for (const from of reached)
    for (const id of graph.getModuleInfo(from)?.dynamicallyImportedIds ?? []) {
      if (reached.has(id) || isForeignPage(from, id)) continue
      const loaded = withImports(id)
      if (!loaded.some((one) => heavyLibrary.test(one))) for (const one of loaded) reached.add(one)
    }
  return reached
}

/** The files of a build that a phone fetches ahead; `others` are the names of all that is no bundled code. */
export function offlineFiles(
  modules: Set<string>,
  bundle: Rolldown.OutputBundle,
  others: string[],
): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const files = new Set(
    chunks.filter(({ moduleIds }) => moduleIds.some((id) => modules.has(id))).map(({ fileName }) => fileName),
  )
  for (const name of files) {
    const chunk = bundle[name]
    if (chunk?.type !== 'chunk') continue
    const { importedCss = [], importedAssets = [] } = chunk.viteMetadata ?? {}
    // A script among the assets is a worker that writes exports.
    const assets = [...importedAssets].filter((asset) => !/\.(js|ttf)$/.test(asset))
    for (const next of [...chunk.imports, ...importedCss, ...assets]) files.add(next)
  }
  // A style sheet that several chunks share has no chunk left that names its modules.
  const fonts = others.filter((name) => name.endsWith('.woff2'))
  return [...new Set([...pages, ...files, ...fonts, ...others.filter((name) => shippedFiles.test(name))])].sort()
}
