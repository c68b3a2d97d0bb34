/*
 * Renders body mass indexes, diagnoses and the two suitability reports of an examination. The
 * index kinds share one table of limits, which gives both the name and the colour of a status.
 */
import { numberFormat } from '@/core/i18n/numberFormat'
import { t } from '@/ui/translate'
import { quantity } from '../factories'
import { emptyCell, status, type Tone } from '../markup'
import type { RendererKind } from '../rendererKind'

interface BmiType {
  /** The end of its name's key. */
  name: string
  /** Where the next type begins. */
  below: number
  tone: Tone
}

/**
 * Must stay in ascending order, because `typeOf` takes the first entry whose limit lies above the
 * index. Limits are exclusive: 24.9 is `NORMAL` and 25 is `OVERWEIGHT`. The last limit,
 * `Infinity`, catches all finite indexes from 40 up.
 */
const bmiTypes: BmiType[] = [
  { name: 'THIN', below: 18.5, tone: 'warning' },
  { name: 'NORMAL', below: 25, tone: 'success' },
  { name: 'OVERWEIGHT', below: 30, tone: 'warning' },
  { name: 'OBESEFIRST', below: 35, tone: 'error' },
  { name: 'OBESESECOND', below: 40, tone: 'error' },
  { name: 'OBESETHIRD', below: Infinity, tone: 'error' },
]

const typeOf = (index: number): BmiType => bmiTypes.find(({ below }) => index < below)!

/** What a body mass index means. */
const bmiName = (index: number): string => t(`FORMS.BMI_TYPE.${typeOf(index).name}`)

const twoDecimals = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2 })

const noIndex = { empty: '' }
export const bmiType = quantity(bmiName, noIndex)
export const bmiScore = quantity((index) => status(typeOf(index).tone, twoDecimals(index)), noIndex)
export const bmiWithType = quantity(
  (index) => status(typeOf(index).tone, `${twoDecimals(index)} (${bmiName(index)})`),
  noIndex,
)

interface Coded {
  _id?: string
  name?: string
}
interface Diagnosis extends Coded {
  diagnosisSource?: string
  /** The entry of the catalogue that the diagnosis was chosen from. */
  diagnosis?: { diagnosisSource?: string }
  diagnosisRef?: Coded
}

/**
 * With a `diagnosis`, the source comes from that entry but id and name from the record itself;
 * without one, `diagnosisRef` goes before the record's own fields. An `ICD10` diagnosis with id
 * `J10` and name `Flu` becomes `(J10) - Flu`.
 */
function diagnosisText(given: Diagnosis): string {
  const { diagnosisSource } = given.diagnosis ?? given
  const { _id, name = '' } = given.diagnosis ? given : (given.diagnosisRef ?? given)
  return name && diagnosisSource === 'ICD10' ? `(${_id}) - ${name}` : name
}

export const diagnoses: RendererKind<Diagnosis | Diagnosis[] | null | undefined, Coded> = (
  value,
  type,
  row,
) => {
  if (!value) return emptyCell(type)
  // Only a single diagnosis borrows the row's name when it has none.
  const all = Array.isArray(value) ? value : [{ ...value, name: value.name || row.name }]
  // Nameless diagnoses are dropped, so they leave no stray commas.
  return all.map(diagnosisText).filter(Boolean).join(', ')
}

interface SuitabilityReport {
  reportType?: string
  approved?: boolean
}

/** One of the two reports of an examination: whether the employee may do such work. */
export const suitability =
  (reportType: string, position: 0 | 1): RendererKind<SuitabilityReport[] | null | undefined> =>
  (reports) => {
    // The position means something only when there are exactly two reports; the type is compared
    // as well, and a mismatch or an undecided report shows nothing.
    const report = reports?.length === 2 ? reports[position] : undefined
    if (report?.reportType !== reportType || typeof report.approved !== 'boolean') return ''
    return report.approved ? 'Uygun' : 'Uygun değil'
  }
