/*
 * Drives a company's monitoring plan in the browser against a demo server, whose records the tests
 * also read and change directly. The hook sets the page's clock to 20 June and signs in before
 * each test, so what counts as overdue or planned doesn't depend on the day of the run. The tests
 * then act on the page and compare what it shows with the server's store, where checks are kept as
 * 'monitorable' records with their dates in monitoringPlanItems. Rules on server.control make a
 * chosen request fail or wait and have to be added before the step that sends it.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The year is that of the machine running the test. The hook gives the page the same year, so
 * typed dates and the page's today agree.
 */
const year = new Date().getFullYear()
const plan = `/main#/company/${companyId('metal')}/monitoringplan///`

test.beforeEach(async ({ page }) => {
  // Months count from 0, so 5 is June. The clock has to be in place before signing in, which is
  // when the page first loads and asks for the time.
  await page.clock.install({ time: new Date(year, 5, 20, 12) })
  await signIn(page, 'safety')
})

test('a recurring check is planned, partly done and overdue in the year, and printed', async ({
  page,
  server,
}) => {
  await page.goto(plan)
  await button(page, 'New check').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Crane ropes')
  await page.getByRole('combobox', { name: 'Person responsible' }).fill('Emre')
  await page.getByRole('option', { name: 'Emre Taşdelen' }).click()
  await page.getByRole('radio', { name: 'Maintenance' }).check()
  await page.getByRole('textbox', { name: 'Start date' }).fill(`01/04/${year}`)
  await page.getByRole('textbox', { name: 'End date' }).fill(`31/08/${year}`)
  // Name, person, type and period are filled in by now, yet Save waits until it is known how often
  // the check recurs.
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByRole('radio', { name: 'Every month' }).check()
  await page.getByRole('radio', { name: 'Last' }).check()
  await button(page, 'Save').click()

  const grid = page.getByRole('table', { name: 'Monitoring plan', exact: true })
  // Locators are looked up afresh on each use, so row and months still work after the detail page
  // has been visited and the plan opened again.
  const row = grid.getByRole('row', { name: /Crane ropes/ })
  /** What the months say, from January on. */
  const months = row.getByRole('cell').filter({ hasNot: page.locator('a, button') })
  // April to August at one date a month makes five. On 20 June the dates of April and May are
  // past, which gives two overdue, and those of June, July and August are to come, which gives
  // three planned.
  await expect(months.filter({ hasText: 'Overdue' })).toHaveCount(2)
  await expect(months.filter({ hasText: 'Planned' })).toHaveCount(3)

  await row.getByRole('button', { name: 'Detail' }).click()
  const done = page.getByRole('switch', { name: new RegExp(`Completed: \\d+/04/${year}`) })
  const path = 'tulan/monitorable/monitoringPlanItem'
  // The rule fails one request only: the first click on the switch is refused and the second goes
  // through.
  server.control.addRule({ path, status: 500, times: 1 })
  // The wait starts before the click, as an answer that came earlier than the wait would be
  // missed.
  const refused = page.waitForResponse(new RegExp(path))
  await done.click()
  await refused
  // The refused switch has to fall back first. If it still stood on, the second click would turn
  // it off instead of on.
  await expect(done).not.toBeChecked()
  await done.click()
  await expect(done).toBeChecked()
  const stored = () => server.store.all('monitorable').find(({ name }) => name === 'Crane ropes')!
  // A colleague moves the date meanwhile.
  const [first, ...others] = stored().monitoringPlanItems as { dueDate: number }[]
  // One day in milliseconds. The open page still holds the old date, so the finding saved next has
  // to leave the colleague's date standing, which the poll below checks together with the text.
  const dueDate = first!.dueDate + 86_400_000
  server.store.put('monitorable', { ...stored(), monitoringPlanItems: [{ ...first, dueDate }, ...others] })
  await page.getByRole('textbox', { name: 'Description or finding' }).fill('Two ropes replaced')
  // Moving the focus to the button, without pressing it, takes it out of the finding, and that
  // alone has to store the text. The save runs in the background, hence the poll.
  await button(page, 'Edit').focus()
  await expect
    .poll(() => (stored().monitoringPlanItems as object[])[0])
    .toMatchObject({ completed: true, description: 'Two ropes replaced', dueDate })

  await page.getByRole('link', { name: 'Monitoring plan', exact: true }).last().click()
  await page.getByRole('main').getByRole('searchbox').fill('crane')
  // Of the two overdue dates April is now completed, which leaves May as the one overdue.
  await expect(months.filter({ hasText: 'Completed' })).toHaveCount(1)
  await expect(months.filter({ hasText: 'Overdue' })).toHaveCount(1)

  // The first read of next year's report fails. The rows already shown have to stay, and choosing
  // the same year once more has to read it again.
  server.control.addRule({ path: 'tulan/monitorable/monitoring-report/*', status: 500, times: 1 })
  const years = page.getByRole('combobox', { name: 'Year' })
  const choose = async (chosen: number) => {
    await years.press('ArrowDown')
    await page.getByRole('option', { name: String(chosen) }).click()
  }
  const failed = page.waitForResponse(/monitoring-report/)
  await choose(year + 1)
  await failed
  await expect(row).toBeVisible()
  // The copied date is moved to 5 May of next year, so the new record has nothing in the current
  // one.
  const ofNextYear = { ...first, dueDate: Date.parse(`${year + 1}-05-05`) }
  // Spreading the stored check keeps its company and job, and the new _id makes a second record of
  // it. It is put in before the year is chosen again, so that the successful read finds it.
  server.store.put('monitorable', {
    ...stored(),
    _id: 'nextyear',
    name: 'Fire doors',
    monitoringPlanItems: [ofNextYear],
  })
  await choose(year + 1)
  await expect(row).toBeHidden()

  await button(page, 'Print').click()
  const sheet = `monitoring-table/pdf/${companyId('metal')}/${String(stored().jobId)}/${year + 1}`
  const address = `tulan/monitorable/${sheet}`
  // Gives undefined until the request has been logged, which is why the poll reads the query
  // through an optional step.
  const printed = () => server.control.requests.find(({ path }) => path === address)
  // The year begins at midnight three hours ahead of UTC. For 2031 that is 21:00 UTC on 31
  // December 2030, and the page has to send this moment in milliseconds.
  const newYear = Date.parse(`${year + 1}-01-01T00:00+03:00`)
  await expect.poll(() => printed()?.query.dateOfPreparation).toBe(String(newYear))
  const pdf = await page.request.get(`/rest/${address}`)
  expect(pdf.headers()['content-type']).toBe('application/pdf')

  const doors = grid.getByRole('row', { name: /Fire doors/ })
  await doors.getByRole('button', { name: 'Detail' }).click()
  await expect(page.getByRole('heading', { name: 'Fire doors' })).toBeVisible()
  // Fire doors has a date in next year only, so its row shows that going back kept the chosen
  // year.
  await page.goBack()
  await expect(doors).toBeVisible()
})

