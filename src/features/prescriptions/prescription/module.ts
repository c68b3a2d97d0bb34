/*
 * Declares the prescription module to the framework: its menus, statistics, pages, router states,
 * labels and the sections it adds to health screens. The Vue components are given as import
 * functions, so their code loads when first needed. The states for a new and a stored prescription
 * share one page and differ in what they resolve before it opens.
 */
import { createReference } from '@/core/records/references'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { SettledValues } from '@/framework/router/stateDef'

/**
 * Merges with the interface declared there, adding a kind to it instead of replacing it.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    PRESCRIPTION: true
  }
}

/**
 * One loader for the record page, used by the module's pages and by two of the states.
 */
const record = () => import('./PrescriptionPage.vue')
const name = 'HSE_PRESCRIPTION.NAME'

/**
 * Starts the breadcrumbs with the employee and returns the service, so that a state can add its
 * own item behind it.
 */
const trail = ({ employee }: SettledValues) => breadcrumbService.addEmployee(employee)

export default defineModule({
  definition: {
    moduleName: 'hse-prescription',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.prescription.Prescription',
      entityName: 'prescription',
      sref: 'prescriptions',
      editState: 'prescription',
      stateParent: 'employee',
    },
    ui: {
      icon: 'fa-file-prescription',
      translationBaseKey: 'HSE_PRESCRIPTION',
      translations: { new: 'HSE_PRESCRIPTION.NEW' },
      overrides: { isCompanyRelated: true },
      typeInfo: { clazz: 'text-success' },
      list: { dateIntervalEnabled: true, hideReport: false, userQueryField: 'createdByIds' },
      menu: {
        list: {
          id: 'hse_prescription-multiple_name',
          label: 'HSE_PRESCRIPTION.MULTIPLE_NAME',
          parent: 'menu-healthcare-healthcare',
          after: 'admission_register-name',
          permission: 'PRESCRIPTION_LIST',
        },
        companyList: {
          id: 'hse_prescription-company',
          label: 'HSE_PRESCRIPTION.COMPANY',
          parent: 'export-company-name/menu-healthcare-healthcare',
          after: 'examination_mandatory-company',
          permission: 'PRESCRIPTION_LIST',
        },
        new: {
          sref: 'employee.new-prescription',
          // Without an employee at hand the id is undefined, not an error.
          params: ({ employee }) => ({ employeeId: employee?._id }),
          permission: 'PRESCRIPTION_CREATE',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        {
          statKey: 'PRESCRIPTION_STAT_COUNT_USER',
          beforeStat: 'EXAMINATION_POLICLINIC.SHORT_NAME',
          class: 'green',
          permissions: [
            { name: 'PRESCRIPTION_STAT_COUNT_USER', condition: true },
            { name: 'PRESCRIPTION_STAT_COUNT_TENANT', condition: false },
          ],
        },
        { statKey: 'PRESCRIPTION_STAT_COUNT_TENANT', class: 'green' },
      ],
    },
  },
  pages: { list: () => import('./PrescriptionList.vue'), record },
  states: [
    {
      name: 'employee.new-prescription',
      url: '/new-prescription',
      component: record,
      resolve: {
        // Employee and company arrive as promises. The record gets references to them instead of
        // the full records, and nothing is stored at this point.
        prescription: async ({ employee, company }) => ({
          employeeRef: createReference(await employee, 'EMPLOYEE'),
          companyRef: createReference(await company, 'COMPANY'),
        }),
        // Fixed values, since this address opens a record that doesn't exist yet and has to be
        // edited at once.
        isNew: () => true,
        beingEdited: () => true,
      },
      data: {
        pageHeader: { title: 'HSE_PRESCRIPTION.NEW', isOnPage: true },
        createPermission: 'PRESCRIPTION_CREATE',
      },
      // The void drops what addCustomItem returns, so the hook itself returns nothing.
      onEnter: (values) =>
        void trail(values).addCustomItem('HSE_PRESCRIPTION.NEW', 'employee.new-prescription'),
    },
    {
      name: 'employee.prescription',
      url: '/prescription/:prescriptionId',
      component: record,
      resolve: {
        // Looks the record up by the id in the address, so a link straight to the page works
        // without the list.
        prescription: ({ params }) => entityService.queryById('prescription', params.prescriptionId),
      },
      data: { pageHeader: { title: name, isOnPage: true } },
      onEnter: (values) => void trail(values).addCustomItem(name),
    },
    {
      name: 'employee.prescriptions',
      url: '/prescriptions',
      component: () => import('./EmployeePrescriptions.vue'),
      data: { pageHeader: { title: 'HSE_PRESCRIPTION.LIST' } },
      // The list adds its own name behind the employee, as the record pages do.
      onEnter: (values) => void trail(values).addCustomItem('HSE_PRESCRIPTION.MULTIPLE_NAME'),
    },
  ],
  renderers: { PRESCRIPTION: recordLink({ address: (id) => ['prescription', id], maxLength: 500 }) },
  labels: {
    medulaState: {
      // The pattern is anchored at both ends, so just these exact states get a label of their own:
      // SENT_ERROR becomes MEDULA.SENT_ERROR, while SENT alone falls to MEDULA.DEFAULT. A new
      // state has to be added here as well as to the translations. The insurer code shows this
      // label when a submission ends in another state than the wanted one.
      keyOf: (state) =>
        /^(NOTSENT|SENT_SUCCESSFUL|SENT_ERROR|COULDNOTSEND|NOTAPPLICABLE|DELETED|COULDNOT_DELETE)$/.test(
          state,
        )
          ? `MEDULA.${state}`
          : 'MEDULA.DEFAULT',
      empty: 'MEDULA.DEFAULT',
    },
    medulaTransactionType: {
      // The types are spelled differently from the translation keys, hence a table instead of a
      // prefix: SendPrescription gives MEDULA.SEND_PRESCRIPTION, and a type that isn't listed
      // gives MEDULA.DEFAULT.
      keyOf: (type) =>
        ({ SendPrescription: 'MEDULA.SEND_PRESCRIPTION', DeletePrescription: 'MEDULA.DELETE_PRESCRIPTION' })[
          type
        ] ?? 'MEDULA.DEFAULT',
      empty: 'MEDULA.DEFAULT',
    },
  },
  sections: [
    section('health.prescription', () => import('./ExaminationPrescription.vue'), {
      module: 'HEALTHCARE',
      permission: 'PRESCRIPTION_LIST',
    }),
    section('health.diagnoses', () => import('./ExaminationPrevious.vue'), {
      permission: { allOf: ['PRESCRIPTION_LIST', 'PRESCRIPTION_CREATE'] },
    }),
    section('health.actions', () => import('./PrescriptionActions.vue'), {
      permission: everybody,
      // The permission lets everybody through, so this condition decides: the screen is a
      // prescription itself, or one hangs on the record shown.
      when: ({ health }) => health.screen.address === 'prescription' || health.subRecords.has('prescription'),
    }),
  ],
})
