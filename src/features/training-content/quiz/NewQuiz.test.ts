/*
 * Mounts the quiz form with real English texts and a test server, and follows a quiz from the
 * first answer to its result. One test hands it in with the form's own button, another through the
 * `submit` that a course player calls. The rest check how a finished quiz marks its options, and
 * which addresses `createQuiz` uses for each kind of trainee. The tests recognise a question by
 * its first option, which is also part of its id.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { hasUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { events } from '@/ui/events'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import type { Trainee } from '../trainee'
import NewQuiz from './NewQuiz.vue'
import type { Quiz, QuizEntry } from './quiz'
import { createQuiz } from './takeQuiz'

enableAutoUnmount(afterEach)
beforeEach(async () => {
  await useRealTexts('en')
})

const option = (description: string, correct?: boolean) => ({ description, correct })
/**
 * The id comes from the first option, so the picture of the helmet question ends in `id-Helmet`.
 */
const question = (choiceType: QuizEntry['choiceType'], ...options: string[]): QuizEntry => ({
  questionEntityRef: { _id: `id-${options[0]}`, type: 'QUESTION' },
  description: `Which of ${options.join(', ')}?`,
  choiceType,
  options: options.map((text) => option(text)),
})
/**
 * Builds new objects on each call, since tests write scores, options and answers into them.
 */
const newQuiz = (): Quiz => ({
  _id: 'quiz',
  questionsWithAnswers: [question('SINGLE', 'Helmet', 'Hat'), question('MULTI', 'Belt', 'Rope', 'Tie')],
})

const show = (props: object) =>
  mount(NewQuiz, {
    attachTo: document.body,
    props: { quiz: newQuiz(), ...props },
    global: { plugins: [vuetify, texts] },
  })
type View = ReturnType<typeof show>
/**
 * Compares the whole label, so that the text of a question, which names the same options, can't be
 * hit.
 */
const choose = (view: View, text: string) =>
  view
    .findAll('label')
    .find((label) => label.text() === text)!
    .get('input')
    .setValue(true)

test('a quiz is handed in once every question has an answer, and again after a failure', async () => {
  // Fails each request until `server.answer` is replaced further down.
  const server = testServer(() => ({ status: 500 }))
  const view = show({ trainee: { kind: 'selfService' } })
  const refreshed = vi.fn()
  events.on('refresh-trainings', refreshed)
  const save = view.get<HTMLButtonElement>('button[type=submit]')
  expect(hasUnsavedWork()).toBe(false)
  await choose(view, 'Hat')
  expect(hasUnsavedWork()).toBe(true)
  // Replaces Hat, as only one option may be chosen. The button stays disabled because the second
  // question has no answer yet.
  await choose(view, 'Helmet')
  expect(save.element.disabled).toBe(true)
  await choose(view, 'Belt')
  await choose(view, 'Tie')
  expect(save.element.disabled).toBe(false)

  await view.get('form').trigger('submit')
  await flushPromises()
  expect(view.find('form').exists()).toBe(true)

  const marked = newQuiz()
  // 50 of the required 70 is a failure, so the trainings aren't refreshed and another try is
  // offered.
  Object.assign(marked, { score: 50, requiredScore: 70 })
  server.answer = () => ({ body: marked })
  await view.get('form').trigger('submit')
  await flushPromises()
  expect(view.text()).toContain('Not passed')
  expect(refreshed).not.toHaveBeenCalled()
  expect(hasUnsavedWork()).toBe(false)
  expect(view.text()).toContain('Try again')
  expect(view.text()).not.toContain('Which of')
  const sent = server.seen.filter(({ path }) => path === 'tulan/velshare/save-quiz')
  expect(sent).toHaveLength(2)
  // Looks at the second request: the answers have survived the failed first one, and Hat is gone.
  expect((sent[1]!.body as Quiz).questionsWithAnswers!.map(({ answer }) => answer)).toEqual([
    [{ description: 'Helmet' }],
    [{ description: 'Belt' }, { description: 'Tie' }],
  ])
})

