/*
 * Runs the wizards that set up companies, contracts, jobs and read-only users, and the panels
 * where assignees and limited users are changed later. The helpers at the top fill in the steps
 * the tests share, and next moves a wizard on. Tests prepare records in the demo server's store,
 * work through the page, then count or compare what was stored and which requests were sent.
 * Several go back, reload or let requests fail halfway, to show that nothing already saved is made
 * a second time. Preparation has to come before the page reads the record in question.
 */
import type { Locator, Page } from '@playwright/test'
import type { Job } from '../../demo-server/areas/organisation/jobs.ts'
import type { User } from '../../demo-server/context.ts'
import { sampleUserId, userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { plantId, providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

type Area = Page | Locator
/**
 * The area may be the whole page or a part of it, so the same helper finds a field inside a dialog
 * or a region without meeting its namesakes elsewhere.
 */
const field = (area: Area, name: string | RegExp) => area.getByRole('textbox', { name })
const button = (area: Area, name: string) => area.getByRole('button', { name, exact: true })
const region = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
/**
 * Found by its attribute, so the tests don't depend on the wording of the button in each step.
 */
const next = (page: Page) => page.locator('[data-save-button]')
/**
 * Typing narrows the list. The option is looked for in the whole page, not in the area, so it is
 * found even when the list is drawn outside the region or dialog of its field.
 */
async function choose(page: Page, area: Area, name: string | RegExp, option: string): Promise<void> {
  await area.getByRole('combobox', { name }).fill(option)
  await page.getByRole('option', { name: option }).click()
}
async function enterPeriod(page: Page): Promise<void> {
  const year = new Date().getFullYear()
  await field(page, 'Start date').fill(`01/01/${year}`)
  await field(page, 'Valid until').fill(`01/01/${year + 2}`)
  // fill leaves the focus in the field, and blur ends the entry as a user would by moving on. In
  // 2030 the period would run from 01/01/2030 to 01/01/2032.
  await field(page, 'Valid until').blur()
}
/**
 * Fills in the company step but does not leave it, so callers can still change a value before
 * pressing next. The name 'Gökçe' and the 120 employees are what later steps correct or look for.
 */
async function enterCompany(page: Page): Promise<void> {
  await field(page, 'Company name').fill('Gökçe')
  await field(page, 'Employees').fill('120')
  await page.getByRole('main').getByRole('textbox', { name: 'Search' }).last().fill('casting')
  await page.getByText('24.51.13 .. Casting of iron').click()
  // Sends the digits key by key, so the field handles each as typed input instead of receiving the
  // whole number at once.
  await field(page, 'Employer registration number').pressSequentially('22562010110000010410111')
  await field(page, 'Address').fill('Organize Sanayi Bölgesi No: 3')
}
const pixel =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

test('a tenant without companies is led to its first one, with logo, services and assignees', async ({
  page,
  server,
}) => {
  await signIn(page, 'starter')
  await page.goto('/main')
  await enterCompany(page)
  await next(page).click()
  await page.getByRole('button', { name: /^Previous/ }).click()
  // Corrects the name after the step has been passed once. The count near the end looks for names
  // starting with 'Gökçe', which would also catch a company left over under the first name.
  await field(page, 'Company name').fill('Gökçe Döküm')
  await next(page).click()

  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Choose files' }).click()
  // The file is handed over from memory, so no image has to lie on the disk.
  const logo = { name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from(pixel, 'base64') }
  await (await chooser).setFiles(logo)
  await next(page).click()

  await enterPeriod(page)
  await page.getByLabel('Occupational safety').check()
  await page.getByLabel('Occupational health').check()
  await field(page, 'Amount').fill('48000')
  // The heading repeats the amount as it was understood: 48000 typed becomes 48,000.00 TL a year.
  await expect(region(page, 'Contract amount (Yearly: 48,000.00 TL)')).toBeVisible()
  await field(page, 'Weight of Occupational safety').fill('70')
  await expect(page.getByText('The weights have to add up to 100.')).toBeVisible()
  // With 70 for safety the total isn't 100 yet, and the wizard can't go on until 30 is entered for
  // health.
  await expect(next(page)).toBeDisabled()
  await field(page, 'Weight of Occupational health').fill('30')
  const safety = region(page, 'Service: Occupational safety')
  // This type is chosen only to see its recommendation and diagram. The choice is replaced below,
  // and the stored job has to follow the later one.
  await choose(page, safety, 'Contract type', 'Guided safety programme')
  await expect(safety.getByText('Recommended for large companies.')).toBeVisible()
  await safety.getByRole('tab', { name: 'Diagram' }).click()
  // The natural width stays 0 until the image has loaded, and the check repeats until it is
  // something else.
  await expect(safety.getByRole('img', { name: 'Guided safety programme' })).not.toHaveJSProperty(
    'naturalWidth',
    0,
  )
  await choose(page, safety, 'Contract type', 'Occupational safety service')
  await choose(page, safety, /^Safety specialist/, 'Cem Özbay')
  // Nobody was chosen for this service: the physician has to be filled in by the wizard itself.
  await expect(region(page, 'Service: Occupational health').getByText('Rana Erdinç')).toBeVisible()

  // The time of the visits follows the corrected company.
  for (const _step of ['logo', 'company']) await page.getByRole('button', { name: /^Previous/ }).click()
  const dialog = page.getByRole('dialog')
  // Only the part after the # changes, so the browser doesn't reload and the app can ask with its
  // own dialog. Cancelling has to leave the wizard and its entries as they were.
  await page.goto('/main#/companies')
  await expect(dialog).toContainText('What you typed will be lost')
  await button(dialog, 'Cancel').click()
  await field(page, 'Employees').fill('30')
  await next(page).click()
  // Waits for the logo step to show. Otherwise the next click could still hit the button of the
  // company step.
  await button(page, 'Choose files').waitFor()
  await next(page).click()
  // The assignee chosen by hand has to survive the way back to the company and forward again.
  await expect(safety.getByText('Cem Özbay')).toBeVisible()
  await next(page).click()

  await button(page, 'New limited user').click()
  // The first two fields are taken by position, 0 for the first name and 1 for the surname.
  await dialog.getByRole('textbox').nth(0).fill('Gül')
  await dialog.getByRole('textbox').nth(1).fill('Gökçe')
  await field(dialog, 'E-mail').fill('gul@gokce.example')
  await button(dialog, 'Save').click()
  await expect(page.getByRole('cell', { name: 'gul@gokce.example' })).toBeVisible()
  await page.getByRole('button', { name: /^Previous/ }).click()
  // One note for each of the two services. Pressing next here must only move on, which the count
  // of two jobs below confirms.
  await expect(page.getByText('Already saved')).toHaveCount(2)
  await next(page).click()
  await expect(button(page, 'New limited user')).toBeVisible()
  await next(page).click()
  await button(page, 'Go to the company').click()

  await expect(page.getByRole('heading', { name: 'Gökçe Döküm' })).toBeVisible()
  await expect(page.getByRole('img', { name: 'Logo' })).toBeVisible()
  await expect(region(page, /^Assignments/).getByRole('link', { name: 'Cem Özbay' })).toBeVisible()
  await expect(page.getByText(/service has been set up/)).toBeHidden()
  // Object() turns a missing companyRef into an empty object, so records without a company are
  // left out instead of raising an error.
  const ofCompany = (path: string) =>
    server.store.all(path).filter(({ companyRef }) => Object(companyRef).name === 'Gökçe Döküm')
  expect(server.store.all('company').filter(({ name }) => String(name).startsWith('Gökçe'))).toHaveLength(1)
  expect(ofCompany('job')).toHaveLength(2)
  // As a list of one entry this also demands that there is exactly one contract. It has to hold
  // both jobs with the weights 70 and 30. The 1200 minutes come to 40 for each of the 30
  // employees, so the visits were worked out from the corrected number and not from the 120 typed
  // first.
  expect(ofCompany('indenture')).toMatchObject([
    {
      name: 'Occupational safety & Occupational health',
      contractAmount: { recurral: 'YEARLY', amount: 48000 },
      indentureJobRefs: [
        {
          weightPercentage: 70,
          jobRef: { requiredVisits: { SAFETY_SPECIALIST: { monthlyRequiredMinutes: 1200 } } },
        },
        { weightPercentage: 30, jobRef: { eventContractRef: { _id: 'ISS_ST_1' } } },
      ],
    },
  ])
  // A reload drops whatever the wizard left in the page, so the company shown now comes from the
  // server.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'About the company' })).toBeVisible()
})

test('a second contract is added, and trying again after failures makes nothing twice', async ({
  page,
  server,
}) => {
  const id = companyId('textile')
  const count = (path: string) => server.store.all(path).length
  // The sample data already holds jobs and contracts, so the end of the test compares the growth
  // and not the totals.
  const before = { jobs: count('job'), indentures: count('indenture') }
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${id}`)
  await button(page, 'Health support service').click()
  await button(page, 'Add assignee').click()
  await enterPeriod(page)
  // The service whose panel was open is ticked in advance; only the second one has to be added by
  // hand.
  await expect(page.getByLabel('Health support')).toBeChecked()
  await page.getByLabel('Occupational health').check()
  await field(page, 'Amount').fill('0')
  await choose(page, page, 'Workplace physician', 'Sophie Hartmann')

  // Spread into a rule, this makes one request end without an answer, which the browser reports as
  // failed. The page can't tell from that whether the record was made, and trying again must not
  // add another.
  const lost = { vanish: true, done: true, times: 1 }
  const jobPath = `tulan/job/company/${id}/contract-init`
  // Three failures lie on the way. The contract loses its answer at the first attempt; at the
  // second, one job is refused and the other loses its answer. The third attempt has only the
  // refused job left to make.
  server.control.addRule({ path: 'tulan/indenture', ...lost })
  server.control.addRule({ path: `${jobPath}/ISS_ST_1`, status: 500, times: 1 })
  server.control.addRule({ path: `${jobPath}/ISSD_V`, ...lost })
  const failed = page.waitForEvent('requestfailed')
  await next(page).click()
  await failed
  await expect(page.getByRole('alert').first()).toBeVisible()
  // The contract comes first: as long as its outcome is unknown, no job may be asked for.
  expect(server.control.requests.filter(({ path }) => path.includes('contract-init'))).toEqual([])
  await next(page).click()
  // The answer for this job was lost, so the page has to have found out by itself that it exists.
  await expect(page.getByText('Already saved: Health support service, with Yasemin Dinç.')).toBeVisible()
  await next(page).click()
  await button(page, 'Go to the company').click()
  // After three attempts there are two more jobs, one for each service, and one more contract.
  expect([count('job'), count('indenture')]).toEqual([before.jobs + 2, before.indentures + 1])
  await button(page, 'Health support service').click()
  await expect(page.getByRole('link', { name: 'Yasemin Dinç' })).toBeVisible()
})

test('the wizard can be finished without services to offer, and starts afresh', async ({ page, server }) => {
  const tenant = server.store.get('managing-entity', providerId)!
  // An empty list leaves the tenant without a service that a job could be made for. The record is
  // changed before signing in, so the wizard starts out with it.
  server.store.put('managing-entity', { ...tenant, applicableEventContractRefs: { Job: [] } })
  await signIn(page, 'admin')
  await page.goto('/main#/company-detail/new')
  await enterCompany(page)
  await next(page).click()
  // Waiting for something only this step shows keeps the following click from landing on the step
  // before. The same is done after each next below.
  await expect(page.getByRole('button', { name: 'Choose files' })).toBeVisible()
  await next(page).click()
  await expect(page.getByText('No services have been set up for your organisation.')).toBeVisible()
  await next(page).click()
  await expect(page.getByText('Nobody has read-only access yet.')).toBeVisible()
  await next(page).click()
  await button(page, 'Create another').click()
  // The wizard just finished must leave none of its entries behind in the new one.
  await expect(field(page, 'Company name')).toHaveValue('')
})

test('a company of the base class gets a job, and the wizard leads on to another company and its import', async ({
  page,
  server,
}) => {
  const textile = server.store.get('company', companyId('textile'))!
  // Only the class is exchanged; the id and the other fields remain. The assignment below has to
  // work for such a company too.
  server.store.put('company', { ...textile, _class: 'com.halvestor.tulan.model.company.Company' })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${textile._id}`)
  await button(page, 'Health support service').click()
  await button(page, 'Add assignee').click()
  await enterPeriod(page)
  await field(page, 'Amount').fill('0')
  await next(page).click()
  await button(page, 'Assign for another company').click()
  await page.getByRole('option', { name: 'Hallberg' }).click()

  await enterPeriod(page)
  // The service ticked for the first company must not be carried over to the second.
  await expect(page.getByLabel('Health support')).not.toBeChecked()
  // The pattern wants the name at the start and a colon after it, which keeps out the fields named
  // 'Weight of' a service.
  const scope = (name: string) => page.getByLabel(new RegExp(`^${name}:`))
  for (const name of ['Health support', 'Occupational health', 'Occupational safety'])
    await scope(name).check()
  // Three services share 100 evenly, so each gets 100 / 3, shown as 33.33.
  await expect(field(page, 'Weight of Health support')).toHaveValue('33.33')
  // Back to health support alone, so that a single job is made for the second company.
  for (const name of ['Occupational health', 'Occupational safety']) await scope(name).uncheck()
  await field(page, 'Amount').fill('0')
  await next(page).click()
  await page.getByRole('link', { name: 'Import employees' }).click()
  const hallberg = server.store.all('company').find(({ name }) => String(name).startsWith('Hallberg'))!
  await expect(page).toHaveURL(new RegExp(`/company/${hallberg._id}/employee-bulk$`))
  // Takes the company's id out of each request for a job: 'tulan/job/company/abc/contract-init/X'
  // gives 'abc', and other paths give nothing. Two ids in this order mean one job for each
  // company, with none repeated.
  const owners = server.control.requests.flatMap(({ path }) => /(\w+)\/contract-init/.exec(path)?.[1] ?? [])
  expect(owners).toEqual([textile._id, hallberg._id])
})

test('without a service nothing is said to be assigned, and the only company is taken again', async ({
  page,
  server,
}) => {
  const id = companyId('metal')
  const tenant = server.store.get('managing-entity', providerId)!
  server.store.put('managing-entity', { ...tenant, applicableEventContractRefs: { Job: [] } })
  // With the others archived, one company is left to choose from.
  for (const company of server.store.all('company'))
    if (company._id !== id) server.store.put('company', { ...company, archived: true })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${id}/wiz/new-contract`)
  await next(page).click()
  // Without services the wizard still comes to its end, but must not claim that anybody was
  // assigned.
  await expect(page.getByRole('heading', { name: /nobody has been assigned/ })).toBeVisible()
  // No company is picked here, unlike in the test above: the only one left has to be taken without
  // asking.
  await button(page, 'Assign for another company').click()
  await next(page).click()
  await button(page, 'Go to the company').click()
  await expect(page).toHaveURL(new RegExp(`/company/${id}$`))
})

test('an assignee is added, made the primary one and removed', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}`)
  const panel = region(page, /^Assignments/)
  const dialog = page.getByRole('dialog')
  // A locator looked up on each use, so it still fits after the rows have been redrawn or
  // reordered.
  const row = (name: string) => panel.getByRole('row', { name })
  await button(panel, 'Occupational health service').click()
  await button(panel, 'Add assignee').click()
  await dialog.getByRole('combobox', { name: /^Choose a person \*$/ }).press('ArrowDown')
  // A list of one text also demands exactly one option, so Defne, who already has the service,
  // must not be offered again.
  await expect(page.getByRole('option')).toHaveText(['Sophie Hartmann'])
  await page.getByRole('option').click()
  await button(dialog, 'Save').click()

  const makePrimary = row('Sophie').getByRole('button', { name: 'Make primary' })
  server.control.addRule({ path: 'tulan/job', status: 500, times: 1 })
  const refused = page.waitForResponse(/tulan\/job$/)
  await makePrimary.click()
  await refused
  // The refused change must not stay on the screen: Defne is still the primary one.
  await expect(row('Defne')).toHaveClass(/default-assignment/)
  // Sophie was just added as the second person, and the test relies on no other job coming first
  // with exactly two assignments.
  const job = server.store.all<Job>('job').find(({ jobAssignments }) => jobAssignments?.length === 2)!
  // Both approvals are written behind the page's back. Making Sophie primary from the older copy
  // on the screen must not wipe them out.
  const accepted = job.jobAssignments!.map((one) => ({ ...one, approvalInfo: { approved: true } }))
  server.store.put('job', { ...job, jobAssignments: accepted })
  await makePrimary.click()
  await expect(row('Sophie')).toHaveClass(/default-assignment/)
  // Compares only the approvals, as the change may reorder the list. It still has to hold two
  // entries, both approved.
  expect(server.store.get('job', job._id)).toMatchObject({
    jobAssignments: accepted.map(({ approvalInfo }) => ({ approvalInfo })),
  })

  async function remove(name: string): Promise<void> {
    // The dialog is picked by its text, because a further question can follow when the last person
    // is removed.
    await row(name).getByRole('button', { name: 'Delete' }).click()
    await button(dialog.filter({ hasText: 'Remove the assignment' }), 'Delete').click()
  }
  await remove('Sophie')
  // Sophie was the primary one. With her gone the role passes to the person who remains.
  await expect(row('Defne')).toHaveClass(/default-assignment/)
  const lastQuestion = dialog.filter({ hasText: 'Nobody else is assigned' })
  await remove('Defne')
  // Cancelling the second question has to keep Defne, or the next removal would find no row to
  // work on.
  await button(lastQuestion, 'Cancel').click()
  await expect(dialog).toBeHidden()
  await remove('Defne')
  await button(lastQuestion, 'Delete').click()
  await expect(panel.getByText('Nobody is assigned for this service yet.')).toBeVisible()
  // With its last assignee the service itself goes too, not just the person.
  await expect(page.getByText('No occupational health service has been set up.')).toBeVisible()
})

