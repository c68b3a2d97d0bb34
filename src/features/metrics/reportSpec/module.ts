/*
 * Declares report specifications to the framework: record class, list, menu, pages, renderers,
 * labels and the editor block that shows metrics. The three renderer kinds are typed by the merged
 * interface and implemented under the same keys. In the menu the list comes after
 * `metricreport-multiple_name`, an id that the report module assigns, so the two have to be
 * changed together. Pages and block are functions, which keeps their components out of the first
 * load.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type MetricReportSpec, metricReportSpecClass } from './metricReportSpec'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    METRICREPORTSPEC: true
    METRICREPORTSPECPERIOD: true
    METRICREPORTSPECSTATE: true
  }
}

/**
 * A translation key, used by the shorthand in `typeInfo`. The `name` in the record link further
 * down is the record's own and hides this one.
 */
const name = 'METRICREPORTSPEC.MULTIPLE_NAME'

export default defineModule({
  definition: {
    moduleName: 'metric-report-spec',
    primaryEntity: { class: metricReportSpecClass, stateParent: 'managing-entity' },
    ui: {
      icon: 'fa-tachometer',
      translationBaseKey: 'METRICREPORTSPEC',
      translations: { new: 'METRICREPORTSPEC.ACTIONS.NEW' },
      list: { dateIntervalEnabled: true, userQueryField: 'createdByIds', hideCompanyFilter: true },
      typeInfo: { keys: ['METRICREPORTSPEC'], clazz: 'text-warning', name },
      menu: {
        list: {
          id: 'metricreportspec-multiple_name',
          parent: 'metric-title',
          after: 'metricreport-multiple_name',
        },
        customItems: [
          {
            id: 'metricreportspec-actions-new',
            label: 'METRICREPORTSPEC.ACTIONS.NEW',
            sref: 'managing-entity.metric-report-spec-new',
            permission: 'METRIC_REPORTSPEC_CREATE',
            hiddenOnMenu: true,
          },
        ],
      },
      statDefs: [
        {
          statKey: 'METRIC_REPORTSPEC_STAT_COUNT_TENANT',
          class: 'yellow',
          countPath: { address: 'METRICREPORTSPEC/AUTHORIZED' },
        },
      ],
    },
  },
  pages: {
    list: () => import('./MetricReportSpecList.vue'),
    record: () => import('./MetricReportSpecPage.vue'),
    // A function, so that each new record gets arrays of its own and entries added to one can't
    // turn up in the next.
    newRecord: () => ({
      metricSpecRefs: [],
      valueScope: 'MONTHLY',
      metricReportComponents: [],
      applicableCompaniesContainerRefs: [],
    }),
  },
  renderers: {
    METRICREPORTSPEC: recordLink<MetricReportSpec>({
      // An empty name counts as none here, and the description takes its place.
      name: ({ name, description }) => name || description,
      maxLength: 500,
    }),
    METRICREPORTSPECPERIOD: label('METRICREPORTSPEC.DURATION_SCOPE'),
    METRICREPORTSPECSTATE: label('METRICREPORTSPEC.PUBLISH_STATE', { tones: { Published: 'success' } }),
  },
  labels: {
    metricDurationScope: { prefix: 'METRICREPORTSPEC.DURATION_SCOPE' },
    publishState: { prefix: 'METRICREPORTSPEC.PUBLISH_STATE' },
    metricSpecSectionDisplayType: { prefix: 'METRICREPORTSPEC.DISPLAY_TYPE' },
    metricTimeframe: { prefix: 'METRICREPORTSPEC.TIME_FRAME' },
    metricComparisonType: { prefix: 'METRICREPORTSPEC.COMPARISON_TYPE' },
  },
  blockTools: {
    metricSpec: {
      name: 'METRICREPORTSPEC.BLOCK',
      icon: 'fa-tachometer',
      // The key `metricSpec` above is also the block type by which the metrics of a document are
      // found, so stored documents depend on it.
      component: () => import('./block/MetricBlock.vue'),
    },
  },
})
