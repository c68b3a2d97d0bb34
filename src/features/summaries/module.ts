import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, section } from '@/framework/declaration/defineModule'
import { summaryContent, summaryGroup, summaryPeriod } from './summaryCells'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    SUMMARY_CONTENT: true
    SUMMARY_GROUP: true
    SUMMARYTYPE: true
  }
}

export default defineModule({
  states: [
    {
      name: 'summaries',
      parent: 'list',
      url: '/summaries/:summaryType/:summaryGroupRefId/:restrictToCompanyId/:restrictToCompanyName/:summaryDetailName',
      component: () => import('./SummaryList.vue'),
      data: {
        pageHeader: { title: 'PAGE_HEADER.ALERTS.TITLE', titleSmall: 'PAGE_HEADER.ALERTS.DESCRIPTION' },
        dateIntervalEnabled: true,
        // Each way in asks for other summaries.
        saveState: false,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.ALERTS', 'summaries'),
    },
  ],
  sections: [section('company.alerts', () => import('./CompanyAlerts.vue'))],
  renderers: { SUMMARY_CONTENT: summaryContent, SUMMARY_GROUP: summaryGroup, SUMMARYTYPE: summaryPeriod },
})
