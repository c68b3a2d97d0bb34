/*
 * Checks the administration of tenants: an operator creates, changes, deactivates and deletes
 * them, and a tenant's own users see its modules and change its settings. The tests work the page
 * through the helpers below, then look at what the demo server stored, received or mailed. Rules
 * added to `server.control` make chosen requests fail or wait, so that a repeated save can be
 * watched. Some records are also changed behind the page's back, to see that a save leaves alone
 * what its user didn't touch.
 */
import type { Page } from '@playwright/test'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { plantId, providerId } from '../../demo-server/seed/tenants.ts'
import { passwordForm } from '../../demo-server/session/passwords.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Exact, since "Save" would otherwise find "Save changes" as well.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
const title = (page: Page, name: string) => page.getByRole('heading', { name, level: 1 })

/**
 * Fields are found by their `name` attribute and within `main`, so one outside it isn't reached.
 */
async function fill(page: Page, values: Record<string, string>): Promise<void> {
  for (const [name, value] of Object.entries(values)) await page.locator(`main [name="${name}"]`).fill(value)
}

/**
 * The exact match keeps an option that merely contains the typed text from being taken.
 */
async function choose(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).fill(option)
  await page.getByRole('option', { name: option, exact: true }).click()
}

test('a tenant is created with its password policy, mail transport and first user', async ({
  page,
  server,
}) => {
  // Bodies of the requests other than GET, in the order recorded. It filters anew at each call, so
  // its length tells how often a request was really sent.
  const sent = (path: RegExp) =>
    server.control.requests
      .filter((one) => one.method !== 'GET' && path.test(one.path))
      .map(({ body }) => body)
  await signIn(page, 'operator')
  await page.goto('/main')
  await expect(title(page, 'Customers')).toBeVisible()
  await expect(page.locator('a[href="#/companies"]')).toHaveCount(0)
  await button(page, 'New customer').click()
  // The 5 comes back at the end as `restrictToLast`, when the new user's password is refused.
  await fill(page, { name: 'Meşe Döküm', restrictChangeToLastXPasswords: '5' })
  await page.getByRole('radio', { name: 'OSGB' }).check()
  await page.getByRole('radio', { name: 'ENGLISH' }).check()
  await choose(page, 'Password strength', 'Strong')

  await button(page, 'New customer group').click()
  // This name is refused as taken. The dialog must stay open behind the message, so that another
  // name can be typed into it.
  await page.getByRole('dialog').getByRole('textbox').fill('MARMARA')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('There is already a customer group of this name.')).toBeVisible()
  await button(page, 'OK').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Ege')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page.getByLabel('Has an integration').check()
  await fill(page, { readableIdentifier: 'hr', integrationPassword: 'hr-secret', actor: 'it@mese.example' })
  await fill(page, { smtpHost: 'smtp.mese.example', smtpPassword: 'mail-secret' })
  await choose(page, 'Country', 'Türkiye')
  await choose(page, 'Province', 'Kocaeli')
  await fill(page, { addressText: 'Sanayi Cad. 3' })

  // The second try repeats nothing that was stored.
  server.control.addRule({ path: 'admin/*/mail-transport-config', method: 'PUT', status: 500, times: 1 })
  // The mail settings fail at this first try and the notice names them. The second Save has to
  // send them again, but not what the first one stored.
  await button(page, 'Save').click()
  await expect(page.locator('.record-notice')).toContainText('Sending e-mail')
  await button(page, 'Save').click()
  await expect(page).toHaveURL(/managing-entity\/[\da-f]{24}$/)
  await expect(section(page, 'Sending e-mail')).toContainText('smtp.mese.example')
  await expect(section(page, 'Integration account')).toContainText('it@mese.example')
  // One body after two saves: the integration, and below the tenant itself, were sent once.
  // `toMatchObject` on an array checks its length too.
  expect(sent(/set-integration-props/)).toHaveLength(1)
  expect(sent(/mngorg/)).toMatchObject([
    {
      managingOrganization: {
        groupId: 'Ege',
        address: { countryId: '792' },
        authenticationProperties: { passwordConfiguration: { strategyType: 'STRONG' } },
        applicableEventContractRefs: { Incident: [{ _id: 'INCIDENT_WO_WF' }] },
        defaultUserRole: { _id: 'DEFAULT_USER_MANAGED_MANENT' },
      },
    },
  ])

  await fill(page, { mailTransportTestRecipient: 'it@mese.example' })
  await button(page, 'Send a test e-mail').click()
  await expect(page.getByText('The test e-mail has been sent.')).toBeVisible()
  expect(server.outbox.at(-1)?.text).toContain('smtp.mese.example')

  // Another operator has changed the mail settings since.
  const mailOf = () => server.store.all<{ _id: string; smtp: object }>('#mail-transports')[0]!
  // Written straight into the store while the page shows the old host. Saving a fax number must
  // not send that old host back.
  server.store.put('#mail-transports', { ...mailOf(), smtp: { host: 'smtp.new.example' } })
  await button(page, 'Edit').press('Enter')
  await fill(page, { addressFax: '2620000000' })
  await button(page, 'Save').press('Enter')
  await expect(section(page, 'Sending e-mail')).toContainText('smtp.new.example')
  expect(mailOf().smtp).toEqual({ host: 'smtp.new.example' })

  await button(page, 'Add a user').click()
  await expect(page.locator('[name=givenName]')).toBeFocused()
  await fill(page, {
    givenName: 'Ece',
    surname: 'Meşe',
    email: 'admin@karacinar.example',
    cellphone: '5320000000',
  })
  await section(page, 'New user').getByRole('option', { name: 'Coordinator' }).click()
  await page.getByLabel('Part time').check()
  await fill(page, { totalMinutesPerMonth: '2400' })
  await expect(button(page, 'Add user')).toBeDisabled()
  await fill(page, { uniqueName: '10000000146' })
  // The wait is set up before the click, or a quick answer would be missed. The address isn't
  // replaced until the check of the first one has been answered.
  const checked = page.waitForResponse(/check-email/)
  await button(page, 'Add user').click()
  await checked
  await fill(page, { email: 'ece@mese.example' })
  // The second try must not find the address in use: by the user that this one makes.
  server.control.addRule({ path: 'admin/mnguser', vanish: true, done: true, times: 1 })
  server.control.addRule({ path: 'admin/managing-entity/*/users', status: 500, times: 1 })
  await button(page, 'Add user').click()
  await page.getByText('this may have been done').waitFor()
  await button(page, 'Add user').click()
  await expect(section(page, 'Users (1)')).toContainText('Ece Meşe')
  await expect(section(page, 'Users (1)')).toContainText('10000000146')
  await expect(section(page, 'Users (1)').getByRole('link')).toHaveCount(0)
  // "Add user" was pressed three times, yet one creation was sent: the first press ended with the
  // address check, and the last one didn't create the user again.
  expect(sent(/mnguser/)).toMatchObject([
    { workDedication: { _class: '.PartTimeWorkDedication', totalMinutesPerMonth: 2400 } },
  ])

  const Password = passwordForm(server.outbox.at(-1)!.secret)
  // `page.request` shares its cookies with the page, so after this login the requests below are
  // made as the new user, no longer as the operator.
  await page.request.post('/rest/login', { form: { AccountName: 'ece@mese.example', Password } })
  const change = await page.request.post('/rest/tulan/user/change-password-v2', {
    data: { value: 'Abcdefg1' },
  })
  expect(await change.json()).toMatchObject({ successful: false, strategyType: 'STRONG', restrictToLast: 5 })
  // Both secrets typed above end in "-secret", so one search covers them.
  expect(await (await page.request.get('/rest/tulan/managing-entity/mine')).text()).not.toContain('-secret')
})

