/*
 * Describes the record classes for metrics, reports and summaries as plain data. The list is
 * joined into recordTypes, and registryEntry then turns each item into its registry form and fills
 * in what was left out.
 */
import { withDelegatedRights, tenantOwned, ofCompany, standardRecord } from '../interfaceGroups.ts'
import { countStats, defineRecordTypes, rightsOf } from '../recordType.ts'

/**
 * Both stats name their set because the default would keep the underscore:
 * 'METRIC_REPORT_STAT_COUNT' yields METRIC_REPORT, not METRICREPORT. With the TENANT scope the
 * first becomes key and right METRIC_REPORT_STAT_COUNT_TENANT with countPath 'METRICREPORT/ALL'.
 * Metric omits module and rights, so it requires the module METRIC and gets all seven METRIC_
 * rights.
 */
export const metrics = defineRecordTypes([
  {
    class: 'model.metric.Metric',
    path: 'metric',
    name: 'METRIC',
    interfaces: [standardRecord, ofCompany, 'ExcelImportable', 'MetricSpecRelatedEntity'],
  },
  {
    class: 'model.metric.report.MetricReport',
    path: 'metric-report',
    name: 'METRIC_REPORT',
    module: 'METRIC_REPORTS',
    interfaces: [standardRecord, 'DueDatedEntity', 'RevivableEntity', 'Taggable'],
    stats: [countStats('METRIC_REPORT_STAT_COUNT', ['TENANT'], { set: 'METRICREPORT', dashboardOnly: true })],
  },
  {
    class: 'model.metric.report.MetricReportSpec',
    path: 'metric-report-spec',
    name: 'METRIC_REPORTSPEC',
    module: 'METRIC_REPORTS',
    interfaces: [
      standardRecord,
      withDelegatedRights,
      'HistoryOwner',
      'MonthlyYearlyReportableEntity',
      'PublishStateOwner',
      'StateOwner',
      'Taggable',
    ],
    stats: [
      countStats('METRIC_REPORTSPEC_STAT_COUNT', ['TENANT'], {
        set: 'METRICREPORTSPEC',
        dashboardOnly: true,
      }),
    ],
    stateRule: 'Publish',
  },
  {
    class: 'model.dashboard.ReportSpec',
    path: 'report-spec',
    name: 'REPORT_SPEC',
    module: null,
    rights: rightsOf('REPORT_SPEC', 'list'),
    interfaces: [tenantOwned, 'Nameable'],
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
    interfaces: [tenantOwned, 'Nameable'],
  },
])
