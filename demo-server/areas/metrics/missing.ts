/*
 * Tells which metrics a set of companies still has to enter for a month, next to those they have
 * entered. Requests that name report specifications are handed on to the next handler of the same
 * path, so this route has to be registered before the one in reports.ts, which answers whatever
 * reaches it.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { monthOf } from './months.ts'
import { metricSpecs } from './references.ts'

interface Metric extends StoredRecord {
  specRef: Reference
  companyRef: Reference
  validOnDate: number
}

interface Asked {
  companyIds?: string[]
  /** Asks what reports need, which is answered elsewhere. */
  metricReportSpecIds?: string[]
  validOnDate?: number
}

const entered = metricSpecs.filter((spec) => !('expressionText' in spec))
const enteredIds = entered.map(({ _id }) => _id)

/** What companies have not entered for a month, and what they have. */
function valuesOf(records: Records, companyIds: string[], date: number, respectsRights: boolean) {
  const alreadyInputtedMetrics = records
    .query<Metric>('metric', { companyIds, specIds: enteredIds })
    .filter(({ validOnDate }) => monthOf(validOnDate) === monthOf(date))
  // Nothing is asked of somebody who may not enter it.
  const asked =
    respectsRights && !records.holds('METRIC_CREATE')
      ? []
      : entered.filter(({ showOnBulkInsert }) => showOnBulkInsert)
  const missing = records.query('company', { ids: companyIds }).map(({ _id }) => {
    const own = alreadyInputtedMetrics.filter(({ companyRef }) => companyRef._id === _id)
    return [_id, asked.filter((spec) => !own.some(({ specRef }) => specRef._id === spec._id))] as const
  })
  // Companies that lack nothing are left out of the map altogether.
  return {
    requiredAndNotPresentMetricSpecsPerCompany: Object.fromEntries(
      missing.filter(([, specs]) => specs.length),
    ),
    alreadyInputtedMetrics,
  }
}

export default defineArea({
  routes(app) {
    app.post('/tulan/metric/get-required-specs', async (c, next) => {
      const { companyIds, metricReportSpecIds, validOnDate } = await c.req.json<Asked>()
      // An empty list is handed on as well, as only an absent or null one stays here.
      if (metricReportSpecIds) return next()
      const { records } = c.var
      records.demand('METRIC_LIST')
      if (!companyIds?.length || !validOnDate) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(valuesOf(records, companyIds, validOnDate, c.req.query('respectRoleRights') === 'true'))
    })
  },
})
