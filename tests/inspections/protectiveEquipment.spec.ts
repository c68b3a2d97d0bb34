/*
 * Drives the screens for protective equipment in a browser against a demo server that runs beside
 * them. The tests read and change the server's store directly, go through the screens, and compare
 * what is shown with the store, with the PDF reports or with the requests that the server
 * recorded. Records are looked up by name, so the tests depend on the seeded names and on those
 * typed along the way. Failures come from rules given to the server's control, and such a rule has
 * to be there before the click or navigation that sends the request.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { userRef } from '../../demo-server/seed/accounts.ts'
import type { RunningServer } from '../../demo-server/server.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

/**
 * The match is exact because a name is otherwise matched as a part: "Issue" would also find "Issue
 * again" and "Issue in bulk".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const tile = (page: Page, kind: string) => page.getByTestId(`coverage-${kind}`).locator('strong')
/**
 * Takes the first record of that name. A name that isn't there gives undefined in spite of the
 * type, and shows up as an error where the result is first used.
 */
const named = ({ store }: RunningServer, path: string, name: string) =>
  store.all(path).find((record) => record.name === name)!
/**
 * Compares the name of the issue itself and not its reference to a definition, so it also finds
 * issues that have no definition.
 */
const issuesOf = ({ store }: RunningServer, name: string) =>
  store.all('ppe-item').filter((issue) => issue.name === name)

async function choose(page: Page, field: string, text: string): Promise<void> {
  const box = page.getByRole('combobox', { name: field })
  await box.fill(text)
  // The name is matched as a part here, so several options may fit, and the first is taken. Texts
  // passed in must be specific enough for that.
  await page.getByRole('option', { name: text }).first().click()
  await box.blur()
}

/**
 * The request shares the cookies of the page, so the report is fetched as the user who is signed
 * in. Latin-1 turns each byte into one character, which lets plain text be searched for among
 * binary data, provided that the text isn't compressed in the PDF.
 */
async function textOfPdf(page: Page, address: string): Promise<string> {
  const answer = await page.request.get(`/rest/tulan/${address}`)
  expect(answer.headers()['content-type']).toBe('application/pdf')
  return (await answer.body()).toString('latin1')
}
/**
 * A line to sign on is a run of ten or more underscores, and counts once however long it is.
 * Without a match the result is 0, not null.
 */
const signatures = (text: string) => text.match(/_{10,}/g)?.length ?? 0

// A test that needs another user signs in a second time, on top of this.
test.beforeEach(({ page }) => signIn(page, 'admin'))

