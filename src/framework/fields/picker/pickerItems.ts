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

export interface PickerItem<Entry = unknown> extends Omit<Described, 'apart'> {
  entry: Entry
}
/** A chosen entry, or a name that is still looked for. */
export type ChosenItem<Entry = unknown> = PickerItem<Entry> | Omit<PickerItem, 'entry'>
export interface GroupHeading {
  key: string
  heading: string
}

export type Describe<Entry> = (entry: Entry) => Described

export const itemOf = <Entry>(entry: Entry, describe: Describe<Entry>): PickerItem<Entry> => ({
  ...describe(entry),
  entry,
})

const separator = ' · '

/** Each part once: a host may show some of what tells entries apart anyway. */
export const joinDetails = (parts: readonly (string | false | undefined)[]): string | undefined =>
  [...new Set(parts.flatMap((part) => (part ? part.split(separator) : [])))].join(separator) || undefined

/** The entries of a list in its order; those of the same title say what tells them apart. */
export function itemsFor<Entry>(entries: readonly Entry[], describe: Describe<Entry>): PickerItem<Entry>[] {
  const described = entries.map((entry) => ({ ...describe(entry), entry }))
  const counts = new Map<string, number>()
  for (const { title } of described) counts.set(title, (counts.get(title) ?? 0) + 1)
  return described.map((one) =>
    counts.get(one.title) === 1 || !one.apart
      ? one
      : { ...one, subtitle: joinDetails([one.subtitle, ...one.apart()]) },
  )
}

const folded = new WeakMap<object, string>()

function foldedTextOf(item: PickerItem): string {
  const known = folded.get(item)
  if (known !== undefined) return known
  const text = fold(`${item.title}\n${item.subtitle ?? ''}`)
  folded.set(item, text)
  return text
}

type Places = [number, number][]
export type Finder = (item: PickerItem) => boolean | Places

/** Tells where the words of a search stand in an item; false when one of them doesn't. */
export function finderFor(search: string): Finder {
  const words = fold(search).split(/\s+/).filter(Boolean)
  return (item) => {
    const text = foldedTextOf(item)
    const places: Places = []
    for (const word of words) {
      const start = text.indexOf(word)
      if (start < 0) return false
      if (start < item.title.length) places.push([start, start + word.length])
    }
    return places.length ? places.toSorted(([one], [other]) => one - other) : true
  }
}

/** The beginning of a title comes before that of a word, and this before the middle of one. */
function rankOf({ title }: PickerItem, places: boolean | Places): number {
  if (!Array.isArray(places)) return 2
  if (places[0]![0] === 0) return 0
  return places.some(([start]) => /[^\p{L}\p{M}\p{N}]/u.test(title[start - 1]!)) ? 1 : 2
}

export type PickerLine<Entry> = PickerItem<Entry> | GroupHeading

/**
 * What a list shows for a typed text: the best matches first, in groups that keep the order of their first
 * entries. What a server has found for the text stays: it may know a record by more than is shown of it.
 */
export function linesFor<Entry>(
  items: readonly PickerItem<Entry>[],
  text: string,
  isFound = false,
): PickerLine<Entry>[] {
  const find = finderFor(text)
  const groups = new Map<string, { item: PickerItem<Entry>; rank: number }[]>()
  for (const item of items) {
    const places = find(item)
    if (!places && !isFound) continue
    const { group = '' } = item
    const found = { item, rank: rankOf(item, places) }
    if (!groups.get(group)?.push(found)) groups.set(group, [found])
  }
  return [...groups].flatMap(([group, found]) => {
    const lines = found.toSorted((one, other) => one.rank - other.rank).map(({ item }) => item)
    return group ? [{ key: `group ${group}`, heading: group }, ...lines] : lines
  })
}

/** The one that a text stands for: the only match, or the only one of that name. Accents count where several differ by them. */
export function meantBy<Entry>(
  text: string,
  matches: readonly PickerItem<Entry>[],
): PickerItem<Entry> | undefined {
  const name = fold(text.trim())
  const named = matches.length === 1 ? matches : matches.filter(({ title }) => fold(title) === name)
  const exact = named.filter(({ title }) => title === text.trim())
  const [meant, ...others] = exact.length ? exact : named
  return others.length ? undefined : meant
}

/** A title in parts, of which every second one was searched for. */
export function markedParts(item: PickerItem, text: string): string[] {
  const places = finderFor(text)(item)
  const parts: string[] = []
  let shown = 0
  for (const [start, end] of Array.isArray(places) ? places : []) {
    if (end <= shown) continue
    parts.push(item.title.slice(shown, Math.max(shown, start)), item.title.slice(Math.max(shown, start), end))
    shown = end
  }
  return [...parts, item.title.slice(shown)]
}
