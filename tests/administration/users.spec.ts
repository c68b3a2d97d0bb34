/*
 * Drives user administration in a browser against the demo server, from creating, importing and
 * editing users to deactivating them and delegating rights. Every test signs in, opens a page by
 * its hash route and acts through the locator helpers at the top. Results are checked on the page
 * and in the server's own state: the store, the outbox of mails and the log of requests. Rules
 * added to server.control make chosen requests fail, stall or lose their answer, so they have to
 * stand before the action that sends the request, just as a waitForResponse has to start before
 * it.
 */
import type { Locator, Page } from '@playwright/test'
import writeSheet from 'write-excel-file/universal'
import type { User } from '../../demo-server/context.ts'
import { sampleEmail, sampleUserId } from '../../demo-server/seed/accounts.ts'
import { plantId, providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Without exact, Playwright matches a name as a case-insensitive substring: 'Hand over' would also
 * find 'Hand over tasks', and 'Activate' would find 'Deactivate user'.
 */
const button = (page: Page | Locator, name: string) => page.getByRole('button', { name, exact: true })
const press = (page: Page, name: string) => button(page, name).click()
/**
 * This match is not exact, so 'Name' would also find 'Surname'; callers pass /^Name/ for the first
 * name.
 */
const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name })
/**
 * A role is looked up inside one list, because a click moves it between 'Available roles' and "The
 * user's roles".
 */
const role = (page: Page, list: string, name: string) =>
  page.getByRole('listbox', { name: list }).getByRole('option', { name, exact: true })

/**
 * Typing narrows the options and the first match is taken, so a name that fits several options
 * picks the topmost. As fill replaces the earlier text, a second call changes the choice.
 */
async function choose(page: Page, label: string, name: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).fill(name)
  await page.getByRole('option', { name }).first().click()
}

test('a new user signs in with the mailed password and has the rights of the role', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/users')
  await press(page, 'New user')
  await field(page, /^Name/).fill('Deniz')
  await field(page, 'Surname').fill('Erkoç')
  await field(page, 'E-mail').fill(sampleEmail('doctor'))
  // The text fields are filled by now; what Save still waits for is a role.
  await expect(button(page, 'Save')).toBeDisabled()
  await role(page, 'Available roles', 'Safety specialist').click()
  await press(page, 'Save')
  await expect(page.getByText('Another account already uses this e-mail address.')).toBeVisible()
  // The doctor's address is refused before anything is stored: no PUT may have gone out up to
  // here.
  expect(server.control.requests.filter(({ method }) => method === 'PUT')).toEqual([])

  await field(page, 'E-mail').fill(sampleEmail('deniz'))
  // The user is found, though the answer is lost.
  server.control.addRule({ path: 'tulan/user', method: 'PUT', vanish: true, done: true, times: 1 })
  await press(page, 'Save')
  await expect(page.getByRole('heading', { name: 'Deniz Erkoç', level: 1 })).toBeVisible()

  // A goto that changes only the hash does not reload the document, so the blank page makes sure
  // the admin's running app is gone before the next session starts.
  await page.goto('about:blank')
  // The mail must have gone out although the page never got its answer; if there is none for this
  // address, reading the secret throws and the test fails.
  await signIn(page, 'deniz', server.outbox.find(({ to }) => to === sampleEmail('deniz'))!.secret)
  // page.request shares the cookies of the page, so this describes the user who has just signed
  // in.
  const { permissionsMap } = await (await page.request.post('/rest/account', { data: {} })).json()
  expect(permissionsMap).toMatchObject({ INCIDENT_LIST: true, USER_LIST: false, PRESCRIPTION_LIST: false })
  await page.goto(`/main#/user/${sampleUserId('safety')}`)
  // Waits until the record is shown. The check for zero buttons below would pass at once on a page
  // that is still empty.
  await expect(page.getByText(sampleEmail('safety'))).toBeVisible()
  // A new user works in the tenant's language.
  await expect(button(page, 'Düzenle').or(button(page, 'Kullanıcıyı devre dışı bırak'))).toHaveCount(0)
  await expect(page.getByText('İSG Çalışanları')).toBeVisible()
  await expect(page.locator('a[href="#/users"]')).toHaveCount(0)
})

