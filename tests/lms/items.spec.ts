/*
 * Builds two course items in the editor, a choice of PDF pages and a long video with checks on the
 * way, then compares the saved course with what was entered. The draft is first given a single
 * empty section, so the two items are the first ones in it. On the way, uploads fail or come late,
 * and the dialog may be finished only while its entries are complete.
 */
import type { LmsCourse } from '../../src/features/lms/course/lmsItemModel.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('an author chooses pages of an uploaded PDF, and what a long video asks on the way', async ({
  page,
  server,
}) => {
  const { store } = server
  const draft = store.all('lms-course').find(({ state }) => state === 'Draft')!
  store.put('lms-course', { ...draft, sections: [{ sectionId: 'one', title: 'Bir', contentItems: [] }] })
  const video = store.all('video-resource').find(({ ownerId }) => ownerId === draft.ownerId)!
  // 1,500,000 milliseconds are 25 minutes, long enough for more than one check at intervals of ten
  // minutes.
  store.put('video-resource', { ...video, name: 'Uzun video', durationInMilliseconds: 1_500_000 })
  const pdf = store
    .all('resource/managed-resource')
    .find(({ name }) => name === 'Yangın güvenliği el kitabı.pdf')!

  await signIn(page, 'admin')
  // Fetched after signing in, since page.request shares the cookies of the page. The same bytes
  // serve as both uploads below, so each has four pages.
  const file = await page.request.get(`/rest/tulan/resource/binary-resource/${pdf._id}`)
  await page.goto(`/main#/lms-course/${draft._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await page.getByRole('button', { name: /^More to add/ }).click()
  await page.getByText('PDF pages', { exact: true }).click()

  const dialog = page.getByRole('dialog', { name: 'Edit item' })
  const done = dialog.getByRole('button', { name: 'Done' })
  server.control.addRule({ path: 'tulan/resource/binary-resource', method: 'POST', status: 500, times: 1 })
  // The wait has to begin before the click, or the event could pass unnoticed.
  const choosing = page.waitForEvent('filechooser')
  await dialog.getByRole('button', { name: 'Upload' }).click()
  await (
    await choosing
  ).setFiles({ name: 'Yeni.pdf', mimeType: 'application/pdf', buffer: await file.body() })
  // The failed upload is sent again without choosing the file a second time.
  await dialog.getByRole('button', { name: 'Try again' }).click()
  await dialog.getByLabel('Page ranges', { exact: true }).click()
  const ranges = dialog.getByLabel(/^Page ranges, such as/)
  // As soon as the document has been read.
  await expect(ranges).toHaveValue('1-4')
  await dialog.getByLabel('seconds').fill('30')
  await ranges.fill('3-9')
  // The check follows once the field is left. Pages 3 to 9 go beyond the four there are, so the
  // dialog can't be finished.
  await ranges.blur()
  await expect(dialog.getByText('Check the chosen pages: the PDF has 4.')).toBeVisible()
  await expect(done).toBeDisabled()
  await ranges.fill('2-3')
  await ranges.blur()

  // What is still on its way can't be left behind, and doesn't take the place of a later choice.
  server.control.addRule({ path: 'tulan/resource/binary-resource', method: 'POST', delay: 1500, times: 1 })
  const choosingAgain = page.waitForEvent('filechooser')
  await dialog.getByRole('button', { name: 'Upload' }).click()
  await (
    await choosingAgain
  ).setFiles({ name: 'Yanlış.pdf', mimeType: 'application/pdf', buffer: await file.body() })
  // The answer takes 1.5 seconds, and while the upload is under way Done stays disabled. Choosing
  // a stored PDF instead makes it available again.
  await expect(done).toBeDisabled()
  await dialog.getByRole('combobox', { name: /^PDF/ }).click()
  await page.getByRole('option', { name: 'Yeni.pdf' }).click()
  await expect(done).toBeEnabled()
  const names = () => store.all('resource/managed-resource').map(({ name }) => name)
  // Waits until the late upload has arrived. Only then does finishing the dialog show that it
  // hasn't replaced the chosen Yeni.pdf.
  await expect.poll(names).toContain('Yanlış.pdf')
  await done.click()
  await expect(page.getByText('PDF - Yeni.pdf — 2, 3')).toBeVisible()

  await page.getByRole('button', { name: 'Add video' }).click()
  await dialog.getByRole('combobox', { name: /^Training video/ }).click()
  await page.getByRole('option', { name: 'Uzun video' }).click()
  await dialog.getByLabel('Quiz question').last().click()
  // A quiz question is incomplete until a quiz has been picked for it.
  await expect(done).toBeDisabled()
  await dialog.getByRole('combobox', { name: /^Quiz/ }).click()
  await page.getByRole('option').first().click()
  await done.click()
  await expect(page.getByText('Checks: 3')).toBeVisible()

  await page.getByRole('button', { name: 'Save', exact: true }).click()
  const reason = page.getByRole('dialog', { name: 'What are you changing, and why?' })
  await reason.getByRole('textbox').fill('Yeni içerik')
  await reason.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('button', { name: 'Edit', exact: true }).first()).toBeVisible()
  const stored = store.all('lms-course').find(({ _id }) => _id === draft._id) as LmsCourse
  // Pages are stored counting from zero, so 2-3 becomes [1, 2]. For the video, checks every 600
  // seconds within 1,500 fall at 600 and 1,200, which gives two entries: the attendance check and
  // the quiz chosen for the last.
  expect(stored.sections![0]!.contentItems!.slice(0, 2)).toMatchObject([
    { pdfResourceRef: { name: 'Yeni.pdf', pageCount: 4 }, pdfPageIndices: [1, 2], minViewDurationSec: 30 },
    {
      minViewDurationSec: 1500,
      attendanceIntervalSec: 600,
      attendanceGateSpecs: [
        { presentWithinSec: 60 },
        { quizInfo: { numberOfQuestion: 1, requiredScore: 100 } },
      ],
    },
  ])
})
