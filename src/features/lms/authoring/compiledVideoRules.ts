import { newRecordId } from '@/core/recordId'
import {
  ClickContinueAttendanceCourseItem,
  isRangedLmsVideoItem,
  lmsItemIdOf,
  LmsVideoItem,
  presentWithinSecOf,
  QuizUserAttendanceCheckpointCourseItem,
  UserDataCompareUserAttendenceCheckpointCourseItem,
  type AttendanceCheckpointSpec,
  type LmsAttendanceCheckpointItem,
  type LmsCompiledVideo,
  type LmsContentItem,
  type QuizInfo,
} from '../course/lmsItemModel'
import { resolveVideoDurationSec } from '../playback/durations'

/**
 * A video with attendance checks is cut at every multiple of an interval. Between two parts the trainee
 * passes the checkpoint that the author chose for that boundary; one more always follows the last part.
 */

type Maybe<Value> = Value | null | undefined
type Checkpoints = (AttendanceCheckpointSpec | null)[]
type WithInterval = { attendanceIntervalSec?: unknown }

/** What authors may choose. */
export const ATTENDANCE_INTERVAL_PRESETS_SEC = [300, 600, 900] as const
export const MIN_ATTENDANCE_INTERVAL_SEC = 300
export const DEFAULT_ATTENDANCE_INTERVAL_SEC = 600

/** Records hold plain data only, and may be reactive, which `structuredClone` refuses. */
export const copyOf = <Value>(value: Value): Value =>
  value === undefined ? value : (JSON.parse(JSON.stringify(value)) as Value)

const finite = (value: unknown): number => {
  const number = Number(value)
  return Number.isFinite(number) ? number : 0
}

/** The seconds at which the parts begin and end: 0 first, the length last. */
export function buildSegmentBoundaries(durationSec: unknown, intervalSec: unknown): number[] {
  const duration = Math.max(finite(durationSec), 0)
  const interval = Math.max(finite(intervalSec), MIN_ATTENDANCE_INTERVAL_SEC)
  const boundaries = [0]
  for (let next = interval; next < duration; next += interval) boundaries.push(next)
  if (duration) boundaries.push(duration)
  return boundaries
}

export const segmentCountForCompiledVideo = (durationSec: unknown, intervalSec: unknown): number =>
  buildSegmentBoundaries(durationSec, intervalSec).length - 1

/** Checkpoints between parts, without the one at the end. */
export const internalCheckpointSlotCount = (durationSec: unknown, intervalSec: unknown): number =>
  Math.max(segmentCountForCompiledVideo(durationSec, intervalSec) - 1, 0)

export const videoItemHasAttendanceCheck = (video: Maybe<object>): boolean =>
  finite((video as Maybe<WithInterval>)?.attendanceIntervalSec) >= MIN_ATTENDANCE_INTERVAL_SEC

/** The whole video as its author sees it, not one of the parts that the server makes of it. */
export const isAuthoredCompiledVideoItem = (item: Maybe<object>): item is LmsVideoItem =>
  (item as Maybe<LmsContentItem>)?._class === LmsVideoItem &&
  !isRangedLmsVideoItem(item) &&
  videoItemHasAttendanceCheck(item)

/** The intervals that are shorter than the video. */
export const attendanceIntervalPresetsForVideoDuration = (durationSec: unknown): number[] =>
  ATTENDANCE_INTERVAL_PRESETS_SEC.filter((interval) => internalCheckpointSlotCount(durationSec, interval) > 0)

export const videoDurationSupportsAttendanceCheckpoints = (durationSec: unknown): boolean =>
  attendanceIntervalPresetsForVideoDuration(durationSec).length > 0

export function defaultAttendanceIntervalSecForVideo(durationSec: unknown): number | null {
  const allowed = attendanceIntervalPresetsForVideoDuration(durationSec)
  return allowed.find((interval) => interval === DEFAULT_ATTENDANCE_INTERVAL_SEC) ?? allowed[0] ?? null
}

/** The interval where the video allows it, else its default; nothing for a video too short for any. */
export function normalizeAttendanceIntervalForVideo(
  durationSec: unknown,
  intervalSec: unknown,
): number | null {
  const interval = finite(intervalSec)
  return attendanceIntervalPresetsForVideoDuration(durationSec).includes(interval)
    ? interval
    : defaultAttendanceIntervalSecForVideo(durationSec)
}

export const defaultAttendanceIntervalSec = (durationSec: unknown): number =>
  defaultAttendanceIntervalSecForVideo(durationSec) ?? MIN_ATTENDANCE_INTERVAL_SEC

/** The key stays with the video, so that what the server makes of it keeps its ids. */
export function ensureVideoItemAttendanceLogicalKey(item: Maybe<LmsContentItem>): void {
  if (item?._class === LmsVideoItem && videoItemHasAttendanceCheck(item))
    item.compiledVideoLogicalKey ||= lmsItemIdOf(item) ?? newRecordId()
}

const checkpointClasses = {
  clickContinue: ClickContinueAttendanceCourseItem,
  dataCompare: UserDataCompareUserAttendenceCheckpointCourseItem,
  quiz: QuizUserAttendanceCheckpointCourseItem,
} as const
type CheckpointKind = keyof typeof checkpointClasses
export type AttendanceCheckpointTypeKey = CheckpointKind | 'none'

