import { findText, t } from '@/ui/translate'

/** In the order in which class names are recognised: a PEAR class has "Matrix" in its name too. */
const methods = {
  FINE_KINNEY: { word: 'FineKinney', label: 'FORMS.RISK_SCORING.METHOD.FINEKINNEY' },
  PEAR_MATRIX_COMBINED: {
    word: 'PearMatrixCombined',
    label: 'FORMS.RISK_SCORING.METHOD.PEAR_MATRIX_COMBINED',
  },
  MATRIX: { word: 'Matrix', label: 'FORMS.RISK_SCORING.METHOD.MATRIX' },
  SIMPLIFIED: { word: 'Simple', label: 'FORMS.RISK_SCORING.METHOD.SIMPLIFIED' },
  KESTRA: { word: 'Kestra', label: 'FORMS.RISK_SCORING.METHOD.KESTRA' },
}

export type ScoringMethod = keyof typeof methods

/** A number, or the code of a Kestra cell such as "3B", which may come wrapped. */
export type Score = number | string | { score?: string }

export const consequenceTaxonomies = ['PEOPLE', 'ENVIRONMENT', 'ASSETS', 'REPUTATION'] as const

/** The `riskScoring` of a record. */
export interface RiskScoring {
  /** Tells the method. */
  _class?: string
  riskScore?: Score
  /** Set by the server; counts in place of `riskScore`. */
  finalScore?: Score
  severity?: number
  probability?: number
  frequency?: number
  consequenceTaxonomies?: string[]
  probabilityLetter?: string
  effect?: number
  technicalPrecautions?: number
  pastIncidents?: number
  training?: number
  ppe?: number
  legislationConformity?: number
}

export interface MethodChoice {
  method: ScoringMethod
  className: string
}

export const isScoringMethod = (id: unknown): id is ScoringMethod =>
  typeof id === 'string' && Object.hasOwn(methods, id)

/** The method that an id or the class of a scoring stands for. */
export const methodOf = (name?: string | null): ScoringMethod | undefined =>
  isScoringMethod(name)
    ? name
    : (Object.keys(methods) as ScoringMethod[]).find((id) => name?.includes(methods[id].word))

export const riskScoringClassFromMethodName = (method: ScoringMethod): string =>
  `.${methods[method].word}RiskScoring`

/** What a method is called. */
export const riskScoringType = (method: string): string =>
  isScoringMethod(method)
    ? t(methods[method].label)
    : (findText(`RISK_SCORING.METHOD.${method}`) ?? t('RISK_SCORING.METHOD.OTHER', { method }))

/** A method alone, or some of its inputs, are no score yet. */
export const isScored = (scoring?: RiskScoring | null): boolean => !!scoring?._class && !!scoring.riskScore

export const plainScore = (score?: Score | null): number | string | undefined =>
  typeof score === 'object' ? score?.score : score

/** The score that counts; 0 without one. */
export const effectiveScore = (scoring?: RiskScoring | null): number | string =>
  plainScore(scoring?.finalScore) || plainScore(scoring?.riskScore) || 0
