/*
 * Checks dialogs and the fields in them that look up a record while a name is typed. The tests
 * deal with moments that overlap: an answer still on its way, a lookup not yet finished, a dialog
 * that appears under the user's fingers. Answers are held back in the browser by a route or
 * delayed on the server by a rule, so that these moments last long enough to act in. A table of
 * choices runs one scenario through several forms.
 */
import type { Locator, Page } from '@playwright/test'
import type { Store } from '../demo-server/records/store.ts'
import { sampleUserId } from '../demo-server/seed/accounts.ts'
import { companyId, sampleCompanies } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** The server has done what it was asked for, and its answer waits until it is let go. */
async function holdAnswer(page: Page, path: string): Promise<() => void> {
  // A promise runs its function at once, so this empty function is already replaced when the
  // caller receives it.
  let letGo = () => {}
  const isLetGo = new Promise<void>((resolve) => (letGo = resolve))
  await page.route(`**/rest/tulan/${path}`, async (route) => {
    // Reading goes on as usual, and only requests that change something are held.
    if (route.request().method() === 'GET') return route.fallback()
    // The request goes through to the server here, before the wait. The record therefore exists
    // while the page still believes that it is being saved.
    const response = await route.fetch()
    await isLetGo
    await route.fulfill({ response })
  })
  return letGo
}

// Tests that need another account sign in again, on top of this.
test.beforeEach(({ page }) => signIn(page, 'admin'))

test('a dialog stays open until its record is stored, so that the page hears of it', async ({ page }) => {
  await page.goto(`/main#/company/${companyId('textile')}/machinery-new`)
  const department = page.getByPlaceholder('Choose a department')
  await department.press('ArrowDown')
  await button(page, 'Create a new one').click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Boyahane 2')
  // The route has to be in place before Save is clicked, or the answer would get through.
  const answer = await holdAnswer(page, 'department')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog.getByRole('button', { name: 'Close' })).toBeDisabled()
  // Were the dialog to close now, nobody would be left to put the new department into the field
  // below it.
  await page.keyboard.press('Escape')
  answer()
  await expect(dialog).toBeHidden()
  await expect(page.getByRole('combobox', { name: 'Department' })).toHaveValue('Boyahane 2')
})

test('templates for a diagnosis take no key of whoever types the next one', async ({ page, server }) => {
  await signIn(page, 'doctor')
  const employee = server.store.all('employee').find(({ archived }) => !archived)!
  await page.goto(`/main#/employee/${employee._id}/new-prescription`)
  const diagnosis = page.getByRole('combobox', { name: /^Diagnosis/ })
  await diagnosis.fill('M54.5')
  await page.keyboard.press('Enter')
  const isOffered = page.waitForResponse(/user-saved-info-template\/query/)
  await expect(diagnosis).toHaveValue('')
  // With 200 ms for each key the typing takes about half a second, so the templates may arrive in
  // the middle of it. The field must still end up with the whole code.
  await page.keyboard.type('J06', { delay: 200 })
  await isOffered
  await expect(diagnosis).toHaveValue('J06')
  await page.keyboard.press('Enter')

  const templates = page.getByRole('dialog', { name: 'Templates for these diagnoses' })
  // The focus goes to the dialog as a whole and not to one of its buttons, so that Space and Enter
  // from someone still typing choose nothing.
  await expect(templates.locator('.v-overlay__content')).toBeFocused()
  for (const key of ['Space', 'Enter']) await page.keyboard.press(key)
  await expect(templates.getByRole('button', { name: "Don't use a template" })).toBeVisible()
  // Both diagnoses are there: the one entered first, and the one typed while the templates were
  // coming.
  await expect(page.locator('.record-picker .v-chip')).toHaveCount(2)
})

/**
 * One way to a form with a button that waits for a choice. The test calls open, types the name it
 * returns into the field, presses the button and expects what next finds.
 */
