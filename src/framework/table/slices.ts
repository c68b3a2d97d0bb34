import { clock } from '@/ui/clock'

/** Short enough that nobody notices a page that doesn't answer meanwhile. */
const longestSlice = 40

/** Goes through long lists without holding up the page. */
export async function forEachInSlices<Item>(
  items: readonly Item[],
  action: (item: Item, index: number) => void,
): Promise<void> {
  let start = performance.now()
  for (const [index, item] of items.entries()) {
    action(item, index)
    if (index % 64 || performance.now() - start < longestSlice) continue
    await clock.wait(0)
    start = performance.now()
  }
}
