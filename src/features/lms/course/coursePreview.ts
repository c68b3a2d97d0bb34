import { createReference } from '@/core/records/references'
import { get, post } from '@/core/records/requests'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { openDialog } from '@/ui/dialogs/dialogs'
import CoursePreview from './CoursePreview.vue'
import { type LmsCourse, LmsEnrollment } from './lmsItemModel'

/**
 * The course with what the server has made of it; as it was when that can't be read. False when the page shows
 * another one by then, or `isWanted` says no.
 */
export async function readAgain(course: LmsCourse, isWanted = () => true): Promise<boolean> {
  const { _id } = course
  const stored = await get<LmsCourse>(['lms-course', _id], { cacheable: false }).catch(() => undefined)
  if (course._id !== _id || !isWanted()) return false
  Object.assign(course, stored)
  return true
}

/**
 * Shows the course as its trainees get it, in a run of its own that counts for nothing. Whoever has begun to edit it
 * meanwhile keeps what was typed, and gets no preview.
 */
export async function previewCourse(course: LmsCourse, isViewed: () => boolean): Promise<void> {
  if (!(await readAgain(course, isViewed))) return
  const data = { _class: LmsEnrollment, lmsCourseRef: createReference(course), authoringPreview: true }
  const run = await post<LmsEnrollment & { id?: string }>('lms-enrollment', { data }).catch(() => undefined)
  if (!isViewed()) return
  await openDialog(CoursePreview, {
    course: copyOf({ ...course }),
    enrollment: run && { ...run, enrollmentId: run._id ?? run.id },
  })
}
