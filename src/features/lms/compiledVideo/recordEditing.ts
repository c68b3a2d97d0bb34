/*
 * Creates, copies, writes back and removes records of compiled videos. New and copied ones are
 * only added to the course's records; no list gets an item for them here. Writing and removing
 * find the matching video item by its logical key and also work when there is none.
 */
import { newRecordId } from '@/core/recordId'
import {
  authoredVideoOf,
  ensureCompiledVideosArray,
  itemFieldsOf,
  removeCompiledVideoByLogicalKey,
  removeEntry,
} from '../authoring/compiledVideoRecords'
import { copyOf, DEFAULT_ATTENDANCE_INTERVAL_SEC, withNewLogicalKeys } from '../authoring/compiledVideoRules'
import { contentListsOf } from '../authoring/courseLists'
import {
  lmsItemIdOf,
  type LmsCompiledVideo,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'

/** For whoever edits the records of compiled videos themselves, in place of the items in the lists. */

type Maybe<Value> = Value | null | undefined

export function createCompiledVideo(
  course: LmsCourse,
  section: LmsCourseSection,
  group: LmsItemGroup | null,
  slotOrder?: unknown,
): LmsCompiledVideo {
  const records = ensureCompiledVideosArray(course)
  // Only a real number counts as the place: 2 stays 2, but the text '2' or nothing gives 0.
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
  // Read back from the array, since a reactive array hands out a proxy and not the object that was
  // pushed.
  return records.at(-1)!
}

export function duplicateCompiledVideo(
  course: Maybe<LmsCourse>,
  record: Maybe<LmsCompiledVideo>,
): LmsCompiledVideo | null {
  if (!course || !record) return null
  const records = ensureCompiledVideosArray(course)
  // The fields after the spread replace the copied ones, so record and checkpoints get keys of
  // their own. A place of 2 becomes 3, a missing one 1; other records aren't moved.
  records.push({
    ...copyOf(record),
    compiledVideoLogicalKey: newRecordId(),
    slotOrder: (Number(record.slotOrder) || 0) + 1,
    gateSpecs: withNewLogicalKeys(record.gateSpecs),
  })
  return records.at(-1)!
}

/** The video item gets the same values, and so does what is played. */
export function writeCompiledVideoToItem(course: LmsCourse, record: LmsCompiledVideo): void {
  const item = authoredVideoOf(course, record.compiledVideoLogicalKey)
  if (item) Object.assign(item, itemFieldsOf(record))
}

/** The video goes altogether. */
export function removeCompiledVideoFromCourse(course: LmsCourse, record: LmsCompiledVideo): void {
  const item = authoredVideoOf(course, record.compiledVideoLogicalKey)
  const lists = contentListsOf(course).map(({ list }) => list)
  const list = item && lists.find((one) => one.includes(item))
  // An item in a list is removed through that list; otherwise just the record is left to remove.
  if (list) removeEntry(course, list, item)
  else removeCompiledVideoByLogicalKey(course, record.compiledVideoLogicalKey)
}
