/*
 * Declares the router states around employees: the lists, the risk groups, the form for a new
 * employee and the pages about an existing one. Components and most resolving functions sit behind
 * dynamic imports. States below "employee" share its resolved employee, sensitive data and
 * company, and its onEnter puts the employee and the company into the page context. The states
 * below it then set their own breadcrumbs.
 */
import { pageContext } from '@/core/context'
import type { EmployeeQuery } from '@/core/employees/employeeQuery'
import { logViewEvent } from '@/core/http/eventLoggerService'
import { lazy } from '@/core/lazy'
import type { TulanRecord } from '@/core/records/types'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { StateDef } from '@/framework/router/stateDef'
import type { SensitiveEmployeeData } from './employee'

/**
 * Merges into the router's own interfaces, which gives the resolve and onEnter callbacks these
 * names with their types.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Missing without the right to it; has no `_id` until it is first saved. */
    sensitiveEmployeeData: SensitiveEmployeeData | undefined
    /**
     * Has no `_id` while it is new, which is the case when the address holds an empty id or a word
     * such as PERIODIC instead of a stored id.
     */
    examination: TulanRecord
  }
  interface RichParams {
    /** What a tile narrows a list of employees to. */
    employeeQuery?: EmployeeQuery
  }
}

/**
 * These are functions, so importing the states loads neither the resolving code nor the pages.
 */
const resolves = () => import('./resolves')
const employeesPage = () => import('./list/EmployeesPage.vue')
const employeePage = () => import('./page/EmployeePage.vue')
const riskGroupsPage = () => import('./list/RiskGroups.vue')

/**
 * Used for the new employee's form and for the parent of the employee pages, so the resolving
 * function has to cope with an employee who isn't stored yet.
 */
const sensitiveEmployeeData = lazy(resolves, 'sensitiveEmployeeData')
/**
 * Serves the page of all risk groups and that of one company. Only the company's state also
 * resolves companyId and takes a riskGroupId, which may be left out of the address.
 */
const riskGroups = lazy(resolves, 'riskGroups')

/**
 * In both employee lists employeeQuery isn't inherited, so a link that leaves it out begins with
 * the empty query and not with the last narrowing. startEmployeeQuery has no such setting.
 */
const listStates: StateDef[] = [
  {
    name: 'employees',
    parent: 'list',
    url: '/employees',
    params: {
      employeeQuery: { value: {}, dynamic: true, inherit: false },
      startEmployeeQuery: { value: {}, dynamic: true },
    },
    component: employeesPage,
    data: {
      pageHeader: { title: 'PAGE_HEADER.EMPLOYEES.TITLE', titleSmall: 'PAGE_HEADER.EMPLOYEES.DESCRIPTION' },
      rightId: 'EMPLOYEE_READ',
    },
    onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.EMPLOYEES', 'employees'),
  },
  {
    name: 'company.list.employees',
    url: '/employee',
    params: { employeeQuery: { value: {}, inherit: false } },
    component: employeesPage,
    data: {
      pageHeader: { title: 'PAGE_HEADER.EMPLOYEES.TITLE', titleSmall: 'COMPANY.DESCRIPTION_LIST' },
      rightId: 'EMPLOYEE_READ',
    },
    onEnter: ({ company }) =>
      breadcrumbService.addCompanyList(company, 'BREADCRUMB.EMPLOYEES_FACILITY', 'company.list.employees'),
  },
  {
    name: 'chronics',
    parent: 'list',
    url: '/chronics',
    component: () => import('./list/ChronicList.vue'),
    data: {
      pageHeader: { title: 'PAGE_HEADER.CHRONICS.TITLE', titleSmall: 'PAGE_HEADER.CHRONICS.DESCRIPTION' },
      dateIntervalEnabled: true,
      rightId: 'SENSITIVE_PERSONALINFO_LIST',
    },
    onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.CHRONICS', 'chronics'),
  },
  {
    name: 'riskGroups',
    parent: 'root',
    url: '/riskgroup',
    component: riskGroupsPage,
    resolve: { riskGroups },
    data: { pageHeader: { title: 'RISK_GROUP.MULTIPLE_NAME', titleSmall: 'RISK_GROUP.DESCRIPTION' } },
    onEnter: () => breadcrumbService.addRootItem('RISK_GROUP.MULTIPLE_NAME'),
  },
  {
    name: 'company.riskGroup',
    url: '/riskgroup/:riskGroupId',
    params: { riskGroupId: { value: null, squash: true } },
    component: riskGroupsPage,
    resolve: { riskGroups, companyId: async ({ company }) => (await company)._id },
    data: {
      pageHeader: {
        title: 'RISK_GROUP.MULTIPLE_NAME',
        titleSmall: 'PAGE_HEADER.DESCRIPTION_RESTRICTED_TO_COMPANY',
      },
    },
    onEnter: ({ company }) => breadcrumbService.addCompanyList(company, 'RISK_GROUP.COMPANY'),
  },
]