test('equipment is defined for a group and issued in bulk until nobody is missing', async ({
  page,
  server,
}) => {
  const { ownerId } = named(server, 'ppe-spec', 'Baret')
  const team = server.store.all('employee').filter((one) => one.ownerId === ownerId && !one.archived)
  // The group is narrowed to three employees of the owner of "Baret". The figures below follow
  // from it: 3 are missing at first, 2 after a single issue, and none after the bulk issue.
  server.store.put('custom-employee-group', {
    ...named(server, 'custom-employee-group', 'Kadın çalışanlar'),
    query: { ids: team.slice(0, 3).map(({ _id }) => _id) },
  })
  await page.goto('/main#/list/ppe-specs')
  await button(page, 'New PPE definition').click()
  const name = page.getByRole('textbox', { name: 'Name of the equipment' })
  // Differs from the seeded "Baret" in case alone, so the check for duplicates has to ignore case.
  await name.fill('BARET')
  await expect(page.getByText('Another PPE definition has this name.')).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()
  await name.fill('Termal eldiven')
  await page.getByRole('switch', { name: 'Employees covered' }).check()
  await choose(page, 'Chosen employee groups', 'Kadın çalışanlar')
  await choose(page, 'Protected body parts', 'Hands')
  await choose(page, 'Protects against', 'Cold')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The PPE definition has been created' })).toBeVisible()
  await expect(tile(page, 'missing')).toHaveText('3')
  // The store is read without retries, so this has to come after the heading that confirms the
  // saving.
  const spec = named(server, 'ppe-spec', 'Termal eldiven')
  expect(spec.relatedParts).toMatchObject([{ name: 'HAND', nameToDisplay: 'Hands' }])

  const dialog = page.getByRole('dialog', { name: 'Issue protective equipment' })
  await button(page, 'Issue').first().click()
  // The rule is used up by one request. The first Save fails and has to leave the dialog open with
  // its entries, so that the second click can send them again.
  server.control.addRule({ path: '*/bulk-insert', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('The server could not complete the request')).toBeVisible()
  await button(page, 'Save').click()
  await dialog.getByRole('button', { name: 'Close' }).click()
  await expect(tile(page, 'missing')).toHaveText('2')
  await expect(button(page, 'Issue again')).toHaveCount(0)
  // The report has one line to sign on for each employee in it. With one of three served, that
  // makes 2 lines for those without the equipment and 3 for the whole group.
  const sheet = `ppe-spec/${spec._id}/ppe-report/pdf?onlyNonIssued=`
  expect(signatures(await textOfPdf(page, `${sheet}true`))).toBe(2)
  expect(signatures(await textOfPdf(page, `${sheet}false`))).toBe(3)

  await button(page, 'Show only the missing').click()
  await button(page, 'Issue in bulk').click()
  await expect(button(page, 'Save')).toBeDisabled()
  // A locator is evaluated anew at each use, so this one follows the list as it shrinks: choosing
  // one of the two who wait leaves 1, and adding the rest leaves 0.
  const waiting = dialog.getByRole('listbox', { name: /Still without it/ }).getByRole('option')
  await waiting.first().click()
  await expect(waiting).toHaveCount(1)
  await button(page, 'Add all who are missing').click()
  await expect(waiting).toHaveCount(0)
  await button(page, 'Save').click()
  await expect(dialog.getByText('Issues saved: 2')).toBeVisible()
  await dialog.getByRole('button', { name: 'Close' }).click()
  await expect(page.getByText('Nobody is missing.')).toBeVisible()
  await expect(tile(page, 'present')).toHaveText('3')
  await button(page, 'Show all').click()
  await expect(page.getByRole('link', { name: 'Open', exact: true })).toHaveCount(3)
  // The address of this report takes the id of the user who recorded the issues, which is read
  // from one of them.
  const issuer = issuesOf(server, 'Termal eldiven')[0]!.createdByRef as Reference
  expect(signatures(await textOfPdf(page, `ppe-item/ppe-item-issuing/${issuer._id}/ppe-report/pdf`))).toBe(2)

  await page.getByRole('link', { name: 'Kadın çalışanlar' }).click()
  const ofGroup = page.getByRole('region', { name: 'PPE definitions (1)' })
  await expect(ofGroup.getByRole('row', { name: 'Termal eldiven' })).toContainText('Kadın çalışanlar')
  // A definition begun from the page of a group has to start with the switch on and that group
  // chosen, before anything is entered.
  await ofGroup.getByRole('button', { name: 'Create new' }).click()
  const form = page.getByRole('dialog', { name: 'New PPE definition' })
  await expect(form.getByRole('switch', { name: 'Employees covered' })).toBeChecked()
  await expect(form.locator('.v-chip', { hasText: 'Kadın çalışanlar' })).toBeVisible()

  await page.goto('/main#/list/ppe-specs')
  const matrix = page.getByRole('region', { name: 'Protection by hazard and body part' })
  // Finds a link by its row, the body part, so a definition listed under the wrong part isn't
  // mistaken for the right one.
  const entry = (part: string, equipment: string) =>
    matrix.getByRole('row', { name: part }).getByRole('link', { name: equipment })
  // The definition was given one body part and one hazard, so it may appear once in the whole
  // matrix.
  await expect(matrix.getByRole('link', { name: 'Termal eldiven' })).toHaveCount(1)
  await expect(entry('Hands', 'Termal eldiven')).toBeVisible()
  // The gloves protect against cold, so choosing another hazard has to take them out of the
  // matrix.
  await button(page, 'Chemical').click()
  await expect(entry('Hands', 'Termal eldiven')).toBeHidden()
  // It was defined in Turkish.
  await entry('Airways', 'Toz maskesi').click()
  await expect(page.getByRole('heading', { name: 'Toz maskesi (FFP2)', level: 1 })).toBeVisible()
})

// The figures need both answers. Each request fails in a run of its own, because half of the data
// could pass for a real result, such as nobody missing.
for (const path of ['tulan/employee/show-required', 'tulan/ppe-item/query'])
  test(`a failure of ${path} is told, and nobody counts as missing`, async ({ page, server }) => {
    // Set before the page opens, since the page asks at once. It holds for one request, so "Try
    // again" gets a real answer.
    server.control.addRule({ path, status: 500, times: 1 })
    await page.goto(`/main#/ppe-spec/${named(server, 'ppe-spec', 'Şok emicili lanyard')._id}`)
    await expect(page.getByText('Who is covered and who is missing could not be read.')).toBeVisible()
    await expect(tile(page, 'missing')).toBeHidden()
    await button(page, 'Try again').click()
    // The pattern wants a digit other than 0, so a figure that merely came back as zero doesn't
    // pass.
    await expect(tile(page, 'missing')).toHaveText(/[1-9]/)
  })

test('employees of one name are told apart before equipment is issued to them', async ({ page, server }) => {
  const { _id, ownerId } = named(server, 'ppe-spec', 'Baret')
  const [one, other] = server.store.all('employee').filter((all) => all.ownerId === ownerId && !all.archived)
  server.store.put('employee', { ...one!, name: 'Ada Bir', internalUniqueName: 'S-1' })
  server.store.put('employee', { ...other!, name: 'Ada Bir', internalUniqueName: 'S-2' })
  // With no issues left both employees lack the equipment, whatever the seed had given them, and
  // so both have to be offered.
  server.store.all('ppe-item').forEach((item) => server.store.remove('ppe-item', item._id))
  await page.goto(`/main#/ppe-spec/${_id}`)
  await button(page, 'Issue in bulk').click()
  for (const number of ['S-1', 'S-2'])
    await expect(page.getByRole('option', { name: /^Ada Bir/ }).filter({ hasText: number })).toBeVisible()
})

test('who may only read sees the issues and the risks, and is offered nothing to issue', async ({
  page,
  server,
}) => {
  // The role is replaced in the user and in the account before this user signs in, so that the new
  // session starts with the reduced rights.
  const user = server.store.get('user', userRef('safety')._id)!
  const account = { ...(user.account as object), roleRefs: [{ _id: 'LIMITED_USER' }] }
  server.store.put('user', { ...user, managingRoles: ['LIMITED_USER'], account })
  await signIn(page, 'safety')
  await page.goto(`/main#/ppe-spec/${named(server, 'ppe-spec', 'Şok emicili lanyard')._id}`)
  await expect(page.getByRole('region', { name: 'Risk management' })).toContainText('İskeleden düşme')
  await expect(button(page, 'Issue record')).toBeVisible()
  // The pattern is anchored at both ends. It finds "Issue", "Issue again" and "Issue in bulk" but
  // not "Issue record", which a reader keeps.
  await expect(page.getByRole('button', { name: /^Issue( again| in bulk)?$/ })).toHaveCount(0)
})

test('an older strategy is shown, survives a cancelled change, and can be dropped', async ({
  page,
  server,
}) => {
  // A function and not a value, because the record has to be read anew after each saving.
  const stored = () => named(server, 'ppe-spec', 'Kaynak maskesi')
  const { departmentIds } = stored().requirementStrategy as { departmentIds: string[] }
  await page.goto('/main#/list/ppe-specs')
  await expect(page.getByRole('row', { name: 'Kaynak maskesi' }).first()).toContainText(/Kaynak \(.+\)/)
  await page.getByRole('link', { name: 'Kaynak maskesi', exact: true }).click()
  const department = page.locator('.form-field', { hasText: 'Department covered' })
  await expect(department).toContainText('Kaynak')
  const covered = await tile(page, 'required').innerText()

  await button(page, 'Edit').click()
  // Another kind of strategy hides the department. Cancelling has to bring it back, although the
  // form had already let go of it on the screen.
  await page.getByRole('radio', { name: 'Employee groups' }).check()
  await expect(department).toBeHidden()
  await button(page, 'Cancel').click()
  await expect(department).toContainText('Kaynak')
  await button(page, 'Edit').click()
  // Saves without a change. A form that doesn't carry the older strategy along would lose it here,
  // and the number of employees required would change.
  await button(page, 'Save').click()
  await expect(tile(page, 'required')).toHaveText(covered)
  expect(stored().requirementStrategy).toMatchObject({ departmentIds, department: { name: 'Kaynak' } })

  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'Employees covered' }).check()
  // Checking does nothing to a switch that is on already, so the two steps end with it off in
  // either case. Having been turned off by hand, it removes the strategy.
  await page.getByRole('switch', { name: 'Employees covered' }).uncheck()
  await button(page, 'Save').click()
  await expect(tile(page, 'required')).not.toHaveText(covered)
  expect(stored().requirementStrategy).toBeUndefined()
})