test('a tenant that manages itself gives a zone a job without dates or amount', async ({ page, server }) => {
  const zone = server.store.all('zone').find(({ ownerId }) => ownerId === plantId)!
  const helen = server.store.get('user', sampleUserId('plant'))!
  // The physician's role is what lets her be proposed for the service below. It is stored before
  // she signs in, so her session starts with it.
  server.store.put('user', { ...helen, managingRoles: ['ADMIN', 'DOCTOR'] })
  await signIn(page, 'plant')
  await page.goto(`/main#/company/${Object(zone.companyRef)._id}`)
  const panel = region(page, /^Assignments/)
  await button(panel, 'Occupational health service').click()
  await button(panel, 'Zone').click()
  await button(panel, 'Add assignee').click()
  await choose(page, page.getByRole('dialog'), 'Zone', String(zone.name))
  await button(page.getByRole('dialog'), 'Set up a service').click()
  // She is filled in without being chosen, and the start date that other tenants have to give
  // isn't shown.
  await expect(region(page, 'Service: Occupational health').getByText('Helen Brackwater')).toBeVisible()
  await expect(field(page, 'Start date')).toBeHidden()
  await next(page).click()
  // The list has to match in length, so these two are the only ways on that the last step offers.
  await expect(page.locator('.call-to-action .v-btn')).toHaveText([/cockpit/, 'Go to the zone'])
  await button(page, 'Go to the zone').click()
  await button(panel, 'Occupational health service').click()
  await expect(panel.getByRole('link', { name: 'Helen Brackwater' })).toBeVisible()
  // One entry means that this job is the tenant's only one. It belongs to the zone, not the
  // company, and its duration has no dates.
  expect(server.store.all('job').filter(({ ownerId }) => ownerId === plantId)).toMatchObject([
    { jobOwningEntity: { _id: zone._id }, durationScope: { _class: '.NonTimeFramed' } },
  ])
  // Without an amount there is nothing to contract for, so no contract may even be asked for.
  expect(server.control.requests.filter(({ path }) => path === 'tulan/indenture')).toEqual([])

  await page.goto(`/main#/jobs-user/${helen._id}`)
  await expect(page.getByRole('row', { name: String(zone.name) })).toContainText('Workplace physician')
})

