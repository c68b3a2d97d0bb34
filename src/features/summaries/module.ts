/*
 * Declares the list of summaries and the scorecard report, a section with a company's alerts, and
 * the renderers for summary cells. Pages and section are imported when needed, while the renderers
 * come with this module.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy, section } from '@/framework/declaration/defineModule'
import { summaryContent, summaryGroup, summaryPeriod } from './summaryCells'

/**
 * Makes these names known to the type of renderer kinds; they have to match the keys under
 * `renderers` below.
 */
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
    {
      name: 'consolidated-summary-report',
      parent: 'list',
      url: '/consolidated-summary-report',
      // Its `scoreCardConfig` is resolved through `readScoreCardConfig`, which gives undefined
      // when the config can't be read, so a failed read doesn't reject here.
      component: () => import('./scorecard/ConsolidatedSummaryReport.vue'),
      resolve: { scoreCardConfig: lazy(() => import('./scorecard/scorecard'), 'readScoreCardConfig') },
      data: {
        pageHeader: { title: 'PAGE_HEADER.SCORECARD.TITLE', titleSmall: 'PAGE_HEADER.SCORECARD.DESCRIPTION' },
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.ALERT', 'consolidated-summary-report'),
    },
  ],
  sections: [
    section('company.alerts', () => import('./CompanyAlerts.vue'), { permission: 'UI_VIEW_SUMMARY' }),
  ],
  renderers: { SUMMARY_CONTENT: summaryContent, SUMMARY_GROUP: summaryGroup, SUMMARYTYPE: summaryPeriod },
})
