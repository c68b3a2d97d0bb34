import { fold } from '@/ui/fold'

/** How an entry stands in a list. */
export interface Described {
  key: string
  title: string
  /** Searched too. */
  subtitle?: string
  /** Further details, for when another entry has the same title. */
  apart?: () => string[]
  /** The heading it stands under. */
  group?: string
  icon?: string
}

export interface PickerItem<Entry = unknown> {
  type: 'item'
  value: string
  title: string
  props: { subtitle?: string; prependIcon?: string }
  entry: Entry
}
export interface GroupHeading {
  type: 'subheader'
  value: string
  title: string
}

export type Describe<Entry> = (entry: Entry) => Described

const toItem = <Entry>({ key, title, subtitle, icon }: Described, entry: Entry): PickerItem<Entry> => ({
  type: 'item',
  value: key,
  title,
  props: { subtitle, prependIcon: icon },
  entry,
})

export const itemOf = <Entry>(entry: Entry, describe: Describe<Entry>): PickerItem<Entry> =>
  toItem(describe(entry), entry)

const separator = ' · '

/** Each part once: a host may show some of what tells entries apart anyway. */
export const joinDetails = (parts: readonly (string | false | undefined)[]): string | undefined =>
  [...new Set(parts.flatMap((part) => (part ? part.split(separator) : [])))].join(separator) || undefined

/** The entries of a list in its order; those of the same title say what tells them apart. */
export function itemsFor<Entry>(entries: readonly Entry[], describe: Describe<Entry>): PickerItem<Entry>[] {
  const described = entries.map(describe)
  const counts = new Map<string, number>()
  for (const { title } of described) counts.set(title, (counts.get(title) ?? 0) + 1)
  return described.map((one, index) => {
    const isAlone = counts.get(one.title) === 1 || !one.apart
    const subtitle = isAlone ? one.subtitle : joinDetails([one.subtitle, ...one.apart!()])
    return toItem({ ...one, subtitle }, entries[index]!)
  })
}

/** The entries as the list shows them: groups in the order of their first entries. */
export function itemsOf<Entry>(
  entries: readonly Entry[],
  describe: Describe<Entry>,
): (PickerItem<Entry> | GroupHeading)[] {
  const groups = new Map<string, PickerItem<Entry>[]>()
  for (const item of itemsFor(entries, describe)) {
    const { group = '' } = describe(item.entry)
    const items = groups.get(group) ?? []
    if (!items.length) groups.set(group, items)
    items.push(item)
  }
  return [...groups].flatMap(([group, items]) =>
    group ? [{ type: 'subheader', value: `group ${group}`, title: group }, ...items] : items,
  )
}

const folded = new WeakMap<object, string>()

function foldedTextOf(item: PickerItem): string {
  const known = folded.get(item)
  if (known !== undefined) return known
  const text = fold(`${item.title}\n${item.props.subtitle ?? ''}`)
  folded.set(item, text)
  return text
}

export type Finder = (item: PickerItem) => boolean | [number, number][]

/** Tells where the words of a search stand in an item; false when one of them doesn't. */
export function finderFor(search: string): Finder {
  const words = fold(search).split(/\s+/).filter(Boolean)
  return (item) => {
    const text = foldedTextOf(item)
    const places: [number, number][] = []
    for (const word of words) {
      const start = text.indexOf(word)
      if (start < 0) return false
      if (start < item.title.length) places.push([start, start + word.length])
    }
    return places.length ? places.toSorted(([one], [other]) => one - other) : true
  }
}
