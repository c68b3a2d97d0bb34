/*
 * Drives the incident pages in a browser against a demo server, covering recording, investigating,
 * failed saves, archiving, OSHA reports and import from a workbook. Tests prepare records directly
 * in the server's store, sign in as a user, work through the page, and then check the store or the
 * requests the server has noted. `server.control` supplies those requests and makes chosen paths
 * fail. Store and request checks mostly run once without retrying, so a visible sign that the page
 * has finished has to be awaited before them.
 */
import { readFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { activeModulesOf } from '../../demo-server/areas/administration/moduleCatalogue.ts'
import { defaultModuleIds } from '../../demo-server/access/modules.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

/**
 * Lets a helper search a whole page or one part of it, such as a dialog or a section.
 */
type Scope = Page | Locator

/**
 * Without `exact`, Playwright would also accept a name that merely contains the given one, in
 * either letter case.
 */
const button = (within: Scope, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Sections and dialogs have buttons called Edit, Save and Cancel too, so the record's own are
 * looked for in its header.
 */
const header = (page: Page, name: string) => button(page.locator('.record-header'), name)
/**
 * Playwright refuses to act on a locator that matches several elements, hence the first one.
 */
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name }).first()
const textbox = (within: Scope, name: string | RegExp) => within.getByRole('textbox', { name })
/**
 * Gives undefined for a missing reference instead of throwing. It reads nothing but `_id`, so it
 * works on whole records as well as on references.
 */
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/** Records of a company; employees among them have names that nobody else has. */
function recordsOf(store: Store, path: string, company: string): StoredRecord[] {
  // The store's order is kept and archived records are left out. Callers take the first entries by
  // position, so a company with too few records gives them undefined.
  const all = store.all(path)
  // Names are compared with the employees of every company, archived ones included, because
  // `choose` finds people by name and takes the first option that fits.
  const isOnlyOne = ({ name }: StoredRecord) => all.filter((one) => one.name === name).length === 1
  const own = all.filter(({ companyRef, archived }) => idOf(companyRef) === companyId(company) && !archived)
  // Cutting to 60 before the filter limits the work, as each name is compared with the whole
  // store. The result can therefore be shorter than 60 even when more employees would qualify.
  return path === 'employee' ? own.slice(0, 60).filter(isOnlyOne) : own
}

async function choose(
  page: Page,
  field: string | RegExp,
  text: unknown,
  within: Scope = page,
): Promise<void> {
  // Fields of stored records are untyped, so the text is converted here. A missing name would be
  // typed as the word "undefined" and the option would not be found.
  await within.getByRole('combobox', { name: field }).fill(String(text))
  // Options are sought on the whole page and not in `within`, so a list drawn outside the dialog
  // is found too. The name matches as a part, so the first of several hits is taken.
  await page
    .getByRole('option', { name: String(text) })
    .first()
    .click()
}

/** Presses a button that changes the stored record, and answers its history's question. */
async function change(page: Page, name: string): Promise<void> {
  // Saving has a question of its own, while other buttons put their name in the title: "Start
  // investigation" opens "Start investigation: add a note".
  const dialog = page.getByRole('dialog', {
    name: name === 'Save' ? 'What are you changing' : `${name}: add a note`,
  })
  await header(page, name).click()
  await dialog.getByRole('textbox').fill('As agreed')
  // The dialog's confirming button bears the same name as the one in the header. Nothing waits for
  // the server here, so callers have to await a visible result before they read the store.
  await button(dialog, name).click()
}

async function addWitness(page: Page, name: unknown, testimony: string): Promise<void> {
  const dialog = page.getByRole('dialog', { name: 'Choose a person' })
  await button(section(page, /^Witnesses/), 'Add a person').click()
  await choose(page, 'First and last name', name, dialog)
  await textbox(dialog, 'Testimony').fill(testimony)
  await button(dialog, 'Save').click()
  // Waiting for the dialog to go keeps a following call from typing into the one that is still
  // closing. It closes for a person who is refused as a duplicate as well.
  await expect(dialog).toBeHidden()
}

