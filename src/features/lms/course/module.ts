/*
 * Declares the course feature to the framework as data: its entity, its place in the menus, its
 * pages, and how its values are rendered and labelled. The two renderer kinds are made known to
 * the type system here and given their renderers further down under the same names. Little runs on
 * loading, because the pages are functions that import their components when called.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    LMS_COURSE: true
    LMS_COURSE_PUBLISH_STATE: true
  }
}

/**
 * Both menu entries share this label and permission; they differ in their id and parent.
 */
const listEntry = { label: 'LMS_COURSE.MULTIPLE_NAME', permission: 'LMS_COURSE_LIST' } as const

/**
 * A new record comes from a function, so each new course gets a sections array and a strategy
 * object of its own. Its strategy is one that isAudienceIncomplete accepts without further
 * choices.
 */
export default defineModule({
  definition: {
    moduleName: 'lms-course',
    stateNamingConvention: 'camelCase',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.lms.spec.LmsCourse',
      stateParent: 'managing-entity',
    },
    ui: {
      icon: 'fa-chalkboard-user',
      translationBaseKey: 'LMS_COURSE',
      translations: { new: 'LMS_COURSE.ACTIONS.NEW' },
      list: { hideReport: true },
      typeInfo: { clazz: 'text-info', name: 'LMS_COURSE.MULTIPLE_NAME', href: 'lms-course' },
      menu: {
        shouldAddNewAsHiddenMenu: true,
        list: [
          {
            ...listEntry,
            id: 'lms_course-multiple_name',
            parent: 'menu-safety-safety/menu-safety-training-training',
            after: 'training_spec-multiple_name',
          },
          { ...listEntry, id: 'lms_course-multiple_name-learning', parent: 'MENU.LEARNING.LEARNING' },
        ],
      },
    },
  },
  pages: {
    list: () => import('./LmsCourseList.vue'),
    record: () => import('./CoursePage.vue'),
    newRecord: () => ({
      sections: [],
      sequentialOnly: true,
      allowResume: true,
      requirementStrategy: { _class: '.CompanyScaleRequiredRequirementStrategy' },
    }),
  },
  renderers: {
    LMS_COURSE: recordLink(),
    LMS_COURSE_PUBLISH_STATE: label('LMS_COURSE.PUBLISH_STATE', { tones: { Published: 'success' } }),
  },
  labels: { lmsCoursePublishState: { prefix: 'LMS_COURSE.PUBLISH_STATE', empty: 'UNDEFINED' } },
})
