import { get, post } from '@/core/records/requests'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { createReference } from '@/framework/recordScreen'
import { openDialog } from '@/ui/dialogs/dialogs'
import CoursePreview from './CoursePreview.vue'
import { type LmsCourse, LmsEnrollment } from './lmsItemModel'

/** The course with what the server has made of it; as it was when that can't be read. */
export async function readAgain(course: LmsCourse): Promise<void> {
  const stored = await get<LmsCourse>(['lms-course', course._id], { cacheable: false }).catch(() => undefined)
  Object.assign(course, stored)
}

/** Shows the course as its trainees get it, in a run of its own that counts for nothing. */
export async function previewCourse(course: LmsCourse): Promise<void> {
  await readAgain(course)
  const data = { _class: LmsEnrollment, lmsCourseRef: createReference(course), authoringPreview: true }
  const run = await post<LmsEnrollment & { id?: string }>('lms-enrollment', { data }).catch(() => undefined)
  await openDialog(CoursePreview, {
    course: copyOf({ ...course }),
    enrollment: run && { ...run, enrollmentId: run._id ?? run.id },
  })
}
