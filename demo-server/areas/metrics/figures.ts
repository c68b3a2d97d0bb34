/*
 * Works out the figures behind charts and summary pages. Metric reports split the listed metrics
 * by name, then by group of companies, then by month, and reduce each month to one number; a
 * calculated metric is worked out anew from summed inputs, because rates cannot be added up. The
 * summary routes either merge the summaries of several companies into one per group and period, or
 * turn them into a score for each company. Nothing is stored here: each answer is computed from
 * the records at the time of the request.
 */
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { companyIdsOf } from '../../records/query.ts'
import type { Records } from '../../records/records.ts'
import { calculate } from './formula.ts'
import { monthOf } from './months.ts'
import { calculatedSpecs } from './references.ts'
import type { ReportRequest } from '../../records/reports.ts'
import type { StoredRecord } from '../../records/store.ts'

interface Metric extends StoredRecord {
  name: string
  value: number
  validOnDate: number
  companyRef: Reference
}

interface Summary extends StoredRecord {
  summaryType: string
  summaryGroupRef?: Reference
  summaryDetailName?: string
  count: number
  totalItems: number
}

const periods = ['DAILY', 'WEEKLY', 'MONTHLY']

const sumOf = (metrics: Metric[]) => metrics.reduce((total, { value }) => total + Number(value), 0)

/** The sum of several companies' figures of a month; a formula is applied to the sums of what it is made of. */
function together(metrics: Metric[], all: Metric[]): number {
  // The first metric decides for the whole list, so callers must pass a list that is not empty and
  // holds one metric name. metricReport sees to both.
  const spec = calculatedSpecs.find(({ name }) => name === metrics[0]!.name)
  if (!spec) return sumOf(metrics)
  const companies = new Set(metrics.map(({ companyRef }) => companyRef._id))
  // Takes the other figures of the same companies, since the list itself holds only the rate. With
  // 300 and 100 training hours and 100 and 50 employees, the sums are 400 and 150 and the result
  // is 2.67, where adding the rates 3 and 2 would give 5.
  const own = all.filter(({ companyRef }) => companies.has(companyRef._id))
  const sums = spec.dependentOnMetricSpecIds.map((id) => [id, sumOf(own.filter(({ name }) => name === id))])
  return calculate(spec.expressionText, Object.fromEntries(sums))
}

/**
 * Months come out in the order in which they are first met, so metricReport sorts by date
 * beforehand to get its points in time order.
 */
function byMonth(metrics: Metric[]): Map<string, Metric[]> {
  const months = new Map<string, Metric[]>()
  for (const metric of metrics) {
    const month = monthOf(metric.validOnDate)
    const known = months.get(month)
    if (known) known.push(metric)
    else months.set(month, [metric])
  }
  return months
}

/** One chart a metric, with a line for each group of companies. */
function metricReport({ records, list, groups }: ReportRequest) {
  // Built from the stored metrics and not from the list, because a list filtered to one rate lacks
  // the figures its formula needs.
  const all = byMonth(records.all<Metric>('metric'))
  const monthly = (metrics: Metric[]) =>
    [...byMonth(metrics.toSorted((a, b) => a.validOnDate - b.validOnDate))].map(([name, ofMonth]) => ({
      name,
      value: { value: Number(together(ofMonth, all.get(name)!).toFixed(4)) },
    }))
  const names = [...new Set(list.map((metric) => String(metric.name)))]
  const aggregates = names.map((name) => {
    const metrics = (list as Metric[]).filter((metric) => metric.name === name)
    const title = `METRIC.NAME.${name}`
    // Without groups a single line takes in every metric of that name.
    const lines = groups.length ? groups : [{ name: title, includes: () => true }]
    return {
      name: title,
      comparable: true,
      value: lines.map((line) => ({
        name: line.name,
        value: monthly(metrics.filter(line.includes)),
      })),
    }
  })
  return { statValues: [], aggregates }
}

/**
 * A record that is not completed is still ageing, so its age runs up to now.
 */
const ageInDays = ({ creationDate, completionDate }: StoredRecord) =>
  (Number(completionDate ?? Date.now()) - Number(creationDate)) / 86_400_000

