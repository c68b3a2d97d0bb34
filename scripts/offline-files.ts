import type { Rolldown } from 'vite'

/** The folders whose own pages work without a connection, also when they were never opened before. */
const offlineFolders =
  /\/src\/(shell|features\/incidents\/(ncr|ncrSet|nearMiss)|features\/inspections\/inspection|features\/meetings\/(selfService|suggestion))\//
/** The areas whose sections and dialogs show on those pages, though their own pages aren't needed. */
const guestAreas =
  /\/src\/features\/(incidents|inspections|risk|organisation|meetings|metrics|tasks|notifications|summaries)\//
/** Of all other areas only the fields. */
const field = /(Select\w*|Input)\.vue$/
const wholePage = /(Page|List|Import|Step|Wizard)\.vue$/
/** Charts, maps, floor plans, exports, video and push: none of them has a use without the server. */
const heavyLibrary =
  /\/node_modules\/(echarts|zrender|leaflet|pdfmake|pdfjs-dist|write-excel-file|fabric|@fullcalendar|fullcalendar|media-chrome|hls\.js|@?firebase|atmosphere\.js)\/.*js$/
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
  const isNeedless = (from: string, id: string) =>
    /\/features\/.*\/module\.(ts|table)$/.test(from) &&
    !id.endsWith('.table') &&
    !offlineFolders.test(id) &&
    (guestAreas.test(from) ? wholePage.test(id) : !field.test(id))

  const reached = new Set(entries.flatMap(withImports))
  for (const from of reached)
    for (const id of graph.getModuleInfo(from)?.dynamicallyImportedIds ?? []) {
      if (reached.has(id) || isNeedless(from, id)) continue
      const loaded = withImports(id)
      const heavy = loaded.find((one) => heavyLibrary.test(one))
      if (!heavy) for (const one of loaded) reached.add(one)
      else if (offlineFolders.test(id) && wholePage.test(id))
        throw new Error(`${id} works offline, so it must load ${heavy} with import()`)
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
  // No chunk names a style sheet that is loaded by itself, such as that of the rare icons, or its fonts.
  const named = new Set(chunks.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]))
  const styles = others.filter((name) => /\.(css|woff2)$/.test(name) && !named.has(name))
  return [
    ...new Set([...pages, ...files, ...styles, ...others.filter((name) => shippedFiles.test(name))]),
  ].toSorted()
}
