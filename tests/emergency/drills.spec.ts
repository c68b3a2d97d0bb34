/*
 * Takes emergency drills from the empty form to the signed report, by way of the page, and
 * compares each stage with the server's store and outbox. One test breaks off a save and ends the
 * page, to see that the entries survive in the browser and lead to a single record. The other goes
 * through one drill in order: every stage needs the one before, since the call needs a stored
 * drill with participants and the report is opened after completion.
 */
import type { Locator, Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { typeAndClose } from '../closedPage.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const header = (page: Page, name: string) => button(page.locator('.record-header'), name)
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })

/** Reads what the page opens in a window of its own. */
async function openedPdf(page: Page, open: () => Promise<void>): Promise<URL> {
  // Listens on the whole context, as the request comes from another window than this page, and
  // does so before that window is opened.
  const asked = page.context().waitForEvent('request', (request) => request.url().includes('/pdf/'))
  await open()
  const url = (await asked).url()
  // Asks for the same address again, with the cookies of the signed-in user, and reads the bytes
  // from this answer.
  const answer = await page.request.get(url)
  // A PDF begins with these five characters, while a page with an error message would not.
  expect((await answer.body()).subarray(0, 5).toString()).toBe('%PDF-')
  return new URL(url)
}

test('a new drill whose save got no answer is there again on the next page, and is stored once', async ({
  page,
  context,
  server: { store },
  pageErrors,
}) => {
  // The aborted request makes the browser report a network error, which would otherwise count
  // against the test.
  pageErrors.expect(/ERR_/)
  const name = 'Vardiya değişiminde tahliye'
  const address = `/main#/company/${companyId('textile')}/drill-new`
  await signIn(page, 'admin')
  await page.goto(address)
  await field(page, 'Name').fill(name)
  await page.getByRole('checkbox', { name: 'Fire' }).check()
  await field(page, 'Planned date').fill('15/03/2027 10:00')
  await field(page, 'Planned completion').fill('15/03/2027 10:40')
  // Applies to this page alone, so the page opened later reaches the server. To the form it is
  // open whether the drill was stored.
  await page.route('**/tulan/drill', (route) => route.abort())
  await header(page, 'Save').click()
  await expect(page.getByText('this record may have been stored')).toBeVisible()

  // Typed after the failed save, so the draft must go on being kept. The page is ended only once
  // the browser's storage has changed.
  await typeAndClose(page, field(page, 'Place'), 'Depo')
  // A page of the same context shares its local storage, which is how it finds the draft.
  const next = await context.newPage()
  await next.goto(address)
  await expect(field(next, 'Name')).toHaveValue(name)
  await expect(field(next, 'Place')).toHaveValue('Depo')
  await header(next, 'Save').click()
  await expect(next.locator('.call-to-action')).toContainText('The drill has been saved')
  expect(store.all('drill').filter((drill) => drill.name === name)).toHaveLength(1)
})

