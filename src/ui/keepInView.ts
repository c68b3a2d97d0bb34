/**
 * Scrolls to an element, and again while the page around it is still filling, until the user takes over.
 * Returns the function that ends it.
 */
export const keepInView = (element: Element, onTakenOver?: () => void): (() => void) =>
  keepPlace(() => element.scrollIntoView({ block: 'start' }), onTakenOver)

/** The same for whatever `scroll` leads to. */
export function keepPlace(scroll: () => void, onTakenOver?: () => void): () => void {
  const growth = new ResizeObserver(scroll)
  growth.observe(document.body)
  const done = new AbortController()
  function stop(): void {
    growth.disconnect()
    done.abort()
  }
  function giveUp(): void {
    stop()
    onTakenOver?.()
  }
  for (const name of ['pointerdown', 'keydown', 'wheel'])
    window.addEventListener(name, giveUp, { signal: done.signal })
  return stop
}
