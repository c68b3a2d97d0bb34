/*
 * Takes a subcontractor job through its states in the browser, while the test changes the store
 * behind the open page and makes single requests fail. The first test goes from draft through
 * documents, approval and work to completion, each move depending on the one before. The second
 * works on seeded jobs: stop-work orders, training, a new employee, a change of company and a
 * banned firm. Most moves end in a dialog that asks for a note, which describeChange fills in.
 * Results are read from the page and from the store.
 */
import type { Page } from '@playwright/test'
import dayjs from 'dayjs'
import type { Job } from '../../demo-server/areas/subcontractors/jobs.ts'
import { refTo } from '../../demo-server/seed/samples.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { identityNumber } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Without a name this matches any dialog, so it can only be acted on while a single one is open.
 */
const dialog = (page: Page, name?: string | RegExp) => page.getByRole('dialog', { name })

async function describeChange(page: Page): Promise<void> {
  // Two titles are accepted: one that begins with "What are you changing" and one that ends with
  // ": add a note".
  const note = dialog(page, /^What are you changing|: add a note$/)
  await note.getByRole('textbox').fill('As agreed')
  // The confirming button is taken by its position, last in the dialog, so its label does not
  // matter here.
  await note.getByRole('button').last().click()
  await expect(note).toBeHidden()
}

/**
 * Always 08:00, whatever the time of the run; the square brackets keep dayjs from reading the time
 * as a format. Run on 10/03/2026, daysFromNow(-9) gives "01/03/2026 08:00".
 */
const daysFromNow = (days: number) => dayjs().add(days, 'day').format('DD/MM/YYYY [08:00]')

