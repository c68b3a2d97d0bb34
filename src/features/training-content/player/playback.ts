/** What is played of a video, and how far a trainee may move in it. All times are in seconds. */

/** As courses keep it; anything but a number from 0 up sets no bound. */
export type Bound = number | string | null | undefined

export interface PlaybackSettings {
  videoId: string
  rangeStartSec?: Bound
  rangeEndSec?: Bound
  /** The host's name for the range. */
  segmentKey?: string | null
  /** The host's name for this player. */
  playbackInstanceKey?: string | null
}

export interface Playback {
  isRanged: boolean
  start: number
  /** Missing where the range ends with the video. */
  end?: number
  segmentKey?: string
  playbackInstanceKey?: string
  elementId: string
  /** Under which the position is kept on the device. */
  positionKey: string
}

/** So close to its end, a video counts as watched. */
const endTolerance = 0.2
/** Players land a little beside where they are sent. */
const seekTolerance = 2
const keyStep = 5

function boundOf(value: Bound): number | undefined {
  const seconds = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof seconds === 'number' && Number.isFinite(seconds) && seconds >= 0 ? seconds : undefined
}

export function playbackOf(settings: PlaybackSettings): Playback {
  const { videoId } = settings
  const [from, to] = [boundOf(settings.rangeStartSec), boundOf(settings.rangeEndSec)]
  const segmentKey = settings.segmentKey?.trim() || undefined
  const isRanged = from !== undefined || to !== undefined
  const segment = segmentKey ?? 'seg'
  const ownKey = isRanged || segmentKey ? `${segment}_${from ?? 'full'}_${to ?? 'full'}` : undefined
  const start = from ?? 0
  return {
    isRanged,
    start,
    end: to,
    segmentKey,
    playbackInstanceKey: settings.playbackInstanceKey?.trim() || ownKey,
    elementId: isRanged ? `video-${videoId}-${segment}` : `video-${videoId}`,
    positionKey: isRanged
      ? `video_position_v2_${videoId}_${segment}_${start}_${to ?? 'full'}`
      : `video_position_${videoId}`,
  }
}

/** A bound that isn't after the start would end the range before anything is seen of it. */
const endBound = ({ start, end }: Playback) => (end !== undefined && end > start ? end : undefined)

/** Where playing ends in media of this length; not a number while neither is known. */
export function effectiveEnd(playback: Playback, duration: number): number {
  const end = endBound(playback)
  if (end === undefined) return duration
  return duration > 0 ? Math.min(end, duration) : end
}

export const isAtEnd = (time: number, end: number): boolean => time >= end - endTolerance

/** Between what a trainee may move. */
export interface Watched {
  start: number
  /** The furthest point that was watched. */
  furthest: number
  end: number
}

export const maySeekTo = (time: number, { start, furthest, end }: Watched): boolean =>
  time >= start && time <= Math.min(furthest, end)

/** Where a drag to this time leads. */
export const nearestAllowed = (time: number, { start, furthest, end }: Watched): number =>
  Math.max(start, Math.min(time, furthest, end))

/** Where a player belongs that has moved beyond what was watched; undefined where it may stay. */
export function correctedTime(time: number, { start, furthest, end }: Watched): number | undefined {
  if (time < start - seekTolerance) return start
  if (time > end + seekTolerance) return Math.min(end, furthest)
  return time > furthest + seekTolerance ? furthest : undefined
}

/** Where an arrow key leads; only authors move forward with it. */
export function timeAfterKey(key: string, time: number, duration: number, isFree: boolean): number {
  if (key === 'ArrowLeft') return Math.max(0, time - keyStep)
  if (!isFree) return time
  return duration > 0 ? Math.min(duration, time + keyStep) : time + keyStep
}

/** When a frame that never tells anything counts as watched, in milliseconds; never without a range to wait for. */
export function silentFrameDelay(playback: Playback): number | undefined {
  const end = endBound(playback)
  return end === undefined ? undefined : Math.max(500, Math.round((end - playback.start) * 1000 + 1200))
}

/** An address that expires is asked for again when it fails, but not without end. */
export const mayFetchAgain = (
  { expiring, lastAt, count }: { expiring: boolean; lastAt: number; count: number },
  now: number,
): boolean => expiring && now - lastAt >= 4000 && count < 4
