/*
 * Declares the subcontractors' employees to the framework: pages, menu entries, a count for the
 * dashboard, a renderer, a kind of field and sections for the pages of firms and jobs. Components
 * and page functions come through dynamic imports, so this declaration doesn't load them itself.
 * The pages for one employee, for a new one and for the import lie below the firm's state, and
 * their enter hooks start with `addFirm` before adding an entry of their own. An address with just
 * an employee's id goes through the alias state, which looks up the firm.
 */
import { lazy } from '@/core/lazy'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { recordLink } from '@/framework/renderers/recordLinks'
import { aliasState, openWithout } from '@/framework/states/redirects'
import type { TulanRecord } from '@/core/records/types'
import { addFirm } from '../subcontractor/firmPages'
import { subcontractorEmployeeClass } from './subcontractorEmployee'

/**
 * Merged into the framework's interface for type checks alone; nothing of it exists at run time.
 * The renderer itself is registered under the same key in `renderers` below, so both have to be
 * renamed together.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    SUBCONTRACTOR_EMPLOYEE: true
  }
}

/**
 * The name must agree with the key in `fieldKinds` below, which brings the components for it.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Finds somebody of a firm, or of all, by name. */
    subcontractorEmployee: FieldType<Entry, { relatedSubcontractor?: TulanRecord | null }>
  }
}

/**
 * `lazy` picks the functions out of this module by name, as text: renaming `readEmployee` or
 * `findEmployeePage` means changing the strings here too. The module is loaded once, however often
 * this is called.
 */
const pages = () => import('./employeePages')
/**
 * `findEmployeePage` writes the same state name out for somebody whose firm can't be found, so a
 * new name has to be set there as well.
 */
const list = 'subcontractor-employees'

export default defineModule({
  definition: {
    moduleName: 'subcontractor-employee',
    primaryEntity: { class: subcontractorEmployeeClass, stateParent: 'subcontractor' },
    ui: {
      icon: 'fa-user',
      translations: {
        new: 'SUBCONTRACTOR_EMPLOYEE.ACTIONS.NEW',
        import: 'SUBCONTRACTOR_EMPLOYEE.ACTIONS.IMPORT',
      },
      typeInfo: { clazz: 'text-success', name: 'SUBCONTRACTOR.EMPLOYEES' },
      list: { dateIntervalEnabled: true, hideReport: false, hideCompanyFilter: true },
      // The import belongs to a firm; the menu has it already.
      overrides: { isExcelImportable: false },
      menu: {
        list: {
          id: 'subcontractor_employee-multiple_name',
          parent: 'menu-subcontractor-subcontractor',
          after: 'menu-subcontractor-subcontractor_jobs',
        },
        shouldAddNewAsHiddenMenu: true,
        new: { label: 'SUBCONTRACTOR_EMPLOYEE.ACTIONS.NEW', sref: 'subcontractor.employee-new' },
      },
      statDefs: [
        {
          name: 'SUBCONTRACTOR.SUBCONTRACTOR_EMPLOYEE_COUNT',
          context: 'DASHBOARD',
          countPath: { address: 'SUBCONTRACTOR_EMPLOYEE/ALL' },
          beforeStat: 'SUBCONTRACTOR.JOBS_AWAITING_APPROVAL',
          class: 'yellow',
          permissions: [{ name: 'SUBCONTRACTOR_EMPLOYEE_STAT_COUNT_TENANT', condition: true }],
        },
      ],
    },
  },
  pages: {
    list: () => import('./SubcontractorEmployeeList.vue'),
    record: () => import('./SubcontractorEmployeePage.vue'),
    states: {
      edit: {
        name: 'subcontractor.employee',
        url: '/subcontractor-employee/:employeeId?justSavedEmployee&beingEdited',
        views: { 'header@': () => import('./SubcontractorEmployeeHeader.vue') },
        resolve: {
          record: lazy(pages, 'readEmployee'),
          // Address parameters are text, so just the exact 'true' counts; 'false' or a missing
          // value gives false.
          justSaved: ({ params }) => params.justSavedEmployee === 'true',
        },
        ...openWithout('employeeId', () => list),
        // The record can be used without a check, since `readEmployee` throws when it finds none.
        // The firm's id goes along because the employee's state lies below the firm's and needs
        // both.
        onEnter: ({ subcontractor, record }) =>
          addFirm(subcontractor).addEntityName(record, 'subcontractor.employee', {
            subcontractorId: subcontractor._id,
            employeeId: record._id,
          }),
      },
      new: {
        name: 'subcontractor.employee-new',
        // Nobody has been stored yet, so the entry takes a translation key for its name and the
        // firm's id as its only parameter.
        onEnter: ({ subcontractor }) =>
          addFirm(subcontractor).addCustomItem(
            'SUBCONTRACTOR_EMPLOYEE.ACTIONS.NEW',
            'subcontractor.employee-new',
            { subcontractorId: subcontractor._id },
          ),
      },
    },
  },
  states: [
    {
      name: 'subcontractor.subcontractor-employee-import',
      url: '/employee-import',
      component: () => import('./SubcontractorEmployeeImport.vue'),
      data: {
        pageHeader: {
          title: 'SUBCONTRACTOR_EMPLOYEE.ACTIONS.IMPORT',
          titleSmall: 'SUBCONTRACTOR_EMPLOYEE.DESCRIPTION',
        },
        createPermission: 'SUBCONTRACTOR_EMPLOYEE_CREATE',
      },
      // The import is for one firm, whose id is all that is needed to come back to it.
      onEnter: ({ subcontractor }) =>
        addFirm(subcontractor).addCustomItem(
          'SUBCONTRACTOR_EMPLOYEE.ACTIONS.IMPORT',
          'subcontractor.subcontractor-employee-import',
          { subcontractorId: subcontractor._id },
        ),
    },
    aliasState({
      name: 'subcontractor-employee-for-redirection',
      parent: 'root',
      url: '/subcontractor-employee/:subcontractorEmployeeId',
      redirectTo: lazy(pages, 'findEmployeePage'),
    }),
  ],
  renderers: { SUBCONTRACTOR_EMPLOYEE: recordLink({ onlyNamed: true }) },
  fieldKinds: {
    subcontractorEmployee: {
      // The input is loaded on demand, while `showReferences` is imported at the top and comes
      // with this declaration.
      input: () => import('./SubcontractorEmployeeSelectWithNameLike.vue'),
      show: showReferences,
    },
  },
  sections: [
    section('subcontractor.sections', () => import('./FirmEmployees.vue'), {
      order: 30,
      module: 'SUBCONTRACTOR_EMPLOYEE',
      permission: 'SUBCONTRACTOR_EMPLOYEE_LIST',
    }),
    section('subcontractorJob.employees', () => import('./JobEmployees.vue'), {
      module: 'SUBCONTRACTOR_EMPLOYEE',
      permission: everybody,
    }),
  ],
})