test('a drill is planned, left half-way, called, completed and reported with signers', async ({
  page,
  server,
}) => {
  const address = `/main#/company/${companyId('textile')}/drill-new`
  const dialog = page.getByRole('dialog')
  await signIn(page, 'admin')
  await page.goto(address)
  await field(page, 'Name').fill('Gece vardiyası tahliyesi')
  await page.getByRole('checkbox', { name: 'Fire' }).check()
  await button(page, 'Show more types').click()
  await page.getByRole('checkbox', { name: 'Flood' }).check()
  const reason = page.getByText('At least one is needed every year')
  await expect(reason).toBeVisible()
  await field(page, 'Planned date').fill('15/03/2027 10:00')
  await field(page, 'Planned completion').fill('15/03/2027 10:40')
  // Filled in by the form, one year after the planned date. With it the reason for a yearly drill
  // has done its work and goes.
  await expect(field(page, 'Next drill')).toHaveValue('15/03/2028')
  await expect(reason).toBeHidden()

  // Whoever leaves finds the entries again, in this company's new drill only.
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await expect(page).toHaveURL(/#\/dash$/)
  await page.goto(`/main#/company/${companyId('foundry')}/drill-new`)
  await expect(field(page, 'Name')).toHaveValue('')
  await page.goto(address)
  await expect(field(page, 'Name')).toHaveValue('Gece vardiyası tahliyesi')
  const flood = page.getByRole('checkbox', { name: 'Flood' })
  await expect(flood).toBeChecked()
  // The further types stay when none of them is ticked any more.
  await flood.uncheck()
  await flood.check()

  await field(page, 'Evacuation time').fill('12')
  await header(page, 'Save').click()
  await expect(page.getByText('Please enter minutes and seconds')).toBeVisible()
  // Four digits are read as minutes and seconds, so 1230 becomes 12:30, where 12 alone was
  // refused. The 5 in the next field stands for five minutes. Filling that field also leaves this
  // one, and it then shows the colon.
  await field(page, 'Evacuation time').fill('1230')
  await field(page, 'Head-count time').fill('5')
  await expect(field(page, 'Evacuation time')).toHaveValue('12:30')
  await button(page, 'Add').click()
  // What is pasted is never cut without a word.
  await field(page, 'Goals 1').focus()
  // Inserted in one go without key presses, as a paste would be, and one character over the limit
  // of 400.
  await page.keyboard.insertText('a'.repeat(401))
  await page.keyboard.press('Tab')
  await expect(page.getByText('At most 400 characters')).toBeVisible()
  await field(page, 'Goals 1').fill('Everybody out in ten minutes')
  await button(page, 'Add').click()
  await page.getByText(/^Fire-fighting team \(/).click()
  await page.getByText(/^Evacuation team \(/).click()

  // Another company takes part after all, and then it doesn't.
  const participants = section(page, /^Participants/).getByRole('heading')
  // Takes the number from the heading, so "(8)" gives 8. A heading without a number gives 0, as
  // Number makes of null.
  const teams = Number(/\d+/.exec((await participants.textContent()) ?? ''))
  await page.getByRole('combobox', { name: 'Participating companies' }).fill('Yıldırak')
  await page.getByRole('option', { name: /^Yıldırak/ }).click()
  await page.keyboard.press('Escape')
  // Somebody from the second company, who can only be found while that company takes part.
  // Archived employees are passed over.
  const guest = server.store
    .all('employee')
    .find(({ companyRef, archived }) => (companyRef as Reference)._id === companyId('metal') && !archived)
  await field(page, 'Search: Employees').fill(String(guest?.name))
  await page
    .getByRole('option', { name: String(guest?.name) })
    .first()
    .click()
  await expect(participants).toContainText(`(${teams + 1})`)
  // Removing the company must take its employee along, which brings the count back to where it
  // was.
  await page.locator('.v-chip', { hasText: 'Yıldırak' }).getByRole('button').click()
  await expect(participants).toContainText(`(${teams})`)
  await header(page, 'Save').click()

  const banner = page.locator('.call-to-action')
  await expect(banner).toContainText('The drill has been saved')
  // A function, because the record changes with the later steps and has to be read anew each time.
  const stored = () => server.store.all('drill').find(({ name }) => name === 'Gece vardiyası tahliyesi')!
  // 12:30 is 12 × 60 + 30 = 750 seconds, and five minutes are 300. Of the companies just the
  // drill's own is left.
  expect(stored()).toMatchObject({
    drillTypes: ['FIRE', 'FLOOD'],
    evacuationDurationInSeconds: 750,
    evacuationCountDurationInSeconds: 300,
    targets: [{ name: 'Everybody out in ten minutes', successful: false }],
    companyRefs: [{ _id: companyId('textile'), type: 'COMPANY' }],
  })
  await expect(section(page, 'General information')).toContainText('12:30')

  const attendees = (stored().attendeeRefs as object[]).length
  // The counts below are compared with this number, so it must not be trivially small.
  expect(attendees).toBeGreaterThan(2)
  await button(banner, 'Send the call to the participants').click()
  await expect(page.getByText('The drill call has been sent')).toBeVisible()
  await expect(
    section(page, /^Participants/)
      .getByRole('row')
      .filter({ hasText: 'Call sent' }),
  ).toHaveCount(attendees)
  await header(page, 'Send the call').click()
  await expect(dialog).toContainText('All participants have already got the call')
  await button(dialog, 'No').click()
  await expect(dialog).toBeHidden()
  // One message for each participant: the second call was declined and has sent nothing.
  expect(server.outbox).toHaveLength(attendees)

  server.control.addRule({ path: 'tulan/drill', method: 'PUT', status: 500, times: 1 })
  // Waiting for the refusal matters, since the button is also enabled before the request has
  // begun. After it, the same button must work again.
  const refused = page.waitForResponse('**/tulan/drill')
  await header(page, 'Complete').click()
  await refused
  await expect(header(page, 'Complete')).toBeEnabled()
  await header(page, 'Complete').click()
  await expect(section(page, 'General information')).toContainText('Date held')
  expect(stored().completionDate).toBeLessThanOrEqual(Date.now())
  await header(page, 'Report').click()
  await dialog.getByLabel('Add fields for signatures').check()
  await button(dialog, 'Add by hand').first().click()
  // In an address & and # have a meaning of their own. Unless they are encoded, the name would be
  // cut off at one of them.
  await dialog.getByRole('textbox', { name: 'Full name' }).fill('Smith & Sons #1')
  const report = await openedPdf(page, () => button(dialog, 'Download').click())
  expect(JSON.parse(report.searchParams.get('signatureFieldsInfo')!)).toEqual({
    signatures: [{ name: 'Smith & Sons #1' }],
  })
})