test('a check is moved, renamed and deleted, and a measurement puts one on the plan', async ({
  page,
  server,
}) => {
  // Takes whichever check is stored first, so the test needs at least one among the sample
  // records.
  const check = server.store.all('monitorable')[0]!
  await page.goto(`/main#/monitorable/${check._id}`)
  await page.getByRole('button', { name: 'Change the date' }).last().click()
  // One locator serves both the date dialog and the question before deleting, as they are never
  // open together here.
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Date' }).fill('05/05/2041')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('switch', { name: 'Completed: 05/05/2041' })).toBeVisible()

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Board meeting')
  await button(page, 'Update').first().click()
  await expect(page.getByRole('heading', { name: 'Board meeting' })).toBeVisible()
  await button(page, 'Delete').click()
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('link', { name: 'click here.' }).click()
  await expect(page.getByRole('table', { name: 'Monitoring plan', exact: true })).toBeVisible()
  // The record itself has to be gone, not merely marked or hidden from the plan.
  expect(server.store.get('monitorable', check._id)).toBeUndefined()

  await page.goto(`/main#/company/${companyId('metal')}/list/measurements`)
  await button(page, 'New measurement').click()
  await page.getByRole('switch', { name: /monitoring plan/i }).check()
  const entry = page.locator('.new-monitorable')
  await entry.getByRole('radio', { name: 'Every day' }).check()
  await entry.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Added to the monitoring plan')).toBeVisible()
  const added = server.store.all('monitorable').find(({ name }) => String(name).startsWith('Workplace'))
  expect(added).toMatchObject({ relatedConcept: 'MEASUREMENT' })
})

test('a finding stays as it is typed, and is stored before its page is left', async ({ page, server }) => {
  type Dates = { completed: boolean; description?: string }[]
  const checks = server.store.all<StoredRecord & { monitoringPlanItems: Dates }>('monitorable')
  // The finding typed below belongs to the first date of the check, so a check is picked whose
  // first date is already completed.
  const check = checks.find(({ monitoringPlanItems }) => monitoringPlanItems[0]?.completed)!
  // Opening the plan first puts it into the history, where the page.goBack() further down has to
  // find it.
  await page.goto(plan)
  await page.goto(`/main#/monitorable/${check._id}`)
  const finding = page.getByRole('textbox', { name: 'Description or finding' }).first()
  const path = 'tulan/monitorable/monitoringPlanItem'
  // The answer is held back so that more can be typed while the first save is still under way.
  server.control.addRule({ path, delay: 300 })
  const answer = page.waitForResponse(new RegExp(path))
  await finding.fill('Two ropes')
  // Leaving the box sends 'Two ropes'. The answer to that save comes after ' replaced' has been
  // typed and must not put the shorter text back.
  await page.keyboard.press('Tab')
  await finding.pressSequentially(' replaced')
  await answer
  await finding.pressSequentially(' today')
  await expect(finding).toHaveValue('Two ropes replaced today')

  const question = page.waitForEvent('dialog')
  // With runBeforeUnload the page may ask before it closes. Dismissing the question keeps it open,
  // with the last words still unsaved, for the step back that follows.
  await page.close({ runBeforeUnload: true })
  await (await question).dismiss()
  await page.goBack()
  await expect(page.getByRole('table', { name: 'Monitoring plan', exact: true })).toBeVisible()
  // The key 0 checks the first date and leaves their number open, whereas an array would have to
  // match in length.
  expect(server.store.get('monitorable', check._id)).toMatchObject({
    monitoringPlanItems: { 0: { description: 'Two ropes replaced today' } },
  })
})
