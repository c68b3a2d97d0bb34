import type { EntityReference, TulanRecord } from '@/core/records/types'

export interface QuizOption {
  description: string
  correct?: boolean
}

export type ChoiceType = 'SINGLE' | 'MULTI'

/** A question of a quiz, with what its trainee has answered. */
export interface QuizEntry {
  questionEntityRef?: EntityReference
  description: string
  choiceType: ChoiceType
  options: QuizOption[]
  /** A list also where only one option may be chosen. */
  answer?: QuizOption[]
  /** Where the question's picture is. */
  imageSrc?: string
}

/** What one trainee was asked, and how they did. The server draws and scores it. */
export interface Quiz extends TulanRecord {
  relatedActor?: EntityReference
  relatedEntityRef?: EntityReference
  questionsWithAnswers?: QuizEntry[]
  score?: number
  requiredScore?: number
  correctAnswerCount?: number
  wrongAnswerCount?: number
  startTime?: number
  endTime?: number
  passed?: boolean | 'true'
}

/** Undefined while the quiz has no score. */
export function isPassed({ score, requiredScore }: Quiz): boolean | undefined {
  if ((score ?? '') === '' || (requiredScore ?? '') === '') return undefined
  return Number(score) >= Number(requiredScore)
}

export const isAnswered = (entry: QuizEntry | null | undefined): boolean => !!entry?.answer?.length

/** A quiz without questions can't be handed in either. */
export const isComplete = ({ questionsWithAnswers }: Quiz): boolean =>
  !!questionsWithAnswers?.length && questionsWithAnswers.every(isAnswered)

export interface MarkedOption {
  description: string
  mark?: 'right' | 'wrong'
}

const marked = ({ description }: QuizOption, isRight?: boolean): MarkedOption => ({
  description,
  mark: isRight ? 'right' : isRight === false ? 'wrong' : undefined,
})

/**
 * The options with the right ones marked, and what was chosen. Where only one may be chosen, that one is
 * marked among the options; otherwise the choice is a list of its own.
 */
export function markAnswers({ choiceType, options, answer = [] }: QuizEntry): {
  options: MarkedOption[]
  answers: MarkedOption[]
} {
  const isRight = ({ description, correct }: QuizOption) =>
    !!(options.find((option) => option.description === description)?.correct ?? correct)
  const isSingle = choiceType === 'SINGLE'
  const chosen = isSingle ? answer[0]?.description : undefined
  return {
    options: options.map((option) =>
      marked(option, option.correct || (option.description === chosen ? false : undefined)),
    ),
    answers: isSingle ? [] : answer.map((option) => marked(option, isRight(option))),
  }
}
