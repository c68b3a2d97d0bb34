/*
 * Turns the text cells of an import sheet into the fields of findings and events. The readers
 * parse single cells and throw a `Fault` with a Turkish and an English message when a text does
 * not fit. `finish` then works on the whole row: it takes the action and score columns out,
 * computes the risk score and adds the time to the date. `createImportedAction` takes the finished
 * record and splits its action off.
 */
import type { ImportRules } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes } from '../../records/recordTypes.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { Fault } from '../general/imports.ts'

type Fields = Record<string, unknown>

const plain = (text: unknown) => String(text ?? '').toLocaleLowerCase('tr')
/**
 * `flatMap` drops the empty array that stands for a blank piece: “a, ,b” gives a and b.
 */
const parts = (text: string, separator: string) => text.split(separator).flatMap((one) => one.trim() || [])

/** The first record of these types that has the text as its name or number. */
export function namedRecord(records: Records, paths: readonly string[], text: string): Reference {
  // The order of `paths` decides between equal names: with user before employee, the user wins.
  for (const path of paths) {
    const found = records
      .all(path)
      .find(({ name, uniqueName }) => [name, uniqueName].some((own) => plain(own) === plain(text)))
    if (found) return refTo(path, found)
  }
  throw new Fault([`“${text}” adında bir kayıt yok.`, `There is no record named “${text}”.`])
}

function readFactor(text: string): number {
  // A decimal comma counts as a point, so “0,5” gives 0.5. Text that is no number becomes NaN,
  // which fails the comparison just as zero and negative numbers do.
  const number = Number(text.replace(',', '.'))
  if (number > 0) return number
  throw new Fault([`“${text}” sıfırdan büyük bir sayı değil.`, `“${text}” is no number above zero.`])
}

/** In milliseconds since midnight. */
function readHour(text: string): number {
  // “9.05” and “09:05” both give 9 * 60 + 5 = 545 minutes. Without a match `hours` is undefined,
  // while the text “0” is truthy, so “0:00” passes.
  const [, hours, minutes] = /^([01]?\d|2[0-3])[:.]([0-5]\d)$/.exec(text) ?? []
  if (hours) return (Number(hours) * 60 + Number(minutes)) * minute
  throw new Fault([`“${text}” SS:DD biçiminde bir saat değil.`, `“${text}” is no time like HH:MM.`])
}

const scoringClasses: Record<string, string> = {
  FINE_KINNEY: '.FineKinneyRiskScoring',
  MATRIX: '.MatrixRiskScoring',
  PEAR_MATRIX_COMBINED: '.PearMatrixCombinedRiskScoring',
  SIMPLIFIED: '.SimpleRiskScoring',
}

/** Nothing while a row lacks an input of the method. */
function scoringOf(method: string, { simpleScore, consequenceTaxonomies, ...inputs }: Fields) {
  const { severity, probability, frequency } = inputs
  // Only FINE_KINNEY multiplies by the frequency: 6, 3 and 2 give 36 there and 18 with the other
  // products. A missing factor makes the product NaN, which the check below drops.
  const factors = [severity, probability, method === 'FINE_KINNEY' ? frequency : 1]
  // MINOR scores 1, MAJOR 2 and CRITICAL 3. An unknown or missing text has the index -1 and so
  // scores 0, which counts as no score.
  const riskScore =
    method === 'SIMPLIFIED'
      ? ['MINOR', 'MAJOR', 'CRITICAL'].indexOf(String(simpleScore)) + 1
      : factors.reduce<number>((product, factor) => product * Number(factor), 1)
  if (!riskScore || !scoringClasses[method]) return undefined
  const areas = consequenceTaxonomies ? [consequenceTaxonomies] : undefined
  return { _class: scoringClasses[method], ...inputs, consequenceTaxonomies: areas, riskScore }
}

