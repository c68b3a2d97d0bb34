import { clock } from '@/ui/clock'

/** Milliseconds in which nobody minds a page that doesn't answer. */
const longestSlice = 80

/** For long work: to be awaited now and then, so that the page can answer meanwhile. */
export function pauses(): () => Promise<void> {
  let start = performance.now()
  return async () => {
    if (performance.now() - start < longestSlice) return
    await clock.wait(0)
    start = performance.now()
  }
}

/** A list made item by item without holding up the page. */
export async function mapInSlices<Item, Result>(
  items: Iterable<Item>,
  make: (item: Item) => Result,
): Promise<Result[]> {
  const pause = pauses()
  const made: Result[] = []
  for (const item of items) if (made.push(make(item)) % 64 === 0) await pause()
  return made
}

/** Merges ever longer runs, each by a sort that takes little time. */
export async function sortInSlices<Item>(
  items: readonly Item[],
  compare: (one: Item, other: Item) => number,
): Promise<Item[]> {
  const pause = pauses()
  let sorted = [...items]
  let length = 1000
  do {
    length *= 2
    const runs: Item[][] = []
    for (let start = 0; start < items.length; start += length) {
      runs.push(sorted.slice(start, start + length).toSorted(compare))
      await pause()
    }
    sorted = runs.flat()
  } while (length < items.length)
  return sorted
}
