/**
 * Runs `work` when the next frame is on the screen, so that a tap is answered before its consequences are
 * worked out. Whatever the user does before that still finds the work done.
 *
 * @example <input type="radio" @change="afterPaint(() => setValue(answer, name))" />
 */
export function afterPaint(work: () => void): void {
  const waiting = new AbortController()
  const { signal } = waiting
  function run(): void {
    if (signal.aborted) return
    waiting.abort()
    work()
  }
  // A hidden page paints no frames.
  for (const type of ['pointerdown', 'click', 'keydown', 'visibilitychange', 'pagehide'])
    window.addEventListener(type, run, { capture: true, signal })
  requestAnimationFrame(() => setTimeout(run))
}
