/*
 * Breaks one thing at a time and checks that the user is told and can carry on. Server failures
 * come from rules on `server.control`, which stand until `clear()` unless `times` limits them;
 * lost scripts come from `page.route`, which stands until `unroute`. Most tests go the same way:
 * sign in, set the failure, act, see the message, lift the failure and act again. The session
 * tests use a second tab of the same context instead, since tabs there share cookies and local
 * storage.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId, sampleCompanies, zoneRef } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { reopenAs, signIn } from './session.ts'

const zone = zoneRef(
  sampleCompanies.find(({ key }) => key === 'textile')!,
  'Boyahane',
)
/**
 * The exact name keeps "Save" from matching longer names. A locator may be given in place of the
 * page, to look inside a dialog only.
 */
const button = (page: Page | Locator, name: string) => page.getByRole('button', { name, exact: true }).first()
const proxyPage = '<!doctype html><title>Sign in to the network</title>'

// A row holds the words for the title, the address after `#/`, the path that fails, and what is
// visible once the retry succeeds. The last pattern wants a number with a thousands separator:
// 1,234 passes, 234 does not.
for (const [what, address, path, shown] of [
  ['the company list', 'companies', 'company/authorized', 'Sarıçay Tekstil'],
  ['the units of a zone', `zone/${zone._id}`, 'zone/query', /^Units.*\(\d+\)/],
  ['documents', `company/${companyId('metal')}/resource//`, 'resource/*/query', /\.pdf$/],
  ['the alerts', 'dash', 'summary/*', 'This week'],
  ['the metrics', 'dash', 'metric/query/*', 'Choose metrics'],
  ['the audit risk', 'dash', 'audit/query/report', /^\s*\d{1,3},\d{3}\s*$/],
] as const)
  test(`a failed read of ${what} is told, and can be tried again`, async ({ page, server }) => {
    await signIn(page, 'admin')
    server.control.addRule({ path: `tulan/${path}`, status: 500 })
    await page.goto(`/main#/${address}`)
    const again = page.getByRole('main').getByRole('button', { name: 'Try again' })
    await again.waitFor()
    // A failed read must not look like an empty list. This is checked after the button has
    // appeared, when the failure is certain to have been handled.
    await expect(page.getByRole('main').getByText(/No records/i)).toHaveCount(0)
    server.control.clear()
    await again.click()
    await expect(page.getByRole('main').getByText(shown).first()).toBeVisible()
    await expect(again).toBeHidden()
  })

test('the notice about the service goes with its next answer', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/zones')
  await page.getByRole('heading', { name: 'Zones', level: 1 }).waitFor()
  server.control.addRule({ path: '*', status: 503 })
  // Only the part after `#` changes, so the browser keeps the document and the notice has to be
  // removed by the running application. A reload would take it away by itself.
  await page.goto('/main#/list/locations')
  const notice = page.getByText('The service is starting or not available right now')
  await expect(notice).toBeVisible()
  server.control.clear()
  await page.goto('/main#/list/departments')
  await expect(notice).toBeHidden()
})

test('a duplicate check that could not be made is told', async ({ page, server }) => {
  await signIn(page, 'admin')
  server.control.addRule({ path: 'tulan/department/query', status: 500 })
  await page.goto(`/main#/company/${companyId('textile')}/department-new`)
  await page.getByRole('textbox', { name: 'Name' }).fill('Kalite')
  const notice = page.getByRole('alert').filter({ hasText: 'could not be checked' })
  await notice.first().waitFor()
  server.control.clear()
  // The button repeats the check without any new typing. The message about the existing name then
  // proves that the server was really asked.
  await notice.first().getByRole('button').click()
  await expect(page.getByText('The company already has a department of this name')).toBeVisible()
  await expect(notice).toHaveCount(0)
})