test('an employee is linked to one user only, and gives a new one their name', async ({ page, server }) => {
  const other = server.store
    .all('employee')
    .find(({ name, archived }) => name !== 'Burak Sezgin' && !archived)!
  await signIn(page, 'admin')
  await page.goto('/main#/user-detail')
  await page.getByLabel('This user is also an employee').check()
  await choose(page, 'Linked employee', 'Burak Sezgin')
  await page
    .getByRole('dialog')
    .filter({ hasText: 'has a user already' })
    .getByRole('button', { name: 'Cancel' })
    .click()
  // Cancelling takes back the choice, and nothing of the refused employee may reach the name
  // fields.
  await expect(page.getByRole('combobox', { name: 'Linked employee' })).toHaveValue('')
  await expect(field(page, /^Name/)).toHaveValue('')
  await choose(page, 'Linked employee', String(other.name))
  // The surname from the store also shows that the option picked by choose was the employee meant.
  await expect(field(page, 'Surname')).toHaveValue(String(other.surname))

  // What the wrong choice has filled in goes with it.
  const digits = async () => (await field(page, 'Mobile phone').inputValue()).replace(/\D/g, '')
  // The field may format the number, so digits drops everything but 0 to 9 and toContain allows a
  // prefix: '+90 532 555' would read as '90532555'. It reads the field once, hence the poll.
  await expect.poll(digits).toContain(String(other.cellPhone))
  // Needs a phone number that differs from the first one, or the check below could pass on the
  // number left over from the wrong choice.
  const right = server.store
    .all('employee')
    .find(({ cellPhone, archived }) => cellPhone && cellPhone !== other.cellPhone && !archived)!
  await choose(page, 'Linked employee', String(right.name))
  await expect(field(page, 'Surname')).toHaveValue(String(right.surname))
  await expect.poll(digits).toContain(String(right.cellPhone))
  await page.getByLabel('This user is also an employee').uncheck()
  await expect(field(page, 'Surname')).toHaveValue('')
  // One read without a poll will do here, because the line above has already waited for the form
  // to be cleared.
  expect(await digits()).toBe('')

  // What stood there before comes back.
  await page.goto(`/main#/user-detail/${sampleUserId('nurse')}`)
  // The form opened before has been changed, so the app asks before it shows the next record.
  await press(page, 'Leave without saving')
  const surname = String(server.store.get<User>('user', sampleUserId('nurse'))!.account.surname)
  await expect(field(page, 'Surname')).toHaveValue(surname)
  await page.getByLabel('This user is also an employee').check()
  await choose(page, 'Linked employee', String(other.name))
  await expect(field(page, 'Surname')).toHaveValue(String(other.surname))
  await page.getByLabel('This user is also an employee').uncheck()
  // For a stored user, unchecking brings back the stored surname, whereas the new user above ended
  // with an empty field.
  await expect(field(page, 'Surname')).toHaveValue(surname)

  // Also when the save comes before the answer.
  await page.getByLabel('This user is also an employee').check()
  // Holds the query back for 1.5 seconds, so that Save is pressed while its answer is still under
  // way. The rule has no times and stays in force for the rest of the test.
  server.control.addRule({ path: 'tulan/user/query', delay: 1500 })
  await choose(page, 'Linked employee', 'Burak Sezgin')
  await press(page, 'Save')
  await expect(page.getByRole('dialog').filter({ hasText: 'has a user already' })).toBeVisible()
  // The early save must not have stored the link: the dialog has come up and the nurse still has
  // no employee.
  expect(server.store.get('user', sampleUserId('nurse'))).not.toHaveProperty('employeeRef._id')
})