test("a definition for a department that the user can't see is renamed, and keeps it", async ({
  page,
  server,
}) => {
  const spec = named(server, 'ppe-spec', 'Kaynak maskesi')
  // The id has the form of a real one but leads to no department that the form could show. Saving
  // a new name has to send it back untouched.
  const departmentIds = ['f'.repeat(24)]
  server.store.put('ppe-spec', {
    ...spec,
    requirementStrategy: { ...Object(spec.requirementStrategy), departmentIds },
  })
  await page.goto(`/main#/ppe-spec/${spec._id}`)
  await button(page, 'Edit').click()
  await expect(page.getByText("It is for a department that you can't see.")).toBeVisible()
  await page.getByRole('textbox', { name: 'Name of the equipment' }).fill('Kaynak siperi')
  await button(page, 'Save').click()
  // Edit returns when the saving is over. Without this wait the store might be read too early.
  await expect(button(page, 'Edit')).toBeVisible()
  expect(named(server, 'ppe-spec', 'Kaynak siperi').requirementStrategy).toMatchObject({ departmentIds })
})

test('a bulk issue leaves out what was issued on the same day, and the report keeps to the list', async ({
  page,
  server,
}) => {
  // A seeded issue supplies an employee together with the company and owner that the new issues
  // are expected to carry.
  const earlier = issuesOf(server, 'Dizlik')[0]!
  const { name } = earlier.employeeRef as Reference
  async function issue(...equipment: string[]): Promise<void> {
    await button(page, 'Issue in bulk').click()
    await choose(page, 'Employee', name!)
    for (const one of equipment) await choose(page, 'PPE definition', one)
    await button(page, 'Save').click()
  }
  const question = page.getByRole('dialog', { name: 'Already issued on this day' })
  await page.goto('/main#/list/ppe-items')
  const figure = page.locator('.list-page__figures strong').first()
  // Reading the text doesn't wait for the data, so a digit has to be there first. Otherwise the
  // count could be taken from an empty figure.
  await expect(figure).toHaveText(/\d/)
  const count = Number(await figure.innerText())
  await issue('Kaynak maskesi')
  await button(page, 'Close').last().click()
  await expect(figure).toHaveText(String(count + 1))

  await issue('Kaynak maskesi')
  await expect(question).toContainText(`Kaynak maskesi - ${name}`)
  // The only equipment entered was already issued on this day. Leaving it out leaves nothing, so
  // no request is sent.
  await question.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('There is nothing new to save.')).toBeVisible()
  await button(page, 'OK').click()
  // The dialog still holds the earlier equipment, so the question comes again. This time one new
  // issue remains after the duplicate is left out.
  await choose(page, 'PPE definition', 'Alev almaz tulum')
  await button(page, 'Save').click()
  await question.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Issues saved: 1')).toBeVisible()
  await button(page, 'Close').last().click()
  const sent = server.control.requests.filter(({ path }) => path.endsWith('bulk-insert'))
  // Lists are compared by length too. Three rounds of saving may have sent just two requests, each
  // with a single issue.
  expect(sent.map(({ body }) => body)).toMatchObject(
    ['Kaynak maskesi', 'Alev almaz tulum'].map((equipment) => [
      {
        personalProtectiveEquipmentSpecRef: { name: equipment, type: '.PersonalProtectiveEquipmentSpec' },
        companyRef: earlier.companyRef,
        ownerId: earlier.ownerId,
        documentSigned: false,
      },
    ]),
  )

  // The wait begins before the clicks, because a download that started earlier would be missed. It
  // is awaited further down.
  const saved = page.waitForEvent('download')
  await button(page, 'Export').click()
  await page.locator('.v-menu').getByText('Print the record').click()
  expect((await saved).suggestedFilename()).toMatch(/^PPE.issue.records.*\.pdf$/)
  const { body } = server.control.requests.findLast(({ path }) => path.endsWith('report/pdf'))!
  // The report is asked for with the dates of the list, and without a choice of definitions, as
  // the list has none.
  expect(JSON.stringify(body)).toContain('givenAtFrom')
  expect(JSON.stringify(body)).not.toContain('specIds')
})