test("a proxy's page is not taken for a save or an upload", async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/zone/${zone._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Dye house')
  // Only the first save gets the HTML page. The second reaches the server with what is still in
  // the form, so the heading shows that nothing typed was lost.
  server.control.addRule({ path: 'tulan/zone', html: proxyPage, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('A web page came in place')).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Dye house', level: 1 })).toBeVisible()

  server.control.addRule({ path: 'tulan/resource/binary-resource', html: proxyPage })
  await page.goto(`/main#/company/${companyId('metal')}/resource/RC10/NewDocument`)
  const dialog = page.getByRole('dialog')
  await dialog
    .locator('input[type=file]')
    .setInputFiles({ name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('Plan') })
  await dialog.getByRole('button', { name: 'Upload', exact: true }).click()
  await expect(page.getByText('Files not uploaded: 1').first()).toBeVisible()
})

/**
 * Leaves the form open with an unsaved name. Callers rely on both: there is something to lose, and
 * the stored name is still "Boyahane".
 */
async function editZone(page: Page): Promise<void> {
  await page.goto(`/main#/zone/${zone._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Dye house')
}

test('a logout takes the other tabs along, and leaves no search text', async ({ page, context }) => {
  await signIn(page, 'admin')
  const other = await context.newPage()
  await other.goto(`/main#/zone/${zone._id}`)
  await button(other, 'Edit').click()
  await page.goto('/main#/list/zones')
  await page.getByRole('main').getByRole('searchbox').fill('Boyahane')
  const kept = () => page.evaluate(() => JSON.stringify({ ...sessionStorage }))
  // Without seeing the text in the storage first, its absence after the logout would prove
  // nothing. It is polled because the text may be written a moment after the typing.
  await expect.poll(kept).toContain('Boyahane')

  await page.getByRole('button', { name: /Your account/ }).click()
  await page.getByText(/^(Sign|Log) ?out$/i).click()
  await expect(page).toHaveURL(/\/login$/)
  await expect(other).toHaveURL(/\/login/)
  expect(await kept()).not.toContain('Boyahane')
})

test('signing out asks before it ends the session, and an empty desk is signed out without a question', async ({
  page,
}) => {
  const isSignedIn = async () =>
    ((await (await page.request.get('/rest/tulan-status/is-logged-in')).json()) as { value: boolean }).value
  // The browser's own question would be declined, and the page would stay.
  await signIn(page, 'admin')
  // The page's clock has to be replaced before it can be moved; the two jumps below would
  // otherwise take half an hour.
  await page.clock.install()
  await editZone(page)
  await page.getByRole('button', { name: /Your account/ }).click()
  await page.getByText('Sign out', { exact: true }).click()
  const question = page.getByRole('dialog', { name: 'Please confirm' })
  await expect(question).toContainText('What you typed will be lost.')
  await question.getByRole('button', { name: 'Cancel' }).click()
  // The server is asked, not the page: a session ended before the answer to the question would
  // show here even though the form is still open.
  expect(await isSignedIn()).toBe(true)
  await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Dye house')

  // 1,202,000 ms are 20 minutes and 2 seconds, and 601,000 ms are 10 minutes and 1 second. The
  // first jump brings the question, the second leaves it unanswered until the session ends,
  // although the form still holds typed text.
  await page.clock.fastForward(1_202_000)
  await expect(page.getByText('Do you want to stay signed in?')).toBeVisible()
  await page.clock.fastForward(601_000)
  await expect(page.getByRole('dialog', { name: 'Signed out' })).toBeVisible()
  expect(await isSignedIn()).toBe(false)
})

test("a tab that has missed a change of user doesn't save in the new one's name", async ({
  page,
  context,
  server,
}) => {
  await signIn(page, 'admin')
  // Storage events tell a tab what another one has written. An init script runs before the scripts
  // of a new document, so this listener comes first and those added to the window later hear
  // nothing.
  await page.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation()))
  await editZone(page)
  const other = await context.newPage()
  // The second tab shares the cookies, so from here on a request from the first tab would go out
  // in the new user's session while its form is still the old user's.
  await signIn(other, 'turkish')
  await other.goto('/main')
  await other.getByRole('heading', { name: 'Kokpit', level: 1 }).waitFor()

  await button(page, 'Save').click()
  await expect(page).not.toHaveURL(/#\/zone/)
  expect(server.store.get('zone', zone._id)).toMatchObject({ name: 'Boyahane' })
})

test('what the server leaves out is not shown as "false" or "NaN"', async ({ page }) => {
  await signIn(page, 'security')
  await page.goto('/main')
  await expect(page.getByRole('button', { name: /Your account/ })).toHaveText('O Okan')

  await reopenAs(page, 'admin', '/main#/dash')
  const rows = page.locator('#audit').getByRole('listitem')
  await expect(rows).toHaveCount(12)
  // The last item has to end in a zero standing alone: "Fires 0" passes, while "10" and "NaN"
  // fail.
  await expect(rows.last()).toHaveText(/\D0\s*$/)
  await expect(page.locator('#summaries_nextmonth')).toContainText(/\d/)
})