test('assignments go once their user is stored without the role', async ({ page, server }) => {
  const id = sampleUserId('safety')
  const stored = () => server.store.get<User>('user', id)!
  await signIn(page, 'admin')
  await page.goto(`/main#/user-detail/${id}`)
  await page.getByRole('radio', { name: 'DEUTSCH' }).check()
  // The language is stored by the radio button itself, without Save. The last part of the test
  // relies on this value.
  await expect.poll(() => stored().languageId).toBe('de')
  // The next role moves up under the second click.
  await role(page, 'Available roles', 'OHS technician').dblclick()
  // Clicking a role in the user's own list takes it away. The stored roles checked below then hold
  // TECHNICIAN and no further role, so the double click must have added just one.
  await role(page, "The user's roles", 'Safety specialist').click()

  const assignments = async () => (await page.request.get(`/rest/tulan/job/of-user/${id}`)).json()
  const before = await assignments()
  // Each of the three requests of a save fails once. The first Save fails on the question which
  // assignments are affected, the first Approve on storing the user, and the second Approve on
  // removing the assignments. 'Try again' then goes through.
  server.control.addRule({ path: 'tulan/user/*/job-assignments-for-roles', status: 500, times: 1 })
  server.control.addRule({ path: 'tulan/user/*', method: 'PUT', status: 500, times: 1 })
  server.control.addRule({ path: 'tulan/user/*/remove-job-assignments-for-roles', status: 500, times: 1 })
  // The wait starts before the click, since a response that arrives earlier would be missed.
  const failed = page.waitForResponse(/job-assignments-for-roles/)
  await press(page, 'Save')
  await failed
  await press(page, 'Save')
  // [^]* also spans line breaks, and the \S at the end demands that some text follows the dash
  // after the company.
  await expect(page.getByRole('dialog')).toContainText(/\(Safety specialist\)[^]*Mavikum Tersanecilik.* - \S/)
  const refused = page.waitForResponse((response) => response.request().method() === 'PUT')
  await press(page, 'Approve')
  await refused
  await press(page, 'Save')
  await expect(page.getByRole('dialog')).toBeVisible()
  // The user could not be stored, so the role is still there and the assignments must be too.
  // Removing them first would leave a specialist without jobs.
  expect(stored().managingRoles).toContain('SAFETY_SPECIALIST')
  expect(await assignments()).toEqual(before)

  await press(page, 'Approve')
  await expect(page.getByRole('alert').filter({ hasText: 'Assignments' })).toBeVisible()
  // Now the user is stored without the role but the removal has failed, so the assignments are
  // still complete until it is tried again.
  expect(stored().managingRoles).toEqual(['DEFAULT_USER_MANAGED_MANENT', 'TECHNICIAN'])
  expect(await assignments()).toEqual(before)
  await press(page, 'Try again')
  await expect(page).toHaveURL(new RegExp(`#/user/${id}$`))
  // Saving the form must not bring back the language that was loaded before the radio button
  // changed it.
  expect(stored().languageId).toBe('de')
  expect(await assignments()).toEqual([])
})

