/*
 * Follows quizzes from writing to results: an author makes one inside a training's form, edits and
 * extends a stored one, and opens a failed attempt from its session. The steps go through the
 * page, while the expectations also look into the demo server's store, to tell what is merely on
 * screen from what has been saved. Rules with a `times` count make chosen requests fail, so that
 * the retry after them can succeed.
 */
import type { Locator, Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })

/**
 * Options are labelled from 1, so index 0 fills “1. Option”. The dialog must already show as many
 * option boxes as are passed.
 */
async function fillQuestion(dialog: Locator, question: string, options: string[]): Promise<void> {
  await dialog.getByRole('textbox', { name: 'Question' }).fill(question)
  for (const [index, option] of options.entries())
    await dialog.getByRole('textbox', { name: `${index + 1}. Option` }).fill(option)
}

test('an author writes a quiz for a training', async ({ page, server }) => {
  await signIn(page, 'admin')
  const spec = server.store.all('custom-training-spec').find(({ name }) => name === 'Destek elemanı eğitimi')!
  await page.goto(`/main#/custom-training-spec/${spec._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'Quiz required' }).check()
  await button(page, 'New quiz').click()

  const quiz = page.getByRole('dialog', { name: 'New quiz' })
  await quiz.getByRole('textbox', { name: 'Name' }).fill('Temel İSG sınavı')
  await expect(quiz.getByText('There is already a quiz with this name.')).toBeVisible()
  await expect(button(quiz, 'Save')).toBeDisabled()
  // Differs from the taken name only in writing İSG as isg, and that is enough to be accepted.
  await quiz.getByRole('textbox', { name: 'Name' }).fill('Temel isg sınavı')
  await expect(button(quiz, 'Save')).toBeEnabled()

  await button(quiz, 'New question').first().click()
  const question = page.getByRole('dialog', { name: 'Question', exact: true })
  await fillQuestion(question, 'Yük nasıl taşınır?', ['Yere yakın', 'Yukarıda'])
  // Locators are looked up anew at each use, so `second` means whichever switch is second at that
  // moment, also after options have been removed or added.
  const [first, second] = [question.getByRole('switch').first(), question.getByRole('switch').nth(1)]
  // Only one option can be right: checking the first has to clear the second.
  await second.check()
  await first.check()
  await expect(second).not.toBeChecked()
  await button(question, 'Remove: 1').click()
  await expect(question.getByText('A question needs at least two options.')).toBeVisible()
  await expect(button(question, 'Save')).toBeDisabled()
  await button(question, 'Add option').click()
  // Removing option 1 moved “Yukarıda” up to first place, so the new box is number 2 and the right
  // answer now stands second.
  await question.getByRole('textbox', { name: '2. Option' }).fill('Yere yakın')
  await second.check()
  await button(question, 'Save').click()
  await expect(quiz.getByRole('row', { name: /Yük nasıl taşınır\?.*Yere yakın/ })).toBeVisible()
  // Saving the dialog only adds the question to the quiz's form; the server gets it when the quiz
  // itself is saved.
  expect(server.store.all('question').some(({ description }) => description === 'Yük nasıl taşınır?')).toBe(
    false,
  )
  // The question request fails once. The quiz dialog has to stay open with its row still editable,
  // so that the second Save can finish the work without typing anything again.
  server.control.addRule({ path: 'tulan/question', status: 500, times: 1 })
  await button(quiz, 'Save').click()
  await expect(quiz.getByText('“Questions” could not be saved.')).toBeVisible()
  await expect(button(quiz.getByRole('row', { name: 'Yük nasıl taşınır?' }), 'Edit')).toBeVisible()
  await button(quiz, 'Save').click()

  await expect(page.getByRole('combobox', { name: 'Quiz' })).toHaveValue('Temel isg sınavı')
  const count = page.getByRole('textbox', { name: 'Number of questions' })
  // The quiz holds one question, so asking 2 is refused and 1 is the highest number accepted.
  await count.fill('2')
  await expect(page.getByText('At most 1 can be asked.')).toBeVisible()
  await count.fill('1')
  await page.getByRole('textbox', { name: 'Score to pass' }).fill('100')
  await button(page, 'Save').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Yes' }).click()
  await page.getByRole('link', { name: 'Temel isg sınavı' }).click()

  await expect(page.getByRole('heading', { name: 'Questions (1)' })).toBeVisible()
  const stored = server.store.all('quiz-spec').find(({ name }) => name === 'Temel isg sınavı')!
  // The new quiz takes over the owner of the training it was written for.
  expect(stored).toMatchObject({ ownerId: spec.ownerId, questionRefs: [{ _id: expect.any(String) }] })
  // The number of questions is kept twice, as the string '1' in the reference and as the number 1
  // beside it. The match is strict about types, so a change to either form fails here.
  expect(server.store.get('custom-training-spec', spec._id)).toMatchObject({
    quizRequired: true,
    quizInfo: {
      quizSpecRef: { _id: stored._id, numberOfQuestion: '1' },
      numberOfQuestion: 1,
      requiredScore: 100,
    },
  })
})

test('questions change with their quiz, and go once the server has removed them', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  const quiz = server.store.all('quiz-spec').find(({ name }) => name === 'Temel İSG sınavı')!
  await page.goto(`/main#/quiz-spec/${quiz._id}`)
  const row = (text: string) => page.getByRole('row', { name: text })

  await button(row('Baret ne sıklıkla'), 'Edit').click()
  const question = page.getByRole('dialog', { name: 'Question', exact: true })
  await question.getByRole('textbox', { name: 'Question' }).fill('Baret ne zaman kontrol edilir?')
  await button(question, 'Save').click()
  await expect(row('Baret ne zaman')).toBeVisible()
  // The edited text shows in the row before anything is saved. Cancel has to bring the old text
  // back, and without a message of success.
  await button(page, 'Cancel').click()
  await expect(row('Baret ne sıklıkla')).toBeVisible()
  expect(await page.getByText('Your changes have been saved.').count()).toBe(0)

  // The first delete is refused, so the row must stay; only the second, which the server accepts,
  // takes it away.
  server.control.addRule({ path: 'tulan/question/*', status: 500, times: 1 })
  await button(row('Hasarlı sapanla'), 'Delete').click()
  await expect(page.getByText(/server/i).first()).toBeVisible()
  await expect(row('Hasarlı sapanla')).toBeVisible()
  await button(row('Hasarlı sapanla'), 'Delete').click()
  await expect(row('Hasarlı sapanla')).toBeHidden()
  // Polled because the quiz's list of references may be updated after the row has gone.
  await expect
    .poll(() => (server.store.get('quiz-spec', quiz._id)!.questionRefs as Reference[]).length)
    .toBe(3)

  // A question is added to the others, so these have to be there.
  server.control.addRule({ path: 'tulan/question/query', status: 500, times: 2 })
  await page.goto(`/main#/quiz-spec/${quiz._id}?justSaved=true`)
  await expect(button(page, 'Try again')).toBeVisible()
  const add = button(page, 'Add a question')
  await add.click()
  // Three counts the query of the first visit and the two that fail: one on loading, one on this
  // click. “Try again” was already visible before the click, so seeing it proves nothing until the
  // count has risen.
  await expect
    .poll(() => server.control.requests.filter(({ path }) => /question\/query/.test(path)).length)
    .toBe(3)
  await expect(button(page, 'Try again')).toBeVisible()
  // Both failures are used up, so this click gets the questions and opens the dialog.
  await add.click()
  await fillQuestion(question, 'Yük nasıl taşınır?', ['Yere yakın', 'Yukarıda'])
  await question.getByRole('switch').first().check()
  await button(question, 'Save').click()
  // Three questions were left after the deletion, and the new one makes four.
  await expect(page.getByRole('heading', { name: 'Questions (4)' })).toBeVisible()

  // A colleague has changed another question meanwhile.
  const other = server.store
    .all('question')
    .find(
      ({ _id }) => _id === (server.store.get('quiz-spec', quiz._id)!.questionRefs as Reference[])[0]!._id,
    )!
  // Written straight to the store, so the page still holds the older text. Saving must not send
  // that back over the colleague's change, as it would if unchanged questions were written too.
  server.store.put('question', { ...other, description: 'Theirs' })
  await button(page, 'Save').click()
  await expect.poll(() => server.store.get('quiz-spec', quiz._id)!.questionRefs).toHaveLength(4)
  expect(server.store.get('question', other._id)).toMatchObject({ description: 'Theirs' })
})

test('the results of an online session lead to what was answered', async ({ page, server }) => {
  await signIn(page, 'admin')
  // The test starts from the last failed attempt in the store and looks for an online session
  // which that trainee attended, so the sample data must hold such a pair.
  const failed = server.store.all('quiz').findLast(({ passed }) => !passed)!
  const trainee = failed.relatedActor as Reference
  const session = server.store
    .all('training')
    .find(
      ({ remoteTrainingInfo, attendeeRefs }) =>
        (remoteTrainingInfo as { remoteTraining?: boolean }).remoteTraining &&
        (attendeeRefs as Reference[]).some(({ _id }) => _id === trainee._id),
    )!
  await page.goto(`/main#/training/${session._id}`)
  const results = page.getByRole('region', { name: 'Quiz results' })
  // The text narrows the match to the failed result, should the trainee have another row.
  await expect(
    results.getByRole('row', { name: trainee.name }).filter({ hasText: 'Not passed' }),
  ).toBeVisible()
  await results.getByRole('link', { name: String(failed.uniqueName) }).click()
  await expect(page.getByRole('heading', { name: trainee.name, level: 1 })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Result: Not passed' })).toBeVisible()
  // The failed attempt in the sample data has exactly one answer marked wrong.
  await expect(page.getByRole('img', { name: 'Wrong', exact: true })).toHaveCount(1)
})
