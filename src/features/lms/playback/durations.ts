import {
  lmsItemIdOf,
  lmsItemTypeOf,
  lmsPdfPageIndicesOrFirst,
  LmsVideoItem,
  lmsItemClassOf,
  LmsPdfRangeItem,
  presentWithinSecOf,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { getPlaybackFrames, type LmsPlaybackFrame } from './frames'

/**
 * How long a course and its parts take. The player weighs its steps with these, authors see them as estimates,
 * and they decide whether a course can be published.
 */

type Maybe<Value> = Value | null | undefined

/** For steps that nothing else says anything about. */
const fallbackSec = 60

/** Stored numbers may be texts; what is missing is no zero. */
function numberOf(value: unknown): number | null {
  if (value == null || value === '') return null
  const number = Number(value)
  return Number.isNaN(number) ? null : number
}
const positive = (value: unknown): number => Math.max(numberOf(value) ?? 0, 0)

const inSeconds = [
  'duration',
  'durationSec',
  'durationInSeconds',
  'videoDurationSec',
  'videoDurationInSeconds',
]
const inMilliseconds = [
  'durationInMilliseconds',
  'durationMs',
  'videoDurationMs',
  'videoDurationInMilliseconds',
]

/** The length of a video in whole seconds, by whichever of its fields says it. */
export function resolveVideoDurationSec(video: Maybe<object>): number | null {
  if (!video) return null
  const lengthIn = (fields: string[]) =>
    fields.map((field) => positive((video as Record<string, unknown>)[field])).find((length) => length > 0)
  const seconds = lengthIn(inSeconds)
  if (seconds) return Math.round(seconds)
  const milliseconds = lengthIn(inMilliseconds)
  return milliseconds ? Math.round(milliseconds / 1000) : null
}

const courseDefaultSec = (course: Maybe<LmsCourse>) => positive(course?.defaultMinViewDurationSec)
const courseFallbackSec = (course: Maybe<LmsCourse>) => courseDefaultSec(course) || fallbackSec

/** How long a trainee has to stay with an item: by itself, or by the course. 0 when neither says so. */
export const resolveItemEffectiveMinViewSec = (
  item: Maybe<LmsContentItem>,
  course: Maybe<LmsCourse>,
): number => positive(item?.minViewDurationSec) || courseDefaultSec(course)

/** How many pages of a PDF an item shows. The first page alone stands for all of them. */
export function resolvePdfRangeRowPageCount(item: Maybe<LmsContentItem>): number {
  if (item?._class !== LmsPdfRangeItem) return 0
  const pages = lmsPdfPageIndicesOrFirst(item)
  const ofDocument = Math.floor(positive(item.pdfDocumentPageCount))
  return pages.length === 1 && pages[0] === 0 && ofDocument ? ofDocument : pages.length
}

/** What each page gets of a PDF's minimum time. */
export function resolvePdfRangePerPageDwellSec(
  item: Maybe<LmsContentItem>,
  course: Maybe<LmsCourse>,
): number {
  const pages = resolvePdfRangeRowPageCount(item)
  return pages ? Math.ceil(resolveItemEffectiveMinViewSec(item, course) / pages) : 0
}

/** Start and end within the video. Without an end it is not known how long the video is. */
function segmentOf({ segmentStartSec, segmentEndSec, videoRef }: LmsVideoItem) {
  const duration = resolveVideoDurationSec(videoRef)
  const start = Math.floor(positive(segmentStartSec))
  const wanted = Math.floor(positive(segmentEndSec))
  const end = wanted > start ? wanted : duration
  const last = duration ? Math.min(end ?? duration, duration) : end
  return { start, end: last != null && last > start ? last : null, duration }
}

/** How long the part of a video is that an item plays. */
export function resolveVideoSegmentDurationSec(item: Maybe<LmsVideoItem>): number | null {
  if (!item) return null
  const { start, end, duration } = segmentOf(item)
  return end == null ? duration : Math.max(1, end - start)
}

/** Whether an item plays all of its video or a part; a part from the start to the end is all of it. */
export function inferVideoSegmentMode(item: Maybe<LmsVideoItem>): 'full' | 'segment' {
  const start = numberOf(item?.segmentStartSec)
  const end = numberOf(item?.segmentEndSec)
  if (start != null && start > 0) return 'segment'
  if (end == null || end <= 0) return 'full'
  const duration = resolveVideoDurationSec(item?.videoRef)
  return duration && end >= duration ? 'full' : 'segment'
}

export function clearFullVideoSegmentBounds(item: LmsVideoItem): void {
  item.segmentStartSec = null
  item.segmentEndSec = null
}

export function normalizeVideoSegmentBounds(item: LmsVideoItem): void {
  const { start, end } = segmentOf(item)
  item.segmentStartSec = start
  item.segmentEndSec = end
}

/** Leaves bounds only on an item that plays a part of its video. */
export function finalizeVideoSegmentForPersistence(item: Maybe<LmsContentItem>): void {
  if (item?._class !== LmsVideoItem) return
  const isSegment =
    workingStateOf(item).videoSegmentMode === 'segment' || inferVideoSegmentMode(item) === 'segment'
  if (isSegment) normalizeVideoSegmentBounds(item)
  else clearFullVideoSegmentBounds(item)
}

function itemSec(item: Maybe<LmsContentItem>, course: LmsCourse): number {
  const minimum = resolveItemEffectiveMinViewSec(item, course)
  switch (lmsItemTypeOf(item)?.seconds) {
    case 'none':
      return 0
    case 'presentWithin':
      return presentWithinSecOf(item)
    case 'video':
      return Math.max(minimum, resolveVideoSegmentDurationSec(item as LmsVideoItem) ?? 0)
    default:
      return lmsItemClassOf(item) ? minimum : 0
  }
}

/** How long a frame is expected to take: its weight in the player's progress, and the least stay on a page or slide. */
export function playbackFrameExpectedSec(frame: Maybe<LmsPlaybackFrame>, course: Maybe<LmsCourse>): number {
  if (!course || frame?.kind !== 'step' || !frame.item) return 0
  const { item } = frame
  const seconds =
    lmsItemClassOf(item) === LmsPdfRangeItem
      ? resolvePdfRangePerPageDwellSec(item, course)
      : itemSec(item, course)
  return seconds || courseFallbackSec(course)
}

/** A PDF counts once, with its first page: rounding its pages up would make the course longer than it is. */
function estimatedSec(frame: LmsPlaybackFrame, course: LmsCourse): number {
  if (frame.kind !== 'step' || lmsItemClassOf(frame.item) !== LmsPdfRangeItem)
    return playbackFrameExpectedSec(frame, course)
  return frame.pdfSlot ? 0 : resolveItemEffectiveMinViewSec(frame.item, course) || courseFallbackSec(course)
}

const sumOf = (frames: LmsPlaybackFrame[], course: LmsCourse) =>
  frames.reduce((sum, frame) => sum + estimatedSec(frame, course), 0)

/** The least time that a trainee needs for the whole course. */
export function estimateMinCourseSeconds(course: Maybe<LmsCourse>): number | null {
  if (!course?.sections) return null
  const frames = getPlaybackFrames(course)
  return frames.length ? sumOf(frames, course) : null
}

const framesOfSection = (section: Maybe<LmsCourseSection>, course: Maybe<LmsCourse>) =>
  section?.sectionId == null
    ? []
    : getPlaybackFrames(course).filter(
        (frame) => 'section' in frame && String(frame.section?.sectionId) === String(section.sectionId),
      )

export const estimatePlaybackSecondsForSection = (
  section: Maybe<LmsCourseSection>,
  course: Maybe<LmsCourse>,
): number | null => (course && sumOf(framesOfSection(section, course), course)) || null

/** Of the group's own items; those of a group within it count there. */
export function estimatePlaybackSecondsForItemGroup(
  section: Maybe<LmsCourseSection>,
  group: Maybe<LmsItemGroup>,
  course: Maybe<LmsCourse>,
): number | null {
  const id = lmsItemIdOf(group)
  if (!course || !id) return null
  const frames = framesOfSection(section, course).filter(
    (frame) => 'group' in frame && lmsItemIdOf(frame.group) === id,
  )
  return sumOf(frames, course) || null
}

export type DurationViability =
  | { configured: false; viable: true }
  | {
      configured: true
      viable: boolean
      requiredMs: number
      estimatedSec: number
      estimatedMs: number
      shortfallMs: number
    }

/** Whether a trainee can be active in the course for as long as it asks. */
export function evaluateContentDurationViability(course: Maybe<LmsCourse>): DurationViability {
  const requiredMs = positive(course?.requiredTotalActiveDurationMs)
  if (!requiredMs) return { configured: false, viable: true }
  const estimatedSec = estimateMinCourseSeconds(course) ?? 0
  const estimatedMs = estimatedSec * 1000
  const shortfallMs = Math.max(requiredMs - estimatedMs, 0)
  return { configured: true, viable: !shortfallMs, requiredMs, estimatedSec, estimatedMs, shortfallMs }
}

/** Whole minutes for a form, never less than there are seconds. */
export function minViewSecToOptionalMinutes(seconds: unknown): number | null {
  const value = positive(seconds)
  return value && Number.isFinite(value) ? Math.ceil(value / 60) : null
}

/** @public The way back. */
export function optionalMinutesToMinViewSec(minutes: unknown): number | null {
  const value = Number.parseInt(String(minutes ?? ''), 10)
  return value >= 1 ? value * 60 : null
}

export interface RequiredDurationParts {
  hours: number
  minutes: number
}

export function requiredDurationMsToParts(milliseconds: unknown): RequiredDurationParts | null {
  const seconds = Math.floor(positive(milliseconds) / 1000)
  if (!seconds || !Number.isFinite(seconds)) return null
  return { hours: Math.floor(seconds / 3600), minutes: Math.floor((seconds % 3600) / 60) }
}

export function requiredDurationPartsToMs(hours: unknown, minutes: unknown): number | null {
  const whole = (part: unknown) => {
    const value = positive(part)
    return Number.isFinite(value) ? Math.floor(value) : 0
  }
  return (3600 * whole(hours) + 60 * Math.min(whole(minutes), 59)) * 1000 || null
}

/** "m:ss", or "h:mm:ss" from an hour on. */
export function formatDurationHuman(seconds: unknown): string {
  const value = numberOf(seconds)
  if (value == null || value < 0) return ''
  const whole = Math.round(value)
  const parts = [Math.floor(whole / 3600), Math.floor((whole % 3600) / 60), whole % 60]
  if (!parts[0]) parts.shift()
  return parts.map((part, index) => (index ? String(part).padStart(2, '0') : part)).join(':')
}

export function formatDurationHumanFromMs(milliseconds: unknown): string {
  const value = numberOf(milliseconds)
  return value == null ? '' : formatDurationHuman(value < 0 ? value : Math.round(value / 1000))
}

/** Nobody has to watch longer than the item plays, and all of it unless the author wants less. */
export function settleMinViewDuration(item: LmsVideoItem): void {
  const duration = resolveVideoSegmentDurationSec(item)
  const minimum = Number(item.minViewDurationSec)
  if (duration && !(minimum > 0 && minimum <= duration)) item.minViewDurationSec = duration
}
