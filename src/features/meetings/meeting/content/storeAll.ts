import type { ContentItem } from './contentItem'

/** Stores each of them, whatever becomes of the others; answers with the names of those that failed. */
export async function storeAll<Kind extends ContentItem>(
  items: readonly Kind[],
  store: (item: Kind) => Promise<Kind>,
  show: (saved: Kind) => void,
): Promise<string[]> {
  const answers = await Promise.allSettled(items.map(store))
  return answers.flatMap((answer, index) => {
    if (answer.status === 'rejected') return [items[index]!.name ?? '']
    show(answer.value)
    return []
  })
}
