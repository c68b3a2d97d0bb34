// @vitest-environment node
import { expect, test } from 'vitest'
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
/**
 * Paths under the token of the sample trainee, who does not sign in.
 */
const at = (path: string) => `tulan/tokened-content/sample-trainee/${path}`

test('a trainee with a token takes just the quizzes of courses, and reads their own', async () => {
  const { store } = server.get()
  const client = server.newClient()
  await client.get('tulan-status/info')
  const course = store.all('lms-course').find(({ state, archived }) => state === 'Published' && !archived)
  // Takes the quiz as a trainee would meet it while playing the course, picked by its three
  // questions.
  const quizInfo = getFlattenedItems(course)
    .map((item) => ('quizInfo' in item ? item.quizInfo : undefined))
    .find((info) => info?.numberOfQuestion === 3)!
  // The same quiz with a lowered pass mark is not one the course contains, so it must not be
  // found.
  expect((await client.post(at('create-quiz'), { ...quizInfo, requiredScore: 1 })).status).toBe(404)

  const { status, data } = await client.post(at('create-quiz'), quizInfo)
  expect(status).toBe(200)
  const quiz = data as { _id: string; questionsWithAnswers: object[] }
  expect(quiz.questionsWithAnswers).toHaveLength(3)
  // A quiz that was created but not yet handed in cannot be read; the same request succeeds after
  // saving.
  expect((await client.get(at(`quiz/${quiz._id}`))).status).toBe(404)
  // Handed in without answers, hence a score of 0; the required score is the course's 60.
  expect((await client.post(at('save-quiz'), quiz)).data).toMatchObject({ score: 0, requiredScore: 60 })
  expect((await client.get(at(`quiz/${quiz._id}`))).data).toMatchObject({ _id: quiz._id, score: 0 })

  // An endTime marks a quiz as finished, so the 404 below is due to whose it is, not to its state.
  const other = store.all('quiz').find(({ endTime, _id }) => endTime && _id !== quiz._id)!
  expect((await client.get(at(`quiz/${other._id}`))).status).toBe(404)
})

test('employees who sign in read what they have handed in, and nothing of others', async () => {
  const { store } = server.get()
  const client = await server.signIn('employee')
  const quizSpecRef = { _id: String(store.all('quiz-spec')[0]!._id) }
  // Signed-in employees name a quiz spec directly and need no course around it.
  const { data: quiz } = await client.post('tulan/quiz/create-quiz', { quizSpecRef })
  await client.post('tulan/quiz', quiz)
  const { _id } = quiz as { _id: string }
  expect((await client.get(`tulan/quiz/${_id}`)).data).toMatchObject({ _id, score: 0 })
  const other = store.all('quiz').find((one) => one.endTime && one._id !== _id)!
  // Here the refusal is a 403, unlike the 404 that a trainee with a token gets.
  expect((await client.get(`tulan/quiz/${other._id}`)).status).toBe(403)
})