test('a job goes from its first draft to its completion, and nothing undoes an approval', async ({
  page,
  server,
}) => {
  const firm = server.store.all('subcontractor').find(({ name }) => name === 'Aksu İskele')!
  // Reads the store anew at each call and goes by the start of the name, so it still finds the job
  // after "gate 2" has become "gate 3".
  const stored = () =>
    server.store.all<Job>('subcontractor-job').find(({ name }) => String(name).startsWith('Scaffold'))!
  const state = page.getByRole('region', { name: 'General information' })

  await signIn(page, 'admin')
  await page.goto(`/main#/subcontractor/${firm._id}/new-job`)
  await dialog(page, 'User account').getByRole('button', { name: 'Continue without' }).click()
  await page.getByRole('textbox', { name: 'Work to be done' }).fill('Scaffold at gate 2')
  await page.getByRole('textbox', { name: 'Start date' }).fill(daysFromNow(-9))
  // Yesterday on purpose: the job can be drafted and approved like this, but "Start work" will
  // later ask for a new end date.
  await page.getByRole('textbox', { name: 'End date' }).fill(daysFromNow(-1))
  await page.getByRole('combobox', { name: 'Company' }).press('ArrowDown')
  await page.getByRole('option').first().click()
  await button(page, 'Save').click()
  await expect(page.getByText('The job has been created')).toBeVisible()
  await expect(state).toContainText('Documents to be defined')

  await button(page, 'Request documents').click()
  // No document has been defined, so the request has to be confirmed before the note is asked for.
  await dialog(page, 'Documents').getByRole('button', { name: 'Continue without documents' }).click()
  await describeChange(page)
  await expect(state).toContainText('Awaiting documents')

  // Meanwhile somebody asks for a document, and the firm hands it in.
  const filed = (documentState: 'AWAITING_APPROVAL' | 'APPROVED') =>
    server.store.put<Job>('subcontractor-job', {
      ...stored(),
      requiredDocumentCategories: [
        {
          requiredDocumentScope: 'PER_JOB',
          category: { _id: 'RC121', name: 'Permit' },
          documents: [{ documentState, relatedResources: [{ _id: 'f'.repeat(24), name: 'permit.pdf' }] }],
        },
      ],
    })
  // Written straight to the store while the page is open. It builds on stored(), so the state
  // reached so far is kept and only the document is added.
  filed('AWAITING_APPROVAL')
  await button(page, 'Send for approval').click()
  await describeChange(page)
  await expect(state).toContainText('Awaiting approval')
  await button(page, 'Approve').first().click()
  // With a document still waiting, Approve leads to a dialog that offers OK and no note, and the
  // job stays where it was.
  await dialog(page, 'Documents').getByRole('button', { name: 'OK' }).click()

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Work to be done' }).fill('Scaffold at gate 3')
  // The approval arrives after the edit form was opened, so the form cannot know of it. Saving the
  // new name must not write the older document state back, which is checked below.
  filed('APPROVED')
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(page.getByRole('heading', { name: 'Scaffold at gate 3' })).toBeVisible()
  expect(stored().requiredDocumentCategories![0]!.documents![0]!.documentState).toBe('APPROVED')

  // A move that can't be stored leaves the job where it was.
  server.control.addRule({ path: 'tulan/subcontractor-job', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Approve').first().click()
  await describeChange(page)
  // The button has to be usable again after the failed request. The rule covers one PUT, so the
  // same steps succeed on the second try.
  await expect(button(page, 'Approve').first()).toBeEnabled()
  await expect(state).toContainText('Awaiting approval')
  await button(page, 'Approve').first().click()
  await describeChange(page)
  await expect(state).toContainText('Approved')

  await button(page, 'Start work').click()
  const dates = dialog(page, "The job's end date has passed")
  // Saving the new date does not start the work by itself; "Start work" has to be pressed again.
  await dates.getByRole('textbox', { name: 'End date' }).fill(daysFromNow(5))
  await dates.getByRole('button', { name: 'Save' }).click()
  await expect(dates).toBeHidden()
  await button(page, 'Start work').click()
  await describeChange(page)
  await expect(state).toContainText('In progress')

  await button(page, 'Complete').click()
  await dialog(page).getByRole('button', { name: 'Continue' }).click()
  await describeChange(page)
  // Completion asks three things in turn: whether to continue, a note, and a score for the firm.
  const score = dialog(page, 'Score of the firm')
  await score.getByRole('textbox', { name: 'Score' }).fill('77')
  await score.getByRole('button', { name: 'Save' }).click()
  await expect(score).toBeHidden()
  await expect(state).toContainText('Completed')
  // The score belongs to the firm, not the job. The name is compared as well, to show that saving
  // the score did not replace the rest of the firm's record.
  expect(server.store.get('subcontractor', firm._id)).toMatchObject({ name: firm.name, score: 77 })
  expect(stored()).toMatchObject({ endDate: expect.any(Number), approvedByRef: { name: 'Selin Karaçınar' } })
  const print = await page.request.get(`/rest/tulan/subcontractor-job/pdf/${stored()._id}`)
  // A PDF begins with the five bytes "%PDF-", which tells a real document from an error page.
  expect((await print.body()).subarray(0, 5).toString()).toBe('%PDF-')

  await page.goto('/main#/list/subcontractor-jobs')
  await expect(page.getByRole('heading', { name: 'Subcontractor jobs', level: 1 })).toBeVisible()
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill('Scaffold')
  await expect(page.getByRole('row', { name: /Scaffold at gate 3/ })).toContainText('Completed')
  const download = page.waitForEvent('download')
  await button(page, 'Report: ongoing jobs').click()
  expect((await download).suggestedFilename()).toMatch(/^subcontractor-jobs.*\.pdf$/)
  // The newest matching request is the one from the click above. The report asks for approved and
  // running jobs, although the list it was started from shows a completed one.
  const asked = server.control.requests.findLast(({ path }) => path.endsWith('query-ongoing/pdf-report'))
  expect(asked?.body).toMatchObject({ statesIn: ['APPROVED', 'IN_PROGRESS'] })
})

test('what happens on a job is told from its page, and its people are called to their training', async ({
  page,
  server,
}) => {
  const job = server.store
    .all<Job>('subcontractor-job')
    .find(({ name }) => name === 'Blok montaj sahası iskele kurulumu')!
  await signIn(page, 'admin')
  // A link that knows only the job.
  await page.goto(`/main#/subcontractor-job/${job._id}`)
  await expect(page.getByRole('heading', { name: String(job.name) })).toBeVisible()

  await button(page, 'New stop-work order').first().click()
  const order = dialog(page, 'New stop-work order')
  await order.getByRole('textbox', { name: 'Description' }).fill('Scaffold without a guard rail')
  await order.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(order).toBeHidden()
  await expect(page.getByRole('region', { name: 'Related stop-work orders (1)' })).toContainText('guard rail')
  const made = server.store.all('work-stop').find(({ name }) => /guard rail/.test(String(name)))!
  // toEqual fixes number and order: the order points to the firm first and to the job second, and
  // to nothing else.
  expect(made.stemmingEntityRefs).toEqual([
    expect.objectContaining({ _id: job.subcontractorRef!._id }),
    expect.objectContaining({ _id: job._id }),
  ])

  const training = page.getByRole('region', { name: 'Remote training' })
  // The button is not named, so this row must hold exactly one.
  await training
    .getByRole('row', { name: /Bekir Aksu/ })
    .getByRole('button')
    .click()
  await expect(page.getByText('The text message has been sent.')).toBeVisible()

  const cleaning = server.store
    .all<Job>('subcontractor-job')
    .find(({ name }) => name === 'Boyahane kabin temizliği')!
  const machine = server.store.all('subcontractor-machinery')[0]!
  const relatedMachineryRefs = [refTo('subcontractor-machinery', machine)]
  // Gives the job a machine before its page is loaded. It is needed further down, where the
  // company changes and the machine must stay.
  server.store.put('subcontractor-job', { ...cleaning, relatedMachineryRefs })
  await page.goto(`/main#/subcontractor-job/${cleaning._id}`)
  const trained = training.getByRole('row', { name: /Sevim Atalay/ })
  await expect(trained).toContainText('Yes')
  await trained.getByRole('button', { name: 'Ask to watch again' }).click()
  await dialog(page).getByRole('button', { name: 'Ask to watch again' }).click()
  // Asking again withdraws the completed training: "Yes" turns into "No" and the invitation is
  // offered once more.
  await expect(trained).toContainText('No')
  await expect(trained.getByRole('button', { name: 'Invite to online training' })).toBeVisible()

  // The employee is stored, and only the job isn't.
  server.control.addRule({ path: 'tulan/subcontractor-job', method: 'PUT', status: 500, times: 1 })
  await button(page, 'New employee').click()
  const form = dialog(page, /employee$/)
  // Anchored at the start because "Surname" contains "name", too.
  await form.getByRole('textbox', { name: /^Name/ }).fill('Deniz')
  await form.getByRole('textbox', { name: /^Surname/ }).fill('Acar')
  await form.getByRole('textbox', { name: /^National identity/ }).fill(identityNumber(7))
  await form.getByRole('button', { name: 'Save', exact: true }).click()
  // Creating the person and adding them to the job are separate requests. The dialog has to say
  // which of them succeeded, or the user might enter the same person twice.
  await expect(dialog(page)).toContainText('Deniz Acar is stored, but not on this job yet.')
  await dialog(page).getByRole('button').last().click()

  // Zones belong to one company, the firm's machines to none.
  expect(cleaning.zoneRefs).toHaveLength(1)
  await button(page, 'Edit').click()
  await page.getByRole('combobox', { name: 'Company' }).click()
  await page.getByRole('option', { name: 'Mavikum Tersanecilik' }).click()
  await button(page, 'Save').click()
  await describeChange(page)
  const place = page.getByRole('region', { name: 'Work location' })
  await expect(place.getByRole('link', { name: 'Mavikum Tersanecilik' })).toBeVisible()
  // Read only after the page shows the new company, since the store is looked at once and not
  // polled. The zone of the old company is gone while the machine is still linked.
  const moved = server.store.get('subcontractor-job', cleaning._id)!
  expect(moved.zoneRefs).toBeUndefined()
  expect(moved.relatedMachineryRefs).toMatchObject([{ _id: machine._id }])

  const banned = server.store.all<Job>('subcontractor-job').find(({ name }) => name === 'Ağır blok kaldırma')!
  await page.goto(`/main#/subcontractor-job/${banned._id}`)
  await expect(page.getByText('This firm is prohibited.')).toBeVisible()
  // The banner above is awaited first; on an empty page the missing Edit button would prove
  // nothing.
  await expect(button(page, 'Edit')).toBeHidden()

  // A job that cannot be found leads to the list instead of a broken page.
  await page.goto(`/main#/subcontractor-job/${'0'.repeat(24)}`)
  await expect(page.getByRole('heading', { name: 'Subcontractor jobs', level: 1 })).toBeVisible()
})
