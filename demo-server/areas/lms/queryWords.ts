/*
 * Declares extra query words for course audits, enrollments and progress.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'lms-audit': ['enrollmentIds'],
    'lms-enrollment': ['lmsCourseIds', 'authoringPreview'],
    'lms-progress': ['enrollmentIds'],
  },
})