const isCheckpointKind = (key: unknown): key is CheckpointKind =>
  typeof key === 'string' && Object.hasOwn(checkpointClasses, key)

type Checkpoint = AttendanceCheckpointSpec | LmsAttendanceCheckpointItem

/** Of a checkpoint within a video or of one that stands alone. */
export function attendanceCheckpointTypeKeyOf(checkpoint: Maybe<object>): AttendanceCheckpointTypeKey {
  const itemClass = (checkpoint as Maybe<Checkpoint>)?._class
  const kinds = Object.keys(checkpointClasses) as CheckpointKind[]
  return kinds.find((kind) => checkpointClasses[kind] === itemClass) ?? 'none'
}

export function defaultAttendanceQuizInfo(quizInfo?: Maybe<QuizInfo>): QuizInfo {
  return {
    quizSpecRef: quizInfo?.quizSpecRef || null,
    numberOfQuestion: quizInfo?.numberOfQuestion || 1,
    requiredScore: quizInfo?.requiredScore || 100,
  }
}

/** What a checkpoint of this kind asks; settings are taken over from one of the same kind only. */
function settingsOf(kind: CheckpointKind, previous: Maybe<Checkpoint>) {
  const same = previous?._class === checkpointClasses[kind] ? previous : null
  const presentWithinSec = presentWithinSecOf(same)
  switch (kind) {
    case 'clickContinue':
      return { _class: checkpointClasses[kind], presentWithinSec }
    case 'dataCompare': {
      const validationField = (same && 'validationField' in same && same.validationField) || 'SURNAME'
      return { _class: checkpointClasses[kind], presentWithinSec, validationField }
    }
    case 'quiz': {
      const quizInfo = defaultAttendanceQuizInfo(same && 'quizInfo' in same ? same.quizInfo : null)
      return { _class: checkpointClasses[kind], presentWithinSec, quizInfo }
    }
  }
}

/** What stands at a boundary once its author has chosen a kind; nothing for "none". */
export const attendanceCheckpointSpecFromTypeKey = (
  key: Maybe<string>,
  previous?: Maybe<AttendanceCheckpointSpec>,
): AttendanceCheckpointSpec | null =>
  isCheckpointKind(key)
    ? {
        ...settingsOf(key, previous),
        logicalKey: previous?.logicalKey || newRecordId(),
        skippable: false,
      }
    : null

export const defaultClickContinueCheckpointSpec = (): AttendanceCheckpointSpec =>
  attendanceCheckpointSpecFromTypeKey('clickContinue')!

/** The same item of a course as a checkpoint of another kind. */
export function standaloneAttendanceCheckpointFromTypeKey(
  key: Maybe<string>,
  item: LmsAttendanceCheckpointItem,
): LmsAttendanceCheckpointItem {
  if (!isCheckpointKind(key)) return item
  const { order, description, traineeDirections, skippable, minViewDurationSec, ownerId } = item
  const id = lmsItemIdOf(item) ?? undefined
  return {
    ...settingsOf(key, item),
    id,
    _id: id,
    order: order ?? 0,
    description,
    traineeDirections,
    skippable: skippable === true,
    minViewDurationSec,
    ownerId,
  }
}

/**
 * One checkpoint for each boundary: new ones ask for a click, those beyond the end go. While nobody knows how
 * long the video is, all stay as they are.
 */
export function fittedCheckpoints(
  checkpoints: Maybe<Checkpoints>,
  durationSec: Maybe<number>,
  intervalSec: unknown,
): Checkpoints {
  const stored = Array.isArray(checkpoints) ? checkpoints : []
  if (!(finite(durationSec) > 0)) return stored
  const count = internalCheckpointSlotCount(
    durationSec,
    finite(intervalSec) || DEFAULT_ATTENDANCE_INTERVAL_SEC,
  )
  // The same list where nothing changes: editors watch it.
  if (stored.length === count) return stored
  return Array.from({ length: count }, (_, index) =>
    index < stored.length ? (stored[index] ?? null) : defaultClickContinueCheckpointSpec(),
  )
}

export function syncCompiledVideoCheckpointSpecsLength(
  video: Maybe<LmsCompiledVideo>,
  durationSec?: Maybe<number>,
): void {
  if (!video) return
  const duration = finite(durationSec) > 0 ? durationSec : resolveVideoDurationSec(video.videoRef)
  video.gateSpecs = fittedCheckpoints(video.gateSpecs, duration, video.attendanceIntervalSec)
}

export const withNewLogicalKeys = (checkpoints: Maybe<Checkpoints>): Checkpoints =>
  (checkpoints ?? []).map((spec) => spec && { ...copyOf(spec), logicalKey: newRecordId() })

/** A copied video is compiled on its own. */
export function duplicateAuthoredVideoItemIdentity(item: Maybe<LmsContentItem>): void {
  if (item?._class !== LmsVideoItem || !videoItemHasAttendanceCheck(item)) return
  item.compiledVideoLogicalKey = newRecordId()
  item.attendanceGateSpecs = withNewLogicalKeys(item.attendanceGateSpecs)
}
