/*
 * Cuts videos with attendance checks into the segments and checkpoints that trainees play, each
 * time a course is created or updated. Parts from an earlier run are first taken out of the
 * content lists, then made anew from the authored videos. A pool in the course maps what a part is
 * for to its id, so a part made again gets the id it had.
 */
import {
  isAuthoredCompiledVideoItem,
  buildSegmentBoundaries,
  ensureVideoItemAttendanceLogicalKey,
} from '../../../src/features/lms/authoring/compiledVideoRules.ts'
import {
  compiledItemsOf,
  compiledPartsIn,
  contentListsOf,
  replaceEntries,
} from '../../../src/features/lms/authoring/courseLists.ts'
import {
  ClickContinueAttendanceCourseItem,
  lmsItemIdOf,
  LmsVideoItem,
  type LmsContentItem,
  type LmsCourse,
} from '../../../src/features/lms/course/lmsItemModel.ts'
import { resolveVideoDurationSec } from '../../../src/features/lms/playback/durations.ts'
import { defineArea } from '../../areas.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Store, StoredRecord } from '../../records/store.ts'

/**
 * Null means the length is not known; such a video stays in the list without parts.
 */
type Lengths = (item: LmsVideoItem) => number | null

/** What trainees play of a video with attendance checks; `idOf` remembers the items by what they are for. */
function partsOf(
  item: LmsVideoItem,
  length: number,
  idOf: (kind: 'range' | 'gate', place: string | number) => string,
): LmsContentItem[] {
  const { videoRef, ownerId, creationDate, minViewDurationSec, attendanceGateSpecs = [] } = item
  const common = { ownerId, creationDate, skippable: item.skippable === true, archived: false }
  // The fields come after the default class, so a gate's own _class wins, while the closing check
  // falls back to the click type. The shared fields and the id come last and cannot be overridden
  // by a gate.
  const checkpoint = (fields: object, place: string | number): LmsContentItem => {
    const id = idOf('gate', place)
    return { _class: ClickContinueAttendanceCourseItem, ...fields, ...common, id, _id: id }
  }
  const boundaries = buildSegmentBoundaries(length, item.attendanceIntervalSec)
  // Skipping the first boundary leaves the ends, and the same index then points at the matching
  // start. From 0, 600, 1200 and 1500 come 0 to 600, 600 to 1200 and 1200 to 1500.
  return boundaries.slice(1).flatMap((segmentEndSec, index) => {
    const segmentStartSec = boundaries[index]!
    // Keyed by position and not by time, so the first segment keeps its id even if the interval
    // changes.
    const id = idOf('range', index)
    const segment: LmsVideoItem = {
      _class: LmsVideoItem,
      ...common,
      id,
      _id: id,
      description: item.description,
      traineeDirections: item.traineeDirections,
      videoRef,
      segmentStartSec,
      segmentEndSec,
      // The video's minimum is for all of it.
      minViewDurationSec:
        minViewDurationSec &&
        Math.max(1, Math.round((minViewDurationSec * (segmentEndSec - segmentStartSec)) / length)),
    }
    // The last segment is followed by the closing check, whatever gate may be given for that
    // index.
    if (segmentEndSec === length) return [segment, checkpoint({ presentWithinSec: 60 }, 'completion')]
    const spec = attendanceGateSpecs[index]
    if (!spec) return [segment]
    const { logicalKey, ...asked } = spec
    // A gate with a logicalKey keeps its id when it moves to another cut; without one, the id
    // belongs to the position.
    return [segment, checkpoint(asked, logicalKey || index)]
  })
}

/**
 * Puts the segments and checkpoints of each video with attendance checks right after it. Each keeps its id for as
 * long as its video has it, since the progress of trainees refers to it.
 */
export function expandCompiledVideos(course: LmsCourse, lengthOf: Lengths): void {
  const before = course.compiledVideoItemIdPool ?? {}
  const compiled = compiledItemsOf(course)
  // Starts empty and takes over only ids used in this run, so those of vanished parts drop out.
  const pool: Record<string, string> = {}
  for (const { list } of contentListsOf(course)) {
    const parts = compiledPartsIn(course, list)
    // Without removing earlier parts, each update would add another set. Empty entries go too.
    const authored = list.filter((item) => item && !parts.has(item) && !compiled.has(lmsItemIdOf(item) ?? ''))
    const expanded = authored.flatMap((item) => {
      const length = isAuthoredCompiledVideoItem(item) && lengthOf(item)
      if (!length) return [item]
      // Has to run before idOf, whose keys contain the video's compiledVideoLogicalKey.
      ensureVideoItemAttendanceLogicalKey(item)
      const idOf = (kind: string, place: string | number) => {
        const key = `${kind}:${item.compiledVideoLogicalKey}:${place}`
        return (pool[key] = before[key] ?? newRecordId())
      }
      return [item, ...partsOf(item, length, idOf)]
    })
    replaceEntries(list, expanded)
  }
  course.compiledVideoItemIdPool = pool
}

function expand({ _id }: StoredRecord, store: Store): void {
  // The expansion changes lists and items in place, so it works on a copy and not on the stored
  // course.
  const course = structuredClone(store.get('lms-course', _id)!)
  expandCompiledVideos(course as LmsCourse, ({ videoRef }) => {
    const video = videoRef?._id && store.get('video-resource', videoRef._id)
    // A length in the reference itself wins over the video's record.
    return resolveVideoDurationSec(videoRef) ?? resolveVideoDurationSec(video || null)
  })
  store.put('lms-course', course)
}

export default defineArea({
  afterCreate: { 'lms-course': (course, _records, { store }) => expand(course, store) },
  afterUpdate: { 'lms-course': (course, _before, _records, { store }) => expand(course, store) },
})
