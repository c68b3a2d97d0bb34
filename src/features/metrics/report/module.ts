/*
 * Declares metric reports to the framework: record class, list, menu entry, count tile, pages and
 * the link that stands for a report. Nearly all of it is plain data that the framework reads; the
 * pages are functions, so that their components load when first asked for. The renderer kind is
 * typed by the merged interface and implemented under the same key.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { metricReportClass } from './metricReportClass'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    METRICREPORT: true
  }
}

export default defineModule({
  definition: {
    moduleName: 'metric-report',
    primaryEntity: { class: metricReportClass },
    ui: {
      icon: 'fa-tachometer',
      translationBaseKey: 'METRICREPORT',
      // The server makes them from their specifications.
      states: { new: false },
      list: { dateIntervalEnabled: true, userQueryField: 'createdByIds', hideCompanyFilter: true },
      typeInfo: { keys: ['METRICREPORT'], clazz: 'text-warning', name: 'METRICREPORT.MULTIPLE_NAME' },
      menu: {
        list: {
          id: 'metricreport-multiple_name',
          parent: 'metric-title',
          after: 'metric-import_from_excel',
        },
      },
      statDefs: [
        {
          statKey: 'METRIC_REPORT_STAT_COUNT_TENANT',
          class: 'yellow',
          countPath: { address: 'METRICREPORT/AUTHORIZED' },
        },
      ],
    },
  },
  pages: {
    list: () => import('./MetricReportList.vue'),
    record: () => import('./MetricReportPage.vue'),
  },
  renderers: {
    METRICREPORT: recordLink<{ name?: string; description?: string }>({
      // `||` rather than `??`, so that an empty name gives way to the description too.
      name: ({ name, description }) => name || description,
      maxLength: 500,
    }),
  },
})
