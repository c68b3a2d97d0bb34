/*
 * Drives the pages of custom employee groups, their triggers and a company's first-aid team in a
 * browser, against a demo server whose store the tests read and change directly. Records that a
 * page has to open with are put in the store before that page is visited. The tests then work by
 * role and accessible name, and check the outcome on the page, in the store or in the list of
 * requests the server has received. The small helpers at the top are shared, and one server rule
 * makes a single save fail.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store, StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import type { Employee } from '../../demo-server/seed/employees.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Matches the whole name, so that "Save" doesn't also find a longer name containing it. The scope
 * can be the page or one area of it, such as a dialog that has a button of the same name as the
 * page below.
 */
const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
/**
 * Returns the first record with exactly this name. The assertion only silences the compiler: a
 * name that isn't stored gives undefined and shows up where the result is used.
 */
const named = (store: Store, path: string, wanted: string) =>
  store.all(path).find(({ name }) => name === wanted)!
/**
 * Keeps the order of the references, so the comparisons made with it depend on order as well as on
 * content.
 */
const groupsOf = ({ requirementStrategy }: StoredRecord) =>
  (requirementStrategy as { dynamicGroupRefs: { name: string }[] }).dynamicGroupRefs.map(({ name }) => name)

/**
 * Fills the first field of the given area and clicks the first fitting option of its first list.
 * The option's name is matched as a part and without regard to case, so "Alkol" is enough for a
 * longer name. The area must be narrow enough for that field and that list to belong together.
 */
async function pick(within: Locator, name: string): Promise<void> {
  // A search input has the role searchbox, which a lookup by textbox doesn't find, so both are
  // accepted.
  await within.getByRole('textbox').or(within.getByRole('searchbox')).first().fill(name)
  await within.getByRole('listbox').first().getByRole('option', { name }).first().click()
}