interface Choice {
  what: string
  /** Answers with the name that is typed. */
  open(page: Page, store: Store): Promise<string>
  field: string
  /** The button that is grey until something is chosen. */
  button: string
  /** What it leads to. */
  next(page: Page, name: string): Locator
}
/** The form of an incident, and somebody who works there. */
async function openIncident(page: Page, store: Store): Promise<string> {
  await signIn(page, 'plant')
  await page.goto(`/main#/company/${companyId('plant')}/incident-new`)
  await page.getByRole('radio', { name: 'Employee' }).check()
  await page.getByRole('radiogroup', { name: 'Investigation needed' }).getByLabel('Yes').check()
  const staff = store
    .all('employee')
    .filter(({ companyRef }) => (companyRef as { _id: string })._id === companyId('plant'))
  // Takes a name that occurs once among the staff, since a name shared by two people would not
  // tell which is meant. Of A, A and B it is B. If no name were unique, the test would stop here
  // with an error.
  return String(staff.find(({ name }) => staff.filter((one) => one.name === name).length === 1)!.name)
}
const choices: Choice[] = [
  {
    what: 'whoever was hurt',
    open: openIncident,
    field: 'Person affected',
    button: 'Save',
    // Something else is missing, which only a form says that may be saved.
    next: (page) => page.locator('.record-notice__field').first(),
  },
  {
    what: 'an investigator',
    // The incident form comes first, because the dialog for a person is opened from its section on
    // the investigation.
    async open(page, store) {
      const name = await openIncident(page, store)
      await page
        .getByRole('region', { name: 'Investigation' })
        .getByRole('button', { name: 'Add a person' })
        .click()
      return name
    },
    field: 'First and last name',
    button: 'Choose',
    next: (page, name) => page.getByRole('region', { name: 'Investigation' }).getByText(name),
  },
  {
    what: 'the person who takes over',
    async open(page) {
      await page.goto(`/main#/user/${sampleUserId('safety')}`)
      await page.getByText('Hand over tasks').click()
      return 'Nehir Tuncer'
    },
    field: 'User who takes over',
    button: 'Preview',
    next: (page) => button(page, 'Hand over'),
  },
  {
    what: 'the company that employees move to',
    async open(page) {
      await page.goto('/main#/employees-transfer')
      // An employee is ticked first, so that the company is the choice still to be made.
      await page.locator('.choose-with-list').getByRole('option').first().click()
      return sampleCompanies.find(({ key }) => key === 'food')!.name
    },
    field: 'Target company',
    button: 'Save',
    next: (page) => page.getByRole('dialog'),
  },
]
for (const { what, open, field, button: name, next } of choices)
  test(`${what}: a grey button takes the name that is typed, by a click and by Ctrl+Enter`, async ({
    page,
    server,
  }) => {
    // Each way of pressing gets a newly opened form, as the first one has already used up its
    // choice.
    for (const press of ['click', 'Control+Enter']) {
      const text = await open(page, server.store)
      const waiting = button(page, name).first()
      await expect(waiting).toBeDisabled()
      await page.getByRole('combobox', { name: field }).click()
      await page.keyboard.type(text)
      // The list covers the buttons of a low dialog.
      await page.keyboard.press(press === 'click' ? 'Tab' : press)
      // Ctrl+Enter has pressed the button by itself. Tab has only left the field, so the click is
      // still to come.
      if (press === 'click') await waiting.click()
      await expect(next(page, text)).toBeVisible()
      // Leaving the site makes the next round load the document anew. Going to the same address
      // with only another hash would keep the state of the page.
      await page.goto('about:blank')
    }
  })

test('a button acts with the name that is typed last, also while that is looked for', async ({
  page,
  server,
}) => {
  await page.goto(`/main#/user/${sampleUserId('safety')}`)
  await page.getByText('Hand over tasks').click()
  const assignee = page.getByRole('combobox', { name: 'User who takes over' })
  await assignee.fill('Nehir Tuncer')
  await page.getByRole('option', { name: 'Nehir Tuncer' }).first().click()
  await expect(button(page, 'Preview')).toBeEnabled()
  // The rule comes after the first choice, so only the second lookup takes 1.5 seconds. Ctrl+Enter
  // is pressed within that time, while the button was last enabled for the earlier name.
  server.control.addRule({ path: 'tulan/user/query', delay: 1500 })
  await assignee.fill('Defne Yalınkaya')
  const asked = page.waitForRequest(/reassign-tasks/)
  await page.keyboard.press('Control+Enter')
  // The id in the request shows who was really taken: it must belong to the name typed last, not
  // to the one chosen before.
  expect((await asked).url()).toContain(sampleUserId('doctor'))
})

test('whoever is not found for a dialog is made from there, with the name that is typed', async ({
  page,
  server,
}) => {
  await openIncident(page, server.store)
  await page.getByRole('switch', { name: 'There are witnesses' }).check()
  await page.getByRole('region', { name: 'Witnesses' }).getByRole('button', { name: 'Add a person' }).click()
  await page.getByRole('combobox', { name: 'First and last name' }).click()
  await page.keyboard.type('Zeynep Taşkıran')
  await button(page, 'Create a new one').click()
  const form = page.getByRole('dialog', { name: 'New person' })
  await expect(form.getByRole('textbox', { name: 'First and last name' })).toHaveValue('Zeynep Taşkıran')
  await form.getByRole('button', { name: 'Save' }).click()
  await expect(form).toBeHidden()
  // The new person is filled in where the search began, so nobody has to look for them again.
  await expect(page.getByRole('combobox', { name: 'First and last name' })).toHaveValue('Zeynep Taşkıran')
})

test('a form goes with the page below it', async ({ page }) => {
  await page.goto('/main#/tasks')
  // Waiting for the heading makes sure that the tasks were really shown, and so are the page that
  // going back returns to.
  await page.getByRole('heading', { name: 'Tasks', level: 1 }).waitFor()
  await page.goto('/main#/list/ppe-items')
  await button(page, 'Issue in bulk').click()
  const form = page.getByRole('dialog', { name: /equipment/i })
  await expect(form).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Tasks', level: 1 })).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})