test('a user hands over, is deactivated and comes back', async ({ page, server }) => {
  const id = sampleUserId('safety')
  // Reads the store afresh on each call and searches the references as text, so the id is found
  // wherever it stands in them.
  const openTasks = () =>
    server.store
      .all('simple-task')
      .filter((task) => task.state === 'Open' && JSON.stringify(task.assigneeRefs).includes(id))
  await signIn(page, 'admin')
  await page.goto(`/main#/user/${id}`)
  // Only a count that does not start with 0 matches: 'Assignments 12' does, 'Assignments 0' does
  // not. Without any assignments the handover would prove nothing.
  await expect(page.getByRole('link', { name: /Assignments\D*[1-9]/ })).toBeVisible()
  await press(page, 'Deactivate user')
  const question = page.getByRole('dialog').filter({ hasText: 'Deactivate this user?' })
  await question.getByRole('button', { name: 'Hand over tasks' }).click()
  await choose(page, 'User who takes over', 'Sophie Hartmann')

  server.control.addRule({ path: 'tulan/user/*/reassign-tasks/*', status: 500, times: 1 })
  const failed = page.waitForResponse(/reassign-tasks/)
  await press(page, 'Preview')
  await failed
  // The failed preview must leave the dialog usable, so the same button is pressed again without
  // choosing anew.
  await press(page, 'Preview')
  // A physician can't take over the jobs of a safety specialist.
  await expect(page.getByText("The marked records can't be handed over")).toBeVisible()
  await choose(page, 'User who takes over', 'Nehir Tuncer')
  await expect(page.getByText("The marked records can't be handed over")).toBeHidden()
  // The preview has moved nothing yet. This also keeps the empty list after the handover from
  // passing merely because there were no tasks.
  expect(openTasks()).not.toEqual([])
  await press(page, 'Hand over')
  await expect(page).toHaveURL(/#\/users$/)
  expect(openTasks()).toEqual([])
  // Seeing the new owner in the list shows that it has loaded; only then does the missing link to
  // the deactivated user mean anything.
  await expect(page.getByRole('link', { name: 'Nehir Tuncer' })).toBeVisible()
  await expect(page.getByRole('table').getByRole('link', { name: 'Emre Taşdelen' })).toBeHidden()
  // The steps after this go on in the admin's page, so the refused sign-in must leave it as it is.
  await expect(signIn(page, 'safety')).rejects.toThrow('DEACTIVE_USER')

  await press(page, 'Show archived users')
  await page.getByRole('table').getByRole('link', { name: 'Emre Taşdelen' }).click()
  await press(page, 'Activate')
  await expect(page.getByRole('table').getByRole('link', { name: 'Emre Taşdelen' })).toBeVisible()
  // Needs no expect: signIn rejects when the server refuses the user, as it did above.
  await signIn(page, 'safety')
})

test('a handover after a cancelled deactivation leaves the user active, and the page up to date', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/user/${sampleUserId('safety')}`)
  await expect(page.getByRole('link', { name: /Assignments\D*[1-9]/ })).toBeVisible()
  await press(page, 'Deactivate user')
  await press(page, 'Cancel')
  // The cancelled dialog has to be gone first, or the next steps could act on it instead of the
  // one for the handover.
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The menu and the page both have it.
  await page.getByText('Hand over tasks').first().click()
  await choose(page, 'User who takes over', 'Nehir Tuncer')
  await press(page, 'Preview')
  await press(page, 'Hand over')
  // The count has to fall to 0 without a reload; \D* stops at the first digit, so 'Assignments 10'
  // would not match.
  await expect(page.getByRole('link', { name: /Assignments\D*0/ })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The handover must not carry out the deactivation that was cancelled before, so no DELETE may
  // have been sent.
  expect(server.control.requests.filter(({ method }) => method === 'DELETE')).toEqual([])
})

test('a restricted user becomes a standard one, in a second tenant as their unit', async ({
  page,
  server,
}) => {
  const { store } = server
  const id = sampleUserId('restricted')
  const link = page.getByRole('link', { name: store.get<User>('user', id)!.name, exact: true })
  // Changed before the admin signs in, so the pages get the plant with its group from the start.
  // The spread keeps its other fields.
  store.put('managing-entity', { ...store.get('managing-entity', plantId)!, groupId: 'Marmara' })
  await signIn(page, 'admin')
  await page.goto('/main#/users')
  // Waits for another user first, because toBeHidden would also pass on a list that has not
  // loaded.
  await expect(page.getByRole('link', { name: 'Levent Kırca' })).toBeVisible()
  await expect(link).toBeHidden()
  // The restricted user is missing from the list at first and has to be there after switching to
  // the archived users and back.
  await press(page, 'Show archived users')
  await press(page, 'Show active users')
  await link.click()
  await press(page, 'Edit')
  await expect(page.getByText('This is a restricted user')).toBeVisible()
  await expect(page.getByRole('listbox', { name: 'Available roles' })).toBeHidden()
  await page.getByRole('button', { name: /click here/i }).click()
  await expect(button(page, 'Save')).toBeDisabled()
  await role(page, 'Available roles', 'OHS technician').click()
  await choose(page, 'Organisation', 'Brackwater Castings')
  // Closes options that are still open: both lists offer 'Brackwater Castings', and choose clicks
  // the first match on the page.
  await page.keyboard.press('Escape')
  await choose(page, 'Unit', 'Brackwater Castings')

  server.control.addRule({ path: `tulan/user/${id}`, method: 'PUT', status: 500, times: 1 })
  const failed = page.waitForResponse((answer) => answer.status() === 500)
  await press(page, 'Save')
  await failed
  // Saves again after the failure, this time by keyboard, with the form as it was left.
  await button(page, 'Save').press('Enter')
  await expect(page).toHaveURL(new RegExp(`#/user/${id}$`))
  // Arrays in toMatchObject must agree in length and order, so the failed attempt may not have
  // added a role or an owner twice.
  expect(store.get('user', id)).toMatchObject({
    _class: '.ManagingUser',
    managingRoles: ['DEFAULT_USER_MANAGED_MANENT', 'TECHNICIAN'],
    ownerIds: [plantId, providerId],
  })
})

