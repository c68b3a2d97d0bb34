/*
 * Runs training sessions through their life: planned, changed, completed, printed and reported,
 * and also opened with data that did not come from this form. The tests act through the page and
 * compare the outcome with the server's store; some states are put into the store directly instead
 * of being clicked together. Such records have to be there before the page reads them, so an open
 * page is reloaded, except where a change behind its back is the point. The clock is set in the
 * tests that depend on whether a new session is already over.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { sampleUserId, userRef } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Several parts of a page may hold a button of this name, so the first is taken.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first()
const hour = 3_600_000
/** Of today, in Istanbul, where the browser is. */
const at = (hours: number) => new Date().setUTCHours(hours - 3, 0, 0, 0)

test('a session is planned, changed, completed afterwards, printed and reported', async ({
  page,
  server,
}) => {
  // 06:00 UTC, 9:00 in Istanbul: creating the session leads straight to its planned state, without
  // the question that a session already over brings up.
  await page.clock.install({ time: at(9) })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/training`)
  const basics = page.getByRole('row', { name: /Temel İSG eğitimi.*92 %/ })
  await expect(page.locator('#sidebar [aria-current]')).toHaveText('Trainings')
  await basics.getByRole('button', { name: 'Who is missing?' }).click()
  const missing = page.getByRole('dialog', { name: 'Still to be trained: Temel İSG eğitimi' })
  await expect(missing.getByText('1–5 of 5')).toBeVisible()
  await missing.getByRole('button', { name: 'Close' }).click()

  await button(page, 'New session').click()
  await button(page, 'Next').click()
  await button(page, 'Content').click()
  // The 5 employees are as many as the dialog has just listed as missing.
  await page.getByRole('option', { name: /Temel İSG eğitimi.*Employees who need it: 5/ }).click()
  await expect(page.getByText('The training has to take at least 480 minutes.')).toBeVisible()
  // The minimum is a hint and no bar: the session is stored with 60 minutes although 480 are asked
  // for.
  await button(page, 'Create session').click()
  await expect(page.getByRole('heading', { name: 'The training session has been planned' })).toBeVisible()
  const id = /training\/(\w+)/.exec(page.url())![1]!
  expect(server.store.get('training', id)).toMatchObject({
    title: 'Temel İSG eğitimi',
    durationInMinutes: 60,
    specRefs: [{ _id: 'TDK', type: 'TRAINING_SPEC' }],
    ministerySendState: 'NOT_SENT',
  })

  await page.getByRole('link', { name: 'Open the session' }).click()
  await button(page, 'Edit').click()
  await button(page, 'Content').click()
  await button(page, 'Add another training to the session').click()
  await page.getByRole('option', { name: 'İlk yardım bilinci' }).click()
  await expect(page.getByRole('heading', { name: 'İlk yardım bilinci' })).toBeVisible()
  // Cancel has to drop the training that was added but not saved.
  await button(page, 'Cancel').click()
  await expect(page.getByRole('heading', { name: 'İlk yardım bilinci' })).toBeHidden()

  // Its attendees came, and it is over.
  const [ada, can] = server.store
    .all('employee')
    .filter(({ companyRef, archived }) => (companyRef as Reference)._id === companyId('metal') && !archived)
    .map(({ _id, name }) => ({ _id, name, type: 'EMPLOYEE' }))
  const attendeeRefs = [ada!, can!]
  // The end is put at 9:00, the time the page's clock started from, so the session is over when it
  // is read again.
  server.store.put('training', { ...server.store.get('training', id)!, attendeeRefs, endDate: at(9) })
  await page.goto(`/main#/training/${id}?justSaved=true`)
  // goto changes the hash alone and keeps the document; the reload fetches the changed record.
  await page.reload()
  await button(page, 'Complete: all have passed').click()
  await expect(page.getByRole('heading', { name: 'The training is completed' })).toBeVisible()
  await expect(page.getByText('certificates have been made for the employees')).toBeVisible()
  await expect(page.locator('header').filter({ hasText: 'Who has passed' })).toContainText('2 people')
  // One log for each of the two attendees.
  expect(
    server.store.all('training-log').filter((log) => (log.creatingEntityRef as Reference)._id === id),
  ).toHaveLength(2)

  await button(page, 'Certificates').click()
  // The wait is registered before the click, or a quick download could slip by.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('dialog').getByRole('button', { name: 'Download certificate', exact: true }).click(),
  ])
  expect((await download.path()).length).toBeGreaterThan(0)

  await expect(page.getByText('This record has not been reported to the Ministry')).toBeVisible()
  await button(page, 'Report to the ministry').click()
  await page.getByText('With a Turkcell mobile signature').click()
  await expect(page.getByRole('region', { name: 'İBYS submissions (1)' })).toBeVisible()
  await expect(page.getByText('This record has not been reported to the Ministry')).toBeHidden()
})

