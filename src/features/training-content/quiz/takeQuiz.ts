import { clientConfig } from '@/core/config'
import { addressPath } from '@/core/http/calls'
import { myrest, rest } from '@/core/http/myrest'
import type { RestResult } from '@/core/http/types'
import { page } from '@/core/page'
import { stored } from '@/core/storage'
import type { Params } from '@/framework/router/stateDef'
import type { TraineeQuizInfo } from '../onlineTraining'
import { type Trainee, traineeAddresses } from '../trainee'
import type { Quiz } from './quiz'

/** "lms": the quiz is a step of a course, whose player hands it in. */
export type QuizPlayerMode = 'lms'

/** Courses use the same addresses for everybody who is signed in. */
const addressesOf = (trainee: Trainee, mode?: QuizPlayerMode) =>
  traineeAddresses(mode === 'lms' && !trainee.tokenId ? { kind: 'user' } : trainee)

/** Says where the pictures of the questions are; the server knows only the questions. */
export function addPictures(quiz: Quiz, trainee: Trainee, mode?: QuizPlayerMode): Quiz {
  const { picture } = addressesOf(trainee, mode)
  for (const entry of quiz.questionsWithAnswers ?? []) {
    const id = entry.questionEntityRef?._id
    if (id) entry.imageSrc = clientConfig.restBaseUrl + addressPath({ method: 'GET', ...picture(id) })
  }
  return quiz
}

/**
 * Has the server draw a quiz, ready to be taken in `NewQuiz`.
 *
 * @example const quiz = await createQuiz(item.quizInfo, trainee, 'lms')
 */
export async function createQuiz(
  quizInfo: TraineeQuizInfo,
  trainee: Trainee,
  mode?: QuizPlayerMode,
): Promise<Quiz> {
  const address = addressesOf(trainee, mode).createQuiz()
  const quiz = await rest<Quiz>({ method: 'POST', ...address, data: quizInfo, unattended: true })
  return addPictures(quiz, trainee, mode)
}

const quizOf = ({ tokenId }: Trainee) =>
  stored<Quiz>(`qzt_quiz_${tokenId ?? page.user?._id}`, () => sessionStorage)

/** Keeps a quiz as it is by now: phones load pages again that were out of sight. */
export const keepQuiz = (quiz: Quiz, trainee: Trainee): void => quizOf(trainee).save(quiz)

/** The quiz that a page was opened for, or the one that it showed before it was loaded again. */
export const openQuiz = async ({ quizInfo }: Params, trainee: Trainee): Promise<Quiz> =>
  (!quizInfo && quizOf(trainee).load()) || createQuiz(quizInfo as unknown as TraineeQuizInfo, trainee)

/** A quiz that the trainee has handed in before. */
export async function readTakenQuiz(quizId: string, trainee: Trainee, mode?: QuizPlayerMode): Promise<Quiz> {
  const address = addressesOf(trainee, mode).quiz(quizId)
  return addPictures(await rest<Quiz>({ method: 'GET', ...address, showError: false }), trainee, mode)
}

/** Hands the quiz in; the answer is the scored one. */
export async function saveQuiz(
  quiz: Quiz,
  trainee: Trainee,
  mode?: QuizPlayerMode,
): Promise<RestResult<Quiz>> {
  const address = addressesOf(trainee, mode).saveQuiz()
  const result = await myrest<Quiz>({ method: 'POST', ...address, data: quiz })
  if (result.ok) addPictures(result.data, trainee, mode)
  return result
}
