// @vitest-environment node
import { expect, test } from 'vitest'
import { useServer } from '../../testing/testServer.ts'
import { hostedVideoAddress } from './videoHost.ts'

const server = useServer()

interface Session {
  bunnyVideoId: string
  videoResourceId: string
  signature: string
  expiration: number
  libraryId: string
  tusEndpoint: string
}

const text = 'This is no video.'

/**
 * The endpoint is taken out of the session and the rest fills the headers. Those given by the
 * caller come last, so a test can replace one signed value and leave the others intact.
 */
function send({ tusEndpoint, ...session }: Session, headers: Record<string, string> = {}) {
  return fetch(tusEndpoint, {
    method: 'POST',
    headers: {
      'Tus-Resumable': '1.0.0',
      'Upload-Length': String(text.length),
      'Content-Type': 'application/offset+octet-stream',
      AuthorizationSignature: session.signature,
      AuthorizationExpire: String(session.expiration),
      VideoId: session.bunnyVideoId,
      LibraryId: session.libraryId,
      ...headers,
    },
    body: text,
  })
}

test('only what a session was opened for can be uploaded, and it plays only where it may', async () => {
  const author = await server.signIn('admin')
  const open = 'tulan/video-resource/bunny/upload-session'
  expect((await (await server.signIn('employee')).post(open, { title: 'x' })).status).toBe(403)
  const session = (await author.post(open, { title: 'Merdiven' })).data as Session
  const { bunnyVideoId: id } = session

  expect((await send(session, { VideoId: crypto.randomUUID() })).status).toBe(401)
  // One millisecond more is still in the future, so only the signature can be what refuses it.
  expect((await send(session, { AuthorizationExpire: String(session.expiration + 1) })).status).toBe(401)
  expect((await send(session)).status).toBe(201)
  const status = await author.get(`tulan/video-resource/hosting-status/${session.videoResourceId}`)
  // The upload is whole, but its first bytes are neither those of WebM nor of MP4, which counts as
  // a failed encoding.
  expect(status.data).toMatchObject({ ready: false, encodeFailed: true })

  const { url } = server.get()
  const address = hostedVideoAddress(id)
  expect(await (await fetch(`${url}/${address}`)).text()).toBe(text)
  // A suffix range asks for the last six bytes, which are 'video.'.
  const end = await fetch(`${url}/${address}`, { headers: { Range: 'bytes=-6' } })
  expect([end.status, await end.text()]).toEqual([206, 'video.'])
  // The signature ends the address and is hexadecimal, so an 'x' in its last place never matches.
  expect((await fetch(`${url}/${address.replace(/.$/, 'x')}`)).status).toBe(403)
  const stranger = await server.signIn('plant')
  expect((await stranger.get(`tulan/video-resource/hosted/${id}`)).status).toBe(404)
})
