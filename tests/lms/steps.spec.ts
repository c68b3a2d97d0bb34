/*
 * Leads a trainee through one course with six kinds of items, from a text to a quiz, on a
 * phone-sized screen. Each step has its own condition for going on: scrolling, waiting, watching,
 * confirming, a matching surname or enough right answers. Between the steps single answers of the
 * server are lost, and the trainee has to get on with another try. The store then tells whether
 * all six items count as completed and what the audit recorded.
 */
import type { Page } from '@playwright/test'
import type { LmsCourse, LmsCourseItem } from '../../src/features/lms/course/lmsItemModel.ts'
import { expect, test } from '../fixtures.ts'

test.use({ viewport: { width: 360, height: 740 } })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const next = (page: Page) => button(page, 'Next')

interface Question {
  description: string
  options: { description: string; correct?: boolean }[]
}

/** Answers the one question that is asked. */
async function answer(page: Page, questions: Question[], correct: boolean): Promise<void> {
  const asked = page.getByRole('group', { name: 'Question' })
  await expect(asked).toHaveCount(1)
  const text = await asked.innerText()
  const question = questions.find(({ description }) => text.includes(description))!
  // An option without the flag counts as wrong. Asked for wrong answers, this ticks all the wrong
  // options; asked for right ones, all the right options.
  for (const { description } of question.options.filter((option) => !!option.correct === correct))
    await asked.getByLabel(description, { exact: true }).check()
}

test('a trainee reads, watches, proves that they are there and passes the quiz', async ({ page, server }) => {
  const { store, control } = server
  /** The answer to the next request of the kind is lost. */
  const lose = (path: string) =>
    control.addRule({ path: `tulan/tokened-content/*/${path}`, vanish: true, done: true, times: 1 })
  // Ids noted before the start, so that audit entries from earlier don't count at the end.
  const earlier = new Set(store.all('lms-audit').map(({ _id }) => _id))
  const course = store
    .all('lms-course')
    .find(({ state, archived }) => state === 'Published' && !archived) as unknown as LmsCourse & {
    _id: string
  }
  const items = course.sections!.flatMap(({ contentItems }) => contentItems!) as LmsCourseItem[]
  // Takes the first item whose class ends in the given name. The leading dot makes sure that the
  // whole name agrees.
  const itemOf = <Kind extends string>(kind: Kind) =>
    items.find(({ _class }) => _class.endsWith(`.${kind}`)) as never as Record<string, unknown>
  const text = itemOf('LmsHtmlContentItem')
  const { blocks } = text.content as { blocks: object[] }
  // Twenty copies of the last block make the text longer than the screen, so Next has to wait for
  // scrolling.
  const lines = Array.from({ length: 20 }, () => blocks.at(-1)!)
  const quiz = itemOf('LmsQuizItem')
  // One item of each kind, six in all. Six seconds for the attendance check let it run out
  // quickly, and a single question is what the answering helper expects.
  const contentItems = [
    { ...text, content: { blocks: [...blocks, ...lines] } },
    { ...itemOf('LmsImageSlideItem'), minViewDurationSec: 2 },
    itemOf('LmsVideoItem'),
    { ...itemOf('ClickContinueAttendanceCourseItem'), presentWithinSec: 6 },
    itemOf('UserDataCompareUserAttendenceCheckpointCourseItem'),
    { ...quiz, quizInfo: { ...(quiz.quizInfo as object), numberOfQuestion: 1 } },
  ]
  const sections = [{ title: 'Beş adım', contentItems }]
  store.put('lms-course', { ...store.get('lms-course', course._id)!, description: 'Herkes için', sections })

  const link = `/tokened#/lms-course/${course._id}/token/sample-trainee`
  await page.goto(link)
  // The second click of a double click mustn't skip the title of the section.
  await next(page).dblclick({ delay: 50 })
  await expect(page.getByRole('heading', { name: 'Beş adım' })).toBeVisible()
  await next(page).click()
  const reading = page.getByRole('region', { name: 'Text' })
  await expect(reading).toContainText('Neden bu kurs?')
  await expect(next(page)).toBeDisabled()
  await reading.evaluate((area) => area.scrollTo(0, area.scrollHeight))
  lose('lms-progress')
  // Both losses are arranged before Next is pressed, since the press itself sets off the requests.
  lose('managed-resource/*')
  await next(page).click()

  await button(page, 'Try again').click()
  await expect(page.getByText('You can continue in')).toBeVisible()
  await expect(next(page)).toBeDisabled()
  lose('video-resource/*')
  await next(page).click()
  await expect(button(page, 'Try again')).toBeVisible()
  await expect(next(page)).toBeDisabled()
  await button(page, 'Try again').click()

  // Nobody is there when the checkpoint comes, so the video is shown again.
  const video = page.locator('video')
  const prompt = page.getByText('Please confirm that you are still there.')
  // Four times the speed shortens the wait, and muted because browsers may refuse to start a video
  // with sound from a script.
  const play = async () => {
    await video.evaluate((media: HTMLVideoElement) => {
      media.playbackRate = 4
      media.muted = true
      return media.play()
    })
  }
  await play()
  await expect(prompt).toBeVisible()
  // The prompt is left unanswered for its six seconds. The part then has to be played again, and
  // this time it is confirmed.
  await expect(page.getByText('Please watch this part again.')).toBeVisible()
  await expect(video).toBeVisible()
  await play()
  await button(page, "I'm here, continue").click()

  const surname = page.getByRole('textbox', { name: 'Surname' })
  await surname.fill('Nobody')
  await surname.press('Enter')
  await expect(page.getByText("This doesn't match your record.")).toBeVisible()
  // The trainee of the newest enrolment is the one going through the course; the right surname
  // comes from their record.
  const { traineeRef } = store.all('lms-enrollment').at(-1)! as unknown as { traineeRef: { _id: string } }
  await surname.fill(String(store.get('employee', traineeRef._id)!.surname))
  lose('create-quiz')
  await next(page).click()
  await button(page, 'Try again').click()

  const questions = store.all('question') as unknown as Question[]
  const finish = button(page, 'Finish')
  await answer(page, questions, false)
  await button(page, 'Previous').click()
  // Going back during a quiz asks first. Cancel keeps the question open with its wrong answer,
  // which is then handed in.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await finish.click()
  await expect(page.getByText("The required score wasn't reached.")).toBeVisible()
  // After a failed quiz Finish stays disabled until a new attempt is begun.
  await expect(finish).toBeDisabled()
  await button(page, 'Try again').click()
  await answer(page, questions, true)
  // A page that was closed, or the link opened twice: the answers are still there.
  const again = await page.context().newPage()
  await again.goto(link)
  // A box that is already ticked shows that the answers were kept outside the first page.
  await expect(again.locator('.quiz-option > input:checked').first()).toBeVisible()
  await again.close()
  await finish.click()
  await expect(page.getByText('You have completed the course.')).toBeVisible()
  expect(store.all('lms-enrollment').at(-1)).toMatchObject({ completedItemCount: 6, totalItemCount: 6 })
  const events = store
    .all('lms-audit')
    .filter(({ _id }) => !earlier.has(_id))
    .map(({ actionType }) => actionType)
  // Both kinds are counted together, two in all, although the surname and the quiz were also wrong
  // once.
  expect(events.filter((type) => type === 'CHECKPOINT_FAILED' || type === 'SEGMENT_ROLLBACK')).toHaveLength(2)
})
