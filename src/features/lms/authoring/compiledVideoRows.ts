/*
 * Turns the list of a section or group into rows, in which a video with attendance checks carries
 * its outline and its checkpoints, while the parts made of it stay hidden. A refresh first puts
 * lost video items back, then gives videos their keys and fits their checkpoints to the
 * boundaries, and only then builds the rows and keeps them in the working state of the list's
 * owner. Outline and preview cut the video at the same boundaries and find its parts through the
 * course's id pool. Both are empty while the length is unknown.
 */
import {
  ClickContinueAttendanceCourseItem,
  lmsItemIdOf,
  type AttendanceCheckpointSpec,
  type LmsAttendanceCheckpointItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemGroup,
  type LmsVideoItem,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import {
  effectiveGateSpecsOf,
  resolveCompiledVideoDurationSec,
  restoreCompiledVideosAsVideoItemsForAuthoring,
  syncVideoItemAttendanceCheckpointSpecsLength,
} from './compiledVideoRecords'
import {
  attendanceCheckpointTypeKeyOf,
  buildSegmentBoundaries,
  DEFAULT_ATTENDANCE_INTERVAL_SEC,
  defaultClickContinueCheckpointSpec,
  ensureVideoItemAttendanceLogicalKey,
  isAuthoredCompiledVideoItem,
  videoItemHasAttendanceCheck,
  type AttendanceCheckpointTypeKey,
} from './compiledVideoRules'
import { contentListsOf, renumberOrders, visibleEntriesOf } from './courseLists'

/** What authors see of the lists of a course, and of a video with attendance checks how it will be played. */

type Maybe<Value> = Value | null | undefined
type Checkpoint = AttendanceCheckpointSpec | LmsAttendanceCheckpointItem
type Parts = readonly LmsContentItem[]

/** What a trainee meets of a video, in order. `item` is there once the server has made it. */
export type CompiledVideoOutlineRow =
  | { kind: 'video'; item: LmsVideoItem | null; startSec: number; endSec: number; durationSec: number }
  | {
      kind: 'checkpoint'
      item: LmsAttendanceCheckpointItem | null
      spec: Checkpoint
      atSec: number
      isCompletion: boolean
    }

/**
 * One boundary after the start. `boundaryIndex` counts from 0 and is also the index into the
 * author's checkpoints, except at the end, which has no entry there.
 */
export interface CompiledVideoCheckpointPreviewRow {
  boundaryIndex: number
  atSec: number
  /** Nothing where the author wants no checkpoint. */
  spec: Checkpoint | null
  typeKey: AttendanceCheckpointTypeKey
  isCompletion: boolean
}

interface RowFields {
  /**
   * The entry of the list itself, not a copy, so a change made through the row changes the course.
   */
  slot: LmsContentItem
  key: string
  /** Its position among the rows. */
  order: number
}
export type LmsAuthoringRow = RowFields &
  (
    | { kind: 'slot' }
    | {
        kind: 'compiledVideo'
        playbackOutline: CompiledVideoOutlineRow[]
        checkpointPreview: CompiledVideoCheckpointPreviewRow[]
      }
  )

/**
 * Merges a field into the interface of the other module; this is for the type checker only and
 * adds nothing at run time.
 */
declare module '../course/workingState' {
  interface LmsWorkingState {
    /** Of a section or group: what its author sees of its list. */
    authoringRows?: LmsAuthoringRow[]
  }
}

/**
 * A missing or zero interval counts as 600 s. One below 300 passes through here and is raised by
 * `buildSegmentBoundaries`.
 */
const intervalOf = (item: LmsVideoItem) =>
  Number(item.attendanceIntervalSec) || DEFAULT_ATTENDANCE_INTERVAL_SEC

/** Finds what the server has made of a video, by what it is for. */
function compiledParts(course: Maybe<LmsCourse>, item: LmsVideoItem, parts: Parts) {
  const pool = course?.compiledVideoItemIdPool ?? {}
  // Pool keys read like `range:v1:0` for the first part of video v1, or `gate:v1:k1` for its
  // checkpoint k1. The result is null both when the pool has no id and when no given part bears
  // that id.
  const under = (kind: 'range' | 'gate', place: string | number) => {
    const id = pool[`${kind}:${item.compiledVideoLogicalKey}:${place}`]
    return (id && parts.find((part) => lmsItemIdOf(part) === String(id).trim())) || null
  }
  return {
    segment: (index: number) => under('range', index) as LmsVideoItem | null,
    // The checkpoint's own key goes first, since it still fits after the checkpoint has moved to
    // another boundary; the index serves those without a key or not pooled under it.
    checkpoint: (index: number, spec: Maybe<AttendanceCheckpointSpec>) =>
      ((spec?.logicalKey && under('gate', spec.logicalKey)) ||
        under('gate', index)) as LmsAttendanceCheckpointItem | null,
    completion: () => under('gate', 'completion') as LmsAttendanceCheckpointItem | null,
  }
}

/**
 * Stands in at the end of the video until the server has made that checkpoint. The author's list
 * never covers the end, so there is no choice to look up.
 */
const completionSpec = { _class: ClickContinueAttendanceCourseItem } as const

export function buildCompiledPlaybackOutlineRows(
  course: Maybe<LmsCourse>,
  item: Maybe<LmsVideoItem>,
  parts: Parts = [],
): CompiledVideoOutlineRow[] {
  const length = resolveCompiledVideoDurationSec(course, item, parts)
  if (!item || !length) return []
  const specs = effectiveGateSpecsOf(course, item)
  const boundaries = buildSegmentBoundaries(length, intervalOf(item))
  const made = compiledParts(course, item, parts)
  const rows: CompiledVideoOutlineRow[] = []
  // Without the leading 0, `index` numbers the parts and `boundaries[index]` is where each begins.
  // For 1500 s at 600 s the parts are 0–600, 600–1200 and 1200–1500, with checkpoints at 600 and
  // 1200 and the completion at 1500.
  for (const [index, endSec] of boundaries.slice(1).entries()) {
    const startSec = boundaries[index]!
    rows.push({
      kind: 'video',
      item: made.segment(index),
      startSec,
      endSec,
      durationSec: endSec - startSec,
    })
    // The last boundary is the length itself, so the comparison is exact. The completion row is
    // added after the loop instead of an ordinary checkpoint.
    if (endSec === length) break
    const spec = specs[index]
    const leaf = made.checkpoint(index, spec)
    const isChosen = attendanceCheckpointTypeKeyOf(spec) !== 'none'
    // A checkpoint that the server has made is shown in any case. Otherwise null within the list
    // means that the author wants none, while an index past its end gets a click by default: with
    // `[null]` and three parts, the first boundary stays bare and the second asks for a click.
    // That default has a new key at each call and is not stored in the item.
    if (leaf || (videoItemHasAttendanceCheck(item) && (isChosen || index >= specs.length)))
      rows.push({
        kind: 'checkpoint',
        item: leaf,
        spec: leaf ?? (isChosen ? spec! : defaultClickContinueCheckpointSpec()),
        atSec: endSec,
        isCompletion: false,
      })
  }
  const completion = made.completion()
  rows.push({
    kind: 'checkpoint',
    item: completion,
    spec: completion ?? completionSpec,
    atSec: length,
    isCompletion: true,
  })
  return rows
}

/** Every boundary with the checkpoint that stands there, also those without one. */
export function buildCompiledCheckpointPreviewForVideoItem(
  course: Maybe<LmsCourse>,
  item: Maybe<LmsVideoItem>,
  parts: Parts = [],
): CompiledVideoCheckpointPreviewRow[] {
  const length = resolveCompiledVideoDurationSec(course, item, parts)
  if (!item || !length) return []
  const specs = effectiveGateSpecsOf(course, item)
  const made = compiledParts(course, item, parts)
  return buildSegmentBoundaries(length, intervalOf(item))
    .slice(1)
    .map((atSec, boundaryIndex) => {
      const isCompletion = atSec === length
      // Unlike the outline, no default is filled in here: a boundary without a checkpoint keeps
      // null and gets the type key "none".
      const spec = isCompletion
        ? (made.completion() ?? completionSpec)
        : (made.checkpoint(boundaryIndex, specs[boundaryIndex]) ?? specs[boundaryIndex] ?? null)
      return { boundaryIndex, atSec, spec, typeKey: attendanceCheckpointTypeKeyOf(spec), isCompletion }
    })
}

/** What an author sees of a list: every entry but those that the server has made of a video. */
export function buildAuthoringRowsForSlot(
  course: Maybe<LmsCourse>,
  list: Maybe<LmsContentItem[]>,
): LmsAuthoringRow[] {
  if (!list) return []
  renumberOrders(list)
  // `order` counts visible entries only, so it falls behind `slot.order` once hidden parts come
  // before the entry.
  return visibleEntriesOf(course, list).entries.map(({ entry: slot, hidden }, order) => {
    // An entry without an id is keyed by its order, so its key changes when it moves. The prefix
    // changes too when a video gains or loses its attendance checks.
    const id = lmsItemIdOf(slot) ?? slot.order
    return isAuthoredCompiledVideoItem(slot)
      ? {
          kind: 'compiledVideo',
          slot,
          key: `compiledVideo-${id}`,
          order,
          playbackOutline: buildCompiledPlaybackOutlineRows(course, slot, hidden),
          checkpointPreview: buildCompiledCheckpointPreviewForVideoItem(course, slot, hidden),
        }
      : { kind: 'slot', slot, key: `slot-${id}`, order }
  })
}

function refreshRows(
  course: Maybe<LmsCourse>,
  owner: LmsCourseSection | LmsItemGroup,
  list: LmsContentItem[],
): LmsAuthoringRow[] {
  // Keys come first, because the pool is searched by them when the rows are built.
  for (const item of list) ensureVideoItemAttendanceLogicalKey(item)
  // Passing null as the duration has it worked out from the video, the hidden parts or the
  // course's record. Fitting must precede building, as the rows read the fitted checkpoints.
  for (const { entry, hidden } of visibleEntriesOf(course, list).entries)
    if (isAuthoredCompiledVideoItem(entry))
      syncVideoItemAttendanceCheckpointSpecsLength(entry, null, course, hidden)
  const rows = buildAuthoringRowsForSlot(course, list)
  workingStateOf(owner).authoringRows = rows
  return rows
}

/** Makes the rows of a section or group anew: after every change of its list. */
export function refreshAuthoringRowsForSlot(
  course: Maybe<LmsCourse>,
  owner: Maybe<LmsCourseSection | LmsItemGroup>,
): LmsAuthoringRow[] {
  if (!owner) return []
  // Must run before the list is read: it may insert items, and even create the list of an owner
  // that had none.
  restoreCompiledVideosAsVideoItemsForAuthoring(course)
  const list = 'items' in owner ? owner.items : (owner as LmsCourseSection).contentItems
  return refreshRows(course, owner, list ?? [])
}

export function refreshAllAuthoringRowsInCourse(course: Maybe<LmsCourse>): void {
  restoreCompiledVideosAsVideoItemsForAuthoring(course)
  // Restoring covers the whole course, so once is enough for all lists. Rows of a group's list
  // belong to the group, not to the section around it.
  for (const { section, group, list } of contentListsOf(course)) refreshRows(course, group ?? section, list)
}
