/*
 * Declares the import of job risks at two places, the health section for exposure and the name of
 * the record type. Both import states show the same page and resolve companies as a list: all
 * authorized ones at the root, or just the one whose page is open.
 */
import { companyService } from '@/core/companies/companyService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, section } from '@/framework/declaration/defineModule'
import type { StateDef } from '@/framework/router/stateDef'

/**
 * Text key for the breadcrumb; the page header has a title of its own.
 */
const importTitle = 'IBYS.EMPLOYEE_OWNED_RISK_IMPORT'
/**
 * The type leaves out the name, so each state that spreads this has to give its own; two states
 * cannot share one.
 */
const importPage: Omit<StateDef, 'name'> = {
  url: '/employee-owned-risk-import',
  component: () => import('./JobRisksImport.vue'),
  data: {
    pageHeader: { title: 'IBYS.UPLOAD', titleSmall: 'IBYS.DESCRIPTION_IMPORT' },
    createPermission: 'EMPLOYEE_OWNED_JOB_RISKS_CREATE',
  },
}

export default defineModule({
  states: [
    {
      ...importPage,
      name: 'employee-owned-risk-import',
      parent: 'root',
      resolve: { companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }) },
      onEnter: () => void breadcrumbService.addRootItem(importTitle),
    },
    {
      ...importPage,
      name: 'company.employee-owned-risk-import',
      resolve: { companies: async ({ company }) => [await company] },
      // Keeps the company in the breadcrumb, whereas the root state has none to show.
      onEnter: ({ company }) => void breadcrumbService.addCompanyList(company, importTitle),
    },
  ],
  typeInfo: [
    {
      keys: ['com.halvestor.tulan.model.employee.risks.EmployeeOwnedJobRisks'],
      info: { name: 'HEALTH_RECORD.PARTS.exposure' },
    },
  ],
  sections: [
    section('health.exposure', () => import('./JobRisksSection.vue'), {
      module: 'IBYS',
      permission: 'EMPLOYEE_OWNED_JOB_RISKS_READ',
    }),
  ],
})
