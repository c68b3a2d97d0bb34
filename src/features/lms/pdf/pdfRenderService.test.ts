/*
 * Plays the renderer by hand: the mocked `openPdf` puts a task into `opened`, and the test decides
 * when it loads. The service imports the renderer lazily, so a test waits with `isOpened` before
 * it touches a task. Documents are kept between calls, hence the clearing before each test. The
 * last test needs no opening and draws on a made-up document.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getDocument, invalidateCache, renderPage, type PdfDocument } from './pdfRenderService'

const { pending } = vi.hoisted(() => ({
  pending<Value>() {
    // The empty functions only hold the places: a promise runs its executor at once, so both are
    // replaced before they are returned.
    let [resolve, reject] = [(_value: Value) => {}, (_failure: Error) => {}]
    const promise = new Promise<Value>((...settle) => ([resolve, reject] = settle))
    return { promise, resolve, reject }
  },
}))

/** What the renderer was asked to open, each with its way to answer. */
const opened = vi.hoisted(
  () => [] as { url: string; isClosed: boolean; load(): void; fail(failure: Error): void }[],
)
vi.mock('./renderer', () => ({
  openPdf(url: string) {
    const { promise, resolve, reject } = pending<unknown>()
    // Serves the loading task and the loaded document alike, so `isClosed` tells of either way of
    // closing. After `load` the rejection has no effect, as the promise is already settled.
    const destroy = async () => {
      task.isClosed = true
      reject(new Error('Worker was destroyed'))
    }
    const task = {
      url,
      isClosed: false,
      load: () => resolve({ url, loadingTask: { destroy } }),
      fail: reject,
    }
    opened.push(task)
    return { promise, destroy }
  },
}))
const isOpened = (count: number) => vi.waitFor(() => expect(opened).toHaveLength(count))

beforeEach(() => {
  invalidateCache()
  opened.length = 0
})

test('one document stays open, until another is wanted', async () => {
  // The second call finds the entry that the first one set before waiting for anything, so one
  // task serves both.
  const both = [getDocument('a'), getDocument('a')]
  await isOpened(1)
  opened[0]!.load()
  const [document, same] = await Promise.all(both)
  expect(same).toBe(document)
  const other = getDocument('b')
  await isOpened(2)
  expect(opened[0]!.isClosed).toBe(true)
  opened[1]!.load()
  expect(await other).toMatchObject({ url: 'b' })
})

test('who gives up a document keeps nobody else from it', async () => {
  const control = new AbortController()
  const given = getDocument('a', { signal: control.signal })
  await isOpened(1)
  // Aborting destroys the task, whose own error is turned into an `AbortError`. The entry is
  // dropped as well; otherwise the next request for 'a' would get the same refusal.
  control.abort()
  await expect(given).rejects.toMatchObject({ name: 'AbortError' })
  const wanted = getDocument('a')
  await isOpened(2)
  opened[1]!.load()
  expect(await wanted).toMatchObject({ url: 'a' })
})

test('a page is drawn as sharp as the screen, and only the newest one', async () => {
  vi.stubGlobal('devicePixelRatio', 3)
  const canvas = document.createElement('canvas')
  vi.spyOn(canvas, 'clientWidth', 'get').mockReturnValue(300)
  // Without a context `renderPage` returns before it sizes the canvas or draws.
  vi.spyOn(canvas, 'getContext').mockReturnValue({} as never)
  const drawn: number[] = []
  const pdf = {
    getPage: async (number: number) => ({
      getViewport: ({ scale }: { scale: number }) => ({ width: 600 * scale, height: 800 * scale }),
      render() {
        drawn.push(number)
        const { promise, reject } = pending<void>()
        // The first page takes for ever.
        return {
          promise: number === 1 ? promise : Promise.resolve(),
          cancel: () => reject(new Error('Cancelled')),
        }
      },
      cleanup() {},
    }),
  } as unknown as PdfDocument

  const first = renderPage(pdf, Number.NaN, canvas)
  // The first drawing must have begun. Replaced any earlier, it would stop before `render`, and
  // page 1 would be missing from `drawn`.
  await vi.waitFor(() => expect(drawn).toEqual([1]))
  const [, newest] = await Promise.allSettled([first, renderPage(pdf, 2, canvas)])
  await expect(first).rejects.toMatchObject({ name: 'AbortError' })
  expect(newest.status).toBe('fulfilled')
  expect(drawn).toEqual([1, 3])
  // 300 shown pixels of a 600 wide page give a scale of 0.5, so 300 by 400. Three times as sharp
  // makes 900 by 1200, far below the pixel limit, while the style keeps the shown width.
  expect([canvas.width, canvas.height, canvas.style.width]).toEqual([900, 1200, '300px'])
  vi.unstubAllGlobals()
})
