import {
  lmsItemClassOf,
  lmsItemIdOf,
  lmsPdfPageIndicesOrFirst,
  LmsPdfRangeItem,
  type LmsCourse,
  type LmsItemProgress,
} from '../course/lmsItemModel'
import type { LmsPlaybackFrame, LmsStepFrame } from '../playback/frames'

/** Where a trainee is in a course, and where they go on. */

/** What is known of items, by their ids. */
export type ProgressByItem = Readonly<Record<string, LmsItemProgress>>

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** With one decimal. */
const percent = (part: number, whole: number) => Math.min(Math.round((part / whole) * 1000) / 10, 100)

/** Frames that belong together have the same section and group. */
const placeOf = (frame: LmsPlaybackFrame) =>
  frame.kind === 'courseIntro' ? [] : [frame.section, 'group' in frame ? frame.group : null]

/** Where sections and groups begin, in percent of the whole; `weights` are the seconds of each frame. */
export function progressTicks(frames: readonly LmsPlaybackFrame[], weights: readonly number[]): number[] {
  const total = sum(weights)
  if (total <= 0) return []
  return frames.slice(1).flatMap((frame, index) => {
    const [section, group] = placeOf(frame)
    const [sectionBefore, groupBefore] = placeOf(frames[index]!)
    const isSame = section === sectionBefore && group === groupBefore
    return isSame ? [] : percent(sum(weights.slice(0, index + 1)), total)
  })
}

export interface PlayerProgress {
  percent: number
  elapsedSec: number
  totalSec: number
  remainingSec: number
  /** Counted from 1; 0 without frames. */
  step: number
  stepCount: number
}

export function progressAt(weights: readonly number[], currentIndex: number): PlayerProgress {
  const stepCount = weights.length
  const index = Math.min(Math.max(currentIndex, 0), Math.max(stepCount - 1, 0))
  const totalSec = sum(weights)
  const elapsedSec = sum(weights.slice(0, index))
  const isLast = index === stepCount - 1
  return {
    // The last frame is as good as the end, however long it takes.
    percent: isLast
      ? 100
      : totalSec > 0
        ? percent(elapsedSec, totalSec)
        : percent(index, Math.max(stepCount - 1, 1)),
    elapsedSec,
    totalSec,
    remainingSec: totalSec - elapsedSec,
    step: stepCount && index + 1,
    stepCount,
  }
}

/** Of a PDF that a trainee has begun, the pages up to the last one they have read are done. */
function isDone({ item, pdfSlot }: LmsStepFrame, progress: LmsItemProgress | undefined): boolean {
  if (progress?.progressStatus !== 'IN_PROGRESS') return progress?.progressStatus === 'COMPLETED'
  const lastRead = progress.lastCompletedPdfPlaybackSlotIndex
  return (
    pdfSlot != null && lmsPdfPageIndicesOrFirst(item).length > 1 && lastRead != null && pdfSlot <= lastRead
  )
}

/** The frame at which a trainee goes on: the first step that isn't done, with the introductions before it. */
export function resumeIndex(
  { allowResume }: Pick<LmsCourse, 'allowResume'>,
  frames: readonly LmsPlaybackFrame[],
  progress: ProgressByItem,
): number {
  if (allowResume === false) return 0
  let index = frames.findIndex((frame) => {
    if (frame.kind !== 'step') return false
    const id = lmsItemIdOf(frame.item)
    return !!id && !isDone(frame, progress[id])
  })
  if (index < 0) return Math.max(frames.length - 1, 0)
  while (index > 0 && frames[index - 1]!.kind !== 'step') index--
  return index
}

/** Which page of a PDF was shown, for the record of a step. */
export function pdfSlotFields({ item, pdfSlot }: LmsStepFrame) {
  if (lmsItemClassOf(item) !== LmsPdfRangeItem || pdfSlot == null) return {}
  const count = lmsPdfPageIndicesOrFirst(item).length
  return {
    pdfPlaybackSlotIndexZeroBased: pdfSlot,
    pdfPlaybackSlotCountTotal: count > 1 ? count : undefined,
  }
}

const yes = ['true', '1', 'YES', 'yes', 'EVET', 'evet', 'ON', 'on']

/** Steps hold their trainees unless the place of the player says otherwise. */
export const areGatesEnforced = (given: unknown): boolean =>
  given == null || given === '' || yes.includes(String(given))
