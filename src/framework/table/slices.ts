import { clock } from '@/ui/clock'

/** Milliseconds in which nobody minds a page that doesn't answer. */
const longestSlice = 80

/** Goes through long lists without holding up the page. */
export async function forEachInSlices<Item>(
  items: readonly Item[],
  action: (item: Item) => void,
): Promise<void> {
  let start = performance.now()
  for (let index = 0; index < items.length; index++) {
    action(items[index]!)
    if (index % 64 || performance.now() - start < longestSlice) continue
    await clock.wait(0)
    start = performance.now()
  }
}