test('saving a tenant keeps its roles, and whatever could not be read', async ({ page, server }) => {
  const defaultUserRole = { _id: 'DEFAULT_USER', name: 'Creator' }
  // `before` is what the store holds ahead of the edit; the comparison at the end demands all of
  // it back except the name.
  const before = server.store.put('managing-entity', {
    ...server.store.get('managing-entity', plantId)!,
    defaultUserRole,
    permittedRoles: [{ _id: 'DOCTOR' }, defaultUserRole],
  })
  // No `times` here: the failure is meant to last through the test, not for one request.
  server.control.addRule({ path: 'admin/*/mail-transport-config', method: 'GET', status: 500 })
  server.control.addRule({ path: 'tulan/reference/event-contracts', status: 500 })
  await signIn(page, 'operator')
  await page.goto(`/main#/managing-entity/${plantId}`)
  await expect(section(page, 'Sending e-mail').getByRole('button', { name: 'Try again' })).toBeVisible()
  await button(page, 'Edit').press('Enter')
  await expect(page.getByLabel('Standard users may create companies')).toBeChecked()
  await expect(page.getByLabel('Manual prescriptions')).not.toBeChecked()
  await fill(page, { name: 'Brackwater Foundry' })
  await button(page, 'Save changes').press('Enter')
  await expect(title(page, 'Brackwater Foundry')).toBeVisible()
  expect(server.store.get('managing-entity', plantId)).toMatchObject({
    ...before,
    name: 'Brackwater Foundry',
  })
  // What couldn't be read mustn't be written: the mail settings are stored by PUT, and none was
  // sent.
  expect(server.control.requests.filter(({ method }) => method === 'PUT')).toEqual([])
})

