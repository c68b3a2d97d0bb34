/*
 * Opens the pages that a link with a token leads to, on a screen the size of a phone. The first
 * test takes one training from video to passed quiz, with reloads, lost cookies and another
 * sign-in in between, to show that progress hangs on the link and not on the session. The second
 * covers links that are expired, of the wrong kind or briefly unavailable, and the way on for
 * someone signed in.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { playFast } from '../fastVideo.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test.use({ viewport: { width: 360, height: 740 } })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const position = (page: Page) => page.getByRole('slider', { name: 'Position in the video' })

interface Question {
  description: string
  /**
   * A missing `correct` counts as wrong; takeQuiz turns it into a boolean before comparing.
   */
  options: { description: string; correct?: boolean }[]
}

/** Answers every question with its first option that is right, or that is wrong. */
async function takeQuiz(page: Page, questions: Question[], correct: boolean): Promise<void> {
  const asked = page.getByRole('group', { name: 'Question' })
  // The quiz asks three questions, which may be fewer than the store holds. The loop therefore
  // goes through the stored ones and skips those not on the page. count() doesn't wait, so the
  // three have to be there before it starts.
  await expect(asked).toHaveCount(3)
  await expect(button(page, 'Save')).toBeDisabled()
  for (const { description, options } of questions) {
    const question = page.getByRole('group', { name: description })
    const option = options.find((one) => !!one.correct === correct)!
    if (await question.count()) await question.getByLabel(option.description, { exact: true }).check()
  }
  await button(page, 'Save').click()
}

test('a trainee without an account takes a training from its link', async ({ page, context, server }) => {
  const { store } = server
  const spec = store.get('custom-training-spec', 'TDK')!
  const video = (spec.relatedVideoResources as Reference[])[0]!
  // With a single video left, one viewing is enough to open the quiz.
  store.put('custom-training-spec', { ...spec, relatedVideoResources: [video] })
  const questions = store.all('question') as unknown as Question[]

  await page.goto('/tokened#/employee-training/sample-trainee')
  await expect(page.getByRole('heading', { name: 'Your trainings' })).toBeVisible()
  await expect(button(page, 'Start the quiz')).toBeDisabled()
  // The anonymous session lapses, which a trainee never notices.
  await context.clearCookies()
  await button(page, 'Watch the training').click()

  await button(page, 'Play').click()
  await expect(position(page)).toHaveAttribute('aria-valuetext', /^0:0[3-9] /)
  await page.reload()
  // The position kept may lie somewhat behind the one last shown, so from 1 s on is accepted, but
  // not a start from 0.
  await expect(position(page)).toHaveAttribute('aria-valuetext', /^0:0[1-9] \/ 0:10/)
  await playFast(page)
  await button(page, 'Play').click()
  // Signed in to the self-service area too, which must not call them away from the quiz.
  await signIn(page, 'employee')
  await button(page, 'Start the quiz').click()

  await takeQuiz(page, questions, false)
  await expect(page.getByRole('heading', { name: 'Not passed' })).toBeVisible()
  // Without cookies the result can't come from the old session; it has to be found again through
  // the link.
  await context.clearCookies()
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Not passed' })).toBeVisible()
  await button(page, 'Try again').click()
  await button(page, 'Start the quiz').click()
  const answer = page.getByRole('radio').first()
  await answer.check()
  // An answer that has not been sent yet has to survive the reload.
  await page.reload()
  await expect(answer).toBeChecked()
  // Checks the right option of each question asked, which also replaces the answer chosen above if
  // that was wrong.
  await takeQuiz(page, questions, true)
  await expect(page.getByRole('heading', { name: 'Passed' })).toBeVisible()
  await button(page, 'Back to my trainings').click()
  await expect(page.getByRole('heading', { name: 'Completed trainings' })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Trainings to complete' })).toBeHidden()
})

test('a link that opens nothing says so, and one about a person leads on whoever is signed in', async ({
  page,
  server,
}) => {
  await page.goto('/tokened#/employee-training/sample-expired')
  await expect(page.getByRole('heading', { name: 'This link has expired.' })).toBeVisible()
  await expect(page.getByRole('link', { name: '+90 212 555 01 00' })).toHaveAttribute(
    'href',
    'tel:+902125550100',
  )
  // This token does open the employee page further down, but not a training: the kind of link has
  // to fit the address.
  await page.goto('/tokened#/employee-training/sample-employee')
  await expect(page.getByRole('heading', { name: 'This link is not valid.' })).toBeVisible()

  server.control.addRule({ path: 'tulan/tokened-content/*', status: 503, times: 1 })
  // The two addresses differ only after the #, so going straight to the next would not load the
  // page anew.
  await page.goto('about:blank')
  await page.goto('/tokened#/employee-info/sample-employee')
  await expect(page.getByRole('heading', { name: 'The page did not open' })).toBeVisible()
  await button(page, 'Try again').click()
  const name = page.getByRole('heading', { level: 1 })
  // The error's heading has the same level, so wait until it has given way before reading the
  // name.
  await expect(name).not.toHaveText('The page did not open')
  const shown = (await name.textContent())!
  expect(server.store.all('employee').some((employee) => employee.name === shown)).toBe(true)

  await signIn(page, 'admin')
  await page.reload()
  // For an admin the same link leads on to the person's page in the main application, where the id
  // has 24 characters.
  await page.waitForURL(/main#\/employee\/\w{24}/)
  await expect(page).toHaveTitle(new RegExp(shown))
})
