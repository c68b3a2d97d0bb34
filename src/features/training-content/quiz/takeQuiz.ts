import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import { myrest, rest } from '@/core/http/myrest'
import type { RestResult } from '@/core/http/types'
import type { TraineeQuizInfo } from '../onlineTraining'
import { type Trainee, traineeAddresses } from '../trainee'
import type { Quiz } from './quiz'

/** "lms": the quiz is a step of a course, whose player hands it in. */
export type QuizPlayerMode = 'lms'

/** Courses use the same addresses for everybody who is signed in. */
const addressesOf = (trainee: Trainee, mode?: QuizPlayerMode) =>
  traineeAddresses(mode === 'lms' && !trainee.tokenId ? { kind: 'user' } : trainee)

/**
 * Has the server draw a quiz, ready to be taken in `NewQuiz`.
 *
 * @example resolve: { quiz: ({ params }) => createQuiz(params.quizInfo, trainee), trainee: () => trainee }
 */
export async function createQuiz(
  quizInfo: TraineeQuizInfo,
  trainee: Trainee,
  mode?: QuizPlayerMode,
): Promise<Quiz> {
  const { createQuiz: address, picture } = addressesOf(trainee, mode)
  const quiz = await rest<Quiz>({ method: 'POST', ...address(), data: quizInfo })
  for (const entry of quiz.questionsWithAnswers ?? []) {
    const id = entry.questionEntityRef?._id
    if (id) entry.imageSrc = clientConfig.restBaseUrl + addressPath({ method: 'GET', ...picture(id) })
  }
  return quiz
}

/** Hands the quiz in; the answer is the scored one. */
export const saveQuiz = (quiz: Quiz, trainee: Trainee, mode?: QuizPlayerMode): Promise<RestResult<Quiz>> =>
  myrest<Quiz>({ method: 'POST', ...addressesOf(trainee, mode).saveQuiz(), data: quiz })
