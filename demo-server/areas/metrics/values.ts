/*
 * Keeps calculated metrics in line with entered ones, deletes values by month and exports them as
 * a spreadsheet. Creating, changing or removing a metric runs hooks that lead to `recalculate`,
 * which looks at the values of the same company and month. It then stores or removes each figure
 * that depends on the one that changed. Bulk deletion leaves calculated figures alone, since they
 * go with their inputs through the same hooks.
 */
import writeSheet from 'write-excel-file/node'
import en from '../../../src/features/metrics/metric/texts/en.json' with { type: 'json' }
import tr from '../../../src/features/metrics/metric/texts/tr.json' with { type: 'json' }
import { defineArea } from '../../areas.ts'
import type { Reference, Services } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { calculate } from './formula.ts'
import { monthOf } from './months.ts'
import { calculatedSpecs, metricSpecs } from './references.ts'

interface Metric extends StoredRecord {
  specRef: Reference
  companyRef: Reference
  validOnDate: number
  value: number
}

const excel = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
const headings = {
  TR: ['Referans no.', 'Gösterge', 'Firma', 'Ay', 'Değer', 'Oluşturan'],
  EN: ['Reference no.', 'Metric', 'Company', 'Month', 'Value', 'Created by'],
}
/**
 * Lets bulk deletion skip the figures nobody entered.
 */
const calculatedIds = new Set(calculatedSpecs.map(({ _id }) => _id))

/** The figures that follow from an entered one change with it. */
function recalculate(
  { specRef, companyRef, validOnDate, ownerId, createdByRef }: Metric,
  services: Services,
  records?: Records,
) {
  const affected = calculatedSpecs.filter(({ dependentOnMetricSpecIds: ids }) =>
    (ids as string[]).includes(specRef?._id),
  )
  if (!affected.length) return
  const { store } = services
  const month = monthOf(validOnDate)
  // Only values of the same company and calendar month enter a formula; the exact day within the
  // month does not matter.
  const own = store
    .all<Metric>('metric')
    .filter((one) => one.companyRef._id === companyRef._id && monthOf(one.validOnDate) === month)
  const figures = Object.fromEntries(own.map(({ specRef, value }) => [specRef._id, Number(value)]))
  for (const spec of affected) {
    const known = own.find((one) => one.specRef._id === spec._id)
    // A figure with an input missing cannot be calculated, so an earlier result is removed instead
    // of being left outdated.
    if (!spec.dependentOnMetricSpecIds.every((id) => id in figures)) {
      if (known) store.remove('metric', known._id)
      continue
    }
    // Rounds to four decimals: 1 divided by 3 is stored as 0.3333, and 2 stays 2 because `Number`
    // drops the trailing zeros.
    const value = Number(calculate(spec.expressionText, figures).toFixed(4))
    // The order of the spreads matters: `known` overrides the defaults, so an existing figure
    // keeps its id, creator and creation date, and only `value` changes. A new one gets a unique
    // name only when the caller passed `records`, which the call for a removed metric does not.
    store.put('metric', {
      _id: newRecordId(),
      ...(!known && { uniqueName: records?.newUniqueName('metric') }),
      _class: 'com.halvestor.tulan.model.metric.Metric',
      name: spec.name,
      specRef: { _id: spec._id, name: spec.name, type: spec._class },
      companyRef,
      ownerId,
      createdByRef,
      validOnDate,
      creationDate: Date.now(),
      archived: false,
      ...known,
      value,
    })
  }
}

/** A value is named by the code of what it is about. */
function settle(metric: StoredRecord, records: Records, services: Services): void {
  const { specRef } = metric as Metric
  // Stored only when the name differs. The sheet later looks its metric titles up by this name.
  if (metric.name !== specRef?._id) services.store.put('metric', { ...metric, name: specRef?._id })
  recalculate(metric as Metric, services, records)
}

/** Only what was entered this month can still be taken back, and only by those who may delete it. */
function removeMonth(records: Records, query: Record<string, unknown>): void {
  const thisMonth = monthOf(Date.now())
  // The month of entry decides, not the month the value is for: a value for last March that was
  // entered today can still be deleted.
  const found = records
    .query<Metric>('metric', query)
    .filter(
      ({ specRef, creationDate }) =>
        !calculatedIds.has(specRef._id) && monthOf(Number(creationDate)) === thisMonth,
    )
  records.together(() => found.forEach(({ _id }) => records.remove('metric', _id)))
}

function makeSheet(records: Records, found: Metric[]): Promise<Buffer> {
  const isTurkish = records.user.languageId.toUpperCase() === 'TR'
  const titles = headings[isTurkish ? 'TR' : 'EN']
  // A name without a text is shown as it is. The cells of each row below must keep the order of
  // `headings`.
  const names: Record<string, string> = (isTurkish ? tr : en).METRIC.NAME
  const rows = found.map(({ uniqueName, name, companyRef, validOnDate, value, createdByRef }) => [
    String(uniqueName ?? ''),
    names[String(name)] ?? String(name),
    companyRef.name ?? '',
    monthOf(validOnDate),
    Number(value),
    (createdByRef as Reference | undefined)?.name ?? '',
  ])
  return writeSheet([titles.map((value) => ({ value, fontWeight: 'bold' as const })), ...rows]).toBuffer()
}

export default defineArea({
  afterCreate: { metric: settle },
  afterUpdate: {
    // A change can move a value to another month, company or metric, so both places are
    // recalculated. If it moves from March to April, `settle` deals with April, and the call with
    // `before` updates or removes the March figure.
    metric(now, before, records, services) {
      settle(now, records, services)
      recalculate(before as Metric, services)
    },
  },
  afterRemove: { metric: (removed, services) => recalculate(removed as Metric, services) },
  routes(app) {
    app.post('/tulan/metric/delete/bulk', async (c) => {
      const { records } = c.var
      records.demand('METRIC_DELETE_CREATEDBY_SELF')
      const query = await c.req.json<Record<string, unknown>>()
      // Both lists must be present and not empty. Otherwise nothing is deleted and the answer is
      // still an empty object.
      const isNarrowed = ['companyIds', 'specIds'].every((name) => (query[name] as unknown[])?.length)
      if (isNarrowed) removeMonth(records, query)
      return c.json({})
    })

    app.post('/tulan/metric/query/as-excel/:reportSpecId?', async (c) => {
      const { records } = c.var
      records.demand('METRIC_LIST')
      const id = c.req.param('reportSpecId')
      const { reportsToFilter = [] } = (id ? records.get('report-spec', id).reportConfigWithQuery : {}) as {
        reportsToFilter?: string[]
      }
      // A report lists its metrics by text key, so the name `employee_count` is looked for as
      // `METRIC.NAME.employee_count`. Without a report id the list is empty and no metric is
      // picked.
      const wanted = metricSpecs.filter(({ name }) => reportsToFilter.includes(`METRIC.NAME.${name}`))
      const specIds = wanted.map(({ _id }) => _id)
      // `specIds` comes after the body, so the report decides the metrics even if the client sends
      // its own.
      const found = records.query<Metric>('metric', { ...(await c.req.json<object>()), specIds })
      return c.body(new Uint8Array(await makeSheet(records, found)), 200, { 'Content-Type': excel })
    })
  },
})
