import { createQuiz, type TraineeQuizInfo } from '@/features/training-content'
import type { PendingValues } from '@/framework/router/stateDef'

/** After a reload nobody says which quiz it was: the server goes on with the one that was begun. */
export const createOwnQuiz = ({ params }: PendingValues) =>
  createQuiz(params.quizInfo as unknown as TraineeQuizInfo, { kind: 'selfService' })
