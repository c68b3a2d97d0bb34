/*
 * Takes the quiz step through answering, handing in, failing, retrying and resuming against a test
 * server that makes and scores quizzes. Most tests start with show(), which waits for a quiz to
 * appear, then choose an option and press Next. The server's answer function, its list of requests
 * and the counter of quizzes are shared, so they are reset before each test. Answers are also kept
 * in localStorage while a step is open.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer, type SeenRequest } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import { LmsQuizItem } from '../../course/lmsItemModel'
import QuizStep from './QuizStep.vue'
import { showStep } from './testStep'

// Unmounting also removes the answers kept in localStorage, so none of them reach the next test.
enableAutoUnmount(afterEach)
beforeEach(async () => {
  await useRealTexts('en')
})

/**
 * With one question and a required score of 100, a single choice decides between passing and
 * failing.
 */
const item = {
  _id: 'i1',
  _class: LmsQuizItem,
  quizInfo: { quizSpecRef: { _id: 's1' }, numberOfQuestion: 1, requiredScore: 100 },
} as const
const questionsWithAnswers = [
  {
    questionEntityRef: { _id: 'q1' },
    description: 'What belongs on a head?',
    choiceType: 'SINGLE',
    options: [{ description: 'Helmet' }, { description: 'Belt' }],
  },
]
const scored = (body: unknown) => {
  // Looks for the right answer in the body's JSON text, so another order of keys or a further
  // field in the option would score 0.
  const isRight = JSON.stringify(body).includes('"answer":[{"description":"Helmet"}]')
  return { ...(body as object), score: isRight ? 100 : 0, requiredScore: 100 }
}
let created = 0
/**
 * A GET yields a quiz that was passed earlier, create-quiz a fresh one with the next number, and
 * anything else is scored as answers handed in.
 */
const answer = ({ method, path, body }: SeenRequest) => {
  if (method === 'GET') return { body: { _id: 'old', questionsWithAnswers, score: 100, requiredScore: 100 } }
  if (path.endsWith('create-quiz')) return { body: { _id: `quiz${++created}`, questionsWithAnswers } }
  return { body: scored(body) }
}
const server = testServer(answer)
beforeEach(() => {
  created = 0
  // Empties the list in place, so the server goes on writing to the same array.
  server.seen.length = 0
  server.answer = answer
})

/**
 * Waits for a quiz on the page, so a test in which none can be made has to call showStep itself.
 */
async function show(settings?: Parameters<typeof showStep>[2]) {
  const shown = showStep(QuizStep, item, settings)
  await vi.waitFor(() => expect(shown.view.find('.new-quiz').exists()).toBe(true), 20_000)
  const choose = (index: number) => shown.view.findAll('.quiz-option input')[index]!.setValue(true)
  return { ...shown, choose }
}

test('Next hands the answers in; after a failure only a new quiz leads on', async () => {
  const { view, step, proceed, isHeld, pressNext, choose } = await show()
  expect(isHeld()).toBe(true)
  expect(view.text()).toContain('answer all questions')
  // The wrong option: Next opens because every question has an answer, not because it is right.
  await choose(1)
  expect(isHeld()).toBe(false)
  pressNext()
  // Held while the answers are on their way, so that a second press can't hand them in twice.
  expect(isHeld()).toBe(true)
  await flushPromises()
  expect(proceed).not.toHaveBeenCalled()
  // A score of 0 holds the trainee, and isMet keeps the step from counting as done if they leave
  // another way.
  expect([isHeld(), step().isMet!()]).toEqual([true, false])

  await view.get('button').trigger('click')
  await vi.waitFor(() => expect(view.find('.quiz-option').exists()).toBe(true))
  await choose(0)
  // The line is lost: the answers stay, and Next tries again.
  server.answer = () => null
  pressNext()
  await flushPromises()
  expect([isHeld(), proceed.mock.calls.length]).toEqual([false, 0])
  server.answer = answer
  pressNext()
  await flushPromises()
  expect(proceed).toHaveBeenCalledOnce()
  // It is still quiz2: the retry after the lost line hands in the same quiz instead of making a
  // third.
  expect(step().completion!().performedQuiz).toMatchObject({ _id: 'quiz2', score: 100 })
})

test('a quiz that was passed before is shown again, and no new one is made', async () => {
  const { isHeld, proceed, pressNext } = await show({
    progressOf: async () => ({ progressStatus: 'COMPLETED', performedQuizRef: { _id: 'old' } }),
    identifierToken: 'k1',
  })
  const paths = server.seen.map(({ path }) => path)
  expect(paths.filter((path) => path.includes('quiz'))).toEqual(['tulan/tokened-content/k1/quiz/old'])
  expect(isHeld()).toBe(false)
  // No promise is flushed before the next check: a quiz already passed leads on at once, without
  // being handed in again.
  pressNext()
  expect(proceed).toHaveBeenCalledOnce()
})

test('answers outlive a page that is closed, and go with the step', async () => {
  const first = await show()
  await first.choose(0)
  const key = 'lmsQuiz.run.i1'
  // Read before unmounting, which removes it. Putting it back below stands for a page that was
  // closed without unmounting.
  const kept = localStorage.getItem(key)!
  first.view.unmount()
  expect(localStorage.getItem(key)).toBeNull()

  localStorage.setItem(key, kept)
  // No GET finds a quiz now, and the count of one created quiz shows that the second step took up
  // the kept one.
  server.answer = (request) => (request.method === 'GET' ? { status: 404 } : answer(request))
  const { isHeld, proceed, pressNext, step } = await show()
  expect(isHeld()).toBe(false)
  pressNext()
  await flushPromises()
  expect([created, proceed.mock.calls.length, step().completion!().performedQuiz?._id]).toEqual([
    1,
    1,
    'quiz1',
  ])
  expect(localStorage.getItem(key)).toBeNull()
})

test('a quiz that is passed while its trainee goes back still counts', async () => {
  const { view, player, proceed, pressNext, choose } = await show()
  await choose(0)
  pressNext()
  // Nothing is awaited after Next, so the step is gone before its score arrives. The pass must
  // then be recorded directly, as there is no step left to proceed from.
  view.unmount()
  await vi.waitFor(() => expect(player.recordProgress).toHaveBeenCalledOnce())
  const performedQuiz = expect.objectContaining({ _id: 'quiz1', score: 100 })
  expect(player.recordProgress.mock.calls[0]![0]).toMatchObject({
    itemId: 'i1',
    actionType: 'STEP_COMPLETED',
    performedQuiz,
  })
  expect(proceed).not.toHaveBeenCalled()
})

test('a quiz that can not be made holds nobody, unless it is for the line', async () => {
  // No answer at all counts as a lost line, which holds the trainee and offers a retry. A status
  // of 500 is a failure of the quiz itself and lets them continue.
  server.answer = () => null
  const { view, isHeld } = showStep(QuizStep, item)
  await vi.waitFor(() => expect(view.text()).toContain('Try again'))
  expect(isHeld()).toBe(true)
  server.answer = () => ({ status: 500 })
  await view.get('.read-failure button').trigger('click')
  await vi.waitFor(() => expect(view.text()).toContain('You may continue'))
  expect(isHeld()).toBe(false)
})