test('a session that is over already is stored once, whatever becomes of the question', async ({
  page,
  server,
}) => {
  // At 20:00 the proposed time has passed, which brings up the question after creating.
  await page.clock.install({ time: at(20) })
  await signIn(page, 'safety')
  // The list has two reads: without the sessions its report is no substitute.
  server.control.addRule({ path: 'tulan/training/query', status: 500, times: 1 })
  await page.goto('/main#/list/trainings')
  await expect(page.getByText('The list could not be read.')).toBeVisible()
  await button(page, 'Try again').click()
  await expect(page.getByRole('link', { name: 'Forklift güvenli kullanımı' }).first()).toBeVisible()

  // Taken before anything is created, since the end allows exactly one more session.
  const before = server.store.all('training').length
  await page.goto(`/main#/company/${companyId('metal')}/training-new/`)
  // Pressed with no content chosen: nothing is stored yet, and the form shows what it lacks.
  await button(page, 'Create session').click()
  // The step with what is missing opens by itself.
  await page.getByLabel('Same content as an earlier session').first().click()
  await page.getByRole('option', { name: /^Temel İSG eğitimi · 480 min/ }).click()
  await expect(page.getByRole('heading', { name: 'Temel İSG eğitimi' })).toBeVisible()
  await button(page, 'Create session').click()
  await expect(page.getByRole('dialog', { name: 'This training is already over' })).toBeVisible()
  // Escape answers nothing, but the session has been stored by then, and the link leads on to
  // completing it.
  await page.keyboard.press('Escape')
  await page.getByRole('link', { name: 'Complete the training' }).click()

  // First who attended, then who has passed.
  await button(page, 'Add all: Employees').click()
  await button(page, 'Save').click()
  await expect(button(page, 'Complete')).toBeVisible()
  await expect(page.getByText('1–5 of 5')).toBeVisible()
  await button(page, 'Add all: Employees').click()
  await button(page, 'Complete').click()
  await expect(page.getByRole('heading', { name: 'The training is completed' })).toBeVisible()
  expect(server.store.all('training')).toHaveLength(before + 1)
})