test('an accident is recorded with both classifications, investigated and reported', async ({
  page,
  server,
}) => {
  // Triples the time limit, since this one test runs from the empty form to the finished report.
  test.slow()
  const [injured, witness, lead] = recordsOf(server.store, 'employee', 'plant')
  // A locator is resolved anew at each use, so this one stands for whichever dialog is open at the
  // time. With two open at once, an action on it would fail.
  const dialog = page.getByRole('dialog')
  await signIn(page, 'plant')
  await page.goto('/main#/list/incidents')
  await page.getByTestId('create-button').first().click()

  await textbox(page, /^Description \*/).fill('Hand caught in the belt. The guard was open.')
  await page.getByRole('radiogroup', { name: 'Investigation needed' }).getByLabel('Yes').check()
  // A description and a decision about the investigation are not enough to enable Save while
  // nobody is named as affected.
  await expect(header(page, 'Save')).toBeDisabled()
  await page.getByRole('radio', { name: 'Employee' }).check()
  await choose(page, 'Person affected', witness!.name)
  await choose(page, 'Type of injury', 'Open wound')
  // The event is sent straight to the shape, without the checks for visibility and overlap that a
  // normal click makes. Part 54 has to tick Finger among the radio buttons.
  await page.locator('[data-part="54"]').first().dispatchEvent('click')
  await expect(page.getByRole('radio', { name: 'Finger' })).toBeChecked()
  // The arrow key moves the choice from Finger to the entry before it, Hand, which is why the
  // request is expected to hold part 53 and not 54.
  await page.getByRole('radio', { name: 'Finger' }).press('ArrowUp')
  // Replaces the person after the injury has been described. The request must name the new person
  // and still hold the injury type and body part chosen before.
  await choose(page, 'Person affected', injured!.name)
  await choose(page, /^Deviation/, 'Loss of control of a machine')
  await page.getByRole('switch', { name: 'Days away from work' }).check()
  await page.getByLabel('Total lost work days').first().fill('6')

  await page.getByRole('switch', { name: 'There are witnesses' }).check()
  await addWitness(page, witness!.name, 'The belt was running.')
  // The same person a second time is refused, so the first testimony has to remain the one that is
  // sent.
  await addWitness(page, witness!.name, 'Once more')
  await expect(page.getByText('This person is in the list already.')).toBeVisible()
  await page.keyboard.press('Escape')
  await button(section(page, 'Investigation'), 'Add a person').click()
  await choose(page, 'First and last name', lead!.name, dialog)
  await dialog.getByRole('switch', { name: 'Leads the team' }).check()
  await button(dialog, 'Choose').click()
  // The file exists in memory alone. Its name matters, because "belt" is looked for among the
  // documents after saving.
  const photo = { name: 'belt.png', mimeType: 'image/png', buffer: samplePhoto(1) }
  await section(page, 'Photos').locator('input[type=file]').first().setInputFiles(photo)

  await header(page, 'Save').click()
  // The first Save is held back with three fields listed. After the three entries that follow, the
  // second one goes through.
  await expect(page.locator('.record-notice__field')).toHaveCount(3)
  await textbox(page, 'Cause of the injury or illness').fill('Reached past the guard')
  // This count is separate from the total of lost work days above. Both are 6, and the request is
  // expected to have 6 as `lostDays` and as the person's `daysAwayFromWork`.
  await page.getByLabel('Number of days').first().fill('6')
  await button(page, '2 weeks').click()
  await header(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The incident has been recorded' })).toBeVisible()
  // The title is the description's first sentence: "Hand caught in the belt. The guard was open."
  // becomes "Hand caught in the belt".
  await expect(page.getByRole('heading', { name: 'Hand caught in the belt', level: 1 })).toBeVisible()
  await expect(section(page, /^Documents/)).toContainText('belt')

  // Later changes go to the same path, so this relies on `find` returning the earliest request,
  // the one that created the incident.
  const sent = server.control.requests.find(({ path }) => path === 'tulan/incident')!.body
  // The page must leave these fields out, even though the stored incident has a name afterwards.
  for (const field of ['name', 'uniqueName', 'createdByRef']) expect(sent).not.toHaveProperty(field)
  // Extra properties are ignored by this comparison, but arrays must have the same length. A
  // single witness here thus also proves that the duplicate was not added.
  expect(sent).toMatchObject({
    lostDays: 6,
    affectedPersonType: 'EMPLOYEE',
    employeeRelationships: [
      {
        employeeRef: { _id: injured!._id, type: 'EMPLOYEE' },
        harmType: 'INJURY',
        injuryType: { _id: '012' },
        affectedBodyPart: { _id: '53', name: 'Hand' },
        deviation: { _id: '41' },
        daysAwayFromWork: 6,
      },
    ],
    witnessRelationships: [{ employeeRef: { _id: witness!._id }, testimony: 'The belt was running.' }],
    investigationTeamMembers: [{ predefinedPersonRef: { _id: lead!._id }, role: 'TEAM_LEAD' }],
  })

  await button(page, 'Add event').first().click()
  await textbox(dialog, 'What happened').fill('The belt was stopped')
  // Too easily pressed for what has been typed.
  await page.keyboard.press('Escape')
  // Filling in the date shows that Escape has left the dialog open, and the timeline check below
  // shows that the typed text has survived.
  await textbox(dialog, 'Date').fill('03/02/2020 10:05')
  await button(dialog, 'Save').click()
  await expect(section(page, /^Timeline/)).toContainText('The belt was stopped')
  await button(page, 'Add cost').first().click()
  await textbox(dialog, 'Description').fill('Ambulance')
  await textbox(dialog, 'Date').fill('03/02/2020')
  await choose(page, 'Category', 'Medical treatment', dialog)
  await dialog.getByLabel('Amount').first().fill('900')
  await button(dialog, 'Save').click()
  await expect(section(page, /^Costs/)).toContainText('Ambulance')
  const cost = server.store.all('expenditure').find(({ name }) => name === 'Ambulance')!
  // Changes the amount from 900 to 950 behind the page's back. The edit that follows touches the
  // description alone, so saving it must not bring back the 900 that the page had loaded.
  server.store.put('expenditure', { ...cost, amount: 950 })
  await button(section(page, /^Costs/), 'Edit').click()
  await textbox(dialog, 'Description').fill('Ambulance and ward')
  await button(dialog, 'Save').click()
  await expect(section(page, /^Costs/)).toContainText(/Ambulance and ward\s*950/)
  await button(page, 'Add evidence').first().click()
  await textbox(dialog, 'Description').fill('The open guard')
  await textbox(dialog, 'Date').fill('03/02/2020')
  await button(dialog, 'Save').click()
  await expect(section(page, /^Evidence/)).toContainText('The open guard')

  await button(page.locator('.call-to-action'), 'Analyse root causes').click()
  const analysis = section(page, 'Root cause analysis')
  await choose(page, 'Analysis method', 'Five whys', analysis)
  await textbox(analysis, /^Cause/).fill('The guard has no interlock')
  await page.keyboard.press('Enter')
  await button(analysis, 'Add a corrective action: 1').click()
  await dialog.getByRole('textbox').first().fill('Fit an interlock')
  await dialog.getByRole('radio', { name: 'Single action' }).check()
  await choose(page, 'Person responsible', 'Helen Brackwater', dialog)
  await button(dialog, 'Save').click()
  await expect(analysis.getByRole('link', { name: /Fit an interlock/ })).toBeVisible()
  await change(page, 'Save')
  await change(page, 'Start investigation')
  // The new button tells that the state has changed. The store is read once right after, so
  // without this wait the old state could be found.
  await expect(header(page, 'Complete investigation')).toBeVisible()
  const stored = server.store.all('incident').find(({ name }) => name === 'Hand caught in the belt')!
  // The analysis is a record of its own, of which the incident keeps the id, while the corrective
  // action appears among the entities that stem from it.
  expect(stored).toMatchObject({
    state: 'UNDER_INVESTIGATION',
    rootCauseAnalysisRef: { _id: expect.any(String) },
    stemmingEntityRefs: [{ name: 'Fit an interlock' }],
  })

  await header(page, 'OSHA 301 form').click()
  // Listening starts before the click, or a quick request could be missed. It covers the whole
  // browser context, so a request from a new tab counts too.
  const asked = page.context().waitForEvent('request', (request) => request.url().includes('/pdf'))
  await page.getByText('Download', { exact: true }).click()
  // Fetches the same address again with the session's cookies to read the content. The `s` flag
  // lets the pattern run across lines, from the form's title to the cause entered earlier.
  expect(await (await page.request.get((await asked).url())).text()).toMatch(/OSHA Form 301.*Reached past/s)
})

test('failed saves, a cancelled edit and a missing right leave an incident as it is', async ({
  page,
  server,
}) => {
  const [sample] = recordsOf(server.store, 'incident', 'shipyard').filter(
    ({ lostDays }) => Number(lostDays) > 10,
  )
  // Overwrites a seeded incident so that it awaits an investigation without a team, which makes
  // the page ask for a team and a due date. The class set here has to be replaced by the plain
  // incident class when the page saves.
  const incident = server.store.put('incident', {
    ...sample!,
    _class: 'com.halvestor.tulan.model.incident.IncidentWithPreventives',
    state: 'AWAITING_INVESTIGATION',
    investigationTeamMembers: [],
  })
  // Relies on the sample having a witness. With an empty list this line would throw.
  const [{ employeeRef: witness }] = sample!.witnessRelationships as [{ employeeRef: StoredRecord }]
  await signIn(page, 'admin')
  await page.goto(`/main#/incident/${incident._id}`)
  await expect(page.getByText('The investigation needs both a team and a due date')).toBeVisible()
  await expect(section(page, /^Sick-leave reports/)).toContainText(/EXA-\d+/)

  // Two changes fail in turn: starting the investigation uses up the first refusal and the save
  // after the edit the second, so the third attempt succeeds.
  server.control.addRule({ path: 'tulan/incident', method: 'PUT', status: 500, times: 2 })
  const refused = page.waitForResponse('**/tulan/incident')
  await change(page, 'Start investigation')
  await refused
  await expect(header(page, 'Start investigation')).toBeEnabled()

  await header(page, 'Edit').click()
  // Removes the witness and the affected person in the form. Save is disabled without the latter,
  // and Cancel has to bring the witness back.
  await button(section(page, /^Witnesses/), 'Remove').click()
  await button(section(page, 'Effect on people'), 'Remove').click()
  await expect(header(page, 'Save')).toBeDisabled()
  await header(page, 'Cancel').click()
  await expect(section(page, /^Witnesses/)).toContainText(String(witness.name))

  await header(page, 'Edit').click()
  await textbox(page, /^Cause/).fill('Loose plank')
  await change(page, 'Save')
  // Refused requests are counted as well: one for the start of the investigation and one for this
  // save. Polling is needed because `change` returns before the request has arrived.
  await expect.poll(() => server.control.requests.filter(({ method }) => method === 'PUT').length).toBe(2)
  // Pressed directly and not through `change`, as the repeated save goes ahead without asking for
  // the note again.
  await header(page, 'Save').click()
  await expect(header(page, 'Edit')).toBeVisible()
  const { _id, name, type } = witness
  const stored = server.store.get('incident', incident._id)!
  // The cause comes from the save that succeeded, and the unchanged state shows that the refused
  // start left nothing behind.
  expect(stored).toMatchObject({
    _class: 'com.halvestor.tulan.model.incident.Incident',
    state: 'AWAITING_INVESTIGATION',
    cause: 'Loose plank',
  })
  // `toEqual` allows no further fields, so the reference must be cut down to these three however
  // much of the person the page has loaded.
  expect(stored.witnessRelationships).toEqual([
    { employeeRef: { _id, name, type }, testimony: expect.any(String) },
  ])
  // The sick-leave reports are shown on the page but must not be written into the incident.
  expect(stored).not.toHaveProperty('examinationReports')

  // The company's own specialist plans investigations, and may not read health reports.
  server.control.clear()
  await reopenAs(page, 'safety')
  await header(page, 'Edit').click()
  await expect(button(section(page, 'Investigation'), 'Add a person')).toBeVisible()
  // An empty list means something only after the page has had time to ask, which is why the
  // investigation section is awaited first.
  expect(server.control.requests.filter(({ path }) => path.includes('examinationReport'))).toEqual([])
})

test("a subcontractor's illness is recorded under OSHA alone", async ({ page, server }) => {
  const modules = [...defaultModuleIds.filter((id) => !id.includes('ESAW')), 'INCIDENT_OSHA']
  const tenant = server.store.get('managing-entity', providerId)!
  // The modules are set before signing in, so that the page starts with ESAW left out and OSHA
  // switched on.
  server.store.put('managing-entity', { ...tenant, activeModules: activeModulesOf(modules) })
  const job = server.store
    .all('subcontractor-job')
    .find(({ name }) => String(name).includes('çatı takviyesi'))!
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/incident-new`)

  await textbox(page, /^Description \*/).fill('Rash on both arms')
  await page.getByRole('radiogroup', { name: 'Investigation needed' }).getByLabel('No').check()
  await page.getByRole('radio', { name: 'Subcontractor' }).check()
  await choose(page, 'Subcontractor job', job.name)
  await page.getByRole('combobox', { name: 'Person affected' }).click()
  // Whoever comes first will do, since none of the checks below depends on the person.
  await page.getByRole('listbox', { name: 'Person affected' }).getByRole('option').first().click()
  await expect(page.getByText('Choose the part on the figure')).toBeVisible()
  await page.getByRole('radio', { name: 'Illness' }).check()
  // The prompt for the figure was visible just before, so the injury's fields are gone because
  // Illness was chosen and not because the form was still loading.
  await expect(page.getByText(/Injured body part|Type of injury|Working conditions/)).toHaveCount(0)

  await header(page, 'Save').click()
  await expect(page.locator('.record-notice__field')).toHaveCount(3)
  await choose(page, 'Type of illness', 'Skin disorder')
  await textbox(page, 'Cause of the injury or illness').fill('No gloves')
  await textbox(page, 'Object or substance').fill('Epoxy resin')
  await header(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Rash on both arms', level: 1 })).toBeVisible()
  // Arrays are compared by position: the job comes first, then the firm that does it.
  expect(server.store.all('incident').find(({ name }) => name === 'Rash on both arms')).toMatchObject({
    affectedPersonType: 'SUBCONTRACTOR',
    employeeRelationships: [{ harmType: 'ILLNESS', incidentIllnessType: 'SKIN' }],
    stemmingEntityRefs: [{ _id: job._id }, { _id: idOf(job.subcontractorRef) }],
  })

  // A copy of the job under another id, for the same firm. Choosing it must replace the first
  // reference and keep the second.
  const other = server.store.put('subcontractor-job', { ...job, _id: 'a'.repeat(24), name: 'Roof repair' })
  await expect(page.getByRole('heading', { name: 'The incident has been recorded' })).toBeVisible()
  // Being forbidden to list machinery must not block editing, unlike the server error in the test
  // of the archived incident.
  server.control.addRule({ path: 'tulan/machinery/query', status: 403 })
  await page.reload()
  await header(page, 'Edit').click()
  await choose(page, 'Subcontractor job', other.name)
  await change(page, 'Save')
  await expect(header(page, 'Edit')).toBeVisible()
  const changed = server.store.all('incident').find(({ name }) => name === 'Rash on both arms')!
  expect(changed.stemmingEntityRefs).toMatchObject([{ _id: other._id }, { _id: idOf(job.subcontractorRef) }])

  // An accident of one's own employee isn't the firm's.
  await header(page, 'Edit').click()
  await page.getByRole('radio', { name: 'Employee' }).check()
  await choose(page, 'Person affected', recordsOf(server.store, 'employee', 'metal')[0]!.name)
  await change(page, 'Save')
  await expect(header(page, 'Edit')).toBeVisible()
  // Accepts a missing field as well as an empty list. Both the job and its firm have to go once
  // the person is an employee.
  expect(server.store.get('incident', changed._id)!.stemmingEntityRefs ?? []).toEqual([])

  // Physicians may not see subcontractors: the person stays, and nothing forbidden is asked for.
  server.store.put('incident', { ...changed, createdByRef: userRef('doctor') })
  // The incident was put back as read before the switch to an employee, so the physician opens one
  // with a subcontractor's person again, now as its creator.
  await reopenAs(page, 'doctor')
  server.control.clear()
  await header(page, 'Edit').click()
  await expect(textbox(page, 'Object or substance')).toBeVisible()
  // An absent field proves something only once the form is open, which the check before this one
  // makes sure of.
  await expect(page.getByRole('combobox', { name: /Subcontractor job|Person affected/ })).toHaveCount(0)
  await page.getByRole('radio', { name: 'Employee' }).check()
  await expect(page.getByRole('radio', { name: 'Subcontractor' })).toBeHidden()
  expect(server.control.requests.filter(({ path }) => path.includes('subcontractor'))).toEqual([])
})

test('an archived incident is brought back, reported to social security and deleted', async ({
  page,
  server,
}) => {
  const [sample] = recordsOf(server.store, 'incident', 'shipyard')
  const { _id } = server.store.put('incident', { ...sample!, archived: true })
  await signIn(page, 'admin')
  await page.goto(`/main#/incident/${_id}`)
  await expect(page.locator('.archived-banner')).toBeVisible()
  // While archived, the incident shows its banner but not its details. They return once it is
  // taken out.
  await expect(section(page, 'General information')).toBeHidden()
  await header(page, 'Take out of the archive').click()
  await expect(section(page, 'General information')).toBeVisible()

  await header(page, 'SGK report').click()
  const asked = page.context().waitForEvent('request', (request) => request.url().includes('/pdf'))
  await page.getByText('Download', { exact: true }).click()
  const address = (await asked).url()
  expect(address).toContain(`/rest/tulan/incident/${_id}/pdf/SGK`)
  expect(await (await page.request.get(address)).text()).toContain('Bildirim Formu')

  // A failed list of machinery keeps the form from opening: Edit becomes available again, and the
  // test goes on from the reading view.
  server.control.addRule({ path: 'tulan/machinery/query', status: 500, times: 1 })
  const refused = page.waitForResponse('**/machinery/query')
  await header(page, 'Edit').click()
  await refused
  await expect(header(page, 'Edit')).toBeEnabled()

  await header(page, 'Delete').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox').fill('Entered twice')
  await dialog.getByRole('button', { name: /^(Save|Delete)$/ }).click()
  await button(dialog, 'OK').click()
  // Deleting takes a reason, an OK and this final question. The text singles out the right dialog
  // should another still be open.
  await button(dialog.filter({ hasText: 'Delete this incident?' }), 'Delete').click()
  await expect(page).toHaveURL(/#\/list\/incidents/)
  // `recordsOf` leaves archived records out, but this one was taken out of the archive above, so
  // its absence means that it was deleted.
  expect(recordsOf(server.store, 'incident', 'shipyard').map(idOf)).not.toContain(_id)
})

test('the details of an establishment are mended before its OSHA 300 log is made', async ({
  page,
  server,
}) => {
  // The list opens with the last three months, the log has the whole year.
  const newYear = new Date(new Date().getFullYear(), 0, 1, 8).getTime()
  const [incident, recent] = recordsOf(server.store, 'incident', 'plant')
  // One incident is dated 1 January at 8:00 local time and the other now. In June, for example,
  // the first is older than the list's three months, yet the log has to contain it.
  server.store.put('incident', { ...incident!, date: newYear })
  server.store.put('incident', { ...recent!, date: Date.now() })
  await signIn(page, 'plant')
  await page.goto('/main#/list/incidents')
  await expect(page.getByText(String(recent!.uniqueName))).toBeVisible()
  await button(page, 'Export').click()
  await page.getByText('OSHA 300 log').click()
  const dialog = page.getByRole('dialog', { name: 'OSHA 300 log' })
  const plant = dialog.getByRole('region', { name: 'Brackwater Castings' })
  const average = plant.getByLabel('Average number of employees').first()

  await button(plant, 'Edit').click()
  await average.fill('777')
  // The log can't be downloaded while figures are being edited.
  await expect(button(dialog, 'Download')).toBeDisabled()
  await page.keyboard.press('Escape')
  // The establishment's region has a Cancel of its own, so the last one is taken as the dialog's.
  await button(dialog, 'Cancel').last().click()
  // Declining to close must leave the typed 777 in place. Cancelling within the establishment
  // afterwards drops it.
  await button(page.getByRole('dialog').filter({ hasText: 'Close without saving them?' }), 'Cancel').click()
  await expect(average).toHaveValue('777')
  await button(plant, 'Cancel').click()
  await expect(plant).not.toContainText('777')

  await button(plant, 'Edit').click()
  await average.fill('142')
  const company = companyId('plant')
  // A colleague knows how many there were at most.
  server.store.put('company', { ...server.store.get('company', company)!, maxEmployeeCount: 205 })
  // The first save fails and has to keep the typed 142, so that pressing Save again is enough.
  server.control.addRule({ path: 'tulan/company/*/osha', status: 500, times: 1 })
  const refused = page.waitForResponse('**/osha')
  await button(plant, 'Save').click()
  await refused
  await expect(average).toHaveValue('142')
  await button(plant, 'Save').click()
  await expect(button(plant, 'Edit')).toBeVisible()
  // The maximum was set to 205 while the form was open. Saving the average must leave it alone and
  // not put back the older figure.
  expect(server.store.get('company', company)).toMatchObject({ avgEmployeeCount: 142, maxEmployeeCount: 205 })

  const saved = page.waitForEvent('download')
  await button(dialog, 'Download').click()
  expect((await saved).suggestedFilename()).toMatch(/^OSHA 300 Log.*\.pdf$/)
  // Latin-1 turns each byte into one character, so the plain text inside the PDF can be searched
  // without a parser.
  const log = readFileSync(await (await saved).path(), 'latin1')
  expect(log).toContain('Average employees: 142')
  expect(log).toContain(incident!.uniqueName)
  await expect(dialog).toBeVisible()
})

test('a sheet of incidents is tried, mended and imported', async ({ page, server }) => {
  const [employee] = recordsOf(server.store, 'employee', 'metal')
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/incident-import`)
  const headings = ['Date', 'Hour', 'Description', 'Total lost work days', 'Person affected']
  // The headings are row 1, so the incident is row 2, the number its correction field bears. The
  // injury code 12 has to be stored as "012", whereas 99 is no body part and must be reported.
  await chooseWorkbook(page, [
    [...headings, 'Investigation needed', 'Investigation due date', 'Type of injury', 'Injured body part'],
    ['14.03.2024', '14:30', 'Cut by a sheet', 2, employee!.uniqueName, 'Yes', '30.03.2024', 12, 99],
  ])
  await page.locator('.code-list', { hasText: 'Injured body part' }).getByRole('button').click()
  await expect(page.getByText('54 - Finger')).toBeVisible()
  // The sheet has two columns with codes, the type of injury and the body part.
  await expect(page.locator('.code-list')).toHaveCount(2)

  await button(page, 'Check the file').click()
  await expect(page.getByText("“99” is none of the list's codes.")).toBeVisible()
  await textbox(page, 'Row 2').fill('54')
  // Enter confirms the replacement code before the file is checked again.
  await textbox(page, 'Row 2').press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('link', { name: String(employee!.name) })).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The incidents have been imported' })).toBeVisible()
  // The date and the hour come from separate columns and are joined into one local time. Months
  // count from 0 in JavaScript, so 2 is March.
  expect(server.store.all('incident').find(({ name }) => name === 'Cut by a sheet')).toMatchObject({
    date: new Date(2024, 2, 14, 14, 30).getTime(),
    lostDays: 2,
    state: 'AWAITING_INVESTIGATION',
    employeeRelationships: [
      { employeeRef: { _id: employee!._id }, injuryType: { _id: '012' }, affectedBodyPart: { _id: '54' } },
    ],
  })
})
