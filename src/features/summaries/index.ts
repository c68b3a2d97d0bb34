import { defineAsyncComponent } from 'vue'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineFeature } from '@/framework/modules/feature'

/** What needs attention, for pages that show it at a glance. */
export const AlertSummaries = defineAsyncComponent(() => import('./AlertSummaries.vue'))

export default defineFeature({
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
})