test('a tenant is deactivated, activated and deleted, each only once the server agrees', async ({
  page,
  server,
}) => {
  const plant = page.getByRole('link', { name: 'Brackwater Castings' })
  await signIn(page, 'operator')
  await page.goto(`/main#/managing-entity/${plantId}`)
  await button(page, 'Deactivate').click()
  await button(page, 'Yes').click()
  await expect(page.getByRole('row', { name: /Brackwater/ })).toContainText('Deactivated')
  // A user of the deactivated tenant is refused. The operator's page must survive the attempt,
  // since the steps below go on with it.
  await expect(signIn(page, 'plant')).rejects.toThrow('DEACTIVE_USER')

  await plant.click()
  await button(page, 'Activate').press('Enter')
  await expect(page.getByText('The organisation has been reactivated.')).toBeVisible()
  await expect(title(page, 'Customers')).toBeVisible()
  await plant.click()
  // The first deletion fails on the server. The tenant may leave the list only after the second,
  // so the button must become usable again in between.
  server.control.addRule({ path: 'admin/managingEntity/*', method: 'DELETE', status: 500, times: 1 })
  await button(page, 'Delete').press('Enter')
  const refused = page.waitForResponse((answer) => answer.status() === 500)
  await button(page, 'Yes').click()
  await refused
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(button(page, 'Delete')).toBeEnabled()
  await button(page, 'Delete').press('Enter')
  await button(page, 'Yes').click()
  // Another tenant is awaited first: on a list that hasn't loaded yet the deleted one would be
  // absent as well.
  await expect(page.getByRole('link', { name: /^Karaçınar/ })).toBeVisible()
  await expect(plant).toHaveCount(0)
})

