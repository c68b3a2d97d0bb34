/** Reads something one time a page, when it is first asked for; after a failure the next call tries again. */
export function once<T>(load: () => Promise<T>): () => Promise<T> {
  let running: Promise<T> | undefined
  return () => {
    running ??= load().catch((failure: unknown) => {
      running = undefined
      throw failure
    })
    return running
  }
}
