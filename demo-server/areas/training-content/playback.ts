/*
 * Tells a player where a video is and serves the sample files. playbackUrlOf answers with the
 * address of a sample file, the record's own url or the address of a hosted video. Sample
 * addresses lead back to the file route here, which picks the media type by extension.
 */
import { basename, extname, join } from 'node:path'
import { defineArea } from '../../areas.ts'
import { notFound } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { sampleFileOf } from './sampleVideos.ts'
import { sendFile } from './sendFile.ts'
import { hostedVideoAddress } from './videoHost.ts'

const types: Record<string, string> = {
  '.webm': 'video/webm',
  '.mp4': 'video/mp4',
  '.m3u8': 'application/vnd.apple.mpegurl',
}

/** Where a trainee's player finds a video. */
export function playbackUrlOf({ bunnyVideoId, url }: StoredRecord) {
  // Samples are recognised by the same `bunnyVideoId` as hosted videos, so they must be looked up
  // first.
  const file = sampleFileOf(bunnyVideoId)
  if (file) return { url: `rest/sample-video/file/${file}`, expiring: false, mediaType: types[extname(file)] }
  if (!bunnyVideoId) return { url, expiring: false }
  return { url: hostedVideoAddress(String(bunnyVideoId)), expiring: true }
}

export default defineArea({
  routes(app) {
    app.get('/sample-video/file/:name', (c) => {
      // Cutting off directories keeps the path inside `videos`; extensions missing from `types`
      // give 404.
      const name = basename(c.req.param('name'))
      const type = types[extname(name)]
      if (!type) throw notFound()
      return sendFile(c, join(import.meta.dirname, 'videos', name), type)
    })

    app.get('/tulan/video-resource/playback-url/:id', (c) =>
      c.json(playbackUrlOf(c.var.records.get('video-resource', c.req.param('id')))),
    )
  },
})