const mean = (numbers: number[]) =>
  numbers.length ? Math.round(numbers.reduce((sum, number) => sum + number, 0) / numbers.length) : 0

/** Those of all companies together: one a group and detail. */
function consolidate(records: Records, query: EntityQuery, companyQuery?: EntityQuery) {
  const merged = new Map<string, Summary>()
  for (const summary of records.query<Summary>('summary', query, companyQuery)) {
    // The related records and the company belong to one summary alone and would be misleading on a
    // merged one, so they are dropped.
    const { relatedEntities: _records, companyRef: _company, ...figures } = summary
    const key = [summary.summaryType, summary.summaryGroupRef?._id, summary.summaryDetailName].join(' ')
    const known = merged.get(key)
    // Counts and totals add up: 3 of 40 and 2 of 60 become 5 of 100. The remaining fields are
    // those of the summary met last.
    merged.set(key, {
      ...figures,
      count: summary.count + (known?.count ?? 0),
      totalItems: summary.totalItems + (known?.totalItems ?? 0),
    })
  }
  const all = [...merged.values()]
  // Each period gets an entry, with an empty list if it has no summaries.
  return Object.fromEntries(
    periods.map((type) => [type, all.filter(({ summaryType }) => summaryType === type)]),
  )
}

/** One row a company: how much of what was checked is in order, and who looks after it. */
function scorecard(records: Records, summaryType: string, query: EntityQuery, companyQuery?: EntityQuery) {
  const summaries = records.query<Summary>('summary', { summaryType })
  const jobs = records.all('job')
  return records.query('company', { ...query, ...companyQuery }).map((company) => {
    const isOwn = (record: StoredRecord) => companyIdsOf(record).includes(company._id)
    const own = summaries.filter(isOwn)
    const assigned = (role: string) =>
      jobs
        .filter(isOwn)
        .flatMap(({ jobAssignments }) => jobAssignments as { managingRole: string; userRef: Reference }[])
        .find(({ managingRole }) => managingRole === role)?.userRef
    // The share that needs attention in each summary; one that covers no items counts as 0 instead
    // of dividing by zero. Shares of 2/10 and 1/20 average 0.125, which makes a score of 88 after
    // rounding. A company without summaries scores 100.
    const missed = own.map(({ count, totalItems }) => (totalItems ? count / totalItems : 0))
    return {
      _id: company._id,
      company,
      score: Math.round(100 - 100 * (missed.reduce((sum, share) => sum + share, 0) / (missed.length || 1))),
      safetySpecialist: assigned('SAFETY_SPECIALIST'),
      doctor: assigned('DOCTOR'),
      healthSupport: assigned('HEALTH_SUPPORT'),
      summaries: Object.fromEntries(
        own.flatMap((summary) => (summary.summaryGroupRef ? [[summary.summaryGroupRef._id, [summary]]] : [])),
      ),
    }
  })
}

export default defineArea({
  reports: {
    METRIC: metricReport,
    NCR: ({ list }) => ({
      statValues: [
        { name: 'NCR.MULTIPLE_NAME', value: list.length },
        { name: 'NCR.AVERAGE_AGE', value: mean(list.map(ageInDays)) },
      ],
    }),
    AUDIT: ({ list }) => ({
      statValues: [
        {
          name: 'AUDIT.AUDIT_RISK',
          value: list.reduce((sum, { totalAmount }) => sum + Number(totalAmount ?? 0), 0),
        },
      ],
    }),
  },
  routes(app) {
    app.post('/tulan/summary/query-consolidated', async (c) =>
      c.json(consolidate(c.var.records, await c.req.json<EntityQuery>())),
    )
    app.post('/tulan/summary/query-consolidated/company-query', async (c) =>
      c.json(consolidate(c.var.records, {}, await c.req.json<EntityQuery>())),
    )
    app.post('/tulan/summary/consolidated-per-company/:type/query/*', async (c) => {
      // What is left of the body besides the two named queries is a query for companies as well,
      // and it wins over entityQuery where both set the same key.
      const { entityQuery, companyQuery, ...query } = await c.req.json<Record<string, EntityQuery>>()
      return c.json({
        list: scorecard(c.var.records, c.req.param('type'), { ...entityQuery, ...query }, companyQuery),
      })
    })
  },
})
