/*
 * Starts a small HTTP server for a test that asks for `app`, hands the test its address, and shuts
 * it down afterwards.
 */
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'
import { getMimeType } from 'hono/utils/mime'
import { test as base } from '../fixtures.ts'

export const phoneFolder = process.env.PHONE_FOLDER ?? 'dist-phone'

/** The phone build on an origin of its own, handed out as the native shell does it. */
export const test = base.extend<{ app: string }>({
  // eslint-disable-next-line no-empty-pattern
  app: async ({}, use) => {
    const device = createServer(async (request, answer) => {
      const { pathname } = new URL(request.url!, 'http://device')
      // `/main` has no extension and gets `index.html`; `/login.html` gets its own file, or a 404
      // if there is none.
      const file = join(phoneFolder, 'www', extname(pathname) ? pathname : 'index.html')
      const content = await readFile(file).catch(() => undefined)
      answer
        .writeHead(content ? 200 : 404, { 'Content-Type': getMimeType(file) ?? 'text/plain' })
        .end(content)
    })
    // Port 0 lets the system pick a free one, so tests running side by side don't collide.
    await new Promise<void>((resolve) => device.listen(0, '127.0.0.1', resolve))
    await use(`http://127.0.0.1:${(device.address() as AddressInfo).port}`)
    // Connections the browser keeps alive would otherwise delay the closing.
    device.closeAllConnections()
    device.close()
  },
  viewport: { width: 360, height: 740 },
  hasTouch: true,
  userAgent: 'Mozilla/5.0 (Linux; Android 14) Chrome/130 Mobile HalvestorMobileBrowser TasmolindeAndroid',
})
