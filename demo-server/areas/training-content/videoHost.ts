/*
 * Takes in videos over the tus protocol, keeps them as files and plays them back. An upload
 * session creates the video's record and signs its id; the tus server accepts only requests with
 * that signature and stores the file under the same id. The status route then reads the file
 * itself to tell whether it can be played. Playing goes either through a signed address that needs
 * no session, or through the caller's own records. Both ways end in the same function, which
 * serves only whole uploads.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { open, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { FileStore } from '@tus/file-store'
import { Server, type Upload } from '@tus/server'
import type { Context } from 'hono'
import { defineArea } from '../../areas.ts'
import type { Env, Reference } from '../../context.ts'
import { notFound, Refusal } from '../../refusal.ts'
import type { StoredRecord } from '../../records/store.ts'
import { ownersOf } from '../organisation/places.ts'
import { sendFile } from './sendFile.ts'

/** In place of the host that keeps uploaded videos. */

interface HostedVideo extends StoredRecord {
  bunnyVideoId?: string
  durationInMilliseconds?: number
}

/**
 * The tus server sees the raw request with its full path, so this has the /rest prefix that the
 * routes below leave out.
 */
const uploadsPath = '/rest/sample-video-host/uploads'
const libraryId = '4711'
/**
 * In seconds, as the client states it; the size below is in bytes, 2 GiB.
 */
const longestVideo = 3600
const largestVideo = 2 ** 31
const uploadTime = 24 * 3_600_000
const playingTime = 3_600_000
/** After its upload a video can't be played at once. */
const encodingTime = 2000

/**
 * Made anew with each start, so signatures given out before a restart are refused after it.
 */
const key = randomBytes(32)
/**
 * The order of the parts matters, so signing and checking must name them alike. The expiration
 * comes first in both.
 */
const sign = (...parts: unknown[]) => createHmac('sha256', key).update(parts.join('\n')).digest('hex')

/**
 * Lengths are compared first because timingSafeEqual throws when they differ; a missing signature
 * becomes empty text and fails there. As the expiration is signed too, a later one can't be put in
 * its place. An expiration that is no number fails the last comparison.
 */
function isSigned(signature: string | null | undefined, expiration: unknown, ...parts: unknown[]): boolean {
  const [given, expected] = [signature ?? '', sign(expiration, ...parts)].map((text) => Buffer.from(text))
  return (
    given!.length === expected!.length &&
    timingSafeEqual(given!, expected!) &&
    Number(expiration) > Date.now()
  )
}

/** Where an uploaded video plays for an hour, without a session. */
export function hostedVideoAddress(bunnyVideoId: string): string {
  // The part 'play' keeps the two kinds of signature apart: one for uploading has the library in
  // that place and doesn't open this address.
  const expires = Date.now() + playingTime
  return `rest/sample-video-host/${bunnyVideoId}?expires=${expires}&signature=${sign(expires, 'play', bunnyVideoId)}`
}

/** WebM and MP4. */
async function isVideo(file: string): Promise<boolean> {
  const opened = await open(file)
  try {
    // The buffer is filled with zeros, so a file shorter than 12 bytes can still be read as a
    // number and simply doesn't match.
    const { buffer } = await opened.read(Buffer.alloc(12), 0, 12, 0)
    return buffer.readUInt32BE(0) === 0x1a45dfa3 || buffer.toString('latin1', 4, 8) === 'ftyp'
  } finally {
    await opened.close()
  }
}

/**
 * While the length of an upload is not yet declared, size is undefined and the upload doesn't
 * count as whole.
 */
const isWhole = ({ offset, size }: Upload) => offset === size

function openUploads(directory: string) {
  const files = new FileStore({ directory })
  const uploads = new Server({
    path: uploadsPath,
    datastore: files,
    relativeLocation: true,
    maxSize: largestVideo,
    // The file takes the id of the signed session, by which the routes below find it again.
    namingFunction: ({ headers }) => headers.get('VideoId')!,
    async onIncomingRequest({ headers, method }, uploadId) {
      const [id, expiration] = [headers.get('VideoId'), headers.get('AuthorizationExpire')]
      // What is sent with a session's signature can only be that session's video.
      const isOwn = method === 'POST' || uploadId === id
      const signature = headers.get('AuthorizationSignature')
      const isAllowed = isOwn && isSigned(signature, expiration, headers.get('LibraryId'), id)
      if (!isAllowed) throw Object.assign(new Error(), { status_code: 401, body: 'Not authorised' })
    },
  })
  return { files, uploads }
}

