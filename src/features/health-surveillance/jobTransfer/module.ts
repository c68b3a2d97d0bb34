/*
 * Declares the list, the page and the new-record state of job transfer examinations, with their
 * menu entries, a count on the dashboard and a renderer. State names are kept in constants because
 * the menu, the breadcrumbs and the dashboard refer to the states by name. Opening a record or a
 * new form goes through onEnter, which builds the breadcrumb from the employee.
 */
import { employeePage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Declaration merging makes the kind known to the renderer service's types; it matches the key
 * under renderers.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    JOB_TRANSFER_EXAM: true
  }
}

/**
 * Serves both as the name of the dashboard count and as the last breadcrumb of a stored
 * examination.
 */
const name = 'JOB_TRANSFER_EXAM.NAME'
/**
 * The menu reference, the list state, the target of the dashboard count and the first breadcrumb
 * all use this name.
 */
const list = 'jobtransfer-examinations'
/**
 * Names the edit state and the link of the type. The address of the edit state further down spells
 * out the same word, so the two have to change together.
 */
const path = 'jobtransfer-examination'
/**
 * Has to be the same in the menu entry, the state and its breadcrumb, or the links lead nowhere.
 */
const newState = 'employee.new-jobtransfer-examination'
/**
 * Used both as the key of the count and as the permission to see it.
 */
const ofUser = 'JOBTRANSFER_EXAMINATION_STAT_COUNT_USER'

export default defineModule({
  definition: {
    moduleName: 'job-transfer-exam',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.examination.JobTransferExamination',
      entityPath: 'job-transfer-examination',
      sref: list,
      listState: list,
      editState: path,
    },
    ui: {
      icon: 'fa-stethoscope',
      states: { companyList: false },
      list: {
        userQueryField: 'createdByActorIds',
        dateQueryField: 'creationDate',
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
        dateMonthFilter: 12,
      },
      typeInfo: { href: path, clazz: 'text-primary', keys: ['JOB_TRANSFER_EXAM'] },
      menu: {
        list: {
          id: 'job_transfer_exam-title',
          label: 'JOB_TRANSFER_EXAM.TITLE',
          parent: 'menu-healthcare-healthcare/menu-healthcare-examination-examination',
          after: 'menu-healthcare-examination-examinations_returntowork',
        },
        customItems: [
          {
            hiddenOnMenu: true,
            label: 'JOB_TRANSFER_EXAM.NEW',
            ...employeePage(newState),
            permission: 'JOBTRANSFER_EXAMINATION_CREATE',
            class: 'title',
          },
        ],
      },
      statDefs: [
        {
          name,
          context: 'DASHBOARD',
          module: 'HEALTHCARE',
          type: 'count',
          class: 'green',
          statKey: ofUser,
          countPath: {
            address: 'JOBTRANSFER_EXAM/AUTHORIZED',
            addRelatedUser: true,
            includeDurationScope: true,
          },
          state: { name: list },
          beforeStat: 'EXAMINATION_MANDATORY.NAME',
          permissions: [{ name: ofUser, condition: true }],
        },
      ],
    },
  },
  pages: {
    list: () => import('./JobTransferList.vue'),
    record: () => import('./JobTransferPage.vue'),
    newRecord: lazy(() => import('./jobTransfer'), 'newJobTransferExamination'),
    states: {
      edit: {
        url: '/jobtransfer-examination/:jobTransferExaminationId?justSaved&beingEdited',
        // The order of the calls is the order on the page: the list, the employee, then the
        // examination. The last item gets no target state.
        onEnter({ employee }) {
          breadcrumbService
            .addRootItem('JOB_TRANSFER_EXAM.MULTIPLE_NAME', list)
            .addEmployee(employee)
            .addCustomItem(name)
        },
      },
      new: {
        name: newState,
        url: '/jobtransfer-examination/new',
        // Starts from the employee and leaves out the list. The employeeId is passed along because
        // the state lies below employee.
        onEnter: ({ employee }) =>
          void breadcrumbService
            .addEmployee(employee)
            .addCustomItem('JOB_TRANSFER_EXAM.NEW', newState, { employeeId: employee._id }),
      },
    },
  },
  renderers: {
    JOB_TRANSFER_EXAM: recordLink<{ name?: string; description?: string }>({
      // Uses || so that an empty name, too, gives way to the description: an empty name with the
      // description Night shift shows Night shift.
      name: (row) => row.name || row.description,
    }),
  },
})