test('the player of a course hands it in and learns how that ended', async () => {
  // Reaching the required score exactly is enough, and it may arrive as text: both sides are
  // turned into numbers before they are compared.
  const scored = { ...newQuiz(), score: 70, requiredScore: '70' }
  const server = testServer(() => ({ body: scored }))
  const view = show({ quizPlayerMode: 'lms', hideActionButtons: true, trainee: { kind: 'selfService' } })
  const { submit } = view.vm as unknown as { submit(): Promise<{ quiz?: unknown }> }
  const refreshed = vi.fn()
  events.on('refresh-trainings', refreshed)
  // An unanswered quiz is turned down before anything is sent; the check for an empty
  // `server.seen` below covers this call too.
  expect(await submit()).toEqual({ httpOk: false, passed: false, validationFailed: true })
  await choose(view, 'Hat')
  await choose(view, 'Rope')
  // Enter on an answer would hand it in without the player.
  await view.get('form').trigger('submit')
  expect(server.seen).toEqual([])
  const outcome = await submit()
  // The answers are shown with the pictures, which the server says nothing about.
  const imageSrc = expect.stringMatching(/id-Helmet$/) as string
  expect(outcome).toMatchObject({
    httpOk: true,
    passed: true,
    quiz: { score: 70, questionsWithAnswers: [{ imageSrc }, {}] },
  })
  expect(refreshed).toHaveBeenCalledOnce()
  // Once the result is shown, another `submit` only says so. The single POST below proves that
  // nothing was sent twice.
  expect(await submit()).toEqual({ httpOk: false, passed: false, alreadyShowingResult: true })
  expect(view.emitted('afterQuizSaved')).toEqual([[outcome.quiz]])
  expect(server.seen.map(({ method, path }) => `${method} ${path}`)).toEqual(['POST tulan/quiz'])
})

test('the result marks what was right, and what was chosen', () => {
  const [single, multi] = newQuiz().questionsWithAnswers!
  single!.options = [option('Helmet', true), option('Hat', false), option('Cap', false)]
  single!.answer = [option('Hat')]
  multi!.options = [option('Belt', true), option('Rope', true), option('Tie', false)]
  // These answers don't say whether they are right; that is looked up among the options by
  // description.
  multi!.answer = [option('Belt'), option('Tie')]
  // Without a score it is neither passed nor failed, so the last check finds neither wording.
  const quiz = { questionsWithAnswers: [single!, multi!] }
  const view = show({ quiz, showQuizResult: true, showAnswers: true, hideActionButtons: true })
  const lines = view.findAll('.marked-options li').map((line) => {
    const icon = line.find('[role=img]')
    return `${icon.exists() ? icon.attributes('aria-label') : '-'} ${line.text()}`
  })
  // The one choice stands among the options, several stand after them.
  expect(lines.slice(0, 3)).toEqual(['Right Helmet', 'Wrong Hat', '- Cap'])
  // Tie is wrong but unmarked among the options, and gets its mark only in the list of what was
  // chosen.
  expect(lines.slice(3)).toEqual(['Right Belt', 'Right Rope', '- Tie', 'Right Belt', 'Wrong Tie'])
  expect(view.text()).not.toMatch(/assed/)
})

// In a course, somebody without a token gets the addresses of a signed-in user, while a token
// keeps its own. The slash in `a/b` has to be encoded, or it would split the path.
test.each<[Trainee, 'lms' | undefined, path: string, picture: string]>([
  [{ kind: 'selfService' }, undefined, 'velshare/create-quiz', 'resource'],
  [{ kind: 'selfService' }, 'lms', 'quiz/create-quiz', 'resource'],
  [
    { kind: 'employeeToken', tokenId: 'a/b' },
    'lms',
    'tokened-content/a%2Fb/create-quiz',
    'tokened-content/a%2Fb',
  ],
  [
    { kind: 'subcontractorToken', tokenId: 't' },
    undefined,
    'tokened-content/t/subcontractor-employee-create-quiz',
    'tokened-content/t',
  ],
])('%j %s: the quiz comes from %s', async (trainee, mode, path, picture) => {
  const server = testServer(() => ({ body: newQuiz() }))
  const { questionsWithAnswers } = await createQuiz({ numberOfQuestion: 2 }, trainee, mode)
  expect(server.seen).toMatchObject([{ path: `tulan/${path}`, body: { numberOfQuestion: 2 } }])
  // The test server's answer holds no picture; `createQuiz` adds its address from the id of the
  // question.
  expect(questionsWithAnswers![0]!.imageSrc).toMatch(
    new RegExp(`/rest/tulan/${picture}/binary-resource/query-by-owner-entity/medium/id-Helmet$`),
  )
})
