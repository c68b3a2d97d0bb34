/*
 * Declares the enrolment feature to the framework as one object: the entity class, two menu
 * entries, two pages and the renderers for a record link and a status. The two kinds merged into
 * `FeatureKinds` have the same names as the keys of `renderers`.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    LMS_ENROLLMENT: true
    LMS_ENROLLMENT_STATUS: true
  }
}

/**
 * Both menu entries spread this, so label and permission stay equal while `id`, `parent` and
 * `after` differ.
 */
const listEntry = { label: 'LMS_ENROLLMENT.MULTIPLE_NAME', permission: 'LMS_ENROLLMENT_LIST' } as const

export default defineModule({
  definition: {
    moduleName: 'lms-enrollment',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: 'com.halvestor.tulan.model.lms.instance.LmsEnrollment' },
    ui: {
      icon: 'fa-graduation-cap',
      translationBaseKey: 'LMS_ENROLLMENT',
      states: { new: false, import: false, companyImport: false },
      typeInfo: { clazz: 'text-info', name: 'LMS_ENROLLMENT.MULTIPLE_NAME' },
      list: { hideReport: true },
      menu: {
        list: [
          {
            ...listEntry,
            id: 'lms_enrollment-multiple_name',
            parent: 'menu-safety-safety/menu-safety-training-training',
            after: 'lms_course-multiple_name',
          },
          {
            ...listEntry,
            id: 'lms_enrollment-multiple_name-learning',
            parent: 'MENU.LEARNING.LEARNING',
            after: 'lms_course-multiple_name-learning',
          },
        ],
      },
    },
  },
  pages: {
    // An import within a function loads the page's code only when that function is called; a
    // static import would load it along with this declaration.
    list: () => import('./EnrollmentList.vue'),
    record: () => import('./EnrollmentPage.vue'),
  },
  renderers: {
    LMS_ENROLLMENT: recordLink({ name: ({ uniqueName, _id }) => uniqueName || _id }),
    LMS_ENROLLMENT_STATUS: label('LMS_ENROLLMENT.ENROLL_STATUS', {
      tones: { COMPLETED: 'success', IN_PROGRESS: 'info' },
    }),
  },
  labels: { lmsEnrollmentStatus: { prefix: 'LMS_ENROLLMENT.ENROLL_STATUS', empty: 'UNDEFINED' } },
})
