/*
 * Settles a course in place, ready to be stored. Entries go first, groups with all that they hold,
 * then the records of compiled videos are brought in line with the video items, and sections come
 * last. What the author has typed is read from the working state and turned into stored values on
 * the way. That order matters: the records take over ids and places that the entries get in the
 * first pass.
 */
import { newRecordId } from '@/core/recordId'
import {
  isLmsItemGroup,
  LmsPdfRangeItem,
  lmsItemIdOf,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  UserDataCompareUserAttendenceCheckpointCourseItem,
  type LmsCompiledVideo,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { resolvePdfDocumentPageCount } from '../pdf/pageCounts'
import {
  clearFullVideoSegmentBounds,
  requiredDurationPartsToMs,
  settleMinViewDuration,
} from '../playback/durations'
import { ensureCompiledVideosArray, removeCompiledVideoByLogicalKey } from './compiledVideoRecords'
import { refreshAllAuthoringRowsInCourse } from './compiledVideoRows'
import {
  copyOf,
  syncCompiledVideoCheckpointSpecsLength,
  videoItemHasAttendanceCheck,
} from './compiledVideoRules'
import { contentListsOf, isCompiledLeafItem, renumberOrders, type ContentList } from './courseLists'
import { allPdfPages, parsePdfPageSelection } from './pdfPageSelection'

/**
 * Declaration merging adds these fields to the shared interface for the type checker alone;
 * nothing of it exists at run time.
 */
declare module '../course/workingState' {
  interface LmsWorkingState {
    /** Of a course: what its author has typed for `requiredTotalActiveDurationMs`. */
    requiredTotalActiveDurationHours?: number | null
    requiredTotalActiveDurationMinutes?: number | null
  }
}

type Maybe<Value> = Value | null | undefined

/**
 * Brings a course into the form in which it is stored, right before it is sent. It works on the record that the
 * editors hold, since what they know beside it belongs to that very object.
 */
export function prepareEmbeddedCourseForPersistence(course: Maybe<LmsCourse>): void {
  if (!course) return
  settleRequiredDuration(course)
  // Empty places are skipped here but stay in `course.sections`, since `filter` makes a new array.
  const sections = (course.sections ?? []).filter((section) => !!section)
  renumberOrders(sections)
  for (const section of sections) {
    section.contentItems ??= []
    settleEntries(section.contentItems)
  }
  // Needs the entries settled: `recordOf` reads the order of an item and the id of its group,
  // which may both be new.
  prepareCompiledVideosForPersistence(course)
  for (const section of sections) settleSection(section)
}

function settleRequiredDuration(course: LmsCourse): void {
  const state = workingStateOf(course)
  const typed = requiredDurationPartsToMs(
    state.requiredTotalActiveDurationHours,
    state.requiredTotalActiveDurationMinutes,
  )
  // A stored 5400000.7 becomes 5400000; zero, negative, missing and unreadable values end as null.
  // Typed parts win over all of these.
  const stored = Math.trunc(Number(course.requiredTotalActiveDurationMs))
  course.requiredTotalActiveDurationMs = typed ?? (stored > 0 && Number.isFinite(stored) ? stored : null)
  // Once taken over, the typed parts go, so that another run starts from the stored milliseconds.
  delete state.requiredTotalActiveDurationHours
  delete state.requiredTotalActiveDurationMinutes
}

function settleEntries(entries: LmsContentItem[]): void {
  renumberOrders(entries)
  for (const entry of entries) {
    if (!entry) continue
    dropWorkingFields(entry)
    settleIds(entry)
    // A minimum of 0 or null isn't settled. Groups call this function again for their own items,
    // with orders counted within the group.
    if (entry._class === LmsPdfRangeItem) settlePdfPages(entry)
    else if (entry._class === LmsVideoItem && entry.minViewDurationSec) settleMinViewDuration(entry)
    else if (isLmsItemGroup(entry)) settleEntries((entry.items ??= []))
    if (isLmsItemGroup(entry) || isTimedByItsAnswer(entry)) entry.minViewDurationSec = null
  }
}

/** Older clients kept their working state in the records themselves. */
function dropWorkingFields(record: object): void {
  for (const name of Object.keys(record))
    if (name.startsWith('_') && name !== '_id' && name !== '_class') Reflect.deleteProperty(record, name)
}

/**
 * Checkpoints that only want a click aren't among these and keep their minimum.
 */
const isTimedByItsAnswer = ({ _class }: LmsContentItem) =>
  _class === UserDataCompareUserAttendenceCheckpointCourseItem ||
  _class === QuizUserAttendanceCheckpointCourseItem

const textOf = (id: unknown) => (typeof id === 'string' ? id.trim() : '')

/**
 * An item with `_id: 'x'` alone gets `id: 'x'` too, and one with neither gets a new id for both.
 * If both have text, neither changes.
 */
function settleIds(item: LmsContentItem): void {
  if (textOf(item.id) && textOf(item._id)) return
  const id = textOf(item.id) || textOf(item._id) || newRecordId()
  if (!textOf(item.id)) item.id = id
  if (!textOf(item._id)) item._id = id
}

/** What the author has typed becomes the stored pages; where it says none, the stored ones stay. */
function settlePdfPages(item: LmsPdfRangeItem): void {
  const { pdfSelectionMode: mode, pdfPageIndicesText, pdfPageRangesText } = workingStateOf(item)
  const pageCount = resolvePdfDocumentPageCount(item.pdfResourceRef, item.pdfDocumentPageCount)
  if (mode === 'full') item.pdfPageIndices = allPdfPages(pageCount)
  else if (mode) {
    const text = mode === 'ranges' ? pdfPageRangesText : pdfPageIndicesText
    const selection = parsePdfPageSelection(text, mode, pageCount)
    // Text that can't be read as pages leaves the stored ones as they were.
    if (selection.valid) item.pdfPageIndices = selection.values
  }
  item.pdfPageIndices ??= [0]
  // Without a chosen PDF there is nothing to count; with one, a count that can't be resolved
  // doesn't erase the known one.
  item.pdfDocumentPageCount = item.pdfResourceRef?._id ? (pageCount ?? item.pdfDocumentPageCount) : null
}

function settleSection(section: LmsCourseSection): void {
  dropWorkingFields(section)
  section.minViewDurationSecOverride = null
  const { contributingSpecRef: spec } = section
  // A field that was never there stays absent, whereas null or a reference without an id is stored
  // as null.
  if (spec === undefined) return
  const type = spec?.type || (spec as Maybe<{ _class?: string }>)?._class
  // Only these fields of the reference are kept: `{ _id: '7', _class: 'X', code: 1 }` becomes `{
  // _id: '7', name: '', type: 'X' }`.
  section.contributingSpecRef = spec?._id
    ? { _id: spec._id, name: spec.name ?? '', ...(type ? { type } : {}) }
    : null
}

/** Leaves a record for the videos with attendance checks only, each as its author wants it. */
export function prepareCompiledVideosForPersistence(course: Maybe<LmsCourse>): void {
  if (!course) return
  course.compiledVideoItemIdPool ??= {}
  refreshAllAuthoringRowsInCourse(course)
  const records = new Map<string, LmsCompiledVideo>()
  // Each video is paired with its list, from which `recordOf` takes the section and group.
  const videos = contentListsOf(course).flatMap((place) =>
    place.list.flatMap((item) => (item?._class === LmsVideoItem ? { item, place } : [])),
  )
  for (const { item, place } of videos) {
    // These are passed over: they neither feed a record nor lose their checkpoint fields.
    if (isCompiledLeafItem(course, item)) continue
    clearFullVideoSegmentBounds(item)
    if (videoItemHasAttendanceCheck(item)) {
      records.set(String(item.compiledVideoLogicalKey), recordOf(item, place))
      continue
    }
    item.attendanceIntervalSec = null
    item.attendanceGateSpecs = []
    // The record is found by the key, so it has to go before the key does.
    removeCompiledVideoByLogicalKey(course, item.compiledVideoLogicalKey)
    delete item.compiledVideoLogicalKey
  }
  // Records that no checked video claims are dropped. The others stay the same objects and keep
  // what `recordOf` doesn't give, such as their key; a value that is undefined in the item
  // overwrites theirs as well.
  course.compiledVideos = ensureCompiledVideosArray(course).flatMap((record) => {
    const wanted = records.get(String(record.compiledVideoLogicalKey))
    return wanted ? Object.assign(record, wanted) : []
  })
  // Only now, since the merge has just replaced the interval and the checkpoints.
  for (const record of course.compiledVideos) syncCompiledVideoCheckpointSpecsLength(record)
}

/**
 * The item's `attendanceGateSpecs` are called `gateSpecs` here, and its order is `slotOrder`.
 */
function recordOf(item: LmsVideoItem, { section, group }: ContentList): LmsCompiledVideo {
  const { videoRef, attendanceIntervalSec, minViewDurationSec, skippable } = item
  const { description, traineeDirections, ownerId } = item
  return {
    sectionId: section.sectionId,
    parentGroupId: lmsItemIdOf(group),
    slotOrder: item.order,
    videoRef: copyOf(videoRef),
    attendanceIntervalSec,
    gateSpecs: copyOf(item.attendanceGateSpecs),
    minViewDurationSec,
    skippable,
    description,
    traineeDirections,
    ownerId,
  }
}
