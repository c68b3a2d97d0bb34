/*
 * Declares the sick leave reports to the framework: class, menu, list settings, pages, renderers,
 * labels and a section for the health page. The same list component serves the general list and
 * the reports of one employee, under separate states with their own trails. The general list takes
 * a query from its address and resolves it before use. The rendered number of days comes from
 * `daysOf`, so the lists follow the same rule as the forms.
 */
import { companyPage, employeePage } from '@/catalog/menu/targets'
import { defineModule, everybody, lazy, section } from '@/framework/declaration/defineModule'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { ofThisPage } from '@/framework/lists/listParams'
import { label, namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { readCompanyQuery } from '@/framework/states/companyQuery'
import { daysOf, type ExaminationReport, examinationReportClass } from './examinationReport'

declare module '@/framework/renderers/rendererService' {
  // Merged into the framework's interface, which makes these keys known to the type checker. Each
  // needs a renderer of the same name in the declaration below.
  interface FeatureKinds {
    /**
     * Shown as a link to the report, with the text held to 150 characters.
     */
    EXAMINATION_REPORT: true
    /**
     * Shown as a label, whose prefix and text for an empty value are under
     * `examinationReportContext` in the labels.
     */
    EXAMINATION_REPORT_CONTEXT: true
    /** The days of the report that the row is, however they were counted. */
    EXAMINATION_REPORT_DAYS: true
  }
}

/**
 * Common start of the trail for the edit and new states. It returns the result of the service, to
 * which they chain the employee.
 */
const addList = () => breadcrumbService.addRootItem('EXAMINATION_REPORT.MULTIPLE_NAME', 'examinationReports')

export default defineModule({
  definition: {
    moduleName: 'examination-report',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: examinationReportClass },
    ui: {
      icon: 'fa-procedures',
      translations: { new: 'EXAMINATION_REPORT.NEW' },
      typeInfo: {
        icon: 'fa-stethoscope',
        clazz: 'text-primary',
        name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.EXAMINATIONREPORT',
        keys: ['EXAMINATIONREPORT'],
      },
      list: {
        dateQueryField: 'beginAndEndDate',
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
        userQueryField: 'supervisedByUser',
        dateMonthFilter: 12,
      },
      menu: {
        list: {
          id: 'examination_report-multiple_name',
          parent: 'menu-healthcare-healthcare',
          after: 'risk_group-multiple_name',
        },
        new: employeePage('employee.examinationReport-new'),
        shouldAddNewAsHiddenMenu: true,
        customItems: [
          {
            parent: 'export-company-name/menu-healthcare-healthcare',
            after: 'MENU.HEALTHCARE.APPOINTMENT.APPOINTMENTS_COMPANY',
            label: 'EXAMINATION_REPORT.COMPANY',
            ...companyPage('company.list.examination-reports'),
            permission: 'EXAMINATION_REPORT_LIST',
            icon: 'fa-stethoscope',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./ReportList.vue'),
    // Serves the record page; what a new report starts with comes from `newReport`, which is
    // loaded only when needed.
    record: () => import('./ReportPage.vue'),
    newRecord: lazy(() => import('./newReport'), 'newReport'),
    states: {
      list: {
        url: '/examination-reports?query',
        params: { query: ofThisPage },
        resolve: { rootQuery: ({ params }) => readCompanyQuery(params.query) },
      },
      companyList: { name: 'company.list.examination-reports', url: '/examination-reports', params: {} },
      edit: {
        // Entering the state adds three items in order: the list, the employee, and the name of
        // the page.
        onEnter: ({ employee }) => addList().addEmployee(employee).addCustomItem('EXAMINATION_REPORT.NAME'),
      },
      new: {
        name: 'employee.examinationReport-new',
        url: '/examinationReport?relatedReferral',
        // Differs from the edit trail in its last item alone.
        onEnter: ({ employee }) => addList().addEmployee(employee).addCustomItem('EXAMINATION_REPORT.NEW'),
      },
    },
  },
  states: [
    {
      name: 'employee.examinationReports',
      url: '/examinationReports',
      // The component of the general list again, here in a state below the employee, so a change
      // to it affects both.
      component: () => import('./ReportList.vue'),
      data: {
        pageHeader: {
          title: 'EXAMINATION_REPORT.OF_EMPLOYEE',
          titleSmall: 'EXAMINATION_REPORT.DESCRIPTION',
        },
      },
      // This trail starts at the employee and leaves out `addList`, since the page shows the
      // reports of one person and isn't reached by way of the general list.
      onEnter: ({ employee }) =>
        breadcrumbService.addEmployee(employee).addCustomItem('EXAMINATION_REPORT.OF_EMPLOYEE'),
    },
  ],
  renderers: {
    EXAMINATION_REPORT: recordLink({ maxLength: 150 }),
    EXAMINATION_REPORT_CONTEXT: namedLabel('examinationReportContext'),
    EXAMINATION_REPORT_DAYS: label((_id, report: ExaminationReport) => daysOf(report)?.toString()),
  },
  labels: {
    examinationReportContext: {
      prefix: 'EXAMINATION_REPORT.REPORT_CONTEXT',
      empty: 'EXAMINATION_REPORT.REPORT_CONTEXT.UNDEFINED',
    },
    examinationReportDecision: { prefix: 'EXAMINATION_REPORT.DECISIONS' },
    examinationValidity: { prefix: 'REPORT.EXAMINATION.VALIDITY_STATUS', empty: 'FORMS.UNKNOWN' },
  },
  sections: [
    section('health.report', () => import('./ReportSection.vue'), {
      module: 'EXAMINATIONREPORT',
      permission: everybody,
    }),
  ],
})
