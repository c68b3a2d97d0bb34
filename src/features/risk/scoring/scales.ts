import { get } from '@/core/records/requests'
import { t } from '@/ui/translate'
import { kestraLetters, simplifiedRiskScore } from './bands'
import type { RiskScoring, ScoringMethod } from './riskScoring'

const kestraFactors = [
  'probability',
  'technicalPrecautions',
  'pastIncidents',
  'training',
  'ppe',
  'legislationConformity',
] as const

export type ScoreInput = (typeof kestraFactors)[number] | 'severity' | 'frequency' | 'effect' | 'riskScore'

export interface Step {
  value: number
  name?: string
}

/** The server's table of what the values of one input mean. */
export interface Legend {
  input?: string
  rows?: Step[]
}

export interface Scale {
  input: ScoreInput
  label: string
  steps: Step[]
}

const labels: Record<ScoreInput, string> = {
  severity: 'FORMS.SEVERITY',
  probability: 'FORMS.PROBABILITY',
  frequency: 'FORMS.FREQUENCY',
  effect: 'RISK_ASSESSMENT.EFFECT',
  technicalPrecautions: 'RISK_ASSESSMENT.TECHNICAL_PRECAUTIONS',
  pastIncidents: 'RISK_ASSESSMENT.PAST_INCIDENTS',
  training: 'RISK_ASSESSMENT.TRAINING',
  ppe: 'RISK_ASSESSMENT.PPE',
  legislationConformity: 'RISK_ASSESSMENT.LEGISLATION_CONFORMITY',
  riskScore: 'LIST.GENERAL.SCORE',
}

const bare = (...values: number[]): Step[] => values.map((value) => ({ value }))

/** The texts of a group are numbered by the place of their step. */
const worded = (group: string, ...values: number[]): Step[] =>
  values.map((value, place) => ({ value, name: t(`RISK_SCORING.STEPS.${group}.${place + 1}`) }))

const matrix = () => ({ probability: bare(1, 2, 3, 4, 5), severity: bare(1, 2, 3, 4, 5) })

/** What can be chosen where the server has no legend, or it could not be read. */
const usualSteps: Record<ScoringMethod, () => Partial<Record<ScoreInput, Step[]>>> = {
  FINE_KINNEY: () => ({
    probability: bare(0.2, 0.5, 1, 3, 6, 10),
    frequency: worded('FREQUENCY', 0.5, 1, 2, 3, 6, 10),
    severity: bare(1, 3, 7, 15, 40, 100),
  }),
  MATRIX: matrix,
  PEAR_MATRIX_COMBINED: matrix,
  SIMPLIFIED: () => ({ riskScore: [1, 2, 3].map((value) => ({ value, name: simplifiedRiskScore(value) })) }),
  KESTRA: () => ({
    probability: worded('PROBABILITY', 1, 2, 3),
    pastIncidents: worded('PAST_INCIDENTS', 1, 2, 3),
    technicalPrecautions: worded('CONTROL', 1, 2, 3),
    training: worded('CONTROL', 1, 2, 3),
    ppe: worded('CONTROL', 1, 2, 3),
    legislationConformity: worded('CONTROL', 1, 2, 3),
    severity: worded('SEVERITY', 0, 1, 2, 3, 4, 5),
    effect: worded('EFFECT', 0, 1, 2),
  }),
}

/** The inputs of a method with their steps. A stored value that is no step, as imports bring them, is added. */
export function scalesOf(
  method: ScoringMethod,
  legends: Legend[] = [],
  scoring?: RiskScoring | null,
): Scale[] {
  return (Object.entries(usualSteps[method]()) as [ScoreInput, Step[]][]).map(([input, usual]) => {
    const steps = legends.find((legend) => legend.input === input && legend.rows?.length)?.rows ?? usual
    const value = scoring?.[input]
    const isExtra = typeof value === 'number' && !!value && !steps.some((step) => step.value === value)
    return {
      input,
      label: t(labels[input]),
      steps: isExtra ? [...steps, { value }].toSorted((one, other) => one.value - other.value) : steps,
    }
  })
}

const legendCounts: Partial<Record<ScoringMethod, number>> = {
  FINE_KINNEY: 2,
  MATRIX: 3,
  PEAR_MATRIX_COMBINED: 3,
}

/** Those legends of a method that can be read; a score can be entered without them. */
export async function readLegends(method: ScoringMethod): Promise<Legend[]> {
  const tables = Array.from({ length: legendCounts[method] ?? 0 }, (_, number) =>
    get<Legend | null>(['reference/risk-scoring-methods/method-legend', method, String(number)], {
      showError: false,
    }).catch(() => null),
  )
  return (await Promise.all(tables)).filter((table) => !!table)
}

/** The numbers whose product is the score; none for the methods that work otherwise. */
export function factorsOf(method: ScoringMethod, { probability, frequency, severity }: RiskScoring) {
  if (method === 'FINE_KINNEY') return [severity, probability, frequency]
  return method === 'MATRIX' || method === 'PEAR_MATRIX_COMBINED' ? [severity, probability] : []
}

const within = (value: number, highest: number) => Math.min(Math.max(Math.floor(value), 0), highest)

/** Six factors of 1 to 3 are spread evenly over the letters; severity and effect add up to the digit. */
function kestraCell(scoring: RiskScoring): RiskScoring {
  const sum = kestraFactors.reduce((total, factor) => total + (scoring[factor] ?? NaN), 0)
  if (Number.isNaN(sum)) return {}
  const probabilityLetter = kestraLetters[within(((sum - 6) * 6) / 13, 5)]
  const digit = within((scoring.severity ?? NaN) + (scoring.effect ?? NaN), 7)
  return { probabilityLetter, ...(digit >= 0 && { riskScore: `${digit}${probabilityLetter}` }) }
}

/** The scoring with the score that its inputs give, or without one while an input is missing. */
export function withScore(method: ScoringMethod, scoring: RiskScoring): RiskScoring {
  if (method === 'SIMPLIFIED') return scoring
  const { riskScore: _score, probabilityLetter: _letter, ...inputs } = scoring
  if (method === 'KESTRA') return { ...inputs, ...kestraCell(inputs) }
  const product = factorsOf(method, inputs).reduce<number>((total, factor = 0) => total * factor, 1)
  // Binary fractions would make 0.2 × 3 a little more than 0.6.
  return product ? { ...inputs, riskScore: Number(product.toFixed(6)) } : inputs
}
