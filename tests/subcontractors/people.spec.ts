/*
 * Checks how a subcontractor's employees are entered, banned, transferred, imported from a sheet
 * and trained by phone. The tests act in the browser and compare the screen with the records in
 * the demo server's store. In the first test each stage works on the person created at its start,
 * so the stages can't be reordered. The phone test writes its own training into the store before
 * any page is opened.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { playFast } from '../fastVideo.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook, identityNumber } from '../workbooks.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The pattern is anchored at the start only, so "Name" can't match "Surname", while a label may go
 * on after the given words. The name is not escaped: the dot in "National identity no." matches
 * any character.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name: new RegExp(`^${name}`) })
/**
 * The item's whole text has to match, so an entry that merely contains the word is not clicked.
 */
const choose = (page: Page, action: string) =>
  page
    .getByRole('listitem')
    .filter({ hasText: new RegExp(`^${action}$`) })
    .click()

test("a subcontractor's employee is entered once, banned, let in again and transferred", async ({
  page,
  server,
}) => {
  const { store, control } = server
  const named = (path: string, name: string): StoredRecord =>
    store.all(path).find((one) => one.name === name)!
  // A function rather than a constant, so that each check looks the record up again after the page
  // has saved.
  const stored = () => named('subcontractor-employee', 'Deniz Acar')
  // The locator is resolved anew at each use and stands for whichever dialog is open then. It
  // works only while a single one is open.
  const dialog = page.getByRole('dialog')

  await signIn(page, 'admin')
  await page.goto('/main#/list/subcontractor-employees')
  await button(page, 'New employee').click()
  await page.getByRole('option', { name: 'Zielonka Çelik Montaj' }).click()
  await field(page, 'Name').fill('Deniz')
  await field(page, 'Surname').fill('Acar')

  // Somebody of another firm has the number, and may not come to the sites.
  const banned = named('subcontractor-employee', 'Ferhat Günaltay')
  const number = field(page, 'National identity no.')
  await number.fill(String(banned.uniqueName))
  await expect(dialog).toContainText('Ferhat Günaltay has this identity number and is banned')
  // Cancelling the warning empties the number but leaves the form open, so another number can be
  // typed without entering the name again.
  await button(page, 'Cancel').last().click()
  await expect(number).toHaveValue('')
  await number.fill(identityNumber(7))
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The employee has been added' })).toBeVisible()
  await expect(page.getByRole('heading', { level: 1, name: 'Deniz Acar' })).toBeVisible()

  await button(page, 'Ban from the sites').click()
  await expect(dialog.getByRole('button', { name: 'Ban from the sites' })).toBeDisabled()
  await dialog.getByRole('textbox', { name: 'Reason for the ban' }).fill('Smoked beside the solvents')
  // The rule has to be in place before the click. It fails one request, so the first ban leaves
  // the state unchanged and the second press, in the same dialog with the reason still filled in,
  // succeeds.
  control.addRule({ path: 'tulan/subcontractor-employee', status: 500, times: 1 })
  await dialog.getByRole('button', { name: 'Ban from the sites' }).click()
  await expect(page.getByText('The server could not complete the request.')).toBeVisible()
  expect(stored().state).toBe('NOT_PROHIBITED')
  await dialog.getByRole('button', { name: 'Ban from the sites' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(page.getByText('Smoked beside the solvents')).toBeVisible()
  // The empty object matches whatever the reference holds: the check is that somebody is recorded
  // as having banned the person, not who.
  expect(stored()).toMatchObject({ state: 'PROHIBITED', prohibitionInfo: { prohibitedByRef: {} } })

  await button(page, 'Lift the ban').click()
  await dialog.getByRole('textbox').fill('Has had the training again')
  await dialog.getByRole('button', { name: 'Lift the ban' }).click()
  await expect(button(page, 'Ban from the sites')).toBeVisible()
  await expect(page.getByText('Smoked beside the solvents')).toBeHidden()

  await button(page, 'More').click()
  await choose(page, 'Transfer')
  await dialog.getByRole('combobox', { name: 'Subcontractor' }).click()
  // Neither the person's own firm nor a banned one is offered.
  await expect(page.getByRole('option')).toHaveText([/Aksu/, /Pırıl/, /Volta/])
  await page.getByRole('option', { name: 'Volta Elektrik Taahhüt' }).click()
  await dialog.getByRole('button', { name: 'Transfer' }).click()
  await expect(page.getByText('Deniz Acar now works for Volta Elektrik Taahhüt.')).toBeVisible()
  const firm = named('subcontractor', 'Volta Elektrik Taahhüt')
  // The person keeps their record, but the address now leads through the new firm's id.
  await expect(page).toHaveURL(new RegExp(`subcontractor/${firm._id}/subcontractor-employee/${stored()._id}`))
  await expect(page.getByRole('table', { name: 'Previous firms' })).toContainText('Zielonka Çelik Montaj')
})

test("a firm's people are imported from a sheet, and those it lacks stay", async ({ page, server }) => {
  const { store } = server
  const firm = store.all('subcontractor').find(({ name }) => name === 'Zielonka Çelik Montaj')!
  // Reads the store on every call, so the count taken before the import can be compared with the
  // one after it.
  const people = () =>
    store
      .all('subcontractor-employee')
      .filter(({ subcontractorRef }) => (subcontractorRef as StoredRecord)._id === firm._id)
  const before = people()
  const known = before.find(({ name }) => name === 'Cihan Koçdemir')!

  await signIn(page, 'subcontractor')
  await page.goto(`/main#/subcontractor/${firm._id}/employee-import`)
  // The first row has a number the firm doesn't know, the second the stored number of Cihan
  // Koçdemir. One row therefore creates and the other updates, as the closing message "1 record
  // was created. Updated: 1." confirms.
  await chooseWorkbook(page, [
    ["Employee's identity no.", 'First name', 'Surname', 'Occupation', 'Mobile phone'],
    [identityNumber(11), 'Ada', 'Wrona', 'Kaynakçı', '5445550011'],
    [known.uniqueName, 'Cihan', 'Koçdemir', 'Ustabaşı', null],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByText('Ada Wrona')).toBeVisible()
  await expect(page.getByRole('heading', { name: /^Records to remove/ })).toBeHidden()
  // Who has no number can't be missed in a sheet.
  const missing = before.filter(({ _id, uniqueName }) => uniqueName && _id !== known._id)
  const question = page.getByRole('dialog', { name: `Records to be deleted: ${missing.length}` })
  // With the box unticked, saving asks before it deletes those the sheet lacks. The question is
  // cancelled and the box ticked again, and then the save goes through without deleting anybody.
  await page.getByRole('checkbox').uncheck()
  await button(page, 'Save').click()
  await expect(question).toContainText(String(missing[0]!.name))
  await question.getByRole('button', { name: 'Cancel', exact: true }).click()
  await page.getByRole('checkbox').check()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The employees have been imported' })).toBeVisible()
  await expect(page.getByText('1 record was created. Updated: 1.')).toBeVisible()
  // Only Ada Wrona is added: with n people before, n + 1 are left, which also proves that nobody
  // was removed.
  expect(people()).toHaveLength(before.length + 1)
  expect(people().find(({ _id }) => _id === known._id)).toMatchObject({ occupation: 'Ustabaşı' })
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 740 } })

  test("a worker takes a job's training from the link in the text message", async ({ page, server }) => {
    const { store } = server
    const worker = store.all('subcontractor-employee').find(({ name }) => name === 'Marek Zielonka')!
    const job = store.all('subcontractor-job').find(({ name }) => name === 'Üretim Holü A çatı takviyesi')!
    // Borrows the first video of a seeded training, so that the new one has something that can be
    // played.
    const [video] = store.get('custom-training-spec', 'TDK')!.relatedVideoResources as StoredRecord[]
    const spec = store.put('subcontractor-job-training-spec', {
      _id: 'a'.repeat(24),
      _class: 'com.halvestor.tulan.model.subcontractor.training.SubcontractorJobTrainingSpec',
      ownerId: job.ownerId,
      name: 'Rules of the site',
      relatedVideoResources: [video],
    })
    // The other fields are spread in, as the job must keep its workers and its name while it gains
    // the training.
    store.put('subcontractor-job', { ...job, trainingSpecRef: { _id: spec._id, name: spec.name } })

    await signIn(page, 'admin')
    await page.goto(`/main#/subcontractor-employee/${worker._id}`)
    await button(page, 'More').click()
    await choose(page, 'Invite to online training')
    await expect(page.getByText('The text message has been sent.')).toBeVisible()
    // Without the admin's cookies, the link from the message alone has to let the worker in.
    await page.context().clearCookies()
    // The invitation is the latest message in the outbox, and its `secret` is the address to open.
    await page.goto(server.outbox.at(-1)!.secret)

    const training = page.getByRole('heading', { name: 'Rules of the site' })
    await expect(training).toBeVisible()
    await button(page, 'Watch the training').first().click()
    await button(page, 'Play').click()
    await playFast(page)
    const completed = page.getByRole('heading', { name: 'Completed trainings' })
    await expect(completed).toBeVisible()
    await button(page, 'Back to my trainings').click()
    await expect(page.getByRole('heading', { name: 'Your trainings' })).toBeVisible()
    await expect(completed).toBeVisible()
    await expect(page.getByRole('heading', { name: 'Trainings to complete' })).toBeHidden()

    await signIn(page, 'admin')
    // The group's phone size applies to this test too, so the window is widened before the job's
    // table is read.
    await page.setViewportSize({ width: 1440, height: 900 })
    await page.goto(`/main#/subcontractor-job/${job._id}`)
    const done = (name: string) =>
      page.getByRole('region', { name: 'Remote training' }).getByRole('row', { name })
    await expect(done('Marek Zielonka')).toContainText('Yes')
    // Tomasz Wilk is on the same job but has taken no training, which shows that completion is
    // counted per person.
    await expect(done('Tomasz Wilk')).toContainText('No')
  })
})