test('one issue needs a definition or a name, and is refused twice on a day', async ({ page, server }) => {
  const employee = issuesOf(server, 'Dizlik')[0]!.employeeRef as Reference
  const date = page.getByRole('textbox', { name: 'Handed out on' })
  const refusal = page.getByText('The employee already got this equipment on this day.')
  // Days and months are equal in the dates entered, so 03/03/2020 means the same whichever is read
  // first. Leaving the field makes the form take the date.
  async function enter(day: string): Promise<void> {
    await choose(page, 'PPE definition', 'Kaynak maskesi')
    await date.fill(day)
    await date.blur()
  }
  await page.goto(`/main#/employee/${employee._id}/ppe-item-new`)
  await expect(button(page, 'Save')).toBeDisabled()
  await expect(date).not.toHaveValue('')
  await enter('03/03/2020')
  await expect(page.getByRole('textbox', { name: /^Name/ })).toBeHidden()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The issue has been recorded' })).toBeVisible()
  await expect(page.getByRole('region', { name: /^Documents/ })).toBeVisible()
  // The seed has no issue of this equipment, so the first one found is the one just recorded.
  const { _id } = issuesOf(server, 'Kaynak maskesi')[0]!
  expect(await textOfPdf(page, `ppe-item/ppe-item/${_id}/ppe-report/pdf`)).toContain('03.03.2020')

  await page.getByRole('link', { name: 'Issue more to this employee' }).click()
  await enter('03/03/2020')
  await expect(refusal).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()
  await date.fill('04/04/2020')
  await date.blur()
  await button(page, 'Save').click()
  await button(page, 'Edit').click()
  // Moves the date away and back to the day that the record already has. The record must not count
  // as a duplicate of itself, or it couldn't be saved.
  await date.fill('05/05/2020')
  await date.blur()
  await date.fill('04/04/2020')
  await date.blur()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()

  await page.goto(`/main#/ppe-item/${issuesOf(server, 'Dizlik')[0]!._id}`)
  await expect(page.getByText('No definition was chosen for this PPE issue.')).toBeVisible()
})