test('a group by three criteria gets a policy and a trigger', async ({ page, server }) => {
  const { store } = server
  // The expected members are worked out from the store, so the total checked later follows the
  // seed data instead of a fixed number.
  const staff = store
    .all<Employee>('employee')
    .filter((one) => !one.archived && one.companyRef._id === companyId('shipyard'))
  // Repeats the criteria entered in the form below. The age limit is strict: 40 is out, 41 is in.
  // An absent age becomes NaN, and NaN > 40 is false, so such an employee isn't counted.
  const members = staff.filter(
    ({ occupation, age }) => /kaynak/i.test(String(occupation)) && Number(age) > 40,
  )
  await signIn(page, 'admin')
  await page.goto('/main#/list/custom-employee-groups')
  await expect(
    page.getByRole('row', { name: 'Kadın çalışanlar' }).getByRole('cell', { name: /^[\d,]+$/ }),
  ).toBeVisible()
  await button(page, 'New group').click()

  const name = page.getByRole('textbox', { name: 'Group name' })
  await name.fill('Kıdemli kaynakçılar')
  // A name without any criterion is not enough to save.
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByRole('switch', { name: 'Scope' }).check()
  await pick(section(page, 'Companies'), 'Mavikum')
  await page.getByRole('radio', { name: 'Contains' }).check()
  // What is typed counts without a click on "Add".
  await page.getByRole('textbox', { name: "Part of an occupation's name" }).fill('kaynak')
  await page.getByRole('switch', { name: 'By age' }).check()
  await page.getByLabel('Older than', { exact: true }).fill('40')
  await page.getByRole('switch', { name: 'Age limits' }).check()
  await name.fill('KADIN ÇALIŞANLAR')
  await expect(page.getByText('Another group already has this name')).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()
  await name.fill('Kıdemli kaynakçılar')
  await page.getByRole('combobox', { name: 'Triggers' }).fill('revir')
  await page.getByRole('option', { name: 'Revire bildirim' }).click()
  await button(page, 'Save').click()

  await expect(page.getByRole('heading', { name: 'Kıdemli kaynakçılar', level: 1 })).toBeVisible()
  await expect(page).toHaveURL(/#\/custom-employee-group\//)
  // The count is part of the region's name, so this line checks the number of triggers together
  // with the link.
  await expect(section(page, 'Triggers (1)').getByRole('link', { name: 'Revire bildirim' })).toBeVisible()
  await expect(section(page, 'Who belongs to it')).toContainText('one is enough')
  await button(page, 'Show members').click()
  const dialog = page.getByRole('dialog')
  // Guards the next check: with no members the expected total would be 0, which says little about
  // whether the criteria work.
  expect(members).not.toEqual([])
  await expect(dialog.getByText(`Total: ${members.length}`)).toBeVisible()
  // Several buttons in the dialog may be called Close, and a click on a locator with more than one
  // match fails, so one is singled out.
  await button(dialog, 'Close').last().click()

  // What was chosen and then cancelled is not sent with the next update.
  for (const [policy, end] of [
    ['Alkol', 'Cancel'],
    ['İş sağlığı', 'Update'],
  ] as const) {
    await button(page, 'Relate').click()
    const policies = dialog.getByRole('radio', { name: /polic/i })
    // The first round selects policies as the kind to relate. The second only checks that this
    // choice is still there, so the order of the rounds matters.
    if (end === 'Cancel') await policies.check()
    else await expect(policies).toBeChecked()
    await pick(dialog, policy)
    // Changes the policy in the store while the dialog is open. The update that follows must add
    // the group without writing back the older description, which is why the new one is looked for
    // after the loop.
    const [chosen] = store.all('workplace-policy').filter(({ name }) => String(name).startsWith(policy))
    store.put('workplace-policy', { ...chosen!, description: 'By a colleague' })
    await button(dialog, end).click()
    await expect(dialog).toBeHidden()
  }
  const policies = section(page, /policies \(1\)/i)
  await expect(policies.getByRole('link', { name: 'İş sağlığı' })).toBeVisible()
  await expect(policies).toContainText('By a colleague')

  await button(page, 'Edit').click()
  await page.getByRole('button', { name: /Remove .*Revire bildirim/ }).click()
  // Opens a dialog for a new trigger above the group's form. The dialog has its own Save, and the
  // form is saved separately once it has closed.
  await button(page, 'Click here').click()
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Kaynak dumanı bilgilendirmesi')
  await dialog.getByRole('radio', { name: 'E-mail to the employee' }).check()
  await dialog.getByRole('radio', { name: 'Joining the group' }).check()
  await button(dialog, 'Save').click()
  await expect(dialog).toBeHidden()
  // Makes one PUT of a trigger fail. The first Save therefore ends in "Try again", and the second
  // goes through because the rule is used up by then.
  server.control.addRule({ path: 'tulan/triggered-event-definition', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  await button(page, 'Save').click()
  // Still one trigger: the new one has taken the place of the one removed, and the repeated save
  // has not listed it twice.
  await expect(section(page, 'Triggers (1)').getByRole('link', { name: 'Kaynak dumanı' })).toBeVisible()
  // Removing the trigger from this group must leave the trigger itself and its link to the other
  // group alone.
  expect(groupsOf(named(store, 'triggered-event-definition', 'Revire bildirim'))).toEqual(['50 yaş üstü'])
})

test('a group is picked by hand; cancel restores it, and deleting asks first', async ({ page, server }) => {
  const { store } = server
  const group = named(store, 'custom-employee-group', 'Yüksekte çalışanlar')
  // An employee with the same owner as the group, and not archived, so that the form can be
  // expected to offer them.
  const employee = store
    .all<Employee>('employee')
    .find((one) => !one.archived && one.ownerId === group.ownerId)!
  await signIn(page, 'admin')
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  await expect(section(page, /last three months/).getByText('Leaving the group')).toBeVisible()

  await button(page, 'Edit').click()
  await page.getByRole('radio', { name: 'Female' }).check()
  await page.getByRole('switch', { name: 'By skill' }).uncheck()
  // Drops two kinds of change at once, a criterion added and one switched off. Afterwards the
  // skill must be back and "Female" must be gone.
  await button(page, 'Cancel').click()
  await expect(section(page, 'Who belongs to it')).toContainText('Yüksekte çalışma')
  await expect(section(page, 'Who belongs to it')).not.toContainText('Female')

  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'Pick employees by hand' }).check()
  // The switch alone is an incomplete criterion: Save stays disabled until somebody is chosen, and
  // the section says so.
  await expect(button(page, 'Save')).toBeDisabled()
  await expect(section(page, 'Other criteria')).toContainText('choose at least one employee')
  // Searches by the unique name, since two employees may share an ordinary one.
  await pick(section(page, 'Other criteria'), String(employee.internalUniqueName))
  await button(page, 'Save').click()
  await expect(section(page, 'Who belongs to it').getByRole('link', { name: employee.name })).toBeVisible()
  await expect(section(page, 'Who belongs to it')).not.toContainText('Skills')
  await button(page, 'Show members').click()
  // A locator is looked up anew at each use, so this one serves the list of members as well as the
  // question asked before deleting, whichever of the two roles they have.
  const dialog = page.getByRole('dialog').or(page.getByRole('alertdialog'))
  // Without exact, "Total: 1" would also accept "Total: 10" or "Total: 12".
  await expect(dialog.getByText('Total: 1', { exact: true })).toBeVisible()
  await dialog.getByRole('link', { name: employee.name }).click()
  await expect(page.getByRole('heading', { name: employee.name, level: 1 })).toBeVisible()
  // Following a link inside the dialog has to close it, or it would lie over the employee's page.
  await expect(dialog).toBeHidden()
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  await expect(page.getByRole('heading', { name: 'Yüksekte çalışanlar', level: 1 })).toBeVisible()

  await button(page, 'Delete').click()
  await dialog.getByRole('button', { name: /Cancel|No/ }).click()
  await expect(dialog).toBeHidden()
  // Refusing the question must leave the record in the store; only the second round, which agrees,
  // may delete it.
  expect(store.get('custom-employee-group', group._id)).toBeDefined()
  await button(page, 'Delete').click()
  await dialog.getByRole('button', { name: /Delete|Yes|OK/ }).click()
  await expect(page).toHaveURL(/custom-employee-groups/)
  // Waits for another group first. In a list that is still loading the deleted group would be
  // hidden too, and the next check would pass too early.
  await expect(page.getByRole('link', { name: 'Kadın çalışanlar' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Yüksekte çalışanlar' })).toBeHidden()
})

test('a group made from a template lists what applies to it, but cannot be edited', async ({
  page,
  server,
}) => {
  const { store } = server
  const group = named(store, 'custom-employee-group', 'Kadın çalışanlar')
  // Spreads the stored group and adds only the template reference, so that everything else about
  // it stays as seeded.
  store.put('custom-employee-group', { ...group, fromTemplateRef: { _id: 'WOMEN' } })
  // Takes a training of the same owner and points its requirement at this group alone, which gives
  // the page something to list as applying to the group.
  const training = store.all('custom-training-spec').find(({ ownerId }) => ownerId === group.ownerId)!
  store.put('custom-training-spec', {
    ...training,
    requirementStrategy: { dynamicGroupRefs: [{ _id: group._id }] },
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  await expect(section(page, 'Training templates (1)')).toContainText(String(training.name))
  await expect(page.getByText('Made from a ready-made group')).toBeVisible()
  // Delete is awaited before Edit is checked: once one action is drawn, the absence of the other
  // means that it isn't offered.
  await expect(button(page, 'Delete')).toBeVisible()
  await expect(button(page, 'Edit')).toBeHidden()
})

test('a trigger needs a type, a transition and a group, which can be made on the spot', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/triggered-event-definitions')
  await button(page, 'New trigger').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Ayrılanları bildir')
  await button(page, 'Save').click()
  // Only the name was filled in, so the type, the transition and the group are each marked, which
  // makes three fields with an error.
  await expect(page.locator('.form-field:has(.v-input--error)')).toHaveCount(3)

  await page.getByRole('radio', { name: 'E-mail to given addresses' }).check()
  await page.getByRole('textbox', { name: 'Recipients' }).fill('ik@example.com')
  await page.getByRole('radio', { name: 'Leaving the group' }).check()
  await button(page, 'Create new').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Group name' }).fill('Herkes')
  await dialog.getByRole('radio', { name: 'All', exact: true }).check()
  await button(dialog, 'Save').click()
  // The dialog must be gone before the next Save, since both forms have a button of that name.
  await expect(dialog).toBeHidden()
  await button(page, 'Save').click()
  await expect(page.getByText('The trigger has been created')).toBeVisible()
  const stored = named(server.store, 'triggered-event-definition', 'Ayrılanları bildir')
  // Shows how the choices are stored: "Leaving the group" becomes REMOVE, and given addresses as
  // recipients decide the class of the record.
  expect(stored).toMatchObject({
    _class: expect.stringContaining('SpecifiedParties'),
    transitionType: 'REMOVE',
  })
  expect(groupsOf(stored)).toEqual(['Herkes'])

  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'E-mail subject' }).fill('Ayrılan var')
  await button(page, 'Save').click()
  await expect(page.getByText('The trigger has been saved')).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'E-mail subject' })).toBeEditable()
})