const actionColumns: Record<string, string> = {
  preventiveName: 'name',
  preventiveDescription: 'description',
  preventiveAssignee: 'assigneeRefs',
  preventiveSupervisor: 'supervisingUserRef',
  preventiveDueDate: 'dueDate',
  preventiveCompletionDate: 'completionDate',
  'preventiveAction.state': 'state',
  'preventiveAction.cpaType': 'cpaType',
}

/** Moves the named columns out of the row. */
function take(row: Fields, fieldsByColumn: Record<string, string>): Fields {
  const taken: Fields = {}
  for (const [column, field] of Object.entries(fieldsByColumn)) {
    if (column in row) taken[field] = row[column]
    delete row[column]
  }
  return taken
}

/**
 * Each column maps to itself, so `take` moves these without renaming them.
 */
const scoreColumns = Object.fromEntries(
  ['severity', 'probability', 'frequency', 'simpleScore', 'consequenceTaxonomies'].map((one) => [one, one]),
)

/**
 * The import of findings and events: a score, a time of day for `dateField`, places, people, origins and one
 * corrective action a row, which `createImportedAction` stores.
 *
 * @example imports: { 'near-miss': scoredImport('date') }
 */
export const scoredImport = (dateField: string): Required<Pick<ImportRules, 'readers' | 'finish'>> => ({
  readers(records) {
    const person = (text: string) => namedRecord(records, ['user', 'employee'], text)
    // An origin may be of any type whose records are numbered; types earlier in `recordTypes` win
    // when a text fits several.
    const numbered = [...recordTypes.values()].filter((type) => type.numbered).map(({ path }) => path)
    return {
      severity: readFactor,
      probability: readFactor,
      frequency: readFactor,
      dateHour: readHour,
      reportedByRef: person,
      preventiveAssignee: (text) => [person(text)],
      preventiveSupervisor: (text) => namedRecord(records, ['user'], text),
      stemmingEntityUniqueName: (text) => [namedRecord(records, numbered, text)],
      tag: (text) => parts(text, ',').map((name) => namedRecord(records, ['tag'], name)),
      operationReferences: (text) =>
        parts(text, ';').map((name) => ({ operationRef: namedRecord(records, ['operation'], name) })),
    }
  },
  finish({ dateHour, zoneRef, machineryRef, tag, stemmingEntityUniqueName, ...row }, { riskScoringMethod }) {
    // The rest pattern made `row` a fresh object, so `take` may delete from it. Both calls have to
    // come before the spread below, or the columns would also stay on the record itself.
    const action = take(row, actionColumns)
    const riskScoring = scoringOf(String(riskScoringMethod), take(row, scoreColumns))
    // Date and hour are both in milliseconds, so a date at midnight plus the 545 minutes of “9:05”
    // becomes 09:05 that day. Midnight itself reads as 0 and is skipped, which leaves the same
    // moment.
    if (row[dateField] && dateHour) row[dateField] = Number(row[dateField]) + Number(dateHour)
    return {
      ...row,
      riskScoring,
      tags: tag,
      zoneRefs: zoneRef && [zoneRef],
      relatedMachineryRefs: machineryRef && [machineryRef],
      stemmingEntityRefs: stemmingEntityUniqueName,
      preventiveAction: Object.keys(action).length ? action : undefined,
    }
  },
})

/** Makes the action that came with an imported record a record of its own. */
export function createImportedAction(
  path: string,
  created: StoredRecord,
  records: Records,
  store: Store,
): void {
  const { preventiveAction, ...record } = created
  if (!preventiveAction) return
  // Puts the record back without its `preventiveAction`. This comes before the check of the name,
  // so an action without a name is dropped and gets no record.
  store.put(path, record)
  if (!(preventiveAction as Fields).name) return
  const { companyRef, departmentRef, riskScoring } = record
  // The sheet's values follow the defaults, so a state given there replaces “Open”. The origin
  // comes last and points to the imported record whatever the action holds.
  records.create('preventive', {
    state: 'Open',
    companyRef,
    departmentRef,
    riskScoring,
    ...(preventiveAction as Fields),
    stemmingEntityRefs: [refTo(path, record)],
  })
}
