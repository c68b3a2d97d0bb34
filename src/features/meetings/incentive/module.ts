/*
 * Declares to the framework what belongs to incentives: the record type, its menus, pages, states,
 * sections in other records, renderer and label. Rewards and punishments live under their company,
 * while fines have a list and a menu entry of their own, so the breadcrumbs split on
 * `subcontractorRelated`. Pages and sections are given as functions that import them, which puts
 * off loading their code until it is asked for.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type Incentive, incentiveClass } from './incentive'

/**
 * Adds the kind to the framework's interface by declaration merging, so that the columns can name
 * `INCENTIVE` with type checking. The renderer for it is registered under `renderers` below, and
 * the two names have to agree.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    INCENTIVE: true
  }
}

/**
 * Message keys for the label `incentiveType` below. A type that is missing here is shown as
 * unknown, so a new type needs an entry.
 */
const types: Record<string, string> = {
  PUNISHMENT: 'SERVICE_MESSAGES.deleteIncentive.punishment',
  REWARD: 'SERVICE_MESSAGES.deleteIncentive.reward',
}

/**
 * Begins the trail of a single fine and is the whole trail of the list of fines. It returns the
 * service's result so that more items can be chained to it.
 */
const addFines = () => breadcrumbService.addRootItem('INCENTIVE.CONTRACTOR_FINES', 'subcontractor-fines')

export default defineModule({
  definition: {
    moduleName: 'incentive',
    primaryEntity: { class: incentiveClass, stateParent: 'company' },
    ui: {
      icon: 'fa-hand-holding-usd',
      typeInfo: { href: 'incentive', clazz: 'text-primary', name: 'INCENTIVE.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideReport: false, userQueryField: 'createdByActorIds' },
      menu: {
        list: {
          id: 'incentive-multiple_name',
          parent: 'menu-general-employee-employee',
          after: 'custom_employee_group-multiple_name-employee',
        },
        shouldAddNewAsHiddenMenu: true,
        customItems: [
          {
            id: 'incentive-contractor_fines',
            label: 'INCENTIVE.CONTRACTOR_FINES',
            sref: 'subcontractor-fines',
            permission: 'INCENTIVE_LIST',
            parent: 'menu-subcontractor-subcontractor',
            after: 'menu-subcontractor_job_training_specs-subcontractor_job_training_spec',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./IncentiveList.vue'),
    record: () => import('./IncentivePage.vue'),
    states: {
      edit: {
        // A fine has a firm in place of a company, so the company's trail would have nothing to
        // name; it leads back to the list of fines instead.
        onEnter({ record }) {
          if ((record as Incentive).subcontractorRelated)
            addFines().addEntityName(record, 'incentive', { incentiveId: record._id })
          else
            breadcrumbService
              .addRootItem('INCENTIVE.ALL', 'incentives')
              .addCompanyRefItem(record, 'INCENTIVE.MULTIPLE_NAME', 'company.list.incentives')
        },
      },
    },
  },
  states: [
    {
      name: 'company.newIncentiveWithEmployee',
      url: '/:employeeId/incentive/new',
      // The same page as for a stored record. What it starts with comes from `resolve`:
      // incentiveOfEmployee builds the values from the employee in the address, and `isNew` marks
      // them as not yet stored.
      component: () => import('./IncentivePage.vue'),
      resolve: {
        incentive: lazy(() => import('./newIncentive'), 'incentiveOfEmployee'),
        isNew: () => true,
      },
      data: {
        pageHeader: { title: 'INCENTIVE.NEW', titleSmall: 'PAGE_HEADER.NEW_DESCRIPTION', isOnPage: true },
        createPermission: 'INCENTIVE_CREATE',
      },
      // Leads from all incentives through those of the company, and ends with the new one.
      onEnter: ({ company }) =>
        breadcrumbService
          .addRootItem('INCENTIVE.ALL', 'incentives')
          .addCompanyList(company, 'INCENTIVE.MULTIPLE_NAME', 'company.list.incentives')
          .addCustomItem('INCENTIVE.NEW', 'company.newIncentive', { companyId: company._id }),
    },
    {
      name: 'subcontractor-fines',
      parent: 'list',
      url: '/subcontractor-fines',
      component: () => import('./FineList.vue'),
      data: {
        pageHeader: { title: 'INCENTIVE.FINES', titleSmall: 'INCENTIVE.DESCRIPTION_FINES' },
        dateIntervalEnabled: true,
      },
      onEnter: addFines,
    },
  ],
  sections: [
    section('subcontractor.sections', () => import('./FirmFines.vue'), {
      order: 90,
      module: 'INCENTIVE',
      permission: 'INCENTIVE_LIST',
    }),
    section('employee.sections', () => import('./EmployeeIncentives.vue'), {
      order: 90,
      module: 'INCENTIVE',
      permission: 'INCENTIVE_LIST',
    }),
  ],
  renderers: { INCENTIVE: recordLink({ maxLength: 500 }) },
  labels: {
    incentiveType: { keyOf: (type) => types[type] ?? 'FORMS.UNKNOWN', empty: 'FORMS.UNKNOWN' },
  },
})
