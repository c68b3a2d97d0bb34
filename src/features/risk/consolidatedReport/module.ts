/*
 * Declares the two pages of the consolidated report, the list of templates and the report of one
 * sub-template, with the menu entry that opens the list. The report page has its data resolved
 * under `consolidatedForm`, and its breadcrumb takes the name from that result.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import type { ConsolidatedFormReport } from './consolidatedReport'

/**
 * Gives the resolved value its type in `onEnter`; the key must equal the one under `resolve`.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    consolidatedForm: ConsolidatedFormReport
  }
}

const data = {
  pageHeader: {
    title: 'PAGE_HEADER.CONSOLIDATED_REPORT.TITLE',
    titleSmall: 'PAGE_HEADER.CONSOLIDATED_REPORT.DESCRIPTION',
  },
  dateIntervalEnabled: true,
}
/**
 * Both pages start their trail with this item, and the report page appends its own to what this
 * returns.
 */
const listCrumb = () => breadcrumbService.addRootItem('BREADCRUMB.CONSOLIDATED_FORMS', 'form-consolidates')

export default defineModule({
  // Its menu entry follows that of the assessments.
  order: 1,
  states: [
    {
      name: 'form-consolidates',
      parent: 'root',
      url: '/form-consolidates',
      component: () => import('./PresentTemplates.vue'),
      data,
      onEnter: listCrumb,
    },
    {
      name: 'form-consolidate',
      parent: 'root',
      url: '/form-consolidate/:templateId/:subTemplateId',
      component: () => import('./ConsolidatedReport.vue'),
      resolve: { consolidatedForm: lazy(() => import('./consolidatedReport'), 'loadReport') },
      data,
      onEnter({ consolidatedForm: { templateRef, subtemplateName }, params }) {
        // Filtering first avoids a stray colon when one of the names is missing: "Site" and
        // "Noise" give "Site:Noise", "Site" alone stays "Site".
        const name = [templateRef?.name, subtemplateName].filter(Boolean).join(':')
        listCrumb().addEntityName({ name }, 'form-consolidate', params)
      },
    },
  ],
  menuItems: [
    {
      id: 'risk_assessment-consolidated_risks',
      label: 'RISK_ASSESSMENT.CONSOLIDATED_RISKS',
      sref: 'form-consolidates',
      icon: 'fa-traffic-light',
      class: 'title',
      module: 'CONSOLIDATEFORMS',
      parent: 'menu-safety-safety/risk_assessment-name',
      after: 'risk_assessment-multiple_name',
    },
  ],
})
