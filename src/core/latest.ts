/**
 * For answers that may arrive in another order than they were asked for: only that of the newest call
 * counts. An older call that is still running gives undefined, also when it fails.
 */
export function latest<Args extends unknown[], Answer>(
  load: (...args: Args) => Promise<Answer>,
): (...args: Args) => Promise<Answer | undefined> {
  let newest = 0
  return async (...args) => {
    const call = ++newest
    try {
      const answer = await load(...args)
      return call === newest ? answer : undefined
    } catch (failure) {
      if (call === newest) throw failure
      return undefined
    }
  }
}
