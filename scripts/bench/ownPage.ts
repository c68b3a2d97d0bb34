/*
 * Bundles a small page with Vite and serves it to a browser out of a map, without a web server.
 * The map goes from `buildOwnPage` to `openOwnPage`, which answers the page's requests from it. A
 * caller can add entries in between, and the page can fetch them like the built files.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { fileURLToPath } from 'node:url'
import { build, type PluginOption, type Rolldown } from 'vite'

const source = fileURLToPath(new URL('../../src', import.meta.url))
const address = 'http://measured.test/'
const types: Record<string, string> = { html: 'text/html', js: 'text/javascript', css: 'text/css' }

export type PageFiles = Map<string, string | Uint8Array>

/** Builds a page that only measures, and so is no part of the client; it stays in memory. */
export async function buildOwnPage(root: string, plugins: PluginOption[] = []): Promise<PageFiles> {
  const { output } = (await build({
    configFile: false,
    root,
    base: './',
    logLevel: 'error',
    resolve: { alias: { '@': source } },
    plugins,
    build: { target: 'es2022', write: false, chunkSizeWarningLimit: Infinity },
  })) as Rolldown.RolldownOutput
  return new Map(output.map((file) => [file.fileName, file.type === 'chunk' ? file.code : file.source]))
}

export async function openOwnPage(context: BrowserContext, files: PageFiles): Promise<Page> {
  const page = await context.newPage()
  // Has to be in place before `goto`, whose first request it must already answer.
  await page.route(`${address}**`, (route) => {
    // `/` leaves an empty name and so becomes `index.html`; `/rows.json` becomes `rows.json`.
    const name = new URL(route.request().url()).pathname.slice(1) || 'index.html'
    const body = files.get(name)
    if (body === undefined) return route.fulfill({ status: 404 })
    return route.fulfill({ body: Buffer.from(body), contentType: types[name.split('.').at(-1)!] })
  })
  await page.goto(address)
  return page
}
