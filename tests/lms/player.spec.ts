/*
 * Takes a trainee through a short course on a phone-sized screen, using a link that needs no
 * sign-in. The course is cut down to one PDF item with two pages, so each step can be foreseen.
 * File loading and completion each fail once, and two reloads show what is kept. At the end an
 * employee opens the same course from the main application.
 */
import type { LmsCourse, LmsPdfRangeItem } from '../../src/features/lms/course/lmsItemModel.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test.use({ viewport: { width: 360, height: 740 } })

test('a trainee reads a PDF to its end, goes on after a reload, and completes the course', async ({
  page,
  server,
}) => {
  const { store, control } = server
  const course = store.all('lms-course').find(({ state, archived }) => state === 'Published' && !archived)!
  const [section] = (course as LmsCourse).sections!
  const pdf = section!.contentItems!.find((item): item is LmsPdfRangeItem => 'pdfPageIndices' in item)!
  // Two chosen pages make four steps: the introduction, the title of the section and one for each
  // page. They still count as one item when the course is completed.
  const contentItems = [{ ...pdf, pdfPageIndices: [1, 3], minViewDurationSec: 2 }]
  // The pages of what stands in the other list would be counted, and the file then come from the browser's cache.
  const content = { sections: [{ ...section, contentItems }], flattenedCourseItems: [] }
  store.put('lms-course', { ...course, ...content })
  // Enrolments beyond this number were made by the test. Exactly one is expected later, so the
  // reloads may not add another.
  const { length } = store.all('lms-enrollment')

  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const atStep = (step: number) => expect(page.getByText(`Step ${step} of 4`)).toBeVisible()
  const readToTheEnd = async () => {
    // The hint shows that the page has been drawn; scrolling earlier might find nothing to scroll.
    await expect(page.getByText('Scroll to the end of the page to continue.')).toBeVisible()
    await page.getByRole('region').evaluate((area) => area.scrollTo(0, area.scrollHeight))
  }

  await page.goto(`/tokened#/lms-course/${course._id}/token/sample-trainee`)
  await expect(page.getByRole('heading', { name: 'About this course' })).toBeVisible()
  await button('Next').click()
  await expect(page.getByRole('heading', { name: section!.title! })).toBeVisible()
  const file = 'tulan/tokened-content/*/managed-resource/*'
  control.addRule({ path: file, vanish: true, done: true, times: 1 })
  await button('Next').click()
  await atStep(3)
  await expect(button('Try again')).toBeVisible()
  await expect(button('Next')).toBeDisabled()
  await button('Try again').click()
  await expect(page.getByText('Scroll to the end of the page to continue.')).toBeVisible()
  // Left before it was read, the page has to be read again.
  await button('Previous').click()
  await atStep(2)
  await page.reload()
  // No page had been read to its end, so the reload starts from the beginning. The second reload,
  // after page one was finished, stays at step 4.
  await atStep(1)
  await button('Next').click()
  await atStep(2)
  await button('Next').click()
  await readToTheEnd()
  await button('Next').click()
  await atStep(4)
  await page.reload()
  await atStep(4)
  // A sheet is too small to read on a phone.
  await button('Larger').click()
  // A ratio near 2 means the sheet is about twice as wide as its area. It is polled because the
  // larger drawing takes a moment.
  await expect
    .poll(() => page.getByRole('region').evaluate((area) => area.scrollWidth / area.clientWidth))
    .toBeGreaterThan(1.9)
  await readToTheEnd()

  const [run, ...others] = store.all('lms-enrollment').slice(length)
  expect(others).toEqual([])
  control.addRule({ path: 'tulan/tokened-content/*/lms-enrollment', status: 500, times: 1 })
  await button('Finish').click()
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(page.getByText('You have completed the course.')).toBeHidden()
  // The failed attempt must leave the course open, so that the same button can complete it.
  await button('Finish').click()
  await expect(page.getByText('You have completed the course.')).toBeVisible()
  expect(store.get('lms-enrollment', run!._id)).toMatchObject({
    enrollmentStatus: 'COMPLETED',
    completedItemCount: 1,
    totalItemCount: 1,
  })

  await signIn(page, 'employee')
  await page.goto(`/main#/velshare-lms-course/${course._id}/`)
  await expect(page.getByRole('heading', { name: 'About this course' })).toBeVisible()
  await button('Close').click()
  await page.waitForURL(/velshare\/remote-training/)
})
