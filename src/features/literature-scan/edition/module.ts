/*
 * Registers one state, the wizard page at `/wiz/new-company-pharma`. Its view and its company are
 * loaded by dynamic import, and `managingEntityId` from the address is the parameter by which
 * `newPharmaCompany` picks the owner.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'

export default defineModule({
  states: [
    {
      name: 'new-company-wizard-pharma',
      parent: 'root',
      url: '/wiz/new-company-pharma?managingEntityId',
      component: () => import('./NewPharmaCompany.vue'),
      views: { 'breadcrumb@': null },
      resolve: { company: lazy(() => import('./pharmaCompany'), 'newPharmaCompany') },
      data: {
        pageHeader: { title: 'COMPANY.NEW' },
        createPermission: 'COMPANY_CREATE',
        sidebar: { disabled: true },
        wizardExcludedSteps: ['logo', 'limited-users'],
      },
    },
  ],
})