test('a stored session lists the videos of its attendees only, and leads to the trainer that it lacks', async ({
  page,
  server,
}) => {
  const { store } = server
  const viewings = store.all('video-event')
  const viewer = viewings[0]!.createdByRef as Reference
  // With an account of their own, employees watch as its user.
  const user = store.get('user', sampleUserId('employee'))!
  const { _id: employeeId, name } = user.employeeRef as Reference
  const asUser = { _id: user._id, type: 'com.halvestor.tulan.model.EmployeeUser', name }
  // A second viewing, by the account of an employee. Its reference holds the user's id, not the
  // employee's, so the two have to be matched before the viewing can be listed.
  store.put('video-event', { ...viewings[0]!, _id: 'a'.repeat(24), createdByRef: asUser })
  const company = store.get('employee', viewer._id)!.companyRef as Reference
  const trainers = ['safety', 'doctor'].map((account) => userRef(account))
  // The duration entry names no trainer, although two are assigned; that is the gap which saving
  // has to point out.
  const session = store.put('training', {
    ...store.all('training').find(({ completed }) => !completed)!,
    _id: 'b'.repeat(24),
    companyRefs: [{ ...company, type: 'COMPANY' }],
    specRefs: [{ _id: 'TDK', name: 'Temel İSG eğitimi', type: 'TRAINING_SPEC' }],
    specDurations: { TDK: { duration: 480, categoryDurations: [] } },
    attendeeRefs: [viewer, { _id: employeeId, name, type: 'EMPLOYEE' }],
    assigneeRefs: trainers,
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/training/${session._id}`)
  const watched = page.getByRole('region', { name: 'Videos watched' }).getByRole('row')
  await expect(watched.filter({ hasText: viewer.name })).toBeVisible()
  await expect(watched.filter({ hasText: name })).toBeVisible()
  // Two viewers and the row of headings make 3, so viewings of others are left out.
  await expect(watched).toHaveCount(3)

  await button(page, 'Edit').click()
  await button(page, 'Save').click()
  const trainer = page.getByRole('combobox', { name: 'Trainer of this training' })
  // Saving is held up and the focus goes to the field that is missing.
  await expect(trainer).toBeFocused()
  await trainer.press('ArrowDown')
  await page.getByRole('option', { name: trainers[0]!.name }).click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect(store.get('training', session._id)).toMatchObject({
    specDurations: { TDK: { assigneeRef: { _id: trainers[0]!._id } } },
  })
})

test('what a colleague changes stays, and sessions from elsewhere keep their subjects and minutes', async ({
  page,
  server,
  pageErrors,
}) => {
  const { store, control } = server
  const [planned] = store.all('training').filter(({ completed }) => !completed)
  // Supplies a company and attendees that belong together.
  const metal = store.all('training').find(({ companyRefs }) => {
    return (companyRefs as Reference[])[0]!._id === companyId('metal')
  })!
  const height = store.all('custom-training-spec').find(({ name }) => name === 'Yüksekte çalışma')!
  // Minutes are known for the whole session only, 8 hours or 480, and none by training. It began
  // 20 hours ago and ended 10 hours ago, so it can be completed.
  const session = store.put('training', {
    ...planned!,
    _id: 'c'.repeat(24),
    companyRefs: metal.companyRefs,
    specRefs: [{ _id: height._id, name: height.name, type: 'TRAINING_SPEC' }],
    specDurations: undefined,
    certificateDescription: undefined,
    description: 'Çatıda güvenli çalışma',
    attendeeRefs: (metal.attendeeRefs as Reference[]).slice(0, 2),
    dueDate: Date.now() - 20 * hour,
    endDate: Date.now() - 10 * hour,
    durationInMinutes: 480,
    durationInMilliseconds: 8 * hour,
  })
  const stored = () => store.get('training', session._id)!

  await signIn(page, 'safety')
  await page.goto(`/main#/training/${session._id}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Place' }).fill('Salon 2')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // The one training gets all 480 minutes and the account signed in as its trainer; the
  // description, which was not edited, stays.
  expect(stored()).toMatchObject({
    trainingLocation: 'Salon 2',
    description: 'Çatıda güvenli çalışma',
    specDurations: { [height._id]: { duration: 480, assigneeRef: userRef('safety') } },
  })

  await button(page, 'Edit').click()
  const doctor = userRef('doctor')
  const own = { duration: 240, categoryDurations: [], assigneeRef: doctor }
  // Stands for a colleague who saves while the form is open. The form was opened with the older
  // trainer, minutes and description, and must not write them back.
  store.put('training', {
    ...stored(),
    assigneeRefs: [doctor],
    specDurations: { [height._id]: own },
    description: 'Kurtarma',
    durationInMinutes: 240,
    durationInMilliseconds: 4 * hour,
  })
  // 9:00 in Istanbul is 6:00 UTC. The colleague's 240 minutes and an hour of break lead to 11:00
  // UTC; the old 480 would end later.
  await page.locator('[name=dueDate]').fill('30/12/2026 09:00')
  await page.getByRole('textbox', { name: 'Place' }).fill('Salon 3')
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  expect(stored()).toMatchObject({
    trainingLocation: 'Salon 3',
    assigneeRefs: [doctor],
    specDurations: { [height._id]: own },
    description: 'Kurtarma',
    // After the lunch break.
    endDate: Date.UTC(2026, 11, 30, 11),
  })

  // What the regulation has certificates say could not be read with the page.
  store.put('training', session)
  pageErrors.expect(/500/)
  control.addRule({ path: 'tulan/custom-certificate-spec/all-included-default', status: 500, times: 1 })
  // Makes the page read the session again and use up the failing answer at its first request.
  await page.reload()
  await button(page, 'Complete').click()
  await button(page, 'Add all: Employees').click()
  await button(page, 'Complete').click()
  await expect(page.getByRole('heading', { name: 'The training is completed' })).toBeVisible()
  // The text has to be filled in on completing, though the first read of it failed and the session
  // had none.
  expect(stored().certificateDescription).toMatch(/^Yapı İşlerinde/)
  const logs = store
    .all('training-log')
    .filter((log) => (log.creatingEntityRef as Reference)._id === session._id)
  // Two attendees, each with the 480 minutes of the session, as it lists none by training.
  expect(logs.map(({ durationInMinutes }) => durationInMinutes)).toEqual([480, 480])

  // The proposed trainer is the user, although the physician trains there too.
  await page.goto(`/main#/company/${companyId('metal')}/training-new/`)
  await expect(page.locator('header').filter({ hasText: 'Trainers' })).toContainText('Emre Taşdelen')

  // The query is JSON inside the address, so it has to be encoded. It narrows the list to this one
  // company, whose report again shows 92 % and 5 people missing.
  const region = encodeURIComponent(JSON.stringify({ ids: [companyId('metal')] }))
  await page.goto(`/main#/list/trainings?companyQuery=${region}`)
  const basics = page.getByRole('row', { name: /Temel İSG eğitimi.*92 %/ })
  await basics.getByRole('button', { name: 'Who is missing?' }).click()
  await expect(page.getByRole('dialog').getByText('1–5 of 5')).toBeVisible()
})
