/*
 * Drives the bulk report to the ministry in the browser and checks the outcome in the demo
 * server's store, first for health records and then for trainings. The first test spoils two
 * employees in the store before the page opens, so that one record is stopped here, another is
 * refused by the ministry, and the rest go through. The second test loses the server's answer once
 * and still expects a single submission. States are read from the store again at each check,
 * because they change while a submission runs.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const reported = ['examination', 'jobtransfer-examination', 'returntowork-assessment']
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

test('health records are reported in bulk: errors are mended or left out, and the ministry refuses one', async ({
  page,
  server,
}) => {
  const { store } = server
  const waiting = reported
    .flatMap((path) => store.all(path))
    .filter(
      ({ companyRef, state, ministerySendState }) =>
        idOf(companyRef) === companyId('metal') && state === 'COMPLETED' && ministerySendState === 'NOT_SENT',
    )
  // Which employees have several records depends on the day: the two with an error have one each.
  const alone = waiting.filter(
    (one) => waiting.filter((other) => idOf(other.employeeRef) === idOf(one.employeeRef)).length === 1,
  )
  // Needs at least two employees with a single record each; with fewer, employeeOf fails on
  // undefined. A spoilt employee then touches one record and no other. If the waiting records
  // belong to employees A, A, B and C, those of B and C are taken here, and the two of A become
  // the others.
  const [unnamed, unknown] = alone
  const others = waiting.filter((one) => one !== unnamed && one !== unknown)
  const employeeOf = (one: typeof unnamed) => store.get('employee', idOf(one!.employeeRef)!)!
  // The two gaps lead to different errors: without the occupation code the record is stopped
  // before it leaves, without the identity number it is the ministry that refuses it.
  store.put('employee', { ...employeeOf(unnamed), occupationCode: undefined })
  store.put('employee', { ...employeeOf(unknown), uniqueName: undefined })
  // An id doesn't tell which of the three record types it belongs to, so each is asked and the
  // first hit counts.
  const stateOf = (one: typeof unnamed) =>
    reported.map((path) => store.get(path, one!._id)).find(Boolean)!.ministerySendState

  await signIn(page, 'doctor')
  await page.goto('/main#/list/ibys-examinations')
  const dialog = page.getByRole('dialog', { name: 'Health records' })
  const errors = page.getByRole('dialog', { name: "The ministry's system found errors" })
  // Starts with the dialog closed and sets no filter itself. It ends with the click that sends, so
  // the caller has to wait for whatever follows.
  async function send(): Promise<void> {
    await page.getByRole('button', { name: 'Report in bulk' }).click()
    await dialog.getByRole('button', { name: 'Search', exact: true }).click()
    await dialog.getByRole('button', { name: 'Report to the ministry' }).click()
    await page.getByText('With a USB e-signature').click()
    await page.getByRole('button', { name: 'Send to the ministry' }).click()
  }

  // Another choice takes back what was found for the last one.
  await page.getByRole('button', { name: 'Report in bulk' }).click()
  await dialog.getByRole('button', { name: 'Search', exact: true }).click()
  await expect(dialog.getByRole('table')).toBeVisible()
  await dialog.getByRole('combobox', { name: 'Company' }).fill('Yıldırak Metal')
  await page.getByRole('option', { name: 'Yıldırak Metal' }).first().click()
  await expect(dialog.getByRole('table')).toBeHidden()
  await expect(dialog.getByRole('button', { name: 'Report to the ministry' })).toBeHidden()

  // So it does while the answer is on its way: what is reported is what the filters say.
  server.control.addRule({ path: 'tulan/ibys/query/entities', delay: 2000, times: 1 })
  const search = dialog.getByRole('button', { name: 'Search', exact: true })
  // Waiting begins before the click, so the answer can't slip by unnoticed.
  const answer = page.waitForResponse(/ibys\/query\/entities/)
  await search.click()
  await dialog.getByRole('combobox', { name: 'Company' }).fill('Derbent')
  await page.getByRole('option', { name: 'Derbent' }).first().click()
  await answer
  // A hidden table proves something only once the delayed answer has arrived and the search has
  // ended. Before that it would be hidden anyway.
  await expect(search).toBeEnabled()
  await expect(dialog.getByRole('table')).toBeHidden()
  await dialog.getByRole('combobox', { name: 'Company' }).fill('Yıldırak Metal')
  await page.getByRole('option', { name: 'Yıldırak Metal' }).first().click()
  await dialog.getByRole('button', { name: 'Cancel' }).click()

  // Nothing leaves while somebody here can mend an error.
  await send()
  await expect(errors.getByText(/To send the others without mending them/)).toBeVisible()
  await expect(errors.getByRole('listitem')).toHaveText([/the occupation code is missing/])
  // One error holds back the whole batch: the record without an occupation code is marked, and the
  // unknown employee's record and the others remain unsent.
  expect([unnamed, unknown, ...others].map(stateOf)).toEqual([
    'STEP1_ERROR',
    ...others.map(() => 'NOT_SENT'),
    'NOT_SENT',
  ])
  await errors.getByRole('button', { name: 'Close' }).click()

  await send()
  await errors.getByRole('button', { name: 'Show details' }).click()
  const records = page.getByRole('region', { name: /^Submitted records/ })
  await expect(records.getByRole('row').nth(1)).toContainText('does not know the identity number')
  // The record stopped in the first round is left out now, hence one less than were waiting. With
  // 8 waiting, the pager must say "of 7".
  await expect(records.getByText(/of \d+/).first()).toContainText(`of ${waiting.length - 1}`)
  expect(stateOf(unknown)).toBe('STEP1_ERROR')
  // The ministry's verdict on the others comes later than its refusal is shown, so the store is
  // asked repeatedly for up to 20 seconds.
  await expect
    .poll(() => others.map(stateOf), { timeout: 20_000 })
    .toEqual(others.map(() => 'STEP1_SUCCESSFUL'))
})

test('trainings are reported in bulk by whoever holds them', async ({ page, server }) => {
  const completed = server.store.all('training').filter((session) => session.completed)
  const sent = completed.filter(({ ministerySendState }) => ministerySendState === 'NOT_SENT')
  // With an empty list the comparisons of states below would pass without proving anything, and
  // one training would be no bulk.
  expect(sent.length).toBeGreaterThan(1)
  const statesNow = () => sent.map(({ _id }) => server.store.get('training', _id)!.ministerySendState)

  await signIn(page, 'safety')
  await page.goto('/main#/list/ibys-trainings')
  await page.getByRole('button', { name: 'Report in bulk' }).click()
  const dialog = page.getByRole('dialog', { name: 'Trainings' })
  await dialog.getByRole('button', { name: 'Search', exact: true }).click()
  // One row more than there are trainings, for the heading.
  await expect(dialog.getByRole('row')).toHaveCount(sent.length + 1)
  await dialog.getByRole('button', { name: 'Report to the ministry' }).click()
  // The server carries out the request, but its answer never reaches the page.
  server.control.addRule({ path: 'tulan/ibys/action/send-ibys', done: true, vanish: true, times: 1 })
  await page.getByText('With a Turkcell mobile signature').click()

  // The list behind the dialog follows.
  await expect(page.getByRole('row', { name: /(Being r|R)eported/ })).toHaveCount(sent.length)
  // Compares the trainings picked at the start, by id, so a change of state doesn't drop them from
  // the check.
  await expect.poll(statesNow, { timeout: 20_000 }).toEqual(sent.map(() => 'STEP1_SUCCESSFUL'))
  await page.reload()
  await page
    .getByRole('row', { name: /Reported/ })
    .first()
    .getByRole('button', { name: 'Show details' })
    .click()
  // The number in the name shows that the lost answer didn't lead to a second submission.
  await expect(page.getByRole('region', { name: 'İBYS submissions (1)' })).toBeInViewport()
})
