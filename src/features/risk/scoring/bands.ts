/*
 * Maps a risk score to its band, a text key paired with an alert style. `bandOf` holds one lookup
 * per method: limits for Fine-Kinney and the matrix, a rounded score for PEAR, a position for the
 * simplified method and a grid for Kestra. `riskDefinition` and `getRiskAlertClass` both resolve
 * the method first and then read the same band, one taking its text and the other its style. They
 * differ in what they accept, so a score can have words without a style, or a style without words.
 */
import { t } from '@/ui/translate'
import {
  effectiveScore,
  isScored,
  methodOf,
  plainScore,
  type RiskScoring,
  type Score,
  type ScoringMethod,
} from './riskScoring'

/** From harmless to intolerable. */
export const alertClasses = [
  'alert-d-success',
  'alert-primary',
  'alert-success',
  'alert-warning',
  'alert-m-danger',
  'alert-danger',
] as const
export type AlertClass = (typeof alertClasses)[number]

type Given = Score | null | undefined
type Band = readonly [textKey: string, style: AlertClass]
/**
 * Ordered from the highest limit down, because the first limit that a score reaches decides.
 */
type Steps = readonly (readonly [from: number, band: Band])[]

const names = 'RISK_ASSESSMENT.VALUE_NAMES'

/**
 * The last step takes every number below 20, but not NaN, which fails even the comparison with
 * -Infinity.
 */
const fineKinneySteps: Steps = [
  [400, [`${names}.FINE_KINNEY.RISK.NOT_TOLERABLE`, 'alert-danger']],
  [200, [`${names}.FINE_KINNEY.RISK.SERIOUS`, 'alert-m-danger']],
  [70, [`${names}.FINE_KINNEY.RISK.IMPORTANT`, 'alert-m-danger']],
  [20, [`${names}.FINE_KINNEY.RISK.PROBABLE`, 'alert-warning']],
  [-Infinity, [`${names}.FINE_KINNEY.RISK.NEGLIGABLE`, 'alert-success']],
]

const matrixSteps: Steps = [
  [25, [`${names}.MATRIX.RISK.NOT_TOLERABLE`, 'alert-danger']],
  [15, [`${names}.MATRIX.HIGH`, 'alert-m-danger']],
  [8, [`${names}.MATRIX.MEDIUM`, 'alert-warning']],
  [2, [`${names}.MATRIX.LOW`, 'alert-success']],
  [-Infinity, [`${names}.MATRIX.RISK.NEGLIGABLE`, 'alert-d-success']],
]
/**
 * Matches the first four of `matrixSteps` by position, so a step added there needs its word here.
 */
const matrixDescriptions = ['NOT_TOLERABLE', 'SERIOUS', 'IMPORTANT', 'PROBABLE']

const pearStyles = {
  UNACCEPTABLE: 'alert-danger',
  SIGNIFICANT: 'alert-m-danger',
  NOTABLE_ALARP: 'alert-warning',
  ACCEPTABLE: 'alert-success',
  NEGLIGIBLE: 'alert-primary',
} as const

/**
 * Found by score minus one: 1 is minor, 3 is critical.
 */
const simplifiedBands: readonly Band[] = [
  ['NCR.SIMPLIFIEDRISKSCORE.MINOR', 'alert-success'],
  ['NCR.SIMPLIFIEDRISKSCORE.MAJOR', 'alert-warning'],
  ['NCR.SIMPLIFIEDRISKSCORE.CRITICAL', 'alert-danger'],
]

/**
 * The digits in `kestraGrid` are positions in this list, so its order must not change alone.
 */
const kestraBands: readonly Band[] = [
  [`${names}.KESTRA.ACCEPTABLE`, 'alert-success'],
  [`${names}.MATRIX.LOW`, 'alert-warning'],
  [`${names}.MATRIX.MEDIUM`, 'alert-m-danger'],
  [`${names}.MATRIX.HIGH`, 'alert-m-danger'],
  [`${names}.MATRIX.VERYHIGH`, 'alert-danger'],
]
/**
 * A letter's place here is its column in `kestraGrid`; `scales.ts` also picks the letter of a
 * computed score by place.
 */
export const kestraLetters = 'ABCDEF'
/** Indexes into `kestraBands`: one text a digit of the code, one character a letter. */
const kestraGrid = ['000000', '000001', '001112', '111222', '122223', '222333', '233334', '333444']

