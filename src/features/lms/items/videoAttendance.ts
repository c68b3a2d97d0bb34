import { entityService } from '@/core/records/entityService'
import type { VideoResource } from '@/features/training-content'
import { isRangedLmsVideoItem, type LmsVideoItem, type VideoRef } from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { syncVideoItemAttendanceCheckpointSpecsLength } from '../authoring/compiledVideoRecords'
import {
  ensureVideoItemAttendanceLogicalKey,
  normalizeAttendanceIntervalForVideo,
  videoDurationSupportsAttendanceCheckpoints,
  videoItemHasAttendanceCheck,
} from '../authoring/compiledVideoRules'
import {
  clearFullVideoSegmentBounds,
  resolveVideoDurationSec,
  settleMinViewDuration,
} from '../playback/durations'

/** The video of an item and its attendance checks, while the author chooses them. */

const reads = new Map<string, Promise<VideoResource | null>>()

function readVideo(id: string): Promise<VideoResource | null> {
  let read = reads.get(id)
  if (!read) {
    read = entityService
      .queryById<VideoResource>('video-resource', id)
      .catch(() => null)
      .finally(() => reads.delete(id))
    reads.set(id, read)
  }
  return read
}

/** References of chosen videos don't say how long these are. */
export async function ensureVideoDurationLoaded(holder: { videoRef?: VideoRef | null }): Promise<void> {
  const { videoRef } = holder
  if (!videoRef?._id || resolveVideoDurationSec(videoRef)) return
  const video = await readVideo(videoRef._id)
  if (video && holder.videoRef?._id === videoRef._id) holder.videoRef = { ...holder.videoRef, ...video }
}

/** The nearest interval that the video allows; one that is too short for any has no checks. */
export function setAttendanceInterval(item: LmsVideoItem, intervalSec: unknown): void {
  const duration = resolveVideoDurationSec(item.videoRef)
  // Until it is known, the author's checkpoints stay.
  if (!duration) return
  item.attendanceIntervalSec = normalizeAttendanceIntervalForVideo(duration, intervalSec)
  if (!item.attendanceIntervalSec || !item.attendanceGateSpecs) item.attendanceGateSpecs = []
  ensureVideoItemAttendanceLogicalKey(item)
  syncVideoItemAttendanceCheckpointSpecsLength(item, duration)
}

export function switchAttendanceCheck(item: LmsVideoItem, isOn: boolean): void {
  workingStateOf(item).attendanceCheckOptedOut = !isOn
  if (isOn) return setAttendanceInterval(item, item.attendanceIntervalSec)
  item.attendanceIntervalSec = null
  item.attendanceGateSpecs = []
}

/** A long video gets attendance checks, unless the author has just switched them off. */
function settleAttendanceCheck(item: LmsVideoItem): void {
  if (videoItemHasAttendanceCheck(item)) return setAttendanceInterval(item, item.attendanceIntervalSec)
  const isLong = videoDurationSupportsAttendanceCheckpoints(resolveVideoDurationSec(item.videoRef))
  if (isLong && !isRangedLmsVideoItem(item) && !workingStateOf(item).attendanceCheckOptedOut)
    switchAttendanceCheck(item, true)
}

export async function beginVideo(item: LmsVideoItem): Promise<void> {
  workingStateOf(item).attendanceCheckOptedOut = false
  await ensureVideoDurationLoaded(item)
  settleMinViewDuration(item)
  // An empty list says that its author wants none.
  if (videoItemHasAttendanceCheck(item) || !item.attendanceGateSpecs) settleAttendanceCheck(item)
}

export async function chooseVideo(item: LmsVideoItem, reference: VideoRef | null): Promise<void> {
  const id = reference?._id
  if (item.videoRef?._id === id) return
  item.videoRef = reference
  item.minViewDurationSec = null
  // An older item may play a part of its video: of another one that would be any part.
  clearFullVideoSegmentBounds(item)
  await ensureVideoDurationLoaded(item)
  if (!id || item.videoRef?._id !== id) return
  settleMinViewDuration(item)
  settleAttendanceCheck(item)
}
