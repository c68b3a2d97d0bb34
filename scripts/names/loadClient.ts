import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { pathToFileURL } from 'node:url'
import { Window } from 'happy-dom'
import { build, type Plugin } from 'vite'
import type { Client } from './client.ts'

const root = join(import.meta.dirname, '../..')
const stub = '\0stub:'

/** Components are not compiled: each stands as its file's name. */
const withoutScreens: Plugin = {
  name: 'without-screens',
  enforce: 'pre',
  async resolveId(source, importer) {
    if (!/\.(vue|css)$|^vuetify\/styles|\?(worker|url|raw)/.test(source)) return undefined
    const id = source.endsWith('.vue') ? (await this.resolve(source, importer))?.id : undefined
    return `${stub}${id ? relative(root, id).split(sep).join('/') : ''}.js`
  },
  load: (id) =>
    id.startsWith(stub) ? `export default ${JSON.stringify({ file: id.slice(stub.length, -3) })}` : undefined,
}

function pretendBrowser(): void {
  const window = new Window({ url: 'http://localhost/main' })
  for (const name of Object.getOwnPropertyNames(window))
    if (!(name in globalThis)) Reflect.set(globalThis, name, Reflect.get(window, name))
}

/**
 * Registers the real shell and features as the main page does, in this process, and describes the outcome.
 * It leaves browser globals behind.
 *
 * @example
 * const { states } = await loadClient()
 */
export async function loadClient(): Promise<Client> {
  // Inside the project, so that the bundle finds the packages.
  mkdirSync(join(root, '.cache'), { recursive: true })
  const outDir = mkdtempSync(join(root, '.cache/names-'))
  try {
    await build({
      root,
      configFile: false,
      logLevel: 'error',
      plugins: [withoutScreens],
      resolve: { alias: { '@': join(root, 'src') } },
      ssr: { noExternal: ['vuetify', 'dayjs'] },
      build: { ssr: 'scripts/names/client.ts', outDir, copyPublicDir: false },
    })
    pretendBrowser()
    const bundle = await import(pathToFileURL(join(outDir, 'client.js')).href)
    return await bundle.describeClient()
  } finally {
    rmSync(outDir, { recursive: true, force: true })
  }
}
