/*
 * Takes in metric values that people enter in bulk, either as JSON rows or as cells of an import,
 * and turns away those that cannot count. Both ways share the tests in problemOf: the value must
 * be a number, its month must not lie ahead, and a company has one value per metric and month. The
 * JSON route collects warnings in the user's language and carries on with the next row, while the
 * import throws a Fault holding both languages. Calculated metrics are refused either way.
 */
import { parseNumber } from '../../../src/core/i18n/numberParser.ts'
import en from '../../../src/features/metrics/metric/texts/en.json' with { type: 'json' }
import tr from '../../../src/features/metrics/metric/texts/tr.json' with { type: 'json' }
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { Fault } from '../general/imports.ts'
import { monthOf } from './months.ts'
import { metricSpecs } from './references.ts'

interface Sent extends Record<string, unknown> {
  specRef?: Reference
  companyRef?: Reference
  validOnDate?: number
  value?: number | string
}

const entered = metricSpecs.filter((spec) => !('expressionText' in spec))
/**
 * Turkish comes first, then English. storeValues picks from this list and from the pairs in
 * problems with one index, so their order has to agree.
 */
const names: Record<string, string>[] = [tr.METRIC.NAME, en.METRIC.NAME]
const plain = (text = '') => text.trim().toLocaleLowerCase('tr')

/**
 * A metric is found by its id or by its name in either language. Both sides are trimmed and
 * lower-cased by Turkish rules, so "İ" and "i" meet.
 */
function readSpec(text: string): Reference {
  const spec = entered.find(({ _id }) =>
    [_id, ...names.map((list) => list[_id])].map(plain).includes(plain(text)),
  )
  if (spec) return { _id: spec._id, name: spec.name, type: spec._class }
  throw new Fault([
    `“${text}” girilebilen bir gösterge değil.`,
    `“${text}” is no metric that can be entered.`,
  ])
}

/** A number, or its text with a decimal point. */
const numberIn = (sent: unknown): number => (String(sent ?? '').trim() ? Number(sent) : NaN)

/** What people have typed into a cell, with the marks of any language. */
const numberInCell = (cell: unknown): number =>
  numberIn(typeof cell === 'string' ? parseNumber(cell.replace(/\s/g, '')) : cell)

/**
 * Two dates within one month give the same key, which is how a second value for that month is
 * noticed.
 */
const keyOf = ({ specRef, companyRef, validOnDate = 0 }: Sent) =>
  `${companyRef?._id} ${specRef?._id} ${monthOf(validOnDate)}`

/**
 * A later day of the current month is still allowed; only a later month counts as ahead.
 */
const isAhead = ({ validOnDate = 0 }: Sent) =>
  validOnDate > Date.now() && monthOf(validOnDate) !== monthOf(Date.now())

const problems = {
  future: ['Gelecek bir ay için değer girilemez.', 'A month that is still to come can have no value.'],
  known: ['Bu ayın değeri zaten var.', 'This month already has a value.'],
  wrong: ['Değer bir sayı değil.', 'The value is no number.'],
} as const

const knownKeys = (records: Records) => new Set(records.all('metric').map((one) => keyOf(one)))

function problemOf(row: Sent, known: Set<string>): keyof typeof problems | undefined {
  if (Number.isNaN(numberIn(row.value))) return 'wrong'
  if (isAhead(row)) return 'future'
  return known.has(keyOf(row)) ? 'known' : undefined
}

/** Stores what it can, and says why the others stay out. */
function storeValues(records: Records, sent: Sent[]) {
  const language = records.user.languageId.toUpperCase() === 'TR' ? 0 : 1
  const known = knownKeys(records)
  const newEntities: StoredRecord[] = []
  const warnings: { message: string }[] = []
  for (const row of sent) {
    const spec = entered.find(({ _id }) => _id === row.specRef?._id)
    // A malformed row ends the whole call, unlike a row with a problem, which only adds a warning.
    if (!spec || !row.companyRef || !row.validOnDate) throw new Refusal(400, 'MALFORMED_REQUEST')
    const problem = problemOf(row, known)
    if (problem) {
      const name = names[language]![spec._id]
      warnings.push({
        message: `<b>${name}, ${monthOf(row.validOnDate)}:</b> ${problems[problem][language]}`,
      })
      continue
    }
    // A later row of this request for the same company, metric and month then gets the known
    // warning too.
    known.add(keyOf(row))
    newEntities.push(records.create('metric', { ...row, value: numberIn(row.value) }))
  }
  return { newEntities, warnings }
}

export default defineArea({
  imports: {
    metric: {
      readers: () => ({ spec: readSpec }),
      checks: {
        value({ value }) {
          if (Number.isNaN(numberInCell(value))) throw new Fault([...problems.wrong])
        },
        validOnDate({ spec, ...row }, records) {
          // The value has a check of its own, so 0 is passed here to keep problemOf from answering
          // wrong.
          const problem = problemOf({ ...row, value: 0, specRef: spec as Reference }, knownKeys(records))
          if (problem) throw new Fault([...problems[problem]])
        },
      },
      finish({ spec, value, ...row }) {
        return { ...row, value: numberInCell(value), specRef: spec, name: (spec as Reference).name }
      },
    },
  },
  routes(app) {
    app.post('/tulan/metric/import/bulk', async (c) => {
      const { records } = c.var
      records.demand('METRIC_CREATE')
      const { newEntities } = await c.req.json<{ newEntities?: Sent[] }>()
      if (!Array.isArray(newEntities)) throw new Refusal(400, 'MALFORMED_REQUEST')
      return c.json(records.together(() => storeValues(records, newEntities)))
    })
  },
})