const newAction = `/main#/company/${companyId('metal')}/preventive-new`
/** Most fields of a form load theirs when they are drawn. */
const fieldScripts = /\/assets\/(?!V)\w+(Input|Select)-[^/]+\.js$/

test('fields whose scripts are lost for two seconds come all the same', async ({ page }) => {
  let end: number | undefined
  let lost = 0
  await signIn(page, 'safety')
  // The pattern takes scripts such as `/assets/DateInput-x1.js`, and leaves out names that begin
  // with V, such as `VSelect-x1.js`.
  await page.route(fieldScripts, (route) => {
    // The two seconds start with the first lost script, not with the test, so a slow sign-in
    // doesn't use them up. A request after 500 ms is dropped, one after 2100 ms goes through.
    end ??= performance.now() + 2000
    if (performance.now() > end) return route.continue()
    lost++
    return route.abort()
  })
  await page.goto(newAction)
  await expect(page.getByRole('combobox', { name: 'Person responsible' })).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Due date' })).toBeVisible()
  expect(lost).toBeGreaterThan(1)
  await expect(page.getByText('could not be loaded')).toHaveCount(0)
})

test('a field that does not load says so, and nothing is saved without it', async ({
  page,
  server,
  pageErrors,
}) => {
  pageErrors.expect(/dynamically imported/)
  await signIn(page, 'safety')
  await page.route(fieldScripts, (route) => route.abort())
  await page.goto(newAction)
  await page.getByRole('textbox', { name: 'Corrective action' }).first().fill('Fence the pit')
  await expect(page.getByText('Person responsible *: This could not be loaded.')).toBeVisible()
  await button(page, 'Save').click()
  const question = page.getByRole('dialog').filter({ hasText: 'would be missing from what is saved' })
  await question.waitFor()
  // The scripts must be obtainable before "Try again" is pressed. The alert then names the field
  // as one still to be filled in, no longer as one that failed to load, and the empty result below
  // shows that neither press saved anything.
  await page.unroute(fieldScripts)
  await question.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByRole('alert').getByRole('button', { name: 'Person responsible' })).toBeVisible()
  await expect(page.getByText('could not be loaded')).toHaveCount(0)
  expect(server.store.all('preventive').filter(({ name }) => name === 'Fence the pit')).toEqual([])
})

test('a page or a dialog that does not load says so, and the next press opens it', async ({
  page,
  pageErrors,
}) => {
  pageErrors.expect(/dynamically imported|preload/)
  await signIn(page, 'admin')
  await page.goto(`/main#/zone/${zone._id}`)
  await button(page, 'Delete').waitFor()
  // The page has finished drawing its button by now, so only the script of the dialog is lost.
  await page.route('**/assets/QuestionDialog-*', (route) => route.abort())
  await button(page, 'Delete').click()
  await expect(page.getByText('This could not be loaded.')).toBeVisible()
  await page.unroute('**/assets/QuestionDialog-*')
  await button(page, 'Delete').click()
  const question = page.getByRole('dialog')
  await expect(question.getByRole('button', { name: 'Delete' })).toBeVisible()
  await button(question, 'Cancel').click()

  const notice = page.getByText('This could not be loaded.')
  // The first notice has to go, because the next one has the same words and could not be told from
  // it.
  await page.getByRole('button', { name: 'Close' }).first().click()
  await expect(notice).toHaveCount(0)
  await page.route('**/assets/*.js', (route) => route.abort())
  await page.evaluate(() => (location.hash = '#/list/incidents'))
  await expect(notice).toBeVisible()
  // The address still names the zone: a page that could not be loaded doesn't leave its own
  // address behind.
  await expect(page).toHaveURL(/#\/zone\//)
})

test('so does a press on the login page', async ({ page, pageErrors }) => {
  // The refused sign-in brings a 401 or 403 of its own, besides the errors of the lost script.
  pageErrors.expect(/dynamically imported|preload|40[13]/)
  await page.goto('/login')
  await page.getByLabel('E-mail').fill('nobody@karacinar.example')
  await page.getByLabel('Password', { exact: true }).fill('wrong')
  await page.keyboard.press('Enter')
  await page.route('**/assets/QuestionDialog-*', (route) => route.abort())
  await page.getByRole('button', { name: 'Why can’t I sign in?' }).click()
  await expect(page.getByText('This could not be loaded.')).toBeVisible()
})
