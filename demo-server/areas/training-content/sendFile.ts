/*
 * Streams a file from disk, whole or as one byte range, without holding all of it in memory.
 */
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { Readable } from 'node:stream'
import type { Context } from 'hono'
import { notFound } from '../../refusal.ts'

/** A whole file, or the part that a player has asked for. */
export async function sendFile(c: Context, file: string, type: string): Promise<Response> {
  const { size } = await stat(file).catch(() => {
    throw notFound()
  })
  // A header of another form, such as one with several ranges, does not match, and the whole file
  // is sent with 200.
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('Range') ?? '') ?? []
  const isPart = !!(first || last)
  // Of 100 bytes, "bytes=-5" gives 95 to 99 and "bytes=90-" gives 90 to 99.
  const start = first ? Number(first) : last ? Math.max(size - Number(last), 0) : 0
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  if (start > end) return c.body(null, 416, { 'Content-Range': `bytes */${size}` })
  const body = Readable.toWeb(createReadStream(file, { start, end })) as ReadableStream
  return c.body(body, isPart ? 206 : 200, {
    'Accept-Ranges': 'bytes',
    'Content-Type': type,
    'Content-Length': String(end - start + 1),
    ...(isPart && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
  })
}