export default defineArea({
  routes(app, { store }) {
    const folder = join(store.folder, 'videos')
    const fileOf = (id: string) => join(folder, id)
    let opened: ReturnType<typeof openUploads> | undefined
    // Opened at the first use and shared from then on by the upload, play and status routes.
    const host = () => (opened ??= openUploads(folder))
    const findUpload = (id: string): Promise<Upload | undefined> =>
      host()
        .files.getUpload(id)
        .catch(() => undefined)

    app.all('/sample-video-host/uploads/:id?', async (c) => {
      // The tus server writes to Node's own response, so Hono must be told not to answer a second
      // time.
      await host().uploads.handle(c.env.incoming, c.env.outgoing)
      return RESPONSE_ALREADY_SENT
    })

    async function play(c: Context<Env>, id: string): Promise<Response> {
      const upload = await findUpload(id)
      if (!upload || !isWhole(upload)) throw notFound()
      // The type is what the uploader stated. 'video/mp4' is passed on, while 'text/html' or no
      // type at all goes out as plain bytes.
      const type = upload.metadata?.filetype ?? ''
      return sendFile(c, fileOf(id), /^video\/\w+$/.test(type) ? type : 'application/octet-stream')
    }
    app.get('/sample-video-host/:id', (c) => {
      const id = c.req.param('id')
      const { signature, expires } = c.req.query()
      if (!isSigned(signature, expires, 'play', id)) throw new Refusal(403, 'NOT_AUTHORIZED')
      return play(c, id)
    })
    app.get('/tulan/video-resource/hosted/:id', (c) => {
      const id = c.req.param('id')
      // Here no signature is needed, but the video must be among the records the caller gets;
      // otherwise it is answered as not found.
      if (!c.var.records.all<HostedVideo>('video-resource').some(({ bunnyVideoId }) => bunnyVideoId === id))
        throw notFound()
      return play(c, id)
    })

    app.post('/tulan/video-resource/bunny/upload-session', async (c) => {
      const { title, ownerId, durationSeconds, fileSizeBytes } = await c.req.json<Record<string, unknown>>()
      // A value left out becomes NaN, which exceeds nothing, so it passes here. The tus server's
      // maxSize still limits the file.
      if (Number(durationSeconds) > longestVideo || Number(fileSizeBytes) > largestVideo)
        throw new Refusal(413, 'FILE_SIZE_EXCEED')
      const bunnyVideoId = randomUUID()
      const { _id } = c.var.records.create('video-resource', {
        _class: 'com.halvestor.tulan.model.resource.video.BunnyVideoResource',
        name: title,
        ...(ownerId ? { ownerId } : {}),
        videoProvider: 'BUNNY',
        bunnyVideoId,
        ...(durationSeconds ? { durationInMilliseconds: Number(durationSeconds) * 1000 } : {}),
      })
      const expiration = Date.now() + uploadTime
      return c.json({
        bunnyVideoId,
        signature: sign(expiration, libraryId, bunnyVideoId),
        expiration,
        libraryId,
        collectionId: 'trainings',
        tusEndpoint: `${new URL(c.req.url).origin}${uploadsPath}`,
        videoResourceId: _id,
      })
    })

    app.get('/tulan/video-resource/hosting-status/:id', async (c) => {
      const video = c.var.records.get<HostedVideo>('video-resource', c.req.param('id'))
      const { bunnyVideoId = '', durationInMilliseconds, url } = video
      // What is known by its address was ready before.
      if (url) return c.json({ ready: true, encodeFailed: false })
      // An upload that is missing or still under way is neither ready nor failed, so the client
      // can go on asking.
      const upload = await findUpload(bunnyVideoId)
      if (!upload || !isWhole(upload)) return c.json({ ready: false, encodeFailed: false })
      // The file's last change marks the end of the upload. A video finished 1500 ms ago is not
      // ready yet, one finished 2500 ms ago is; a file that is no video fails at once.
      const { mtimeMs } = await stat(fileOf(bunnyVideoId))
      const encodeFailed = !(await isVideo(fileOf(bunnyVideoId)))
      const ready = !encodeFailed && Date.now() - mtimeMs > encodingTime
      return c.json({ ready, encodeFailed, durationInMilliseconds })
    })

    app.get('/tulan/video-resource/used-by-list/:id', (c) => {
      const { records } = c.var
      const { _id } = records.get('video-resource', c.req.param('id'))
      const users = Object.entries(ownersOf(records, ['relatedVideoResources'], _id))
      return c.json(
        users.flatMap(([type, list]) =>
          list.map((one): Reference => ({ type, _id: one._id, name: one.name as string })),
        ),
      )
    })
  },
})
