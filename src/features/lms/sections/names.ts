/*
 * Builds the texts that name a video's outline rows and a course's content entries. The outline
 * functions join a type label, the video's name and formatted times into one string, and entryName
 * serves groups and items alike. A missing name or time ends as an empty string or is dropped from
 * the joined text.
 */
import { t } from '@/ui/translate'
import type { CompiledVideoOutlineRow } from '../authoring/compiledVideoRows'
import { lmsCourseItemDisplayName, lmsCourseItemTypeLabel } from '../course/itemTexts'
import { isLmsItemGroup, type LmsContentItem, type LmsVideoItem } from '../course/lmsItemModel'
import { formatDurationHuman } from '../playback/durations'

/** How what a course is made of reads in its structure. */

export const formatCompiledVideoTimeSec = (seconds: number | null | undefined): string => {
  // Zero is a real start and reads 0:00, so it must not be caught by a falsy check together with
  // null and undefined.
  if (seconds == null || seconds < 0) return ''
  return seconds === 0 ? '0:00' : formatDurationHuman(seconds)
}

export const compiledVideoRowDisplayName = ({ videoRef }: LmsVideoItem): string =>
  videoRef?.name || videoRef?.uniqueName || ''

export function outlineRowName(row: CompiledVideoOutlineRow, video: LmsVideoItem): string {
  if (row.kind === 'checkpoint')
    return row.isCompletion
      ? t('LMS_COURSE.COMPILED_VIDEO_CHECKPOINT_COMPLETION')
      : lmsCourseItemTypeLabel(row.item ?? row.spec)
  const name = compiledVideoRowDisplayName(video)
  return [lmsCourseItemTypeLabel(row.item ?? video), name].filter(Boolean).join(' – ')
}

export const outlineRowTime = (row: CompiledVideoOutlineRow): string =>
  row.kind === 'video'
    ? t('LMS_COURSE.COMPILED_VIDEO_SEGMENT_RANGE', {
        start: formatCompiledVideoTimeSec(row.startSec),
        end: formatCompiledVideoTimeSec(row.endSec),
      })
    : t('LMS_COURSE.COMPILED_VIDEO_CHECKPOINT_AT', { time: formatCompiledVideoTimeSec(row.atSec) })

export function entryName(entry: LmsContentItem): string {
  if (isLmsItemGroup(entry)) return entry.title ?? ''
  // With an empty type, startsWith holds for any name, so the name stands alone; with an empty
  // name just the type is left, without a dash.
  const type = lmsCourseItemTypeLabel(entry)
  const name = lmsCourseItemDisplayName(entry)
  // Some names begin with their type.
  return name.startsWith(type) ? name : [type, name].filter(Boolean).join(' – ')
}