test("one's own language changes the page, and only once the server has it", async ({ page, server }) => {
  const questions: string[] = []
  // Records every browser dialog and accepts it. Once a listener is set, Playwright no longer
  // closes dialogs itself, and an unanswered one would block the page.
  page.on('dialog', (dialog) => void (questions.push(dialog.type()), dialog.accept()))
  await signIn(page, 'doctor')
  await page.goto(`/main#/user-detail/${sampleUserId('doctor')}`)
  server.control.addRule({ path: 'tulan/user/*/update-language', status: 500, times: 1 })
  const failed = page.waitForResponse(/update-language/)
  // Uses click, not check: check throws if the button is not checked afterwards, and here the
  // failed update sets it back to ENGLISH.
  await page.getByRole('radio', { name: 'TÜRKÇE' }).click()
  await failed
  await expect(page.getByRole('radio', { name: 'ENGLISH' })).toBeChecked()
  await page.getByRole('radio', { name: 'TÜRKÇE' }).click()
  await expect(page.getByRole('heading', { name: 'Kullanıcı bilgileri' })).toBeVisible()
  // Nothing was unsaved, so changing the language must not have raised any question.
  expect(questions).toEqual([])
})

test('a save after a declined reload keeps the new language', async ({ page, server }) => {
  const id = sampleUserId('doctor')
  await signIn(page, 'doctor')
  await page.goto(`/main#/user-detail/${id}`)
  // Leaves something unsaved, so that the browser asks before the reload which the change of
  // language brings.
  await field(page, 'Diploma number').fill('D-1907')
  // Dismissing the question keeps the page open with the typed number in it. The listener has to
  // stand before the click.
  const asked = page.waitForEvent('dialog').then((dialog) => dialog.dismiss())
  await page.getByRole('radio', { name: 'TÜRKÇE' }).click()
  await asked
  // The page was not reloaded, so the button is accepted in either language.
  await page.getByRole('button', { name: /^(Save|Kaydet)$/ }).click()
  // The save must carry both the typed number and the new language, not the language the page was
  // opened with.
  await expect
    .poll(() => server.store.get('user', id))
    .toMatchObject({ languageId: 'tr', properties: { diplomaNo: 'D-1907' } })
})

test('a stored e-prescription password is neither shown, kept on the device nor lost', async ({
  page,
  server,
}) => {
  const id = sampleUserId('doctor')
  const password = page.getByLabel('E-prescription password')
  await signIn(page, 'doctor')
  await page.goto(`/main#/user-detail/${id}`)
  const saves = () =>
    server.control.requests.filter(({ method, path }) => method === 'PUT' && path === 'tulan/user/self')
  await password.fill('gizli-4')
  // The delay leaves time to type into the field while the first save is under way.
  server.control.addRule({ path: 'tulan/user/self', method: 'PUT', delay: 1500, times: 1 })
  // waitForRequest settles as soon as the request is sent, not when it is answered, so the next
  // fill falls into the middle of the save.
  const [save] = await Promise.all([
    page.waitForRequest((request) => request.method() === 'PUT'),
    password.press('Control+Enter'),
  ])
  // Whoever types on during the save has not saved that yet.
  await password.fill('gizli-42')
  await save.response()
  // The answer to the save of 'gizli-4' must not overwrite or clear what was typed since.
  await expect(password).toHaveValue('gizli-42')
  await press(page, 'Save')
  await press(page, 'Edit')
  await expect(password).toHaveValue('')
  await field(page, 'Diploma number').fill('D-1907')
  await press(page, 'Save')
  await expect(button(page, 'Edit')).toBeVisible()
  // In this last save only the diploma number was typed and the password field was empty, yet the
  // stored password has to go along unchanged.
  expect(saves().at(-1)!.body).toMatchObject({
    properties: { medulaPassword: 'gizli-42', diplomaNo: 'D-1907' },
  })
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain('gizli-42')
})

