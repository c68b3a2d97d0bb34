/*
 * Turns the drawing into a JPEG, PNG, SVG or JSON text, and all but a bare `printCanvas` also hand
 * it to `saveFile`. The three picture kinds go through `exportWithHiddenPoints`, which alters the
 * live canvas for one render and then puts it back; the JSON comes straight from the engine.
 * `download` passes its content on, so a caller gets undefined when nothing could be made.
 */
import { saveFile } from '@/ui/files/saveFile'
import type { DrawingCanvasWrapper } from './DrawingCanvasWrapper'
import type { Paper } from './Paper'

/** Pictures of a drawing show neither its connection points nor what is selected or only begun. */
function exportWithHiddenPoints<Result>(
  engine: DrawingCanvasWrapper,
  render: (canvas: Paper) => Result,
): Result | undefined {
  const { canvas } = engine
  if (!canvas) return undefined
  engine.clearPendingOperations()
  // Points that are hidden already stay out of the list, or the last step would make them visible.
  const points = engine.connectionPoints.filter(({ canvasObject }) => canvasObject.visible)
  for (const point of points) point.set({ visible: false })
  const { backgroundColor } = canvas
  try {
    // `render` has to be synchronous: a promise would be handed back at once, and the points would
    // return before it had drawn.
    return render(canvas)
  } catch (failure) {
    console.error(failure)
    return undefined
  } finally {
    canvas.backgroundColor = backgroundColor
    for (const point of points) point.set({ visible: true })
    canvas.requestRenderAll()
  }
}

function fileOf(dataUrl: string, name: string): File {
  // For `data:image/jpeg;base64,AAAA` the head ends before the comma, and its characters from 5 up
  // to the semicolon at 15 give the type `image/jpeg`.
  const [head = '', data = ''] = dataUrl.split(',')
  const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0))
  return new File([bytes], name, { type: head.slice('data:'.length, head.indexOf(';')) })
}

function download<Content extends string>(
  content: Content | undefined,
  toFile: (content: Content) => File,
): Content | undefined {
  if (content) saveFile(toFile(content))
  return content
}

/** The drawing on white as a JPEG, as a data URL; at `multiplier` 1 it has 300 dots an inch. */
export const printCanvas = (engine: DrawingCanvasWrapper, multiplier = 1, quality = 1): string | undefined =>
  exportWithHiddenPoints(engine, (canvas) => {
    // JPEG has no transparency, so a drawing without a background needs a colour here.
    if (!canvas.backgroundColor || canvas.backgroundColor === 'transparent')
      canvas.backgroundColor = '#ffffff'
    return canvas.toDataURL({ format: 'jpeg', multiplier, quality })
  })

export const exportJPEG = (engine: DrawingCanvasWrapper) =>
  download(printCanvas(engine, 2, 0.9), (picture) => fileOf(picture, 'drawing.jpg'))

/** @public The toolbar offers the JPEG alone; PNG, SVG and JSON are for other programs. */
export function exportPNG(engine: DrawingCanvasWrapper): string | undefined {
  const picture = exportWithHiddenPoints(engine, (canvas) => {
    if (!engine.options.papper.export.includeBackground) canvas.backgroundColor = ''
    return canvas.toDataURL({ format: 'png', multiplier: 2 })
  })
  // `download` calls this only for content that isn't empty, so `picture` is defined by then.
  return download(picture, () => fileOf(picture!, 'drawing.png'))
}

export function exportSVG(engine: DrawingCanvasWrapper): string | undefined {
  const drawing = exportWithHiddenPoints(engine, (canvas) => {
    const { width, height } = canvas
    return canvas.toSVG({
      viewBox: { x: 0, y: 0, width, height },
      encoding: 'UTF-8',
      width: String(width),
      height: String(height),
    })
  })
  return download(drawing, (text) => new File([text], 'drawing.svg', { type: 'image/svg+xml' }))
}

/** @public See `exportPNG`. */
export const exportJSON = (engine: DrawingCanvasWrapper) =>
  download(engine.exportToJSON(), (text) => new File([text], 'drawing.json', { type: 'application/json' }))
