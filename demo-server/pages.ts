import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import { extname, join, resolve, sep } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { Hono } from 'hono'
import type { Env } from './context.ts'
import { notFound } from './refusal.ts'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.pdf': 'application/pdf',
}
const compressible = /^text|json|javascript|svg|wasm/
/** An address may leave the ending out: `/login`, `/sw`, `/asset/json/translations/en`. */
const endings = ['', '.html', '.js', '.json']

interface Page {
  modified: number
  type: string
  tag: string
  content: Buffer<ArrayBuffer>
  packed?: Buffer<ArrayBuffer>
}

const compress = promisify(gzip)

/** The built client. What its build names by content is kept by browsers, the rest asked for again. */
export function pageRoutes(folder: string): Hono<Env> {
  const root = resolve(folder)
  const pages = new Map<string, Page>()

  async function find(address: string): Promise<Page | undefined> {
    for (const ending of endings) {
      const file = join(root, address + ending)
      if (!file.startsWith(root + sep)) return undefined
      const found = await stat(file).catch(() => undefined)
      if (found?.isFile()) return read(file, found.mtimeMs)
    }
    return undefined
  }

  async function read(file: string, modified: number): Promise<Page> {
    const known = pages.get(file)
    if (known?.modified === modified) return known
    const content = await readFile(file)
    const type = types[extname(file)] ?? 'application/octet-stream'
    const tag = `"${createHash('sha1').update(content).digest('base64url')}"`
    const packed = compressible.test(type) && content.length > 1000 ? await compress(content) : undefined
    const page = { modified, type, tag, content, packed }
    pages.set(file, page)
    return page
  }

  return new Hono<Env>()
    .get('/', (c) => c.redirect('/main'))
    .get('*', async (c) => {
      const address = decodeURIComponent(c.req.path)
      const page = address.includes('\0') ? undefined : await find(address)
      if (!page) throw notFound()
      const packed = c.req.header('Accept-Encoding')?.includes('gzip') ? page.packed : undefined
      const headers: Record<string, string> = {
        'Content-Type': page.type,
        'Cache-Control': address.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
        ETag: page.tag,
        Vary: 'Accept-Encoding',
      }
      if (c.req.header('If-None-Match') === page.tag) return c.body(null, 304, headers)
      if (packed) headers['Content-Encoding'] = 'gzip'
      return c.body(packed ?? page.content, 200, headers)
    })
}
