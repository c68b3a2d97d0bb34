/*
 * Declares the metric feature to the framework: its pages, menu entries, breadcrumbs, renderers,
 * labels and field kinds. Pages and inputs are given as functions that import their component, so
 * that code is loaded only when one is called. The type declarations come first and extend the
 * framework's own interfaces; their keys are the ones that the renderers and field kinds at the
 * end supply.
 */
import { companyPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { showNumber } from '@/core/i18n/numberFormat'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { type Metric, metricClass, metricName } from './metric'
import type { SpecItem } from './specItems'

/**
 * Merged into the framework's interface for type checking only. Each kind named here has its input
 * and display under fieldKinds below, so a renamed kind must change in both places.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    metric: FieldType<number>
    metricSpecChooseMultiple: FieldType<SpecItem[], { metricSpecNotRef?: boolean }>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    METRIC: true
    METRIC_NUMBER: true
  }
}

/**
 * Sorting gets the bare value, since formatted text would not sort as numbers. A missing value
 * counts as 0 in both cases, and text that is no number is displayed as 0 too.
 */
const figure: RendererKind<number | string | null | undefined> = (value, type) =>
  type === 'sort' ? value || 0 : showNumber(Number(value) || 0)

/**
 * Menu entries refer to each other by id: the list, upload and import entries name 'metric-title'
 * as parent, upload follows the list, and import follows upload. Changing an id means changing the
 * entries that name it.
 */
export default defineModule({
  definition: {
    moduleName: 'metric',
    stateNamingConvention: 'rest-path',
    primaryEntity: { class: metricClass },
    ui: {
      icon: 'fa-tachometer',
      translations: { name: 'METRIC.ITEMS', new: 'METRIC.ACTIONS.NEW', import: 'METRIC.TITLE_IMPORT' },
      typeInfo: { clazz: 'text-primary', name: 'METRIC.FILTER_NAME' },
      list: {
        dateIntervalEnabled: true,
        userQueryField: 'createdByActorIds',
        dateQueryField: 'validOnDate',
        dateFilterLabelKey: 'LIST.GENERAL.DATE',
      },
      menu: {
        list: {
          id: 'metric-multiple_name',
          label: 'METRIC.MULTIPLE_NAME',
          parent: 'metric-title',
          index: 0,
        },
        import: {
          id: 'metric-import_from_excel',
          label: 'METRIC.IMPORT_FROM_EXCEL',
          parent: 'metric-title',
          after: 'metric-upload',
        },
        shouldAddNewAsHiddenMenu: true,
        customItems: [
          {
            id: 'metric-title',
            label: 'METRIC.TITLE',
            module: 'METRIC',
            after: 'menu-subcontractor-subcontractor',
            subItems: [],
          },
          {
            id: 'metric-upload',
            label: 'METRIC.UPLOAD',
            permission: 'UI_GENERAL_CREATE',
            ...companyPage('company.bulk-metric'),
            parent: 'metric-title',
            after: 'metric-multiple_name',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./MetricList.vue'),
    record: () => import('./MetricPage.vue'),
    import: () => import('./bulk/MetricImport.vue'),
    states: {
      edit: {
        // Builds the trail from the general to the particular: all metrics, the company's metrics,
        // then this one. The company step is left out for a record without a company reference.
        onEnter({ record }) {
          const { _id, name, companyRef } = record
          const trail = breadcrumbService.addRootItem('METRIC.ALL', 'metrics')
          if (companyRef) trail.addCompanyList(companyRef, 'METRIC.MULTIPLE_NAME', 'company.list.metrics')
          trail.addCustomItem(metricName(name), 'metric', { metricId: _id })
        },
      },
    },
  },
  states: [
    {
      name: 'company.bulk-metric',
      url: '/metric/bulk',
      component: () => import('./bulk/MetricBulkEntry.vue'),
      data: { pageHeader: { title: 'METRIC.UPLOAD', titleSmall: 'METRIC.UPLOAD' } },
      // Unlike the trail of a single record, this one reads the company's id unconditionally, so
      // the page has to be entered with a company.
      onEnter: ({ company }) =>
        breadcrumbService
          .addRootItem('METRIC.ALL', 'metrics')
          .addCompanyList(company, 'METRIC.MULTIPLE_NAME', 'company.list.metrics')
          .addCustomItem('METRIC.BULK', 'company.bulk-metric', { companyId: company._id }),
    },
  ],
  renderers: {
    METRIC: recordLink<Metric>({ name: ({ name }) => metricName(name), maxLength: 500 }),
    METRIC_NUMBER: figure,
  },
  labels: {
    metricName: { prefix: 'METRIC.NAME', empty: '' },
    metricCategory: { prefix: 'METRIC.CATEGORY' },
    metricSpecClass: { prefix: 'METRIC.CLASSES' },
  },
  fieldKinds: {
    metric: { input: () => import('@/framework/fields/inputs/NumberInput.vue'), show: showNumber, width: 4 },
    metricSpecChooseMultiple: {
      input: () => import('./MetricSpecSelect.vue'),
      // Puts each chosen metric on a line of its own; an empty choice gives an empty text.
      show: (specs) => specs.map((spec) => metricName(spec)).join('\n'),
      width: 12,
    },
  },
})
