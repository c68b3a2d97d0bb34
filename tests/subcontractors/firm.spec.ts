/*
 * Drives the subcontractor pages in a real browser and checks each outcome on the page and, where
 * it matters, in the demo server's store. The first test is one continuous story whose steps build
 * on each other: create a firm, add an account and a fine, delete the firm, then ban another one
 * that has a job. Failures are arranged through the server's control object just before the
 * request they are meant for. The second test signs in as a representative and checks both what
 * the pages show and what the server answers.
 */
import type { Page } from '@playwright/test'
import type { User } from '../../demo-server/context.ts'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Role names match as case-insensitive substrings unless exact is set, so a short name like "Edit"
 * or "Save" could otherwise hit several buttons and fail Playwright's strict mode.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const section = (page: Page, name: RegExp) => page.getByRole('region', { name })

test('a firm is made, gets an account and a fine, and is barred while at work', async ({ page, server }) => {
  const { store, control } = server
  // Searches the store anew on each call. The "!" only quiets the type checker: once the firm is
  // deleted this returns undefined, and the check after the deletion relies on that.
  const firmNamed = (name: string) => store.all('subcontractor').find((firm) => firm.name === name)!
  await signIn(page, 'admin')
  await page.goto('/main#/list/subcontractors')
  await button(page, 'New subcontractor').click()

  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('volta elektrik taahhüt')
  // The warning has to appear while the name is being typed, since Save has not been pressed yet.
  await expect(page.getByText('There is already a subcontractor with this name.')).toBeVisible()
  await name.fill('Çınar Kaynak')
  await button(page, 'Save').click()
  // It has no field of activity yet.
  await expect(page.getByRole('treeitem').first()).toBeVisible()
  await page.getByRole('textbox', { name: 'Search', exact: true }).fill('43.21')
  await page.getByRole('treeitem', { name: /^43\.21\.01/ }).click()
  await expect(page.getByText(/^43\.21\.01 : .*Hazard class: Very hazardous/)).toBeVisible()
  await button(page, 'Save').click()
  await expect(page.getByText('The subcontractor has been created.')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Çınar Kaynak', level: 1 })).toBeVisible()
  // toMatchObject ignores additional fields of the firm, but an array must have the same length,
  // so this also proves that exactly one activity code was stored.
  expect(firmNamed('Çınar Kaynak')).toMatchObject({
    state: 'NOT_PROHIBITED',
    naceCodes: [{ _id: '43.21.01' }],
  })

  // That it is new is said once, not whenever somebody comes back to it.
  await button(page, 'Import employees').first().click()
  await expect(page.getByRole('heading', { name: "Import subcontractor's employees" })).toBeVisible()
  await page.getByRole('link', { name: 'Çınar Kaynak' }).first().click()
  // Wait for the heading before testing for absence: toBeHidden passes at once for text that is
  // not there, so on a page still loading it would prove nothing.
  await expect(page.getByRole('heading', { name: 'Çınar Kaynak', level: 1 })).toBeVisible()
  await expect(page.getByText('The subcontractor has been created.')).toBeHidden()

  const accounts = section(page, /^User accounts/)
  await accounts.getByRole('button', { name: 'Add' }).first().click()
  // Locators are resolved at each use, so this one serves the account, fine, deletion and ban
  // dialogs in turn. It works as long as one dialog is open at a time.
  const dialog = page.getByRole('dialog')
  const typed = (label: string) => dialog.getByRole('textbox', { name: label })
  // "Name" also matches "Surname" as a substring, hence first().
  await typed('Name').first().fill('Ece')
  await typed('Surname').fill('Çınar')
  await typed('E-mail').fill('safety@karacinar.example')
  await dialog.getByRole('button', { name: 'Save' }).click()
  // The refused form stays open with its other fields filled, so below only the address is typed
  // again.
  await expect(page.getByText('Another account already uses this e-mail address.')).toBeVisible()
  await typed('E-mail').fill('ece@cinarkaynak.example')
  // The account is made, but its answer is lost.
  control.addRule({ path: 'tulan/user/subcontractor-user', vanish: true, done: true, times: 1 })
  await dialog.getByRole('button', { name: 'Save' }).click()
  // Even without an answer the dialog has to close and the new row has to appear.
  await expect(dialog).toBeHidden()
  const row = accounts.getByRole('row', { name: /ece@cinarkaynak/ })
  await expect(row.getByRole('link', { name: 'Çınar Kaynak' })).toBeVisible()

  // What was typed and given up is neither shown nor stored.
  await row.getByRole('button', { name: 'Edit' }).click()
  await typed('Surname').fill('Yanlış')
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toBeHidden()
  await expect(row).toContainText('Çınar')

  // What a colleague has entered since stays.
  await row.getByRole('button', { name: 'Edit' }).click()
  // The edit form was opened before this change, so it started from an account without the phone
  // number. Saving the surname must leave both values in the row, "Çınar Ak" and 5321112233.
  const stored = store.all<User>('user').find(({ account }) => account.email === 'ece@cinarkaynak.example')!
  store.put('user', { ...stored, account: { ...stored.account, phone: '5321112233' } })
  await typed('Surname').fill('Çınar Ak')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  await expect(row).toContainText('Çınar Ak')
  await expect(row).toContainText('5321112233')
  await row.getByRole('button', { name: 'Delete' }).click()
  await expect(dialog).toContainText('Delete this account?')
  await dialog.getByRole('button', { name: 'No' }).click()
  await expect(dialog).toBeHidden()
  await expect(row).toBeVisible()

  const fines = section(page, /^Fines/)
  await fines.getByRole('button', { name: 'New fine' }).first().click()
  await typed('What it is for').fill('Baretsiz çalışma')
  await typed('Description').fill('Depo girişinde baret takılmamış.')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toBeHidden()
  await expect(fines.getByRole('link', { name: 'Baretsiz çalışma' })).toBeVisible()
  const fine = store.all('incentive').find((one) => one.name === 'Baretsiz çalışma')!
  // A fine is kept as an incentive of type PUNISHMENT. One made from the firm's page is tied to
  // the subcontractor and carries no company.
  expect(fine).toMatchObject({ subcontractorRelated: true, incentiveType: 'PUNISHMENT' })
  expect(fine.companyRef).toBeUndefined()

  await button(page, 'Delete').first().click()
  await expect(dialog).toContainText('Delete this subcontractor?')
  // Deleting takes two steps in the dialog: the first Delete confirms, then a text is asked for,
  // and the second Delete carries it out.
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await dialog.getByRole('textbox').fill('Sözleşme yapılmadı')
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByRole('heading', { name: 'Subcontractors', level: 1 })).toBeVisible()
  // The store is read once, without retries, so the list's heading has to be awaited first as the
  // sign that the deletion is through.
  expect(firmNamed('Çınar Kaynak')).toBeUndefined()

  // A firm at work is barred only after a second thought.
  await page.goto(`/main#/subcontractor/${firmNamed('Aksu İskele')._id}`)
  await expect(page.getByRole('heading', { name: 'Aksu İskele', level: 1 })).toBeVisible()
  await button(page, 'Edit').click()
  // Exact matching is essential here, because "Banned" is contained in "Not banned".
  const state = (label: string) => page.getByRole('radio', { name: label, exact: true })
  await state('Banned').click()
  await expect(dialog).toContainText('Blok montaj sahası iskele kurulumu')
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(state('Not banned')).toBeChecked()
  await state('Banned').click()
  await dialog.getByRole('button', { name: 'Approve' }).click()
  // Set only now, so that the failure meets the save itself. Afterwards the form must still say
  // "Banned" while the store still says NOT_PROHIBITED.
  control.addRule({ path: 'tulan/subcontractor', status: 500, times: 1 })
  await button(page, 'Save').click()
  await dialog.getByRole('textbox').fill('Eksik korkuluk')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText(/could not/i).first()).toBeVisible()
  await expect(state('Banned')).toBeChecked()
  expect(firmNamed('Aksu İskele').state).toBe('NOT_PROHIBITED')
  // The retry goes through without the note being typed a second time.
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  await section(page, /^Jobs/).getByRole('link', { name: 'Blok montaj sahası iskele kurulumu' }).click()
  await expect(page.getByText('This firm is prohibited.')).toBeVisible()
})

test("a representative sees their own firm's page and no other", async ({ page, server }) => {
  // Relies on the store's order: the first firm has to be the one the representative's account
  // belongs to.
  const [own, other] = server.store.all<StoredRecord & { name: string }>('subcontractor')
  await signIn(page, 'subcontractor')
  await page.goto('/main')
  await expect(page.getByRole('heading', { name: 'Subcontractors', level: 1 })).toBeVisible()
  await expect(page.getByText('1–1 of 1')).toBeVisible()
  await expect(button(page, 'New subcontractor')).toBeHidden()
  await page.getByRole('link', { name: own!.name }).click()
  await expect(page.getByRole('heading', { name: own!.name, level: 1 })).toBeVisible()
  await expect(section(page, /^Fines/).getByRole('link', { name: 'Yüksekte kemersiz çalışma' })).toBeVisible()
  await expect(button(page, 'New fine')).toBeHidden()
  // page.request shares the cookies of the page's browser context, so this asks the server
  // directly as the representative. It answers 404, as if the other firm did not exist, so hiding
  // links is not the only barrier.
  const answer = await page.request.get(`/rest/tulan/subcontractor/${other!._id}`)
  expect(answer.status()).toBe(404)
})
