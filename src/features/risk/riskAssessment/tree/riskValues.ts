/*
 * Finds the score items among a row's children by their codes, reads and writes their values, and
 * turns them into a score with its figures, band and style. Codes are compared only in their plain
 * form, and each input can occur twice, before and after the action. Entering a value stores it
 * first and then derives the score from the row, while showing a score works it out again from the
 * inputs, except where the stored one is needed. The field groups at the end use the same plain
 * codes.
 */
import { numberFormat, showNumber } from '@/core/i18n/numberFormat'
import { t } from '@/ui/translate'
import { type AlertClass, kestraLevel, riskDefinition, riskScoringDisplayService } from '../../scoring/bands'
import { isScoringMethod, type RiskScoring, type ScoringMethod } from '../../scoring/riskScoring'
import { withScore } from '../../scoring/scales'
import { asNumber, hasValue, type TreeElement } from './elements'

const itemCodes = {
  severity: 'severity',
  probability: 'probability',
  frequency: 'frequency',
  riskScore: 'riskScore',
  pastIncidents: 'past_incidents_score',
  technicalPrecautions: 'technical_precautions_score',
  training: 'training_score',
  ppe: 'ppe_score',
  legislationConformity: 'legislation_conformity_score',
  effect: 'effect_score',
  probabilityLetter: 'probabilityLetter',
  consequenceTaxonomies: 'consequenceTaxonomy',
} as const

export type RiskInput = keyof typeof itemCodes
const riskInputs = Object.keys(itemCodes) as RiskInput[]
const afterAction = 'OnActionTaken'

/**
 * Looking up an item goes through the codes of all children of a row, so each spelling is worked
 * out once and kept.
 */
const plainCodes = new Map<string, string>()

/** Servers differ in how they spell the codes of score fields: "probability_letter", "probabilityLetter". */
export function plainCode(code = ''): string {
  let plain = plainCodes.get(code)
  if (plain === undefined) {
    // Underscores and capitals have to go first, or the last step would not match:
    // "frequency_score" becomes "frequencyscore" and then "frequency", the same as the short
    // spelling.
    plain = code.replaceAll('_', '').toLowerCase().replace('frequencyscore', 'frequency')
    plainCodes.set(code, plain)
  }
  return plain
}

const codeOf = (input: RiskInput, isAfter?: boolean) =>
  plainCode(isAfter ? itemCodes[input] + afterAction : itemCodes[input])

const inputsByCode = (isAfter: boolean) => new Map(riskInputs.map((input) => [codeOf(input, isAfter), input]))
const [inputsBefore, inputsAfter] = [inputsByCode(false), inputsByCode(true)]

export const isScoreField = ({ code }: { code?: string }): boolean =>
  inputsBefore.has(plainCode(code)) || inputsAfter.has(plainCode(code))

/** The items of a row that hold its risk inputs, before or after the action. */
export function riskItemsOf(row: TreeElement, isAfter = false): Partial<Record<RiskInput, TreeElement>> {
  const items: Partial<Record<RiskInput, TreeElement>> = {}
  for (const child of row.children) {
    const input = (isAfter ? inputsAfter : inputsBefore).get(plainCode(child.code))
    // When two children have the same plain code, the first one counts.
    if (input) items[input] ??= child
  }
  return items
}

/**
 * The score is left out because it follows from the inputs. That also keeps the `riskScore:
 * undefined` of `countingItems` from being read as an item, which would throw.
 */
function valuesOf({ riskScore: _written, ...items }: ReturnType<typeof riskItemsOf>): RiskScoring {
  const read = (input: string, value: unknown) =>
    input === 'consequenceTaxonomies'
      ? (value ?? [])
      : input === 'probabilityLetter'
        ? value
        : asNumber(value)
  return Object.fromEntries(Object.entries(items).map(([input, { value }]) => [input, read(input, value)]))
}

export const getRiskValues = (row: TreeElement, isAfter = false): RiskScoring =>
  valuesOf(riskItemsOf(row, isAfter))

/** Writes the inputs that are given, as far as the row has items for them. */
export function setRiskValues(row: TreeElement, values: RiskScoring, isAfter = false): void {
  for (const [input, item] of Object.entries(riskItemsOf(row, isAfter))) {
    const value = values[input as RiskInput]
    // A list is written even when empty, so that the last choice in it can be taken back; an input
    // missing from `values` leaves its item as it was.
    if (hasValue(value) || Array.isArray(value)) item.value = value
  }
}

/**
 * A stored score counts as well, even if no other input is filled in.
 */
export const hasRiskValues = (row: TreeElement, isAfter = false): boolean =>
  Object.values(riskItemsOf(row, isAfter)).some(({ value }) => hasValue(value))

export function clearRiskValues(row: TreeElement, isAfter = false): void {
  for (const item of Object.values(riskItemsOf(row, isAfter))) item.value = undefined
}

/** After the action, an input that the row has no item for is what it was before. */
const countingItems = (row: TreeElement, isAfter: boolean) =>
  isAfter ? { ...riskItemsOf(row), riskScore: undefined, ...riskItemsOf(row, true) } : riskItemsOf(row)

