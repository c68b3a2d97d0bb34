/*
 * Declares the record types for metrics, their reports, and saved or summarised ones, as data that
 * `registryEntry` expands. What is left out follows from `name`: `METRIC` alone yields the module
 * `METRIC` and rights such as `METRIC_CREATE`.
 */
import { approved, kept, ofCompany, usual } from '../interfaceGroups'
import { count, type RecordType, rightsOf } from '../recordType'

/**
 * `module: null` asks for no module, whereas leaving it out asks for the one named like the type.
 * Likewise `rights: {}` leaves every right null, and `rightsOf('REPORT_SPEC', 'list')` gives just
 * `REPORT_SPEC_LIST`. The `set` replaces the stem's first part: `METRICREPORT/ALL` is counted, not
 * `METRIC_REPORT/ALL`.
 */
export const metrics: RecordType[] = [
  {
    class: 'model.metric.Metric',
    path: 'metric',
    name: 'METRIC',
    interfaces: [usual, ofCompany, 'ExcelImportable', 'MetricSpecRelatedEntity'],
  },
  {
    class: 'model.metric.report.MetricReport',
    path: 'metric-report',
    name: 'METRIC_REPORT',
    module: 'METRIC_REPORTS',
    interfaces: [usual, 'DueDatedEntity', 'RevivableEntity', 'Taggable'],
    stats: [count('METRIC_REPORT_STAT_COUNT', ['TENANT'], { set: 'METRICREPORT', dashboardOnly: true })],
  },
  {
    class: 'model.metric.report.MetricReportSpec',
    path: 'metric-report-spec',
    name: 'METRIC_REPORTSPEC',
    module: 'METRIC_REPORTS',
    interfaces: [
      usual,
      approved,
      'HistoryOwner',
      'MonthlyYearlyReportableEntity',
      'PublishStateOwner',
      'StateOwner',
      'Taggable',
    ],
    stats: [
      count('METRIC_REPORTSPEC_STAT_COUNT', ['TENANT'], { set: 'METRICREPORTSPEC', dashboardOnly: true }),
    ],
    stateRule: 'Publish',
  },
  {
    class: 'model.dashboard.ReportSpec',
    path: 'report-spec',
    name: 'REPORT_SPEC',
    module: null,
    rights: rightsOf('REPORT_SPEC', 'list'),
    interfaces: [kept, 'Nameable'],
  },
  {
    class: 'model.summary.Summary',
    path: 'summary',
    name: 'SUMMARY',
    module: null,
    rights: {},
    interfaces: ['CreationDatedEntity', 'OwnableEntity'],
  },
  {
    class: 'service.report.SavedReport',
    path: 'saved-report',
    name: 'SAVED_REPORT',
    module: null,
    rights: {},
    interfaces: [kept, 'Nameable'],
  },
]
