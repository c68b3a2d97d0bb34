/*
 * Browser tests that drive stop-work orders through the form and compare the page with the records
 * in the demo server's store. Each test signs in as admin and also reads or writes the store
 * directly, which separates what the page shows from what was saved. Changing or resuming a stored
 * order passes through a dialog that asks for text, and describeChange gets past it; a new order
 * is saved without that step.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const shipyard = companyId('shipyard')

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Unlike the button helper, this matches part of a label and ignores case.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name })

async function describeChange(page: Page): Promise<void> {
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox').fill('Checked on site')
  // The confirming button is taken by position, so it has to stay the last one in the dialog.
  await dialog.getByRole('button').last().click()
}

test('work is stopped in the field, listed and resumed', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${shipyard}/work-stop-new`)
  await field(page, 'Title').fill('Crane 2 stopped')
  await field(page, 'Description').fill('The hoist rope is frayed.')
  await page.getByRole('radio', { name: 'Incident' }).check()
  await page.getByRole('combobox', { name: 'Triggering record' }).fill('INC-')
  const offered = page.getByRole('option')
  // This waits for a first option, because the count of zero below would also hold for a list that
  // is still empty.
  await expect(offered.first()).toContainText(/INC-\d.* · Mavikum Tersanecilik/)
  await expect(offered.filter({ hasNotText: 'Mavikum Tersanecilik' })).toHaveCount(0)
  await page.keyboard.press('Escape')
  await page.getByRole('radio', { name: 'Declared in the field' }).check()
  await expect(page.getByRole('combobox', { name: 'Triggering record' })).toBeHidden()
  await page.getByRole('switch', { name: 'Immediate danger' }).check()
  await field(page, 'Condition for resuming work').fill('A new rope')

  await page.getByRole('switch', { name: 'Set the resume date now' }).check()
  // A date this far in the past must be turned down, and the alert then offers a button named
  // after the field.
  await field(page, 'Resume date').fill('01/01/2020 08:00')
  await button(page, 'Save').click()
  await expect(page.getByRole('alert').getByRole('button', { name: 'Resume date' })).toBeVisible()
  // With the date cleared the order can be saved, and it is stored as STOPPED.
  await field(page, 'Resume date').clear()
  await button(page, 'Save').click()
  await expect(page.getByText('The stop-work order has been recorded')).toBeVisible()
  // A function and not a value, so that the poll at the end of the test reads the store afresh on
  // each try.
  const stored = () => server.store.all('work-stop').find(({ name }) => name === 'Crane 2 stopped')
  expect(stored()).toMatchObject({ state: 'STOPPED', immediateDanger: true, stopDate: expect.any(Number) })

  // One PUT fails with status 500, so the first attempt to resume is lost and the second goes
  // through.
  server.control.addRule({ path: 'tulan/work-stop', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Resume work').click()
  await describeChange(page)
  // The page is not asked for a sign of the failure; the request log shows that the first PUT was
  // sent before the button is pressed again.
  await expect.poll(() => server.control.requests.some(({ method }) => method === 'PUT')).toBe(true)
  await button(page, 'Resume work').click()
  await describeChange(page)
  await expect(button(page, 'Stop work again')).toBeVisible()
  await expect(page.getByRole('region', { name: /^History/ })).toContainText(/Work stopped\s*Work resumed/)
  await expect.poll(stored).toMatchObject({ state: 'RESUMED', resumeDate: expect.any(Number) })

  await page.goto(`/main#/company/${shipyard}/list/workStops`)
  await expect(page.getByRole('row', { name: /Crane 2 stopped/ })).toContainText('Work resumed')
  await page.getByRole('button', { name: 'Export' }).first().click()
  // The wait starts before the click and is awaited after it, since a quick download could
  // otherwise pass unnoticed.
  const download = page.waitForEvent('download')
  await page.getByTestId('detailed-excel-button').click()
  expect((await download).suggestedFilename()).toMatch(/^Detailed Stop-work Order Report.*\.xlsx$/)
})

test("an order names its subcontractor's job and firm once, and only the job chosen last", async ({
  page,
  server,
}) => {
  const job = server.store.all('subcontractor-job')[0]!
  // The copy keeps the company and subcontractor of the first job and differs in id and name, so
  // both jobs lead to the same firm.
  const other = server.store.put('subcontractor-job', { ...job, _id: 'a'.repeat(24), name: 'Roof repair' })
  const chooseJob = async (name: unknown) => {
    const picker = page.getByRole('combobox', { name: 'Subcontractor job' })
    await picker.scrollIntoViewIfNeeded()
    await picker.press('ArrowDown')
    await page.getByRole('option', { name: String(name) }).click()
    // Only the end of the value is compared, which leaves room for text in front of the job's
    // name.
    await expect(picker).toHaveValue(new RegExp(`${String(name)}$`))
  }
  const origins = () => {
    const order = server.store.all('work-stop').find(({ description }) => description === 'No harness')
    return (order!.stemmingEntityRefs as Reference[]).map(({ _id }) => _id)
  }
  const firm = (job.subcontractorRef as Reference)._id

  await signIn(page, 'admin')
  await page.goto(`/main#/company/${(job.companyRef as Reference)._id}/work-stop-new`)
  await field(page, 'Description').fill('No harness')
  await page.getByRole('switch', { name: 'Concerns a subcontractor' }).check()
  await chooseJob(job.name)
  await button(page, 'Save').click()
  // Edit appears once the order is stored, so this click also makes it possible to read the store
  // right after it without polling.
  await button(page, 'Edit').click()
  // The comparison covers order and length: the job comes first, the firm second, and a repeated
  // reference would fail.
  expect(origins()).toEqual([job._id, firm])

  await chooseJob(other.name)
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(button(page, 'Edit')).toBeVisible()
  // The new job takes the place of the old one and the shared firm stays single, so there are
  // still two references and not three.
  expect(origins()).toEqual([other._id, firm])
  await expect(page.getByRole('region', { name: 'Subcontractor', exact: true })).toContainText('Roof repair')
})

test('an order made from a finding starts with that finding as its source', async ({ page, server }) => {
  // The seed must hold an open finding of the shipyard, or the test stops when it reads the id.
  const finding = server.store
    .all('non-conformity')
    .find(({ state, companyRef }) => state === 'Open' && (companyRef as Reference)?._id === shipyard)!
  await signIn(page, 'admin')
  await page.goto(`/main#/non-conformity/${finding._id}`)
  await page
    .getByRole('region', { name: /^Related records/ })
    .getByRole('button', { name: /^Stop-work order/ })
    .click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('radio', { name: 'Non-conformity' })).toBeChecked()
  // Another source that is chosen by mistake leaves no trace.
  await dialog.getByRole('radio', { name: 'Declared in the field' }).check()
  await dialog.getByLabel('Immediate danger').check()
  await dialog.getByRole('radio', { name: 'Non-conformity' }).check()
  await dialog.getByRole('textbox', { name: 'Description' }).fill('Nobody enters the tank')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('link', { name: 'Nobody enters the tank' })).toBeVisible()
  const order = server.store
    .all('work-stop')
    .find(({ description }) => description === 'Nobody enters the tank')
  expect(order).toMatchObject({ sourceContext: 'NONCONFORMITY', triggeringEntityRef: { _id: finding._id } })
  // The switch was on only while the field was the chosen source, so its value has to be dropped
  // on the way back to the finding.
  expect(order).not.toHaveProperty('immediateDanger')
})

test('a stored order shows its single zone and no date of its own making, and loses what is taken away', async ({
  page,
  server,
}) => {
  const sample = server.store
    .all('work-stop')
    .find(({ zoneRefs, sourceContext }) => zoneRefs && sourceContext === 'MOBILE_SWA')!
  const [zoneRef] = sample.zoneRefs as Reference[]
  // Spread last into the record below, these values blank both dates of the sample and set it to
  // STOPPED.
  const dates = { stopDate: undefined, resumeDate: undefined, state: 'STOPPED' }
  server.store.put('work-stop', { ...sample, zoneRefs: undefined, zoneRef, ...dates })
  await signIn(page, 'admin')
  await page.goto(`/main#/work-stop/${sample._id}`)
  await expect(page.getByRole('link', { name: zoneRef!.name, exact: true })).toBeVisible()
  // The pattern is anchored at both ends, so a date filled in by the page, such as today's, would
  // fail where the dash is expected.
  await expect(page.locator('.form-field', { hasText: 'Stopped on' })).toHaveText(/^Stopped on\s*—$/)
  await button(page, 'Edit').click()
  // The button inside the chip removes the zone from the order.
  await page.locator('.v-chip', { hasText: zoneRef!.name }).getByRole('button').click()
  await page.getByRole('radio', { name: 'Near miss' }).check()
  await button(page, 'Save').click()
  await describeChange(page)
  await expect(button(page, 'Edit')).toBeVisible()
  const stored = server.store.get('work-stop', sample._id)!
  expect(stored.sourceContext).toBe('NEAR_MISS')
  // The zone goes with its chip; the other two fields must not outlast the change of source from
  // MOBILE_SWA to NEAR_MISS.
  for (const field of ['zoneRef', 'immediateDanger', 'restartCondition'])
    expect(stored[field]).toBeUndefined()
})
