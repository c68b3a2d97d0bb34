/**
 * Ties the report module's primary entity to its record class.
 */
export const metricReportClass = 'com.halvestor.tulan.model.metric.report.MetricReport'