test('a task that asks for a contract makes the jobs of its company, and none again after a reload', async ({
  page,
  server,
}) => {
  const task = server.store.all('simple-task').find((one) => one.state === 'Open' && one.companyRef)!
  // The form key turns an ordinary open task into one that asks for a contract, and the assignee
  // makes it a task of the account that signs in.
  server.store.put('simple-task', { ...task, taskFormKey: 'CONTRACTCR', assigneeRefs: [userRef('admin')] })
  const before = server.store.all('job').length
  await signIn(page, 'admin')
  await page.goto(`/main#/task/${task._id}/wiz/contractcr`)
  await enterPeriod(page)
  await page.getByLabel('Health support').check()
  await field(page, 'Amount').fill('900')
  await expect(page.getByText('Yasemin Dinç')).toBeVisible()
  await next(page).click()
  await expect(page).toHaveURL(/wiz\/resource/)

  await page.getByRole('button', { name: /^Previous/ }).click()
  await expect(page).toHaveURL(/contractcr/)
  await page.reload()
  // The reload has emptied the wizard's memory. The job made before has to be recognised from what
  // the server holds and named on the page.
  await expect(page.getByText(/set up since this task began: Diğer Sağlık/)).toBeVisible()
  await next(page).click()
  await expect(page).toHaveURL(/wiz\/resource/)
  // Passing the step a second time leads on without another job, so one has been added in all.
  expect(server.store.all('job')).toHaveLength(before + 1)
})

