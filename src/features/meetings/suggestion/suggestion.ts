import type { EntityReference } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { LifeCycle } from '@/framework/records/buttons/stateMachine'
import type { DetailRecord } from '@/framework/records/entityDetail'

export interface SuggestionEvaluation {
  _class?: string
  preparation?: number
  creativity?: number
  hseFactor?: number
  /** The total; missing until all three parts are there. */
  suggestionScore?: number
}

/** A proposal to make the work safer, healthier or kinder to the environment. */
export interface Suggestion extends DetailRecord, AreaRecord {
  description?: string
  channel?: string
  assigneeRefs?: EntityReference[]
  suggestionEvaluation?: SuggestionEvaluation
}

/** The parts of the evaluation, each with the list of scores that it is chosen from. */
export const evaluationParts = [
  { field: 'preparation', label: 'FORMS.PREPARATION', scores: 'SUGGESTION_PREPARATION' },
  { field: 'creativity', label: 'FORMS.CREATIVITY', scores: 'SUGGESTION_CREATIVITY' },
  { field: 'hseFactor', label: 'FORMS.HSE_FACTOR', scores: 'SUGGESTION_HSE_FACTOR' },
] as const

export const predefinedScores = [2, 4, 6, 8, 10] as const

/** The sum of the three parts; nothing while one is missing. */
export function totalOf(evaluation: SuggestionEvaluation = {}): number | undefined {
  const parts = evaluationParts.map(({ field }) => evaluation[field])
  return parts.every(Boolean) ? parts.reduce<number>((sum, part) => sum + part!, 0) : undefined
}

/** What waits or was refused is opened only with a score. */
export const needsEvaluationFor = (
  { state, suggestionEvaluation }: Suggestion,
  targetState: string,
): boolean =>
  targetState === 'Open' &&
  ['AwaitingApproval', 'Refused'].includes(state ?? '') &&
  !(suggestionEvaluation?.suggestionScore || totalOf(suggestionEvaluation))

/** The server keeps the parts under a class of their own, and may not have added them up yet. */
export function completeForSave({ suggestionEvaluation: evaluation }: Suggestion): void {
  if (!evaluation) return
  evaluation._class ??= '.HseFactorCreativityPreparationSuggestionEvaluation'
  evaluation.suggestionScore ||= totalOf(evaluation)
}

export const lifeCycleOf = ({ state }: Suggestion): LifeCycle => ({
  next: {
    AwaitingApproval: ['Refused', 'Open'],
    Refused: ['Open'],
    Open: ['Completed'],
    ActionPlanned: ['Completed'],
    Completed: ['Open'],
  },
  actions: {
    Open: state === 'AwaitingApproval' ? 'ACTIONS.APPROVE' : 'SUGGESTION.ACTIONS.REOPEN',
    Refused: 'ACTIONS.DENY',
    Completed: 'ACTIONS.COMPLETE',
  },
})

/** The longest name that the full form accepts. */
export const longestName = 400

/** Employees write one text only, and a record needs a name that staff can save. */
export const nameFrom = (description = ''): string => description.trim().slice(0, longestName)