test("a tenant's own administrator has no console", async ({ page }) => {
  await signIn(page, 'admin')
  // Sent without the page's help: hiding the link isn't enough, the server itself has to refuse.
  expect((await page.request.delete(`/rest/admin/managingEntity/${plantId}`)).status()).toBe(403)
  await page.goto(`/main#/managing-entity/${providerId}`)
  await expect(title(page, 'Modules')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Customers' })).toHaveCount(0)
})

test('modules are shown as a table and as a tree that follows the keyboard', async ({ page }) => {
  await signIn(page, 'plant')
  await page.goto('/main#/managing-entity//modules')
  const incidents = page.getByRole('row', { name: /^Incidents/ })
  await expect(incidents).toContainText('Occupational safety')
  await incidents.getByRole('button', { name: 'Watch video' }).click()
  await expect(page.getByRole('dialog')).toContainText('Investigating an accident')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const node = (name: string) => page.getByRole('treeitem', { name, exact: true })
  // This node has neither the `data-fill` mark nor ", active" at the end of its name.
  await expect(node('Several companies')).not.toHaveAttribute('data-fill')
  await node('Modules').focus()
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowDown']) await page.keyboard.press(key)
  await expect(node('Occupational health, active')).toBeFocused()
  const width = async () => (await node('Modules').boundingBox())!.width
  const before = await width()
  await page.keyboard.press('+')
  await expect.poll(width).toBeGreaterThan(before)
  await page.keyboard.press('End')
  // End goes to the last node, and the view has to move along: at least nine tenths of the node
  // must be in sight.
  await expect(node('Employee self-service, active')).toBeInViewport({ ratio: 0.9 })
})

test('logo, language and scoring methods are changed, and the rights are downloaded', async ({
  page,
  server,
  openAs,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/managing-entity//corporate-settings')
  await button(page, 'Change logo').click()
  // A screenshot of a heading serves as a real PNG, so no image file is needed.
  const buffer = await section(page, 'Role permissions').getByRole('heading').screenshot()
  await page
    .locator('[role=dialog] input[type=file]')
    .setInputFiles({ name: 'logo.png', mimeType: 'image/png', buffer })
  await expect(page.getByRole('dialog').getByRole('img', { name: 'logo.png' })).toBeVisible()
  await page.locator('.logo-gallery__buttons').getByRole('button').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const english = section(page, 'Language').getByRole('button', { name: 'ENGLISH' })
  server.control.addRule({ path: 'tulan/managing-entity/update-language', status: 500, times: 1 })
  const refused = page.waitForResponse(/update-language/)
  await english.click()
  await refused
  // Waits until the button has dealt with the refusal; before that, "false" would prove nothing.
  await expect(english).not.toHaveClass(/loading/)
  await expect(english).toHaveAttribute('aria-pressed', 'false')
  await english.click()
  await expect(english).toHaveAttribute('aria-pressed', 'true')

  const methods = section(page, 'Applicable Risk Scoring Methods')
  const formIds = section(page, 'Form IDs')
  async function save(card: typeof methods): Promise<void> {
    await card.getByRole('button', { name: 'Save' }).press('Enter')
    await expect(card.getByText('Saved')).toBeVisible()
  }
  // Opened before the methods are saved, so this page starts from the old settings.
  const colleague = await openAs('admin', '/main#/managing-entity//corporate-settings')
  const theirMethods = section(colleague, 'Applicable Risk Scoring Methods')
  // Each of the two pages takes away a different method. Either change alone leaves one; together
  // they would leave none, so the later save must be refused although the colleague's page still
  // shows a method ticked.
  await theirMethods.getByLabel('Matrix', { exact: true }).uncheck()
  await methods.getByLabel('Fine-Kinney').uncheck()
  await save(methods)
  // The last method of all would go.
  await theirMethods.getByRole('button', { name: 'Save' }).press('Enter')
  await expect(theirMethods.getByText('This field must be filled in')).toBeVisible()
  await methods.getByLabel('Choose for each kind of record').check()
  await save(methods)
  await formIds.getByLabel('Incidents').fill('FR-12')
  // What is typed before the answer comes stays, and isn't called saved.
  const strategies = 'tulan/managing-entity-config-strategy'
  // The answer is held back for a second, which leaves time to type into another field while the
  // first save runs.
  server.control.addRule({ path: strategies, method: 'POST', delay: 1000, times: 1 })
  await formIds.getByRole('button', { name: 'Save' }).press('Enter')
  await expect(formIds.getByText('Saving')).toBeVisible()
  await formIds.getByLabel('Stop-work orders').fill('FR-11')
  await expect(formIds.getByRole('status')).toBeEmpty()
  await expect(formIds.getByLabel('Stop-work orders')).toHaveValue('FR-11')
  await save(formIds)
  const theirs = section(colleague, 'Form IDs')
  await theirs.getByLabel('Near misses').fill('FR-13')
  await save(theirs)
  // The colleague has stored FR-13 from another page meanwhile. After the reload both numbers must
  // be there, so a save may touch only the fields changed on its own page.
  await formIds.getByLabel('Incidents').fill('FR-14')
  await save(formIds)
  // Two saves of the methods leave one record. Its choice for each kind starts from the methods
  // that are left, so Risk has MATRIX and no longer Fine-Kinney.
  const policies = server.store
    .all('managing-entity-config-strategy')
    .filter((one) => one.ownerId === providerId && one.applicableRiskScoringMethods)
  expect(policies).toMatchObject([
    { entityTypeApplicableRiskScoringMethods: { 'com.halvestor.tulan.model.risk.Risk': ['MATRIX'] } },
  ])

  await page.reload()
  await expect(page.getByRole('img', { name: 'Corporate logo' })).toBeVisible()
  await expect(english).toHaveAttribute('aria-pressed', 'true')
  await expect(formIds.getByLabel('Incidents')).toHaveValue('FR-14')
  await expect(formIds.getByLabel('Near misses')).toHaveValue('FR-13')
  const download = page.waitForEvent('download')
  await button(page, 'Download role permissions matrix (Excel)').click()
  expect((await download).suggestedFilename()).toMatch(/^Role.permissions.*\.xlsx$/)
})

test("the settings of one tenant are not shown as another's", async ({ page, server }) => {
  const { store } = server
  store.put('user', { ...store.get('user', sampleUserId('admin'))!, ownerIds: [providerId, plantId] })
  store.put('managing-entity', { ...store.get('managing-entity', plantId)!, languageId: 'tr' })
  await signIn(page, 'admin')
  await page.goto(`/main#/managing-entity/${providerId}/corporate-settings`)
  const methods = section(page, 'Applicable Risk Scoring Methods')
  await methods.getByLabel('Fine-Kinney').uncheck()
  await methods.getByRole('button', { name: 'Save' }).press('Enter')
  await expect(methods.getByText('Saved')).toBeVisible()

  await page.goto(`/main#/managing-entity/${plantId}/corporate-settings`)
  await expect(methods).toContainText('another of your organisations')
  const english = section(page, 'Language').getByRole('button', { name: 'ENGLISH' })
  // The page reads `mine` again after the change. Its answer must not be taken for the tenant in
  // the address, so the button stays unpressed.
  const reread = page.waitForResponse(/managing-entity\/mine/)
  await english.click()
  await reread
  await expect(english).not.toHaveClass(/loading/)
  await expect(english).toHaveAttribute('aria-pressed', 'false')
})

test('the tree is dragged, and printed whole wherever it was left', async ({ page }) => {
  await signIn(page, 'plant')
  await page.goto('/main#/managing-entity//modules')
  const root = page.getByRole('treeitem', { name: 'Modules', exact: true })
  await root.hover()
  const before = (await root.boundingBox())!
  await page.mouse.down()
  // Hovering put the pointer at the node's centre, so this ends 200 pixels to the left of where it
  // began, in four steps.
  await page.mouse.move(before.x + before.width / 2 - 200, before.y + before.height / 2, { steps: 4 })
  await page.mouse.up()
  // A precision of -1 accepts a difference below 5 pixels.
  await expect.poll(async () => (await root.boundingBox())!.x).toBeCloseTo(before.x - 200, -1)

  // Only the event is sent, no printing starts. The tree was left off to one side and must now lie
  // within the drawing from left to right.
  await page.evaluate(() => window.dispatchEvent(new Event('beforeprint')))
  const paper = (await page.locator('.tree-view > svg').boundingBox())!
  const drawn = (await page.getByRole('tree').boundingBox())!
  expect(drawn.x).toBeGreaterThanOrEqual(paper.x)
  expect(drawn.x + drawn.width).toBeLessThanOrEqual(paper.x + paper.width)
})
