import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { TraineeQuizInfo } from '../onlineTraining'
import type { ChoiceType, QuizOption } from '../quiz/quiz'

/** A pool of questions from which the quizzes of trainees are drawn. */
export interface QuizSpec extends TulanRecord {
  questionRefs?: EntityReference[]
  /** What the server lets the user do with it. */
  availableOperations?: { operations?: { MODIFY?: { status?: string } } }
}

export interface Question extends TulanRecord {
  type?: string
  description?: string
  choiceType?: ChoiceType
  options?: QuizOption[]
  relatedQuizSpecRef?: EntityReference
}

/** A chosen quiz, with how many questions it had by then. */
export type QuizSpecChoice = EntityReference & { numberOfQuestion?: string }

/** A record that may ask for a quiz, such as a training. */
export interface QuizOwner {
  ownerId?: string
  quizRequired?: boolean
  quizInfo?: TraineeQuizInfo & { quizSpecRef?: QuizSpecChoice }
}

export const quizSpecClass = 'com.halvestor.tulan.model.remotetraining.quiz.QuizSpec'
export const questionClass = 'com.halvestor.tulan.model.remotetraining.question.Question'

export const questionCount = ({ questionRefs }: QuizSpec): number => questionRefs?.length ?? 0

export const choiceOf = (spec: QuizSpec): QuizSpecChoice => ({
  ...createReference(spec),
  numberOfQuestion: String(questionCount(spec)),
})

/** How many questions the chosen quiz has, when more are asked for. */
export function missingQuestions({ quizInfo }: QuizOwner): number | undefined {
  const { quizSpecRef, numberOfQuestion } = quizInfo ?? {}
  if (!quizSpecRef) return undefined
  const count = Number(quizSpecRef.numberOfQuestion)
  return Number(numberOfQuestion) > count ? count : undefined
}

export const newOption = (): QuizOption => ({ description: '', correct: false })

export const leastOptions = 2

/** Key of what keeps the question from being used. */
export function faultOf({ options = [] }: Question): string | undefined {
  if (options.length < leastOptions) return 'QUIZ.QUESTION.OPTIONS_UNDER_TWO'
  return options.some(({ correct }) => correct) ? undefined : 'QUIZ.QUESTION.CORRECT_OPTION_NOT_SELECTED'
}

/** Only the first of several right options stays right. */
export function keepFirstCorrect({ options = [] }: Question): void {
  const first = options.findIndex(({ correct }) => correct)
  for (const [index, option] of options.entries()) if (index > first) option.correct = false
}

/** A right option takes the place of the one before, where only one may be right. */
export function setCorrect({ choiceType, options = [] }: Question, index: number, correct: boolean): void {
  options[index]!.correct = correct
  if (choiceType !== 'SINGLE' || !correct) return
  for (const [other, option] of options.entries()) if (other !== index) option.correct = false
}