test('a physician keeps the equipment of a group without asking for it', async ({ page, server }) => {
  const { store } = server
  const group = named(store, 'custom-employee-group', 'Kadın çalışanlar')
  const machineryIds = [store.all('machinery')[0]!._id]
  // Replaces the whole query, so the machine is the group's only criterion when the physician
  // opens it.
  store.put('custom-employee-group', { ...group, query: { machineryIds } })
  await signIn(page, 'doctor')
  await page.goto(`/main#/custom-employee-group/${group._id}`)
  // The page counts the criterion it can't name instead of leaving it out, so the physician knows
  // that it exists.
  await expect(section(page, 'Who belongs to it')).toContainText('1 that you cannot see')
  await button(page, 'Edit').click()
  await page.getByRole('switch', { name: 'By department' }).check()
  await section(page, 'Place of work')
    .getByRole('option', { name: /Bakım.*Yıldırak/ })
    .first()
    .click()
  await button(page, 'Save').click()
  await expect(section(page, 'Who belongs to it')).toContainText('Bakım')
  // Looks at the machine ids alone and ignores the department just added. A save that sent only
  // the visible criteria would lose them and fail here.
  expect(store.get('custom-employee-group', group._id)).toMatchObject({ query: { machineryIds } })
  // The ids have to be carried along as they are: not one request for machinery may have been made
  // during the whole test.
  expect(server.control.requests.filter(({ path }) => path.startsWith('tulan/machinery/'))).toEqual([])
})

