/*
 * Declares the walk-in examinations to the framework: their record class and paths, list, menu
 * entries, dashboard counts, pages and labels. It is almost wholly data, and the framework calls
 * the few functions in it when a page or menu entry needs them. The pages load on demand, and the
 * breadcrumb of a list is set on entering its state. State names used here, such as the edit
 * state, must stay equal to those that other code navigates to.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { adHocExaminationClass } from '../examination/examination'

/**
 * A function, so that the breadcrumb is added when the list is entered and not when this module
 * loads.
 */
const trail = () => breadcrumbService.addRootItem('BREADCRUMB.EXAMINATIONS', 'examination-policlinics')
/**
 * Shared by the two counts below, for the user's dashboard and for the company, so both carry the
 * same name.
 */
const title = 'EXAMINATION_POLICLINIC.SHORT_NAME'

export default defineModule({
  definition: {
    moduleName: 'examination-policlinic',
    stateNamingConvention: 'rest-path',
    primaryEntity: {
      class: adHocExaminationClass,
      restBasePath: 'examination-policlinic',
      entityPath: 'examination-policlinic',
      editState: 'employee.examination.policlinic',
    },
    ui: {
      icon: 'fa-stethoscope',
      translationBaseKey: 'EXAMINATION_POLICLINIC',
      translations: { import: 'EXAMINATION_POLICLINIC.UPLOAD', new: 'EXAMINATION_POLICLINIC.ACTIONS.NEW' },
      list: {
        rightId: 'EXAMINATION_POLICLINIC_LIST',
        userQueryField: 'assigneeIds',
        dateQueryField: 'creationDate',
        dateIntervalEnabled: true,
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
      },
      typeInfo: {
        href: 'examination-proxy-state',
        clazz: 'text-primary',
        name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.ADHOCEXAMINATION',
        keys: ['.AdHocExamination'],
      },
      menu: {
        list: {
          id: 'examination_policlinic-name',
          label: 'EXAMINATION_POLICLINIC.NAME',
          parent: 'menu-healthcare-healthcare/menu-healthcare-examination-examination',
          after: 'examination_mandatory-name',
          permission: 'EXAMINATION_POLICLINIC_LIST',
        },
        companyList: {
          id: 'examination_policlinic-name',
          label: 'EXAMINATION_POLICLINIC.NAME',
          parent: 'export-company-name/menu-healthcare-healthcare',
          after: 'examination_mandatory-company',
          permission: 'EXAMINATION_POLICLINIC_LIST',
        },
        import: {
          id: 'examination_policlinic-upload',
          label: 'EXAMINATION_POLICLINIC.UPLOAD',
          parent: 'menu-import-import/menu-healthcare-healthcare',
          after: 'examination_mandatory-upload',
        },
        new: {
          sref: 'employee.examination.policlinic',
          // The menu entry may be shown without an employee; `employeeId` is then undefined
          // instead of the call failing.
          params: ({ employee }) => ({ employeeId: employee?._id }),
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        {
          statKey: 'EXAMINATION_POLICLINIC_STAT_COUNT_USER',
          name: title,
          context: 'DASHBOARD',
          beforeStat: 'CUSTOM_EMPLOYEE_GROUP.MULTIPLE_NAME',
          class: 'green',
        },
        {
          statKey: 'EXAMINATION_POLICLINIC_STAT_COUNT_TENANT',
          name: title,
          context: 'COMPANY',
          visible: { contractedConcept: 'EXAMINATION' },
          beforeStat: 'EXAMINATION_MANDATORY.NAME',
          class: 'green',
        },
      ],
    },
  },
  pages: {
    // The import runs inside a function, which keeps the list and its dependencies out of the code
    // that loads with this declaration.
    list: () => import('./PoliclinicList.vue'),
    import: () => import('./PoliclinicImport.vue'),
    states: {
      list: { onEnter: () => void trail() },
      companyList: {
        // The list of one company has a trail of its own, which needs the company of the state and
        // doesn't start from `trail`.
        onEnter: ({ company }) =>
          breadcrumbService.addCompanyList(
            company,
            'EXAMINATION_POLICLINIC.MULTIPLE_NAME',
            'company.list.examination-policlinics',
          ),
      },
    },
  },
  labels: { examinationReason: { prefix: 'FORMS.EXAMINATION_REASON', empty: 'FORMS.UNKNOWN' } },
})
