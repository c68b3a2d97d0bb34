import { codeText, t } from '@/ui/translate'
import { pdfPageRangesTextOf } from '../authoring/pdfPageSelection'
import {
  formatDurationHuman,
  resolveItemEffectiveMinViewSec,
  resolvePdfRangePerPageDwellSec,
  resolvePdfRangeRowPageCount,
  resolveVideoDurationSec,
} from '../playback/durations'
import {
  isLmsAttendanceCheckpointItem,
  lmsItemTypeOf,
  type LmsCompiledVideo,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsPdfRangeItem,
  type UserDataCompareUserAttendenceCheckpointCourseItem,
} from './lmsItemModel'

/** How lists, forms and the player call the items of a course. */

type Maybe<Value> = Value | null | undefined
type Named = Maybe<{ name?: string; uniqueName?: string }>

const nameOf = (reference: Named) => reference?.name || reference?.uniqueName || ''
const joined = (...parts: string[]) => parts.filter(Boolean).join(' — ')

export const lmsCourseItemTypeIconClass = (item: Maybe<object>): string => lmsItemTypeOf(item)?.icon ?? ''

export function lmsCourseItemTypeLabel(item: Maybe<object>): string {
  const type = lmsItemTypeOf(item)
  return type ? t(type.label) : ''
}

export const lmsCourseAttendanceCheckpointFieldLabel = (field: Maybe<string>): string =>
  codeText(`LMS_COURSE.ATTENDANCE_FIELD_${field || 'SURNAME'}`)

/** The pages as people count them; many of them as ranges, so that a name stays one. */
export function lmsCoursePdfPageIndicesText(pages: Maybe<number[]>): string {
  const indices = (Array.isArray(pages) ? pages : []).map(Number)
  return indices.length > 10 ? pdfPageRangesTextOf(indices) : indices.map((index) => index + 1).join(', ')
}

/** Also of a whole document, which is stored as its first page alone. */
function shownPagesOf(item: LmsPdfRangeItem): number[] | undefined {
  const count = resolvePdfRangeRowPageCount(item)
  return item.pdfPageIndices?.length === 1 && count > 1 ? [...Array(count).keys()] : item.pdfPageIndices
}

export const lmsCourseFormatDurationSec = (seconds: unknown): string =>
  Number(seconds) > 0 ? formatDurationHuman(seconds) : ''

/** What an item shows: the name of its file, video or quiz. Texts and clicks have none. */
export function lmsCourseItemDisplayName(item: Maybe<LmsContentItem>): string {
  const type = lmsItemTypeOf(item)
  if (!type) return ''
  const chosen = nameOf(type.chosen(item as LmsCourseItem))
  switch (type.kind) {
    case 'attendanceQuiz':
      return joined(t(type.label), chosen)
    case 'pdfRange':
      return joined(chosen, lmsCoursePdfPageIndicesText(shownPagesOf(item as LmsPdfRangeItem)))
    case 'attendanceDataCompareCheckpoint':
      return lmsCourseAttendanceCheckpointFieldLabel(
        (item as UserDataCompareUserAttendenceCheckpointCourseItem).validationField,
      )
    default:
      return chosen
  }
}

/** The least time for an item; of a PDF with several pages also that for each. */
export function lmsCourseItemReadonlyMinDuration(
  item: Maybe<LmsContentItem>,
  course: Maybe<LmsCourse>,
): string {
  if (!item || isLmsAttendanceCheckpointItem(item)) return ''
  const total = lmsCourseFormatDurationSec(resolveItemEffectiveMinViewSec(item, course))
  const pages = resolvePdfRangeRowPageCount(item)
  const perPage = formatDurationHuman(resolvePdfRangePerPageDwellSec(item, course))
  return total && pages > 1
    ? `${total} (${t('LMS_COURSE.PDF_MIN_DURATION_PER_PAGE_DERIVED', { pages, perPage })})`
    : total
}

export const lmsCourseCompiledVideoDisplayName = (video: Maybe<LmsCompiledVideo>): string =>
  nameOf(video?.videoRef)

export const lmsCourseCompiledVideoReadonlyDuration = (video: Maybe<LmsCompiledVideo>): string =>
  lmsCourseFormatDurationSec(resolveVideoDurationSec(video?.videoRef))
