import { newRecordId } from '@/core/recordId'
import {
  isLmsItemGroup,
  isRangedLmsVideoItem,
  lmsItemIdOf,
  LmsVideoItem,
  type AttendanceCheckpointSpec,
  type LmsCompiledVideo,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'
import { resolveVideoDurationSec } from '../playback/durations'
import {
  copyOf,
  DEFAULT_ATTENDANCE_INTERVAL_SEC,
  duplicateAuthoredVideoItemIdentity,
  fittedCheckpoints,
  videoItemHasAttendanceCheck,
  withNewLogicalKeys,
} from './compiledVideoRules'
import {
  compiledItemsOf,
  compiledPartsIn,
  compiledVideoBlocksOf,
  contentListsOf,
  isCompiledLeafItem,
  isPoolKeyOf,
  renumberOrders,
  replaceEntries,
  visibleEntriesOf,
} from './courseLists'

/**
 * Authors edit the video items in the lists of a course. Its `compiledVideos` keep the same of those with
 * attendance checks for the server; a record there that has lost its item gets a new one.
 */

type Maybe<Value> = Value | null | undefined

export const hasKey = (video: Maybe<{ compiledVideoLogicalKey?: unknown }>, key: unknown) =>
  !!key && String(video?.compiledVideoLogicalKey) === String(key)

const recordOf = (course: Maybe<LmsCourse>, item: LmsVideoItem): LmsCompiledVideo | undefined =>
  course?.compiledVideos?.find((record) => hasKey(record, item.compiledVideoLogicalKey))

/** By the chosen video, else by what the server has made of it, else by what the course keeps of it. */
export function resolveCompiledVideoDurationSec(
  course: Maybe<LmsCourse>,
  item: Maybe<LmsVideoItem>,
  parts: readonly LmsContentItem[] = [],
): number | null {
  if (!item) return null
  const chosen = resolveVideoDurationSec(item.videoRef)
  const record = recordOf(course, item)
  // The rest is about another video when its author has chosen a new one since.
  if (chosen || (record?.videoRef && item.videoRef && record.videoRef._id !== item.videoRef._id))
    return chosen
  const ends = parts.map((part) => (part?._class === LmsVideoItem ? Number(part.segmentEndSec) : 0))
  return Math.max(0, ...ends.filter(Number.isFinite)) || resolveVideoDurationSec(record?.videoRef)
}

/** The author's own choices; those of the record where the item has none. */
export function effectiveGateSpecsOf(
  course: Maybe<LmsCourse>,
  item: LmsVideoItem,
): (AttendanceCheckpointSpec | null)[] {
  const record = recordOf(course, item)
  const lists = [item.attendanceGateSpecs, record?.gateSpecs, record?.attendanceGateSpecs]
  return lists.find((list) => Array.isArray(list) && list.length) ?? []
}

/** One checkpoint for each boundary of the video; without a length they stay as they are. */
export function syncVideoItemAttendanceCheckpointSpecsLength(
  item: Maybe<LmsVideoItem>,
  durationSec?: Maybe<number>,
  course?: Maybe<LmsCourse>,
  parts?: readonly LmsContentItem[],
): void {
  if (!item || !videoItemHasAttendanceCheck(item)) return
  const duration =
    Number(durationSec) > 0 ? durationSec : resolveCompiledVideoDurationSec(course, item, parts)
  const fitted = fittedCheckpoints(item.attendanceGateSpecs, duration, item.attendanceIntervalSec)
  if (fitted !== item.attendanceGateSpecs) item.attendanceGateSpecs = fitted
}

export function ensureCompiledVideosArray(course: LmsCourse): LmsCompiledVideo[] {
  if (!Array.isArray(course.compiledVideos)) course.compiledVideos = []
  return course.compiledVideos
}

const authoredVideoOf = (course: LmsCourse, key: unknown): LmsVideoItem | undefined =>
  contentListsOf(course)
    .flatMap(({ list }) => list)
    .find(
      (item): item is LmsVideoItem =>
        item?._class === LmsVideoItem && hasKey(item, key) && !isCompiledLeafItem(course, item),
    )

/** The fields that a record and its item have in common, with the record's checkpoints. */
const itemFieldsOf = (record: LmsCompiledVideo) => ({
  videoRef: record.videoRef ?? null,
  attendanceIntervalSec: record.attendanceIntervalSec,
  attendanceGateSpecs: copyOf(record.gateSpecs ?? record.attendanceGateSpecs ?? []),
  minViewDurationSec: record.minViewDurationSec,
  skippable: record.skippable === true,
  description: record.description ?? '',
  traineeDirections: record.traineeDirections ?? '',
  ownerId: record.ownerId,
})

/** Where the record says that its video stands. */
function listOf(course: LmsCourse, { sectionId, parentGroupId }: LmsCompiledVideo): LmsContentItem[] | null {
  const section = course.sections?.find((one) => one?.sectionId === sectionId)
  if (!section) return null
  if (!parentGroupId) return (section.contentItems ??= [])
  const group = section.contentItems
    ?.filter(isLmsItemGroup)
    .find((one) => lmsItemIdOf(one) === String(parentGroupId))
  return group ? (group.items ??= []) : null
}

function placeFor(course: LmsCourse, list: LmsContentItem[], { slotOrder, ...record }: LmsCompiledVideo) {
  const compiled = compiledItemsOf(course)
  const firstPart = list.findIndex(
    (item) => compiled.get(lmsItemIdOf(item) ?? '') === record.compiledVideoLogicalKey,
  )
  if (firstPart >= 0) return firstPart
  const order = Math.max(Number(slotOrder) || 0, 0)
  const index = list.findIndex((item) => Number(item?.order) >= order)
  if (index < 0) return list.length
  // Not between another video and its parts.
  const around = compiledVideoBlocksOf(course, list).find(
    ({ startIndex, endIndex }) => startIndex < index && index < endIndex,
  )
  return around?.endIndex ?? index
}

/**
 * Gives every record of a video an item in the lists. An item that is there holds what its author wants, so it
 * stays as it is.
 */
export function restoreCompiledVideosAsVideoItemsForAuthoring(course: Maybe<LmsCourse>): void {
  if (!course) return
  for (const record of ensureCompiledVideosArray(course)) {
    if (!videoItemHasAttendanceCheck(record)) continue
    const key = (record.compiledVideoLogicalKey ||= newRecordId())
    const item = authoredVideoOf(course, key)
    if (item) {
      const specs = effectiveGateSpecsOf(course, item)
      if (specs.length && !item.attendanceGateSpecs?.length && videoItemHasAttendanceCheck(item))
        item.attendanceGateSpecs = copyOf(specs)
      continue
    }
    const list = listOf(course, record)
    if (!list) continue
    list.splice(placeFor(course, list, record), 0, {
      _class: LmsVideoItem,
      id: key,
      _id: key,
      compiledVideoLogicalKey: key,
      ...itemFieldsOf(record),
    })
    renumberOrders(list)
  }
}

export function createCompiledVideo(
  course: LmsCourse,
  section: LmsCourseSection,
  group: LmsItemGroup | null,
  slotOrder?: unknown,
): LmsCompiledVideo {
  const records = ensureCompiledVideosArray(course)
  records.push({
    compiledVideoLogicalKey: newRecordId(),
    sectionId: section.sectionId,
    parentGroupId: lmsItemIdOf(group),
    slotOrder: Number.isFinite(slotOrder) ? Number(slotOrder) : 0,
    videoRef: null,
    attendanceIntervalSec: DEFAULT_ATTENDANCE_INTERVAL_SEC,
    gateSpecs: [],
    skippable: false,
    description: '',
    traineeDirections: '',
    ownerId: course.ownerId as string | undefined,
  })
  return records.at(-1)!
}

export function duplicateCompiledVideo(
  course: Maybe<LmsCourse>,
  record: Maybe<LmsCompiledVideo>,
): LmsCompiledVideo | null {
  if (!course || !record) return null
  const records = ensureCompiledVideosArray(course)
  records.push({
    ...copyOf(record),
    compiledVideoLogicalKey: newRecordId(),
    slotOrder: (Number(record.slotOrder) || 0) + 1,
    gateSpecs: withNewLogicalKeys(record.gateSpecs),
  })
  return records.at(-1)!
}

/** For an editor of the record itself: its video item gets the same values, and so does what is played. */
export function writeCompiledVideoToItem(course: LmsCourse, record: LmsCompiledVideo): void {
  const item = authoredVideoOf(course, record.compiledVideoLogicalKey)
  if (item) Object.assign(item, itemFieldsOf(record))
}

/**
 * Drops what the course and the server keep of a video with attendance checks; a video item stays, as a whole.
 * Parts without a note of the server may be an author's own, so they stay too, and come into sight.
 */
export function removeCompiledVideoByLogicalKey(course: Maybe<LmsCourse>, logicalKey: unknown): void {
  if (!course || !logicalKey) return
  const key = String(logicalKey)
  const compiled = compiledItemsOf(course)
  for (const { list } of contentListsOf(course)) {
    const rest = list.filter((item) => compiled.get(lmsItemIdOf(item) ?? '') !== key)
    if (rest.length < list.length) replaceEntries(list, rest)
  }
  course.compiledVideos = ensureCompiledVideosArray(course).filter((record) => !hasKey(record, key))
  const pool = course.compiledVideoItemIdPool ?? {}
  for (const poolKey of Object.keys(pool)) if (isPoolKeyOf(poolKey, key)) delete pool[poolKey]
}

/**
 * What the server has made of a video goes as soon as its author wants no attendance checks or another video: until
 * the course is saved, it would count in the time that the course takes.
 */
export function dropOutdatedParts(course: LmsCourse, list: LmsContentItem[], item: LmsContentItem): void {
  if (item._class !== LmsVideoItem || isCompiledLeafItem(course, item)) return
  const parts = visibleEntriesOf(course, list).entries.find(({ entry }) => entry === item)?.hidden ?? []
  const isOfAnother = (part: LmsContentItem) =>
    isRangedLmsVideoItem(part) && !!part.videoRef && part.videoRef._id !== item.videoRef?._id
  if (!videoItemHasAttendanceCheck(item) || parts.some(isOfAnother))
    removeCompiledVideoByLogicalKey(course, item.compiledVideoLogicalKey)
}

/** The video goes altogether. */
export function removeCompiledVideoFromCourse(course: LmsCourse, record: LmsCompiledVideo): void {
  const item = authoredVideoOf(course, record.compiledVideoLogicalKey)
  const lists = contentListsOf(course).map(({ list }) => list)
  const list = item && lists.find((one) => one.includes(item))
  if (list) removeEntry(course, list, item)
  else removeCompiledVideoByLogicalKey(course, record.compiledVideoLogicalKey)
}

function forgetVideosIn(course: LmsCourse, entries: readonly Maybe<LmsContentItem>[]): void {
  for (const entry of entries) {
    if (isLmsItemGroup(entry)) forgetVideosIn(course, entry.items ?? [])
    else if (entry?._class === LmsVideoItem)
      removeCompiledVideoByLogicalKey(course, entry.compiledVideoLogicalKey)
  }
}

/** Takes an item or group out of its list, with all that the server has made of the videos in it. */
export function removeEntry(course: LmsCourse, list: LmsContentItem[], entry: LmsContentItem): void {
  if (!list.includes(entry)) return
  forgetVideosIn(course, [entry])
  replaceEntries(
    list,
    list.filter((one) => one !== entry),
  )
}

export function removeSection(course: LmsCourse, section: LmsCourseSection): void {
  forgetVideosIn(course, [...(section.contentItems ?? [])])
  course.sections = course.sections?.filter((one) => one !== section) ?? []
  renumberOrders(course.sections)
}

/** A copy that is stored, played and compiled on its own: without what the server has made of the original. */
export function copyOfEntry<Entry extends LmsContentItem>(course: LmsCourse, entry: Entry): Entry {
  const id = newRecordId()
  const copy: LmsContentItem = { ...copyOf(entry), id, _id: id }
  if (isLmsItemGroup(copy)) copy.items = copiesOf(course, (entry as LmsItemGroup).items)
  else if (copy._class === LmsVideoItem && videoItemHasAttendanceCheck(copy))
    duplicateAuthoredVideoItemIdentity(copy)
  else if (copy._class === LmsVideoItem) delete copy.compiledVideoLogicalKey
  return copy as Entry
}

function copiesOf(course: LmsCourse, list: Maybe<LmsContentItem[]>): LmsContentItem[] {
  const entries = list ?? []
  const compiled = compiledItemsOf(course)
  const parts = compiledPartsIn(course, entries)
  return entries
    .filter((entry) => entry && !parts.has(entry) && !compiled.has(lmsItemIdOf(entry) ?? ''))
    .map((entry, order) => ({ ...copyOfEntry(course, entry), order }))
}

export const copyOfSection = (course: LmsCourse, section: LmsCourseSection): LmsCourseSection => ({
  ...copyOf(section),
  sectionId: newRecordId(),
  contentItems: copiesOf(course, section.contentItems),
})
