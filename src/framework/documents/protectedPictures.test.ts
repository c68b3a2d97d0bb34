/*
 * Checks which picture an image ends up with when answers come late, out of order or not at all.
 * The server holds each request until the test calls its entry in `finish`, and object addresses
 * are numbered as they are made, so `blob:1` belongs to the first answer that was read.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { testServer } from '@/core/http/testServer'
import { fetchPicturesForWebView, showPicture } from './protectedPictures'

const address = (id: string) => `${clientConfig.restBaseUrl}/tulan/resource/binary-resource/thumbnail/${id}`
/**
 * By the last segment of the path, still encoded: `a%2Fb`, not `a/b`.
 */
const finish = new Map<string, () => void>()
const server = testServer(
  ({ path }) =>
    new Promise((resolve) =>
      finish.set(path.split('/').at(-1)!, () =>
        resolve(path.endsWith('gone') ? { status: 404 } : { body: path }),
      ),
    ),
)
/**
 * A request must have reached the server before `finish` has its entry.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5))

beforeEach(() => {
  let made = 0
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `blob:${++made}`)
  vi.spyOn(URL, 'revokeObjectURL').mockReturnValue()
})
afterEach(() => vi.restoreAllMocks())

it('shows the picture that was asked for last, whichever comes first', async () => {
  const image = document.createElement('img')
  void showPicture(image, address('a%2Fb'))
  void showPicture(image, address('new'))
  await settle()
  expect(server.seen.map(({ path }) => path)).toEqual([
    'tulan/resource/binary-resource/thumbnail/a%2Fb',
    'tulan/resource/binary-resource/thumbnail/new',
  ])
  // The newer picture is answered first and becomes `blob:1`. The older one becomes `blob:2`,
  // which is released unused because the image wants another address by then.
  finish.get('new')!()
  await settle()
  finish.get('a%2Fb')!()
  await settle()
  expect(image.getAttribute('src')).toBe('blob:1')
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:2')

  const isShown = showPicture(image, address('gone'))
  // Checked before anything is awaited: the old picture has to go at once, not when the answer
  // arrives.
  expect(image.hasAttribute('src'), 'the picture of somebody else').toBe(false)
  await settle()
  finish.get('gone')!()
  expect(await isShown).toBe(false)

  // An address outside the server's interface is set as it stands, without a request.
  await showPicture(image, 'data:image/png;base64,eA==')
  expect(image.getAttribute('src')).toMatch(/^data:/)
  await showPicture(image)
  expect(image.hasAttribute('src')).toBe(false)
})

it('finds the pictures in cells where the web view can not load them itself', async () => {
  // Both the bridge and iOS are needed, otherwise `fetchPicturesForWebView` returns without
  // observing anything.
  vi.stubGlobal('deviceBridge', {})
  vi.spyOn(deviceDetectorService, 'isIos', 'get').mockReturnValue(true)
  fetchPicturesForWebView()
  const cell = document.createElement('td')
  cell.innerHTML = `<button><img ngp-src="${address('cell')}" alt=""></button>`
  // Added after the observer has started. It is told of the cell alone, so the image has to be
  // found inside it.
  document.body.append(cell)
  await settle()
  finish.get('cell')!()
  await settle()
  expect(cell.querySelector('img')!.getAttribute('src')).toBe('blob:1')
})