test('what stands beside the record of a profile is not left unsaved without a question', async ({
  page,
}) => {
  await signIn(page, 'doctor')
  await page.goto(`/main#/user-detail/${sampleUserId('doctor')}`)
  const question = page.getByRole('dialog', { name: 'Please confirm' })
  const reminders = page.getByLabel('Weekly and monthly reminder e-mails')
  const password = page.getByLabel('E-prescription password')
  // Each change alone must raise the question. They are functions so that each runs in its own
  // round, on a freshly opened form.
  for (const change of [() => reminders.click(), () => password.fill('gizli-42')]) {
    await change()
    await page.getByRole('link', { name: 'Cockpit' }).first().click()
    // Both the dialog and the form have a Cancel. This one stays on the page; the next one drops
    // the change, which the empty password field confirms after reopening.
    await button(question, 'Cancel').click()
    await press(page, 'Cancel')
    await press(page, 'Edit')
    await expect(password).toHaveValue('')
  }
  await reminders.click()
  await password.fill('gizli-42')
  await press(page, 'Save')
  await expect(button(page, 'Edit')).toBeVisible()
})

test('an employee is led from their own user page to the self-service area', async ({ page, server }) => {
  await signIn(page, 'employee')
  await page.goto(`/main#/user/${sampleUserId('employee')}`)
  await expect(page).toHaveURL(/velshare/)
  await page.goto(`/main#/user/${sampleUserId('admin')}`)
  await expect(page).toHaveURL(/velshare/)
  // The redirect has to come before the record is loaded, so no request for the admin's data may
  // appear in the log.
  expect(server.control.requests.map(({ path }) => path)).not.toContain(`tulan/user/${sampleUserId('admin')}`)
})

test('users are imported from a sheet, also when the answer is lost', async ({ page, server }) => {
  // With the header as row 1, Ece is row 2 and Can is row 3. Can has the admin's address, which is
  // taken, and his row ends after six of ten columns.
  const sheet = await writeSheet([
    ['İsim', 'Soyisim', 'Kimlik', 'Posta', 'Tel', 'Görev', 'Ek görev', 'Not', 'Belge', 'Süre'],
    ['Ece', 'Tan', '10000000146', sampleEmail('ece'), '5325550101', 'İşyeri Hekimi', null, null, 'H-1', 2400],
    ['Can', 'Er', '10000000214', sampleEmail('admin'), '5325550102', 'Safety specialist'],
  ] as never).toBlob()
  await signIn(page, 'admin')
  await page.goto('/main#/user-import')
  const buffer = Buffer.from(await sheet.arrayBuffer())
  await page.locator('input[type=file]').setInputFiles({ name: 'users.xlsx', mimeType: sheet.type, buffer })
  await choose(page, 'Time of part-time users', 'Süre')

  // A made-up answer with one readable user and two errors, one of them without a message. The
  // page must show a single notice for both and still list the user.
  const body = { objects: [{ account: { givenName: 'Kept' } }], errors: [{ message: 'NullPointer' }, {}] }
  server.control.addRule({ path: 'tulan/user/user-import-populate', status: 200, body, times: 1 })
  await press(page, 'Check the file')
  await expect(page.getByText('Some rows could not be read')).toHaveCount(1)
  await expect(page.getByRole('cell', { name: 'Kept' })).toBeVisible()

  await page.getByRole('button', { name: 'Columns' }).first().click()
  // The made-up answer was good for one request, so this check reaches the real import.
  await press(page, 'Check the file')
  // The dot in 2.?400 allows for a thousands separator, as in '2,400'.
  await expect(page.getByRole('row', { name: /Ece.*Workplace physician.*Yes.*2.?400/ })).toBeVisible()
  await field(page, 'Row 3').fill(sampleEmail('can'))
  await field(page, 'Row 3').press('Enter')
  await press(page, 'Check again')
  await expect(page.getByRole('row', { name: /Can.*Safety specialist.*No/ })).toBeVisible()
  server.control.addRule({ path: 'tulan/user/user-import-complete', done: true, status: 504, times: 1 })
  await press(page, 'Save')
  await expect(page).not.toHaveURL(/user-import/)
  // The import was carried out although the answer was a 504, so the page has to find out the
  // result instead of reporting a failure or importing twice.
  await expect(page.getByText('2 records were created.').last()).toBeVisible()
  await signIn(page, 'can', server.outbox.find(({ to }) => to === sampleEmail('can'))!.secret)
})

