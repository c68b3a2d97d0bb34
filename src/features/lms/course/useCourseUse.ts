import { get } from '@/core/records/requests'
import { type EntityDetail } from '@/framework/records/entityDetail'
import { useRevisions } from '@/framework/records/useRevisions'
import { entityService } from '@/framework/recordScreen'
import type { LmsCourse, LmsEnrollment } from './lmsItemModel'

/** What an author tries out in a preview is no use of the course. */
const readEnrollments = (lmsCourseIds: string[]) =>
  entityService.queryList<LmsEnrollment>('lms-enrollment', { lmsCourseIds, authoringPreview: false })

/** The revisions of the course on a page, and the trainees of all of them. */
export function useCourseUse(screen: Pick<EntityDetail<LmsCourse>, 'isNew' | 'isViewed' | 'record'>) {
  const { record } = screen
  const use = useRevisions({
    address: 'lms-course',
    record,
    isStored: () => !screen.isNew,
    readUses: readEnrollments,
    showsUses: () => screen.isViewed,
  })
  return Object.assign(use, {
    /** Trainees have begun this revision, or nobody can tell. */
    async mustRevise(): Promise<boolean> {
      if (!record._id) return false
      const path = ['lms-course', record._id, 'has-non-preview-enrollments'] as const
      const answer = await get<boolean | string>(path, { cacheable: false }).catch(() => true)
      return String(answer) === 'true'
    },
  })
}
