import { readFile } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import { notFound } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { sampleFileOf } from './sampleVideos.ts'
import { hostedVideoAddress } from './videoHost.ts'

const types: Record<string, string> = {
  '.webm': 'video/webm',
  '.mp4': 'video/mp4',
  '.m3u8': 'application/vnd.apple.mpegurl',
}

/** A file, or the part of it that a player asks for. */
export function partOf(c: Context, content: Buffer<ArrayBuffer>, type: string): Response {
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes' }
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('Range') ?? '') ?? []
  if (!first && !last) return c.body(content, 200, headers)
  const { length } = content
  const start = first ? Number(first) : Math.max(0, length - Number(last))
  const end = first && last ? Math.min(Number(last), length - 1) : length - 1
  if (start > end) return c.body(null, 416, { 'Content-Range': `bytes */${length}` })
  const range = { 'Content-Range': `bytes ${start}-${end}/${length}` }
  return c.body(content.subarray(start, end + 1), 206, { ...headers, ...range })
}

/** Where a trainee's player finds a video. */
export function playbackUrlOf({ bunnyVideoId, url }: StoredRecord) {
  const file = sampleFileOf(bunnyVideoId)
  if (file) return { url: `rest/sample-video/file/${file}`, expiring: false, mediaType: types[extname(file)] }
  if (!bunnyVideoId) return { url, expiring: false }
  return { url: hostedVideoAddress(String(bunnyVideoId)), expiring: true }
}

export default defineArea({
  routes(app) {
    app.get('/sample-video/file/:name', async (c) => {
      const name = basename(c.req.param('name'))
      const type = types[extname(name)]
      const content =
        type && (await readFile(join(import.meta.dirname, 'videos', name)).catch(() => undefined))
      if (!content) throw notFound()
      return partOf(c, content, type)
    })

    app.get('/tulan/video-resource/playback-url/:id', (c) =>
      c.json(playbackUrlOf(c.var.records.get('video-resource', c.req.param('id')))),
    )
  },
})