test('rights are delegated until a date', async ({ page, server }) => {
  const record = server.store
    .all('near-miss')
    .find(({ createdByRef }) => JSON.stringify(createdByRef).includes(sampleUserId('safety')))!
  // Signs the doctor in on the same page, which ends the admin's session there; hence the admin
  // signs in again afterwards.
  async function doctorMayChange(): Promise<boolean> {
    await signIn(page, 'doctor')
    const answer = await page.request.get(`/rest/tulan/auth-delegation/can-modify-entity/${record._id}`)
    return (await answer.json()).canModify
  }
  // Without this first answer, the later true would not show that the delegation made the
  // difference.
  expect(await doctorMayChange()).toBe(false)

  await signIn(page, 'admin')
  await page.goto('/main#/list/auth-delegations')
  await press(page, 'New delegation')
  await choose(page, 'Creator of the records', 'Emre Taşdelen')
  await choose(page, 'Authorised person', 'Defne Yalınkaya')
  await page.getByRole('checkbox', { name: 'Change' }).click()
  await expect(page.getByRole('checkbox', { name: 'Change' })).toBeChecked()
  await press(page, '2 weeks')
  await press(page, 'Save')
  await expect(page.getByText('The rights have been delegated.')).toBeVisible()
  expect(await doctorMayChange()).toBe(true)

  // Takes the id of the new delegation from the address of the page, as a run of 24 hex digits.
  const made = server.store.get('auth-delegation', /[0-9a-f]{24}/.exec(page.url())![0])!
  // Moves the end into the past instead of waiting two weeks. The delegation is still stored but
  // must no longer count.
  server.store.put('auth-delegation', { ...made, untilDate: 1 })
  expect(await doctorMayChange()).toBe(false)
})

test('a record type is delegated to a role or a person, never both', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/managing-entity//authorization-delegation-new')
  await page.getByRole('radio', { name: 'Records of one type' }).check()
  // The person is chosen first on purpose of the check at the end: after the switch to a role, no
  // requestingActorRef may be sent.
  await choose(page, 'Authorised person', 'Defne Yalınkaya')
  await choose(page, 'Record type', 'Near miss')
  await page.getByRole('radio', { name: 'Authorised role' }).check()
  await choose(page, 'Authorised role', 'Workplace physician')
  // Save depends on the pair of type and role: a near miss with the physician is refused, so is an
  // infirmary intervention with the safety specialist, while a near miss with the safety
  // specialist goes through.
  await expect(button(page, 'Save')).toBeDisabled()
  await choose(page, 'Record type', 'Infirmary intervention')
  await choose(page, 'Authorised role', 'Safety specialist')
  await expect(button(page, 'Save')).toBeDisabled()
  await choose(page, 'Record type', 'Near miss')
  await press(page, 'No end date')
  await press(page, 'Save')
  await expect(page.getByText('The rights have been delegated.')).toBeVisible()
  const { body } = server.control.requests.find(({ path }) => path === 'tulan/auth-delegation')!
  expect(body).toMatchObject({ requestingRoleRef: { _id: 'SAFETY_SPECIALIST' } })
  expect(body).not.toHaveProperty('requestingActorRef')

  await page.goto('/main#/list/auth-delegations')
  await page.getByRole('row', { name: 'Single record' }).getByRole('link').first().click()
  // Delete shows that the record has loaded, so the missing Edit is not just a page still on its
  // way.
  await expect(button(page, 'Delete')).toBeVisible()
  await expect(button(page, 'Edit')).toBeHidden()
})