test('issues are imported by the numbers of their employees and definitions', async ({ page, server }) => {
  const { employeeRef, companyRef } = issuesOf(server, 'Dizlik')[0] as Record<string, Reference>
  const { uniqueName } = server.store.get('employee', employeeRef!._id)!
  const spec = named(server, 'ppe-spec', 'Kaynak maskesi')
  await page.goto(`/main#/company/${companyRef!._id}/ppe-item-import`)
  // The heading counts as row 1, so the unknown number PPE-0 stands in row 3, where the page then
  // offers a field to correct it.
  await chooseWorkbook(page, [
    [
      'Identity number of the employee',
      'Reference no. of the PPE definition',
      'Date of issue',
      'Record signed',
    ],
    [uniqueName, spec.uniqueName, '14.03.2025', 'Yes'],
    [uniqueName, 'PPE-0', '14.03.2025', 'No'],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('No PPE definition has the number “PPE-0”.')).toBeVisible()
  await page
    .getByRole('textbox', { name: 'Row 3' })
    .fill(String(named(server, 'ppe-spec', 'Baret').uniqueName))
  await page.keyboard.press('Enter')
  await button(page, 'Check again').click()
  await expect(page.getByRole('row', { name: 'Baret' })).toContainText(employeeRef!.name!)
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The PPE issues have been imported' })).toBeVisible()
  // The list has to hold exactly one issue, since the corrected row went to another definition.
  // "Yes" in the file has become true.
  expect(issuesOf(server, 'Kaynak maskesi')).toMatchObject([
    {
      employeeRef: { _id: employeeRef!._id },
      personalProtectiveEquipmentSpecRef: { _id: spec._id },
      documentSigned: true,
    },
  ])
})
