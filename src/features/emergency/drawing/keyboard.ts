import type { DrawingCanvasWrapper } from './DrawingCanvasWrapper'

const typing = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])'

/** True when a key is meant for the drawing: nothing else on the page has the focus, and no dialog is above it. */
function isForDrawing({ canvas }: DrawingCanvasWrapper): boolean {
  const focused = document.activeElement
  if (!canvas || !focused || focused.matches(typing)) return false
  const dialog = [...document.querySelectorAll('.v-dialog.v-overlay--active')].at(-1)
  if (dialog && !dialog.contains(canvas.upperCanvasEl)) return false
  return focused === document.body || canvas.upperCanvasEl.contains(focused)
}

/** Listens on the whole page; the answer ends it. */
export function listenToKeys(engine: DrawingCanvasWrapper): () => void {
  const shortcuts: Record<string, () => void> = {
    delete: () => engine.deleteSelected(),
    backspace: () => engine.deleteSelected(),
    escape: () => engine.escape(),
    ' ': () => engine.startSpacePanning(),
    'ctrl +': () => engine.zoomIn(),
    'ctrl =': () => engine.zoomIn(),
    'ctrl -': () => engine.zoomOut(),
    'ctrl _': () => engine.zoomOut(),
    'ctrl 0': () => engine.zoomToFit(),
    'ctrl a': () => engine.selectAll(),
    // There is nothing to undo, and the browser must not undo elsewhere.
    'ctrl z': () => {},
    'ctrl y': () => {},
  }

  function onKeyDown(event: KeyboardEvent): void {
    const run = shortcuts[(event.ctrlKey || event.metaKey ? 'ctrl ' : '') + event.key.toLowerCase()]
    if (!run || !isForDrawing(engine)) return
    event.preventDefault()
    run()
  }

  function onKeyUp(event: KeyboardEvent): void {
    if (event.key !== ' ' || !engine.isSpacePanning) return
    event.preventDefault()
    engine.endSpacePanning()
  }

  document.addEventListener('keydown', onKeyDown)
  document.addEventListener('keyup', onKeyUp)
  return () => {
    document.removeEventListener('keydown', onKeyDown)
    document.removeEventListener('keyup', onKeyUp)
  }
}
