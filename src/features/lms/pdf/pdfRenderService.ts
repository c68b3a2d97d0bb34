import { once } from '@/core/once'
import type { PdfDocument } from './renderer'

export type { PdfDocument } from './renderer'

/** Opens PDFs and draws their pages. It keeps the document that is being read, and one at most. */

const loadRenderer = once(() => import('./renderer'))

interface Options {
  /** Gives up loading; the promise then rejects with an `AbortError`. */
  signal?: AbortSignal
}

const aborted = () => new DOMException('The PDF is no longer needed', 'AbortError')

async function open(url: string, { signal }: Options): Promise<PdfDocument> {
  const { openPdf } = await loadRenderer()
  if (signal?.aborted) throw aborted()
  const task = openPdf(url)
  const abort = () => void task.destroy()
  signal?.addEventListener('abort', abort, { once: true })
  try {
    return await task.promise
  } catch (failure) {
    void task.destroy()
    throw signal?.aborted ? aborted() : failure
  } finally {
    signal?.removeEventListener('abort', abort)
  }
}

const close = (document: PdfDocument) => document.loadingTask.destroy()

let kept: { url: string; document: Promise<PdfDocument> } | undefined

/** Closes the document that was opened last. */
export function invalidateCache(): void {
  kept?.document.then(close).catch(() => {})
  kept = undefined
}

/** The document at an address. Asked again for the same one, it is not loaded twice. */
export async function getDocument(url: string, options: Options = {}): Promise<PdfDocument> {
  if (!url) throw new Error('Missing PDF URL')
  if (kept?.url === url) return kept.document
  invalidateCache()
  const opened = { url, document: open(url, options) }
  kept = opened
  // Who asks after somebody else has given up wants the document, not their refusal.
  opened.document.catch(() => {
    if (options.signal?.aborted && kept === opened) kept = undefined
  })
  return opened.document
}

/** How many pages the PDF at an address has. */
export async function getNumPages(url: string, options: Options = {}): Promise<number> {
  if (!url) throw new Error('Missing PDF URL')
  const document = await open(url, options)
  const { numPages } = document
  await close(document)
  return Number.isFinite(numPages) ? numPages : 0
}

/** Some phones show nothing on a canvas with more pixels. */
const mostPixels = 16_000_000

const drawings = new WeakMap<HTMLCanvasElement, () => void>()

/**
 * Draws a page, counted from 0, as wide as its canvas is shown and as sharp as the screen. A newer drawing on
 * the same canvas takes its place; the older one then rejects with an `AbortError`.
 */
export async function renderPage(
  document: PdfDocument | null | undefined,
  pageIndex: number,
  canvas: HTMLCanvasElement | null | undefined,
): Promise<void> {
  if (!document || !canvas) return
  drawings.get(canvas)?.()
  let isReplaced = false
  let stop = () => {}
  const replace = () => {
    isReplaced = true
    stop()
  }
  drawings.set(canvas, replace)

  try {
    const page = await document.getPage(
      (Number.isFinite(pageIndex) ? Math.floor(Math.max(0, pageIndex)) : 0) + 1,
    )
    if (isReplaced) throw aborted()
    const shownWidth = canvas.clientWidth || canvas.parentElement?.clientWidth || 800
    const scale = shownWidth / page.getViewport({ scale: 1 }).width
    const shown = page.getViewport({ scale })
    const sharpness = Math.min(
      Math.max(window.devicePixelRatio || 1, 1),
      Math.sqrt(mostPixels / (shown.width * shown.height)),
    )
    const viewport = page.getViewport({ scale: scale * sharpness })
    const context = canvas.getContext('2d')
    if (!context) return
    canvas.width = Math.floor(viewport.width)
    canvas.height = Math.floor(viewport.height)
    canvas.style.width = `${Math.floor(shown.width)}px`
    canvas.style.height = `${Math.floor(shown.height)}px`
    const task = page.render({ canvas, canvasContext: context, viewport })
    stop = () => task.cancel()
    await task.promise
    page.cleanup()
  } catch (failure) {
    throw isReplaced ? aborted() : failure
  } finally {
    if (drawings.get(canvas) === replace) drawings.delete(canvas)
  }
}