test('the list narrows to the groups that concern a company', async ({ page, server }) => {
  const group = named(server.store, 'custom-employee-group', 'Kadın çalışanlar')
  server.store.put('custom-employee-group', { ...group, query: { companyIds: [companyId('metal')] } })
  await signIn(page, 'admin')
  await page.goto('/main#/list/custom-employee-groups')
  await expect(page.getByRole('link', { name: 'Kadın çalışanlar' })).toBeVisible()
  await button(page, 'Add filter').click()
  await page.getByRole('combobox', { name: 'Company' }).fill('Mavikum')
  await page.getByRole('option', { name: 'Mavikum' }).click()
  // The group now concerns the metal company only, so filtering by the shipyard must hide it.
  await expect(page.getByRole('link', { name: 'Kadın çalışanlar' })).toBeHidden()
  // Another group must remain, which tells a narrowed list from an empty one.
  await expect(page.getByRole('link', { name: '50 yaş üstü' })).toBeVisible()
})

test("somebody joins a company's first-aid team and leaves it again", async ({ page, server }) => {
  const shipyard = companyId('shipyard')
  const employee = server.store
    .all<Employee>('employee')
    .findLast((one) => !one.archived && one.companyRef._id === shipyard)!
  const path = 'predefined-employee-group-membership'
  // Takes the single companyRef out of a seeded first-aid membership. It goes back inside a list
  // with a second company, so that one seat serves two companies.
  const { companyRef, ...seat } = server.store
    .all<Employee>(path)
    .find((one) => one.groupId === 'IY' && one.companyRef._id === shipyard)!
  const metal = { type: 'COMPANY', _id: companyId('metal'), name: 'Yıldırak' }
  server.store.put(path, { ...seat, companyRefs: [companyRef, metal] })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${shipyard}/stdgroup`)
  const team = section(page, 'First-aid team')
  await button(team, 'Add member').click()
  const dialog = page.getByRole('dialog').or(page.getByRole('alertdialog'))
  await dialog.getByRole('combobox', { name: 'Member' }).fill(employee.name)
  // The name was typed, but the option is chosen by unique name, which tells namesakes apart.
  await page.getByRole('option', { name: String(employee.internalUniqueName) }).click()
  await button(dialog, 'Add').click()
  // The seeded seat and the new one make two; after the removal the seeded one is left.
  await expect(team.getByRole('listitem')).toHaveCount(2)
  await button(team, `Remove ${employee.name}`).click()
  await button(dialog, 'Remove').click()
  await expect(team.getByRole('listitem')).toHaveCount(1)

  // Whoever serves another company too stays in the team there.
  await team.getByRole('button', { name: /^Remove/ }).click()
  await button(dialog, 'Remove').click()
  await expect(team.getByRole('listitem')).toHaveCount(0)
  // The record is kept and only loses this company: its list goes from [shipyard, metal] to
  // [metal], while the team shown here goes from one member to none.
  expect(server.store.get(path, seat._id)).toMatchObject({ companyRefs: [metal] })
})
