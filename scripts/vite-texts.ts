/*
 * Gives pages the same translation addresses in a build, which emits the files, and in
 * development, where a middleware answers. Both call languageFiles, which reads the sources anew
 * each time, so an edit needs no restart.
 */
import type { Plugin } from 'vite'
import { readLoginKeys, readTextFiles, shippedTexts } from './texts.ts'

const base = 'asset/json/translations/'

/** Merges the `texts/` folders into the language files that the pages load. */
export function textsPlugin(source: string): Plugin {
  const languageFiles = () => shippedTexts(readTextFiles(source), readLoginKeys(source))
  return {
    name: 'tulan-texts',
    generateBundle() {
      for (const [name, texts] of languageFiles())
        this.emitFile({ type: 'asset', fileName: base + name, source: JSON.stringify(texts) })
    },
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const path = (request.url ?? '').split('?')[0]!
        // The extra 1 is for the leading slash, which base lacks:
        // "/asset/json/translations/en.json" leaves "en.json".
        const texts = path.startsWith(`/${base}`) && languageFiles().get(path.slice(base.length + 1))
        if (!texts) return next()
        response.setHeader('Content-Type', 'application/json')
        response.end(JSON.stringify(texts))
      })
      server.watcher.on('change', (file) => {
        if (/[\\/]texts[\\/]\w+\.json$/.test(file)) server.ws.send({ type: 'full-reload' })
      })
    },
  }
}
