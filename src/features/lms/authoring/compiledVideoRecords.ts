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
} from '../course/lmsItemModel'
import { resolveVideoDurationSec } from '../playback/durations'
import { copyOf, fittedCheckpoints, videoItemHasAttendanceCheck } from './compiledVideoRules'
import {
  compiledItemsOf,
  contentListsOf,
  isCompiledLeafItem,
  renumberOrders,
  replaceEntries,
  videoKeyOf,
  visibleEntriesOf,
} from './courseLists'

/**
 * Authors edit the video items in the lists of a course. Its `compiledVideos` keep the same of those with
 * attendance checks for the server; a record there that has lost its item gets a new one.
 */

type Maybe<Value> = Value | null | undefined

const hasKey = (video: Maybe<{ compiledVideoLogicalKey?: unknown }>, key: unknown) =>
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
  const stored = recordOf(course, item)?.videoRef
  const isNewlyChosen = !!stored && !!item.videoRef && stored._id !== item.videoRef._id
  // What follows is still about the video before.
  if (chosen || isNewlyChosen) return chosen
  const ends = parts.map((part) => (part?._class === LmsVideoItem ? Number(part.segmentEndSec) : 0))
  return Math.max(0, ...ends.filter(Number.isFinite)) || resolveVideoDurationSec(stored)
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

export const authoredVideoOf = (course: LmsCourse, key: unknown): LmsVideoItem | undefined =>
  contentListsOf(course)
    .flatMap(({ list }) => list)
    .find(
      (item): item is LmsVideoItem =>
        item?._class === LmsVideoItem && hasKey(item, key) && !isCompiledLeafItem(course, item),
    )

/** The fields that a record and its item have in common, with the record's checkpoints. */
export const itemFieldsOf = (record: LmsCompiledVideo) => ({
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

/** Before its parts, else where the record says, but not between another video and its parts. */
function placeFor(course: LmsCourse, list: LmsContentItem[], record: LmsCompiledVideo): number {
  const compiled = compiledItemsOf(course)
  const firstPart = list.findIndex(
    (item) => compiled.get(lmsItemIdOf(item) ?? '') === record.compiledVideoLogicalKey,
  )
  if (firstPart >= 0) return firstPart
  const order = Math.max(Number(record.slotOrder) || 0, 0)
  const next = visibleEntriesOf(course, list).entries.find(({ entry }) => Number(entry.order) >= order)
  return next ? list.indexOf(next.entry) : list.length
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
  for (const poolKey of Object.keys(pool)) if (videoKeyOf(poolKey) === key) delete pool[poolKey]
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
