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

/** From a video to the last of its parts. */
export interface CompiledVideoBlock {
  startIndex: number
  /** Of the entry after it. */
  endIndex: number
  logicalKey: string
}

/** A whole video that is, or until a moment ago was, one with attendance checks. */
function keyOfVideo(item: Maybe<LmsContentItem>): string | null {
  if (item?._class !== LmsVideoItem) return null
  const { compiledVideoLogicalKey: key } = item
  return key && !isRangedLmsVideoItem(item) ? String(key) : null
}

export function compiledVideoBlocksOf(
  course: Maybe<LmsCourse>,
  list: readonly Maybe<LmsContentItem>[],
): CompiledVideoBlock[] {
  const compiled = compiledItemsOf(course)
  const blocks: CompiledVideoBlock[] = []
  for (let startIndex = 0; startIndex < list.length; startIndex++) {
    const logicalKey = keyOfVideo(list[startIndex])
    if (!logicalKey) continue
    const videoId = (list[startIndex] as LmsVideoItem).videoRef?._id
    const isPart = (index: number) => {
      const item = list[index]
      if (!item || keyOfVideo(item)) return false
      const owner = compiled.get(lmsItemIdOf(item) ?? '')
      if (compiled.size) return owner === logicalKey
      // Courses without the server's notes: its segments are of the same video, and no checkpoint comes before the
      // first of them. Anything else is what the author has put after the video.
      if (isRangedLmsVideoItem(item)) return item.videoRef?._id === videoId
      return index > startIndex + 1 && isLmsAttendanceCheckpointItem(item)
    }
    let endIndex = startIndex + 1
    while (endIndex < list.length && isPart(endIndex)) endIndex++
    blocks.push({ startIndex, endIndex, logicalKey })
    startIndex = endIndex - 1
  }
  return blocks
}

/** An entry that the author sees, with the hidden ones that follow it. */
export interface VisibleEntry {
  entry: LmsContentItem
  hidden: LmsContentItem[]
}

/**
 * The list as its author sees it; `leading` are hidden entries before the first visible one. A part of a video that
 * no whole video and no note of the server accounts for is an entry like any other.
 */
export function visibleEntriesOf(course: Maybe<LmsCourse>, list: readonly LmsContentItem[]) {
  const parts = new Set(
    compiledVideoBlocksOf(course, list).flatMap(({ startIndex, endIndex }) =>
      list.slice(startIndex + 1, endIndex),
    ),
  )
  const compiled = compiledItemsOf(course)
  const leading: LmsContentItem[] = []
  const entries: VisibleEntry[] = []
  for (const entry of list) {
    if (!entry || parts.has(entry) || compiled.has(lmsItemIdOf(entry) ?? ''))
      (entries.at(-1)?.hidden ?? leading).push(entry)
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