/**
 * "employee" is abstract, and "employee.main" adds an empty url, so that page answers at
 * /employee/:employeeId itself. "employee.examination" is abstract too and can be opened only
 * through a state below it.
 */
export const employeeStates: StateDef[] = [
  ...listStates,
  {
    name: 'company.employee-new',
    url: '/employee/new',
    component: employeePage,
    resolve: {
      employee: lazy(resolves, 'emptyEmployee'),
      sensitiveEmployeeData,
      // The page component is the same as in "employee.main", which sets neither this value nor
      // isNew. Nothing has to be read for somebody without any records.
      vaccinatedImmunities: () => [],
      isNew: () => true,
    },
    data: {
      pageHeader: {
        title: 'PAGE_HEADER.EMPLOYEE.NEW_TITLE',
        titleSmall: 'PAGE_HEADER.NEW_DESCRIPTION',
        isOnPage: true,
      },
      createPermission: { allOf: ['UI_GENERAL_CREATE', 'EMPLOYEE_MODIFY_CREATEDBY_SELF'] },
    },
    // The form lies below the company's state, so its crumb has to carry the companyId.
    onEnter: ({ company }) =>
      breadcrumbService
        .addCompanyList(company, 'BREADCRUMB.EMPLOYEES', 'company.list.employees')
        .addCustomItem('BREADCRUMB.EMPLOYEE_NEW', 'company.employee-new', { companyId: company._id }),
  },
  // The parent of every page that is about one employee.
  {
    name: 'employee',
    parent: 'root',
    abstract: true,
    url: '/employee/:employeeId',
    views: { 'header@': () => import('./page/EmployeeHeader.vue') },
    resolve: {
      employee: lazy(resolves, 'employee'),
      sensitiveEmployeeData,
      company: lazy(resolves, 'company'),
    },
    // Changes the shared context in place: whoever already holds the object sees the new employee
    // and company, and its other fields stay as they are.
    onEnter: ({ employee, company }) => Object.assign(pageContext, { employee, company }),
  },
  {
    name: 'employee.main',
    url: '',
    params: { justSaved: null },
    component: employeePage,
    resolve: { justSaved: ({ params }) => params.justSaved === 'true' },
    data: { pageHeader: { isOnPage: true } },
    onEnter({ employee }) {
      // Not awaited, so the breadcrumb is set without waiting for the log.
      void logViewEvent(employee, 'EMPLOYEE')
      breadcrumbService.addEmployee(employee)
    },
  },
  {
    name: 'employee.examination',
    abstract: true,
    url: '/examination/:examinationId?justSaved&scrollToSendLog',
    // A new examination can begin on the page of another, and takes nothing of it along.
    params: {
      examinationId: { value: null, inherit: false },
    },
    resolve: {
      examination: lazy(resolves, 'examination'),
      // Compared with the text, as the address holds no booleans: 'true' gives true, while a
      // missing value or '1' gives false.
      justSaved: ({ params }) => params.justSaved === 'true',
    },
    // An abstract state can't be linked to.
    onEnter: ({ employee }) => breadcrumbService.addEmployee(employee).addCustomItem('BREADCRUMB.EXAM'),
  },
]
