/*
 * Serves the built client from one folder. A request's address is matched to a file, which is read
 * once and kept in memory with its type, tag and compressed forms until its modification time
 * changes. The route then picks an encoding that the browser accepts, or answers 304 if the
 * browser's tag still fits.
 */
import { createHash } from 'node:crypto'
import { readFile, stat } from 'node:fs/promises'
import { extname, join, resolve, sep } from 'node:path'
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
/** The compressed files that a build writes beside a file, the smallest first. */
const encodings = { br: '.br', gzip: '.gz' }
/** An address may leave the ending out: `/login`, `/sw`, `/asset/json/translations/en`. */
const endings = ['', '.html', '.js', '.json']

interface Page {
  modified: number
  type: string
  tag: string
  content: Buffer<ArrayBuffer>
  compressed: { encoding: string; content: Buffer<ArrayBuffer> }[]
}

/** The encodings that an `Accept-Encoding` header names, without those that it refuses. */
const acceptedBy = (header = '') =>
  header
    .split(',')
    .filter((entry) => !/;\s*q=0(\.0*)?\s*$/.test(entry))
    .map((entry) => entry.split(';')[0]!.trim())

/** The built client. Browsers cache the files with a hash in their name and revalidate the rest. */
export function pageRoutes(folder: string, workerPrelude = ''): Hono<Env> {
  const root = resolve(folder)
  const pages = new Map<string, Page>()

  // Tries the address as it stands before the endings, so `/login` finds `login.html` unless a
  // file named `login` exists. Folders don't count as files.
  async function find(address: string): Promise<Page | undefined> {
    for (const ending of endings) {
      const file = join(root, address + ending)
      // `join` resolves `..`, so the result can lie outside the root. The separator matters:
      // without it a neighbour such as `dist-old` would pass for `dist`.
      if (!file.startsWith(root + sep)) return undefined
      const found = await stat(file).catch(() => undefined)
      if (found?.isFile()) return read(file, found.mtimeMs)
    }
    return undefined
  }

  async function read(file: string, modified: number): Promise<Page> {
    const known = pages.get(file)
    // The file's time is compared on each request, so a rebuilt file is read anew without a
    // restart.
    if (known?.modified === modified) return known
    const own = await readFile(file)
    const content = file === join(root, 'sw.js') ? Buffer.concat([Buffer.from(workerPrelude), own]) : own
    const type = types[extname(file)] ?? 'application/octet-stream'
    // Made from the content, so a file that is rebuilt without a change keeps its tag. It is weak
    // because the compressed forms share it.
    const tag = `W/"${createHash('sha1').update(content).digest('base64url')}"`
    const page: Page = { modified, type, tag, content, compressed: [] }
    for (const [encoding, ending] of Object.entries(encodings)) {
      // A missing compressed file is no error; that encoding is just not offered.
      const content = await readFile(file + ending).catch(() => undefined)
      if (content) page.compressed.push({ encoding, content })
    }
    pages.set(file, page)
    return page
  }

  return new Hono<Env>()
    .get('/', (c) => c.redirect('/main'))
    .get('*', async (c) => {
      const address = decodeURIComponent(c.req.path)
      const page = address.includes('\0') ? undefined : await find(address)
      if (!page) throw notFound()
      const accepted = acceptedBy(c.req.header('Accept-Encoding'))
      // Takes the first match in the order of `encodings`, not of the header: `gzip, br` gets br,
      // while `gzip, br;q=0` gets gzip.
      const compressed = page.compressed.find(({ encoding }) => accepted.includes(encoding))
      const headers: Record<string, string> = {
        'Content-Type': page.type,
        'Cache-Control': address.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
        ETag: page.tag,
        Vary: 'Accept-Encoding',
      }
      if (c.req.header('If-None-Match') === page.tag) return c.body(null, 304, headers)
      // Set only now, so that neither a 304 nor an uncompressed answer names an encoding.
      if (compressed) headers['Content-Encoding'] = compressed.encoding
      return c.body((compressed ?? page).content, 200, headers)
    })
}
