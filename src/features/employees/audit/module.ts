/*
 * Declares two pages: the audit of one company and the list of audit reports. The company's page
 * awaits its company first, because both of its reads need the id.
 */
import { get, otherwise } from '@/core/records/requests'
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { CompanyAuditReport } from './companyAudit'

export default defineModule({
  states: [
    {
      name: 'company.audit',
      url: '/audit',
      component: () => import('./CompanyAudit.vue'),
      resolve: {
        // Takes the first report that the query gives. With none the value is undefined, which
        // auditViewOf treats as not audited unless the job list is empty.
        async auditReport({ company }) {
          const { _id } = await company
          const [audit] = await entityService.queryList<CompanyAuditReport>('audit', { companyIds: [_id!] })
          return audit
        },
        // The catch covers the request only: a rejected company, awaited before get is called,
        // still gets through. The report above has no such fallback.
        auditSummary: async ({ company }) =>
          get(['audit/audit-summary/company', (await company)._id]).catch(otherwise(undefined)),
      },
      data: { pageHeader: { title: 'BREADCRUMB.AUDIT' }, userSearchStartstate: 'SCOPEDUSER' },
      onEnter: ({ company }) =>
        breadcrumbService.addCompanies().addCompany(company).addCustomItem('BREADCRUMB.AUDIT'),
    },
    {
      name: 'audit-reports',
      parent: 'list',
      url: '/audit-reports',
      component: () => import('./AuditReportList.vue'),
      data: {
        pageHeader: {
          title: 'PAGE_HEADER.AUDIT_REPORTS.TITLE',
          titleSmall: 'PAGE_HEADER.AUDIT_REPORTS.DETAIL',
        },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.AUDIT_RISK', 'audit-reports'),
    },
  ],
})
