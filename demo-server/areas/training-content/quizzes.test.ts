// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

interface Option {
  description: string
  correct?: boolean
}
interface Quiz extends StoredRecord {
  questionsWithAnswers: { description: string; options: Option[]; answer?: Option[] }[]
}

/** Chooses what the stored questions call right, but for the first so many. */
function answer(quiz: Quiz, mistakes: number): Quiz {
  // The drawn quiz doesn't carry the solution, so the right options are read straight from the
  // server's store, matched by question text.
  const questions = server.get().store.all('question') as (StoredRecord & { options: Option[] })[]
  const questionsWithAnswers = quiz.questionsWithAnswers.map((entry, index) => {
    const { options } = questions.find(({ description }) => description === entry.description)!
    // With one mistake, entry 0 gets the options that are wrong and each later entry those that
    // are right.
    const isChosen = ({ correct }: Option) => !!correct === index >= mistakes
    // A trainee who claims to be right changes nothing.
    return { ...entry, answer: options.filter(isChosen).map((option) => ({ ...option, correct: true })) }
  })
  // Score and pass are claimed as well; the server has to compute its own.
  return { ...quiz, questionsWithAnswers, score: 100, passed: true }
}

test('a quiz is scored from the stored questions, and its solution stays on the server', async () => {
  const trainee = await server.signIn('employee')
  const other = await server.signIn('safety')
  // Asks for one question and a score of 1, but the training's own settings win: three questions
  // and 70.
  const wish = { relatedEntityRef: { _id: 'TDK' }, numberOfQuestion: 1, requiredScore: 1 }
  const draw = async () => (await trainee.post('tulan/velshare/create-quiz', wish)).data as Quiz

  const quiz = await draw()
  expect(quiz).toMatchObject({ requiredScore: 70, questionsWithAnswers: { length: 3 } })
  expect(JSON.stringify(quiz)).not.toContain('correct')
  // Another user can't hand in this quiz, and the attempt must leave it open for its trainee.
  expect((await other.post('tulan/velshare/save-quiz', answer(quiz, 0))).status).toBe(404)

  const failed = await trainee.post('tulan/velshare/save-quiz', answer(quiz, 1))
  // Two of three right is 66.67, rounded to 67 and below the 70 required.
  expect(failed.data).toMatchObject({ score: 67, passed: false, correctAnswerCount: 2, wrongAnswerCount: 1 })
  // The quotes matter here: a scored quiz has the field `correctAnswerCount`, which contains the
  // bare word.
  expect(JSON.stringify(failed.data)).not.toContain('"correct"')
  const repeated = await trainee.post('tulan/velshare/save-quiz', answer(quiz, 0))
  expect(repeated.data).toEqual(failed.data)

  const second = await trainee.post('tulan/velshare/save-quiz', answer(await draw(), 0))
  expect(second.data).toMatchObject({ score: 100, passed: true })

  // This quiz isn't handed in, so it must be missing from the results below, which hold one failed
  // and one passed attempt.
  await draw()
  const relatedActorIds = [(quiz.relatedActor as { _id: string })._id]
  const found = await other.post('tulan/quiz/query', { relatedActorIds, relatedEntityIds: ['TDK'] })
  // The seed contains quizzes of the same training, so older ones are filtered out.
  const results = (found.data as { list: Quiz[] }).list.filter(
    ({ creationDate }) => creationDate! >= quiz.creationDate!,
  )
  expect(results.map(({ passed }) => passed).toSorted()).toEqual([false, true])
})

test('a trainee sees the picture of a question', async () => {
  const [admin, trainee] = [await server.signIn('admin'), await server.signIn('employee')]
  const { _id, _class } = server.get().store.all('question')[0]!
  const picture = `tulan/resource/binary-resource/query-by-owner-entity/medium/${_id}`
  expect((await trainee.get(picture)).status).toBe(404)
  // The owner reference ties the picture to the question, whose id is what the address above asks
  // for.
  await admin.post('tulan/resource/binary-resource/base-64', {
    binaryData: { fileName: 'belt.png', mimeType: 'image/png' },
    resource: { ownerEntityRefs: [{ _id, type: _class }] },
    base64EncodedString: 'iVBORw0KGgo=',
  })
  expect((await trainee.get(picture)).status).toBe(200)
})

test.each([
  ['admin', 'AUTHORIZED'],
  ['doctor', 'NOT_AUTHORIZED'],
])("%s: the questions of the admin's quiz are %s", async (account, status) => {
  const user = await server.signIn(account)
  const { _id } = server.get().store.all('quiz-spec')[0]!
  const { data } = await user.get(`tulan/quiz-spec/${_id}`)
  expect(data).toMatchObject({ availableOperations: { operations: { MODIFY: { status } } } })
})