/** Enters one input, and with it the score that follows. */
export function enterRiskValue(
  row: TreeElement,
  method: ScoringMethod,
  entered: RiskScoring,
  isAfter = false,
): void {
  const { riskScore, probabilityLetter } = riskItemsOf(row, isAfter)
  setRiskValues(row, entered, isAfter)
  // The simplified method has no inputs to derive from: its score is itself what is entered.
  if (method === 'SIMPLIFIED') return
  // Read from the row only after the entry is written. After the action, inputs without an item of
  // their own come from before it, but the earlier score never does.
  const scoring = withScore(method, valuesOf(countingItems(row, isAfter)))
  if (riskScore) riskScore.value = scoring.riskScore
  if (probabilityLetter && method === 'KESTRA') probabilityLetter.value = scoring.probabilityLetter
}

export interface RowScore {
  /** The inputs and their product, or a Kestra cell; empty for the simplified method. */
  figures: string
  score: number | string
  band: string
  style?: AlertClass
}

function kestraCell(values: RiskScoring, stored: unknown): string | undefined {
  // A missing number turns the sum into NaN, and so the first candidate into a text such as "NaNB"
  // instead of a plausible cell. Severity 3 with effect 2 and letter B gives "5B"; sums above 7
  // count as 7.
  const { severity = NaN, effect = NaN, probabilityLetter } = values
  // An imported row brings its letter, and a total in place of the probability factor.
  const cells = [
    `${Math.min(severity + effect, 7)}${probabilityLetter}`,
    withScore('KESTRA', values).riskScore,
    stored,
  ]
  // The first candidate that is a known Kestra cell wins, so the stored score serves only when the
  // inputs yield none.
  return cells.find((cell): cell is string => kestraLevel(cell as string) >= 0)
}

const twoDecimals = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2 })

function figuresOf(row: TreeElement, method: string | undefined, isAfter: boolean) {
  const items = countingItems(row, isAfter)
  const values = valuesOf(items)
  if (method === 'KESTRA') {
    const cell = kestraCell(values, items.riskScore?.value)
    return cell ? { figures: cell, score: cell } : undefined
  }
  if (method === 'SIMPLIFIED') {
    const score = asNumber(items.riskScore?.value)
    // Zero, a missing score and anything above 3 count as not scored.
    return score && score <= 3 ? { figures: '', score } : undefined
  }
  const { severity, probability, frequency } = values
  const isMatrix = method === 'MATRIX' || method === 'PEAR_MATRIX_COMBINED'
  const factors = isMatrix ? [severity, probability] : [severity, probability, frequency]
  // A factor of zero is treated like a missing one, so a product is never 0.
  if (!factors.every(Boolean)) return undefined
  // Rounding removes floating-point noise: 3 × 0.1 gives 0.30000000000000004 and becomes 0.3.
  // Otherwise a whole product could be shown with decimals.
  const score = Number(factors.reduce<number>((product, factor) => product * factor!, 1).toFixed(6))
  const shown = factors.map((factor) => showNumber(factor!)).join(' / ')
  return { figures: `${shown} : ${Number.isInteger(score) ? showNumber(score) : twoDecimals(score)}`, score }
}

export function scoreOf(row: TreeElement, method?: string, isAfter = false): RowScore | undefined {
  const found = figuresOf(row, method, isAfter)
  if (!found) return undefined
  // A method that is not a known one still gets the product of three factors and a band, but no
  // style.
  const style = isScoringMethod(method)
    ? riskScoringDisplayService.getRiskAlertClass(method, found.score)
    : undefined
  return { ...found, band: riskDefinition(found.score, method), style }
}

/** The score of a row in words: "3 / 4 : 12 (Medium)". */
export function calculateRiskScore(row: TreeElement, method?: string, isAfter = false): string {
  const { figures, band } = scoreOf(row, method, isAfter) ?? {}
  if (figures && band) return `${figures} (${band})`
  // The simplified method has no figures, so its band stands alone.
  if (figures || band) return (figures || band)!
  const { severity, probability } = valuesOf(countingItems(row, isAfter))
  // A matrix with both of these has already returned its score above, so only a method that
  // multiplies three factors gets here with them.
  const lacksFrequency = severity && probability && method !== 'KESTRA' && method !== 'SIMPLIFIED'
  return t(lacksFrequency ? 'FORM_TREE.NO_FREQUENCY' : 'FORMS.NOT_INPUTTED')
}

const matrixGroup = ['severity', 'probability']
const groups: Record<string, string[]> = {
  FINE_KINNEY: [...matrixGroup, 'frequency'],
  MATRIX: matrixGroup,
  PEAR_MATRIX_COMBINED: matrixGroup,
  KESTRA: [
    'technical_precautions_score',
    'past_incidents_score',
    'frequency_score',
    'training_score',
    'ppe_score',
    'legislationConformity_score',
    'probability',
    'probability_letter',
    'severity',
    'effect_score',
  ],
}

/** The plain codes of the fields that are chosen together with this one, itself included. */
export function fieldGroupOf(code: string | undefined, method = ''): string[] {
  const before = groups[method] ?? []
  const [first, second, ...others] = before
  // After the action, probability comes before severity. Without a known method there is nothing
  // to swap, and swapping would put two undefined members in the list.
  const after = method === 'KESTRA' || !before.length ? before : [second, first, ...others]
  const both = [before.map(plainCode), after.map((member) => plainCode(member + afterAction))]
  // Under MATRIX, "severityOnActionTaken" gives "probabilityonactiontaken" and
  // "severityonactiontaken"; a code in neither group gives an empty list.
  return both.find((group) => group.includes(plainCode(code))) ?? []
}
