import {
  isLmsAttendanceCheckpointItem,
  isLmsItemGroup,
  isRangedLmsVideoItem,
  lmsItemIdOf,
  LmsVideoItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'

/**
 * What the server makes of a video with attendance checks, its segments and checkpoints, stands right after it
 * in the same list. Authors don't see these parts, so whatever moves or removes the video takes them along.
 */

type Maybe<Value> = Value | null | undefined

/** Any list of a course, with what it belongs to; nested groups have lists too. */
export interface ContentList {
  section: LmsCourseSection
  group: LmsItemGroup | null
  list: LmsContentItem[]
}

export function contentListsOf(course: Maybe<LmsCourse>): ContentList[] {
  const listsIn = (
    list: Maybe<LmsContentItem[]>,
    section: LmsCourseSection,
    group: LmsItemGroup | null,
  ): ContentList[] =>
    Array.isArray(list)
      ? [
          { section, group, list },
          ...list.flatMap((entry) => (isLmsItemGroup(entry) ? listsIn(entry.items, section, entry) : [])),
        ]
      : []
  return (course?.sections ?? []).flatMap((section) =>
    section ? listsIn(section.contentItems, section, null) : [],
  )
}

export function renumberOrders(list: ({ order?: number } | null)[]): void {
  for (const [index, entry] of list.entries()) if (entry && entry.order !== index) entry.order = index
}

/** The list itself stays: pages hold it. */
export function replaceEntries(list: LmsContentItem[], entries: readonly LmsContentItem[]): void {
  list.splice(0, list.length, ...entries)
  renumberOrders(list)
}

/** Of a note that the server keeps of an item that it made: "range:<logical key>:0", "gate:<logical key>:completion". */
export const videoKeyOf = (poolKey: string): string => poolKey.split(':')[1] ?? ''

/** By the id of an item that the server made: the logical key of its video. */
export function compiledItemsOf(course: Maybe<LmsCourse>): Map<string, string> {
  const entries = Object.entries(course?.compiledVideoItemIdPool ?? {})
  return new Map(entries.map(([poolKey, id]) => [String(id).trim(), videoKeyOf(poolKey)]))
}

/** Made by the server: a part of a video, or a checkpoint within one. */
export const isCompiledLeafItem = (course: Maybe<LmsCourse>, item: Maybe<LmsContentItem>): boolean =>
  isRangedLmsVideoItem(item) || compiledItemsOf(course).has(lmsItemIdOf(item) ?? '')

/** An entry that the author sees, with the hidden ones that follow it. */
export interface VisibleEntry {
  entry: LmsContentItem
  hidden: LmsContentItem[]
}

/**
 * In a course without the server's notes its segments are known by their video, and no checkpoint comes before the
 * first of them. Anything else is what the author has put after the video.
 */
function looksMadeOf({ entry, hidden }: VisibleEntry, item: LmsContentItem): boolean {
  const { _class, compiledVideoLogicalKey, videoRef } = entry as LmsVideoItem
  if (_class !== LmsVideoItem || !compiledVideoLogicalKey || isRangedLmsVideoItem(entry)) return false
  return isRangedLmsVideoItem(item)
    ? item.videoRef?._id === videoRef?._id
    : hidden.length > 0 && isLmsAttendanceCheckpointItem(item)
}

/** The list as its author sees it; `leading` are hidden entries before the first visible one. */
export function visibleEntriesOf(course: Maybe<LmsCourse>, list: readonly LmsContentItem[]) {
  const compiled = compiledItemsOf(course)
  const leading: LmsContentItem[] = []
  const entries: VisibleEntry[] = []
  for (const entry of list) {
    const last = entries.at(-1)
    const isMade = compiled.size ? compiled.has(lmsItemIdOf(entry) ?? '') : last && looksMadeOf(last, entry)
    if (!entry || isMade) (last?.hidden ?? leading).push(entry)
    else entries.push({ entry, hidden: [] })
  }
  return { leading, entries }
}

const allOf = ({ leading, entries }: ReturnType<typeof visibleEntriesOf>): LmsContentItem[] => [
  ...leading,
  ...entries.flatMap(({ entry, hidden }) => [entry, ...hidden]),
]

/**
 * Puts an entry, with its hidden parts, into this or another list, so that it becomes the visible one at `index`
 * there. False when it isn't in its list.
 */
export function moveEntry(
  course: LmsCourse,
  entry: LmsContentItem,
  { from, to = from, index }: { from: LmsContentItem[]; to?: LmsContentItem[]; index: number },
): boolean {
  const source = visibleEntriesOf(course, from)
  const position = source.entries.findIndex((one) => one.entry === entry)
  const [moved] = position < 0 ? [] : source.entries.splice(position, 1)
  if (!moved) return false
  const target = to === from ? source : visibleEntriesOf(course, to)
  target.entries.splice(index, 0, moved)
  if (to !== from) replaceEntries(from, allOf(source))
  replaceEntries(to, allOf(target))
  return true
}

/** One place up or down among the visible entries. False when there is no such place. */
export function moveEntryInList(
  course: LmsCourse,
  list: LmsContentItem[],
  entry: LmsContentItem,
  direction: number,
): boolean {
  const { entries } = visibleEntriesOf(course, list)
  const index = entries.findIndex((one) => one.entry === entry) + Math.sign(direction)
  return index >= 0 && index < entries.length && moveEntry(course, entry, { from: list, index })
}