test('who may create companies but no jobs gets through the wizard', async ({ page, server }) => {
  const { store } = server
  // Replaces the whole list of roles, so the account keeps no others that would allow it to make
  // jobs.
  store.put('user', {
    ...store.get('user', sampleUserId('safety'))!,
    managingRoles: ['SAFETY_SPECIALIST', 'DEFAULT_USER'],
  })
  const refused: string[] = []
  // Listens from before signing in, so that no refused request goes unnoticed. The page should not
  // even try what this user may not do.
  page.on('response', (answer) => void (answer.status() === 403 && refused.push(answer.url())))
  await signIn(page, 'safety')
  await page.goto('/main#/managing-entity//wiz/new-company-hse')
  await enterCompany(page)
  // The step after the logo is the one for read-only access: the services in between have to be
  // left out. Checking the current step after each click also keeps the clicks from running ahead
  // of the wizard.
  for (const step of [/logo/i, /read-only/i]) {
    await next(page).click()
    await expect(page.locator('.wizard [aria-current=step]')).toContainText(step)
  }
  await next(page).click()
  await page.getByRole('button', { name: /^Go to the company/ }).click()
  await expect(page.getByRole('heading', { name: 'Gökçe', level: 1 })).toBeVisible()
  expect(refused).toEqual([])
  // Looking up people to assign would be pointless here, so the list of users must not be asked
  // for.
  expect(server.control.requests.filter(({ path }) => path === 'tulan/user/query')).toEqual([])
})

