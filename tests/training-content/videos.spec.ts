/*
 * Takes the form for videos along its two ways: uploading a file and giving an address. The upload
 * test records a real clip in the browser, pads it on disk beyond one chunk and has the server
 * drop a request, so that resuming can be read from the request log. The other test types a length
 * by hand and then tries to delete a video that is in use. recordClip needs an open page, as it
 * works with the browser's recorder.
 */
import { open } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })

/** A clip of a good second, as the browser records it: without its length. */
async function recordClip(page: Page): Promise<Buffer> {
  // What evaluate returns has to be serialisable, so the bytes travel as a plain array of numbers
  // and become a Buffer again outside.
  const data = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(20), { mimeType: 'video/webm' })
    const clip = new Promise<Blob>((resolve) =>
      recorder.addEventListener('dataavailable', (event) => resolve(event.data)),
    )
    // Started without a time slice, the recorder hands over its data once, after stop, so the
    // promise made above holds the whole clip. The listener is in place before anything is
    // recorded.
    recorder.start()
    // 26 frames with 50 ms after each make about 1.3 seconds. The canvas is painted anew each time
    // because its stream captures only what changes.
    for (let frame = 0; frame < 26; frame++) {
      context.fillStyle = `hsl(${frame * 14} 60% 40%)`
      context.fillRect(0, 0, canvas.width, canvas.height)
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
    recorder.stop()
    return [...new Uint8Array(await (await clip).arrayBuffer())]
  })
  return Buffer.from(data)
}

const chunk = 50 * 1024 * 1024

/** Adds an element that players skip, so that the clip is sent in two pieces. */
async function writeLargeVideo(path: string, clip: Buffer): Promise<number> {
  const header = Buffer.alloc(9)
  header.writeUInt8(0xec)
  // The top byte becomes 1, which marks a size of eight bytes in WebM, and the other seven hold
  // 52,428,800. With the one byte before it, that fills the nine of the header.
  header.writeBigUInt64BE((1n << 56n) + BigInt(chunk), 1)
  const size = clip.length + header.length + chunk
  const file = await open(path, 'w')
  await file.write(Buffer.concat([clip, header]))
  // Truncating upward fills the rest with zeros, without passing 50 MB through memory. The file
  // ends up as clip + 9 + 52,428,800 bytes, so the second piece is only clip + 9 bytes long.
  await file.truncate(size)
  await file.close()
  return size
}

test('a video is uploaded, goes on where it was cut off, and is there with its description', async ({
  page,
  server,
}, testInfo) => {
  const samples = server.store.all('video-resource').length
  const uploads = { path: 'sample-video-host/uploads/*', method: 'PATCH', times: 1 }
  const encoding = { path: 'tulan/video-resource/hosting-status/*', status: 200 }
  // The plain rule uses up the first PATCH, so the vanishing one meets the second. The sent
  // offsets are therefore 0, 52,428,800 and once more 52,428,800.
  server.control.addRule(uploads, { ...uploads, vanish: true }, { ...encoding, body: { ready: false } })

  await signIn(page, 'admin')
  await page.goto('/main#/list/video-resources')
  await button(page, 'New training video')
    .or(page.getByRole('link', { name: 'New training video' }))
    .click()
  await expect(button(page, 'Save').first()).toBeDisabled()
  await field(page, /^Name/).fill('Merdivende güvenlik')
  await field(page, /^Description/).fill('Üç nokta kuralı ve kontrol listesi.')

  const path = testInfo.outputPath('ladder.webm')
  const size = await writeLargeVideo(path, await recordClip(page))
  // The wait starts before the click, or the event could be missed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Choose a video').click()
  await (await chooser).setFiles(path)

  await expect(page.getByText('The training video has been saved.')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Merdivende güvenlik', level: 1 })).toBeVisible()
  await expect(page.getByText('Üç nokta kuralı ve kontrol listesi.')).toBeVisible()
  await expect(page.getByText('The video is being prepared.')).toBeVisible()

  const sent = server.control.requests.filter(({ method }) => method === 'PATCH')
  expect(sent.map(({ headers }) => Number(headers['upload-offset']))).toEqual([0, chunk, chunk])
  const [video, ...others] = server.store.all('video-resource').slice(samples)
  expect(others).toEqual([])
  expect(video).toMatchObject({ name: 'Merdivende güvenlik', durationInMilliseconds: expect.any(Number) })
  // Four bytes are enough to learn the total behind the slash, which shows that both pieces have
  // arrived.
  const end = await page.request.get(`/rest/tulan/video-resource/hosted/${String(video!.bunnyVideoId)}`, {
    headers: { Range: 'bytes=0-3' },
  })
  expect(end.headers()['content-range']).toBe(`bytes 0-3/${size}`)
})

test('a video at another address gets its length by hand, and one in use stays', async ({ page, server }) => {
  const id = '0a1b2c3d-4e5f-6789-abcd-ef0123456789'
  await signIn(page, 'admin')
  const name = 'Emniyet kemeri nasıl takılır?'
  const { ownerId, _id: used } = server.store.all('video-resource').find((video) => video.name === name)!
  await page.goto(`/main#/managing-entity/${String(ownerId)}/video-resource-new`)
  await page.getByRole('radio', { name: 'Enter an address' }).check({ force: true })
  await field(page, /^Name/).fill('Acil çıkışlar')
  await field(page, /^Description/).fill('Toplanma yerine giden yol.')
  // The id is typed in capitals and expected back in lower case.
  await field(page, /^Address/).fill(`https://player.videohost.example/embed/4711/${id.toUpperCase()}`)
  await button(page, 'Save').first().click()
  await expect(page.getByText('This video is kept at our video host.')).toBeVisible()
  // 2 minutes and 5 seconds are 120,000 + 5,000 = 125,000 milliseconds.
  await field(page, /^minutes?$/).fill('2')
  await field(page, /^seconds?$/).fill('5')
  await button(page, 'Save').first().click()
  await expect(page.getByText('2:05', { exact: true })).toBeVisible()
  expect(server.store.all('video-resource').at(-1)).toMatchObject({
    _class: 'com.halvestor.tulan.model.resource.video.BunnyVideoResource',
    bunnyVideoId: id,
    durationInMilliseconds: 125_000,
  })

  // An address can be emptied on the way to another one.
  await button(page, 'Edit').click()
  await field(page, /^Address/).fill('')
  await field(page, /^Description/).click()
  await expect(field(page, /^Address/)).toBeVisible()
  await button(page, 'Cancel').first().click()
  await expect(page.getByText('2:05', { exact: true })).toBeVisible()

  const trail = page.getByRole('navigation', { name: 'You are here' })
  await trail.getByRole('link', { name: 'Training videos' }).click()
  await page.getByRole('main').getByRole('link', { name }).click()
  await expect(page.getByRole('heading', { name, level: 1 })).toBeVisible()
  await button(page, 'Delete').click()
  await expect(page.getByRole('dialog').getByText(/^The video is in use/)).toBeVisible()
  expect(server.store.get('video-resource', used)).toBeDefined()
})