/** The band of a Kestra cell, from 0 to 4; NaN for anything that is no cell. */
export function kestraLevel(score: Given): number {
  // For '5C' the row is '222333' and the column 2, which gives level 2, Medium. Where the pattern
  // fails, as for '3G', the digit is undefined, no row is found and the result is NaN.
  const [, digit, letter = ''] = /^([0-7])([A-F])$/.exec(String(plainScore(score))) ?? []
  return Number(kestraGrid[Number(digit)]?.[kestraLetters.indexOf(letter)])
}

function pearMatrixRiskBandKey(score: Given): keyof typeof pearStyles {
  // Whole scores are matched one by one, so fractions have to be rounded first. Whatever is not
  // listed below, NaN and numbers above 25 included, ends as NOTABLE_ALARP.
  const rounded = Math.round(Number(score))
  if (rounded === 25) return 'UNACCEPTABLE'
  if ([15, 16, 20].includes(rounded)) return 'SIGNIFICANT'
  if ([2, 3, 4].includes(rounded)) return 'ACCEPTABLE'
  return rounded === 1 ? 'NEGLIGIBLE' : 'NOTABLE_ALARP'
}

/**
 * Gives the index of the step, or -1 when the score is not numeric. With the matrix, 16 misses 25
 * and reaches 15, so the result is 1.
 */
const stepOf = (steps: Steps, score: Given) => steps.findIndex(([from]) => Number(score) >= from)

/**
 * A lookup may miss and give undefined, as for a simplified score of 4 or an unknown Kestra cell;
 * callers must allow for that. PEAR always finds a band.
 */
const bandOf: Record<ScoringMethod, (score: Score) => Band | undefined> = {
  FINE_KINNEY: (score) => fineKinneySteps[stepOf(fineKinneySteps, score)]?.[1],
  MATRIX: (score) => matrixSteps[stepOf(matrixSteps, score)]?.[1],
  PEAR_MATRIX_COMBINED(score) {
    const key = pearMatrixRiskBandKey(score)
    return [`${names}.PEAR.RISK.${key}`, pearStyles[key]]
  },
  SIMPLIFIED: (score) => simplifiedBands[Number(score) - 1],
  KESTRA: (score) => kestraBands[kestraLevel(score)],
}

/**
 * Zero is a score here, not an absence; only null, undefined and the empty string are absent.
 */
const isAbsent = (score: Given): score is null | undefined | '' => (score ?? '') === ''

/** The band of a score in words, by a method's id or class; empty where none applies. */
export function riskDefinition(score: Given, methodOrClass?: string | null): string {
  const method = methodOf(methodOrClass)
  // A simplified score held as text, such as '2', gets no words, although `getRiskAlertClass`
  // still gives it a style.
  if (!method || isAbsent(score) || (method === 'SIMPLIFIED' && typeof score !== 'number')) return ''
  const band = bandOf[method](score)
  return band ? t(band[0]) : ''
}

export const riskDefinitionFromRiskScoring = (scoring?: RiskScoring | null): string =>
  isScored(scoring) ? riskDefinition(effectiveScore(scoring), scoring?._class) : ''

export const simplifiedRiskScore = (score: Given): string => riskDefinition(score, 'SIMPLIFIED')

/**
 * Says how grave a score is under its method.
 *
 * @example riskScoringDisplayService.getRiskAlertClass('MATRIX', 16) // 'alert-m-danger'
 */
export const riskScoringDisplayService = {
  getRiskDefinitionText: riskDefinition,

  /** Takes a method's id; of the classes only the simplified one is understood. */
  getRiskAlertClass(id: string | null | undefined, score: Given): AlertClass | undefined {
    const method = methodOf(id)
    // `method !== id` means that a class name was passed. Callers that hold only a class must
    // convert it with `methodOf` first.
    if (!method || (method !== id && method !== 'SIMPLIFIED') || isAbsent(score)) return undefined
    return bandOf[method](score)?.[1] ?? (method === 'FINE_KINNEY' ? 'alert-warning' : undefined)
  },

  pearMatrixRiskBandKey,

  getPearRiskDescriptionKey: (score: Given): string =>
    `${names}.PEAR.RISK.${pearMatrixRiskBandKey(score)}_DESC`,

  getMatrixRiskDescriptionKey: (score: Given): string =>
    `${names}.MATRIX.RISK_DESCRIPTION.${matrixDescriptions[stepOf(matrixSteps, score)] ?? 'NEGLIGABLE'}`,
}
