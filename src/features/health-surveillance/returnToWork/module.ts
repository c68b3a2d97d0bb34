/*
 * Declares the return to work assessment for defineModule: list and record pages, a menu item for
 * a new assessment, labels and two renderers. Unlike a module that lists its routes in a states
 * array, it adjusts the edit and new states under pages, giving them their URLs and breadcrumbs.
 * The labels feed one of the renderers, which looks up its texts by the label name.
 */
import { employeePage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Both keys must be declared here for the type checker to know them as kinds; they match the
 * renderers at the end of the module.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    RETURN_TO_WORK: true
    RETURN_TO_WORK_RESULT: true
  }
}

/**
 * Serves as the menu target, as the list state and as the target of the breadcrumb on a stored
 * assessment, so these must stay one name.
 */
const list = 'returntowork-assessments'
/**
 * The menu item and the new route both use this name; if they differed, the item would lead
 * nowhere.
 */
const newState = 'employee.new-returntowork-assessment'
const newName = 'RETURN_TO_WORK.NEW'

export default defineModule({
  definition: {
    moduleName: 'return-to-work',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.examination.ReturnToWorkAssessment',
      entityPath: 'return-to-work-assessment',
      sref: list,
      listState: list,
      editState: 'returntowork-assessment',
    },
    ui: {
      icon: 'fa-stethoscope',
      typeInfo: { href: 'returntowork-assessment', clazz: 'text-primary', keys: ['RETURN_TO_WORK'] },
      states: { companyList: false },
      list: {
        userQueryField: 'createdByActorIds',
        dateQueryField: 'creationDate',
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
        dateMonthFilter: 12,
      },
      menu: {
        list: {
          id: 'menu-healthcare-examination-examinations_returntowork',
          label: 'RETURN_TO_WORK.SHORT_NAME',
          parent: 'menu-healthcare-healthcare/menu-healthcare-examination-examination',
          after: 'examination_policlinic-name',
        },
        customItems: [
          {
            hiddenOnMenu: true,
            label: newName,
            ...employeePage(newState),
            permission: 'RETURNTOWORK_EXAMINATION_CREATE',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./ReturnToWorkList.vue'),
    record: () => import('./ReturnToWorkPage.vue'),
    newRecord: lazy(() => import('../assessment/assessment'), 'newAssessment'),
    states: {
      edit: {
        url: '/returntowork-assessment/:returnToWorkAssessmentId?justSaved&beingEdited&scrollToSendLog',
        // The trail is list, employee, assessment, in the order of the calls.
        onEnter({ employee }) {
          breadcrumbService
            .addRootItem('RETURN_TO_WORK.MULTIPLE_NAME', list)
            .addEmployee(employee)
            .addCustomItem('RETURN_TO_WORK.NAME')
        },
      },
      new: {
        name: newState,
        url: '/returntowork-assessment/new',
        // The last crumb links back to this same route, which needs the employee id as a
        // parameter. The id is read without a check, so an employee must be there on entry.
        onEnter: ({ employee }) =>
          void breadcrumbService
            .addEmployee(employee)
            .addCustomItem(newName, newState, { employeeId: employee._id }),
      },
    },
  },
  labels: {
    returnToWorkSourceType: { prefix: 'RETURN_TO_WORK.SOURCE_TYPE', empty: 'FORMS.UNKNOWN' },
    returnToWorkAssessmentResult: { prefix: 'RETURN_TO_WORK.ASSESSMENT_RESULT', empty: 'FORMS.UNKNOWN' },
  },
  renderers: {
    RETURN_TO_WORK: recordLink<{ name?: string; description?: string }>({
      // An empty name falls back to the description as well, since || is used and not ??.
      name: (row) => row.name || row.description,
    }),
    RETURN_TO_WORK_RESULT: namedLabel('returnToWorkAssessmentResult'),
  },
})
