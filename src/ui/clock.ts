/** The one clock behind every timer, so that a test can replace it. */
export interface Clock {
  now(): number
  /** Runs `action` once after `delay` milliseconds; the answer cancels it. */
  after(delay: number, action: () => void): () => void
  every(delay: number, action: () => void): () => void
  wait(delay: number): Promise<void>
}

export const clock: Clock = {
  now: () => Date.now(),
  after(delay, action) {
    const id = setTimeout(action, delay)
    return () => clearTimeout(id)
  },
  every(delay, action) {
    const id = setInterval(action, delay)
    return () => clearInterval(id)
  },
  wait: (delay) => new Promise((resolve) => clock.after(delay, resolve)),
}