test('a limited user is bound to a further company, and deactivated', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}`)
  const users = region(page, /^Limited users/)
  const dialog = page.getByRole('dialog')
  await users.getByRole('button', { name: 'Edit' }).click()
  // A colleague corrects the number meanwhile.
  const user = () => server.store.all<User>('user').find(({ _class }) => _class === '.LimitedUser')!
  // The dialog is already open and holds the old number. Saving the added company must not send
  // that number back over the new one.
  server.store.put('user', { ...user(), account: { ...user().account, phone: '5320000000' } })
  await choose(page, dialog, /^Companies \*$/, 'Sarıçay Tekstil')
  // Moves the focus away from the field for companies before Save is pressed.
  await field(dialog, 'E-mail').focus()
  await button(dialog, 'Save').click()
  // Follows the link to the company just added. The same region there has to list the user, who is
  // then deactivated from that side.
  await users.getByRole('link', { name: 'Sarıçay Tekstil' }).click()
  expect(user().account.phone).toBe('5320000000')
  await expect(page.getByRole('heading', { name: 'Sarıçay Tekstil' })).toBeVisible()
  await users.getByRole('button', { name: 'Deactivate' }).click()
  await dialog.getByRole('button').last().click()
  await expect(users.getByText('Nobody has read-only access yet.')).toBeVisible()
})
