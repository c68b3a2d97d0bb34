/*
 * Follows who takes part in a session: chosen as trainer or attendee, passed or failed, invited,
 * or imported from a sheet. The tests act through the page and then compare the server's store or
 * the page with what they did, taking names and ids from the seeded data. In the first test the
 * order matters, since the people stored on creation are the yardstick for the later changes.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook, identityNumber } from '../workbooks.ts'

/**
 * Takes the first match, as several places of a page may offer a button of the same name. Exact
 * applies to strings only; a pattern matches as it is written.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first()
/** Of today, in Istanbul, where the browser is. */
const at = (hours: number) => new Date().setUTCHours(hours - 3, 0, 0, 0)

test('a session gets trainers and attendees, and some of them pass', async ({ page, server }) => {
  // at(20) is 17:00 UTC, 20:00 in Istanbul. The session keeps the time proposed to it, which is
  // over by then, and so the question after creating appears. The clock is set before the page
  // loads.
  await page.clock.install({ time: at(20) })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/training-new/`)
  await button(page, 'Next').click()
  // Specialist and physician both have a job that asks for trainings.
  const proposed = page.getByLabel('Name *').first()
  await expect(proposed).toHaveValue(/^(Defne Yalınkaya|Emre Taşdelen)$/)
  // Either of the two may be proposed, so the name is kept for the check of the stored session.
  const trainer = await proposed.inputValue()
  await button(page, 'Add another trainer').click()
  const outside = page.getByRole('region', { name: '2. Trainer' })
  await outside.getByRole('radio', { name: 'From outside' }).check()
  await outside.getByLabel('Name').fill('Derya Kuzey')
  await outside.getByLabel('National identity number').fill(identityNumber(71))
  await outside.getByLabel('Organisation').fill('Kuzey Eğitim')
  await outside.getByLabel('Occupation').fill('İlk yardım eğitmeni')

  await button(page, 'Content').click()
  await page.getByRole('option', { name: 'İlk yardım bilinci' }).click()
  await page.getByLabel('Trainer of this training').first().click()
  await page.getByRole('option', { name: 'Derya Kuzey' }).click()
  // The training was just given to this trainer, so removing is refused and the region stays.
  await outside.getByRole('button', { name: 'Remove' }).click()
  const refusal = page.getByRole('dialog', { name: "This trainer can't be removed" })
  await refusal.getByRole('button', { name: 'OK' }).click()
  await expect(outside).toBeVisible()

  await button(page, 'Attendees').click()
  await page.getByRole('radio', { name: 'All employees (61)' }).check()
  await page.getByLabel('Only from').first().click()
  await page.getByRole('option', { name: 'Department' }).click()
  await page.getByRole('combobox', { name: 'Department' }).click()
  // Until the answer is there, nobody of another department can be added.
  server.control.addRule({ path: 'tulan/employee/query', delay: 500, times: 1 })
  await page.getByRole('option', { name: 'Kaynak', exact: true }).click()
  // Clicked while the answer is held back for 500 ms: a list of the former filter would bring in
  // other departments, which the set below would show.
  await button(page, 'Add all: Employees').click()
  await button(page, 'Create session').click()
  await expect(page.getByRole('dialog', { name: 'This training is already over' })).toBeVisible()
  await page.keyboard.press('Escape')

  await page.getByRole('link', { name: 'Complete: choose who has passed' }).click()
  await expect(page.locator('#training-successfulAttendees')).toBeInViewport({ ratio: 0.9 })
  const id = /training\/(\w+)/.exec(page.url())![1]!
  // A function, because the record is read again after each change.
  const stored = () => server.store.get('training', id)!
  const attendees = stored().attendeeRefs as Reference[]
  // The steps below take away two people and need others to remain.
  expect(attendees.length).toBeGreaterThan(5)
  const departments = attendees.map(
    ({ _id }) => server.store.get('employee', _id)!.departmentRef as Reference,
  )
  expect(new Set(departments.map(({ name }) => name))).toEqual(new Set(['Kaynak']))
  // For a trainer from outside the national identity number serves as id, and organisation and
  // occupation are kept under it with the training.
  const outsider = { _id: identityNumber(71), name: 'Derya Kuzey' }
  const about = { organizer: 'Kuzey Eğitim', occupation: 'İlk yardım eğitmeni' }
  expect(stored()).toMatchObject({
    assigneeRefs: [{ name: trainer, type: 'MANAGING_USER' }, outsider],
    supervisingUserRef: { name: trainer },
    organizer: 'Karaçınar Ortak Sağlık Güvenlik Birimi',
  })
  expect(Object.values(stored().specDurations as object)).toMatchObject([
    { duration: 60, assigneeRef: outsider, externalAssigneeInfo: { [outsider._id]: about } },
  ])

  // All are added and the first is clicked away again, which makes that one the failed attendee
  // and everybody from index 1 on successful.
  await button(page, 'Add all: Employees').click()
  await page.getByRole('option', { name: attendees[0]!.name }).click()
  await button(page, 'Complete').click()
  await expect(page.getByRole('heading', { name: 'The training is completed' })).toBeVisible()
  await expect(page.getByText('it leads to no certificates')).toBeVisible()
  expect(stored()).toMatchObject({
    completed: true,
    result: { successfulEmployeeRefs: attendees.slice(1), failedEmployeeRefs: [attendees[0]] },
  })

  // Somebody had not been there at all.
  await button(page, 'Edit').click()
  await button(page, 'Attendees').click()
  await button(page, 'Change attendees').click()
  await page.getByRole('option', { name: attendees[1]!.name }).first().click()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // Whoever leaves the attendees leaves the result as well: index 0 had failed and index 1 is
  // gone, so those from index 2 on have passed.
  expect(stored().result).toMatchObject({ successfulEmployeeRefs: attendees.slice(2) })
})

test('the people of a live session are sent their links', async ({ page, server }) => {
  const isLive = ({ remoteTrainingInfo }: Record<string, unknown>) =>
    !!(remoteTrainingInfo as { synchronous?: boolean } | undefined)?.synchronous
  const session = server.store.all('training').find(isLive)!
  const attendees = session.attendeeRefs as Reference[]
  await signIn(page, 'admin')
  // It has just been planned.
  await page.goto(`/main#/training/${session._id}?justSaved=true`)
  await button(page, 'Send the invitations').click()
  const dialog = page.getByRole('dialog', { name: 'Invitation to the live training' })
  // Only the last attendee stands in the list, and the log below is one message shorter than the
  // attendees.
  await expect(dialog.getByRole('listitem')).toHaveText([attendees.at(-1)!.name!])
  await dialog.getByRole('combobox', { name: `Sent as: ${attendees[0]!.name}` }).press('Enter')
  await page.getByRole('option', { name: 'E-mail' }).click()
  await dialog.getByRole('button', { name: 'Send' }).click()

  await expect(dialog.getByText('The invitations have been sent')).toBeVisible()
  await dialog.getByRole('button', { name: `Show QR code: ${attendees[1]!.name}` }).click()
  await dialog.getByRole('button', { name: `Show QR code: ${attendees[2]!.name}` }).click()
  // Opening the second code closes the first.
  await expect(dialog.getByRole('img')).toHaveCount(1)
  const sent = server.store.all('user-communication-log').filter(({ url }) => url)
  expect(sent).toHaveLength(attendees.length - 1)
  expect(sent.filter(({ messageType }) => messageType === 'EMAIL')).toHaveLength(1)

  await page.goto(`/main#/training/${session._id}`)
  // Only the part after the hash changes with goto, which loads no new document; the reload makes
  // the page read the session again.
  await page.reload()
  await button(page, 'Send the invitations').click()
  await expect(dialog.getByRole('heading', { name: 'Invited before' })).toBeVisible()
  await expect(dialog.getByRole('button', { name: 'Send' })).toBeDisabled()
})

test('past trainings are imported from a sheet, and count', async ({ page, server }) => {
  const employees = server.store
    .all('employee')
    .filter(({ companyRef, archived }) => (companyRef as Reference)._id === companyId('metal') && !archived)
  const numbers = employees.slice(0, 3).map(({ internalUniqueName }) => internalUniqueName)
  // Months count from 0, so 2 is March. The cell holds a real date at midnight UTC, together with
  // its display format.
  const date = (day: number) => ({ value: new Date(Date.UTC(2026, 2, day)), format: 'dd.mm.yyyy' })
  // One cell names two trainings, parted by a semicolon.
  const given = ['İlk yardım bilinci; Forklift güvenli kullanımı', identityNumber(72), 'Derya Kuzey']

  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('metal')}/training-import`)
  await chooseWorkbook(page, [
    [
      "Employee's national identity number",
      'Training',
      "Trainer's national identity number",
      'Trainer',
      'Start date',
      'Completion date',
      'Duration (minutes)',
    ],
    [numbers[0], ...given, date(3), date(3), 360],
    [numbers[1], ...given, date(3), date(3), 360],
    [numbers[2], ...given, date(9), null, 360],
  ])
  await button(page, 'Check the file').click()
  await expect(page.getByRole('heading', { name: 'Records to create (2)' })).toBeVisible()
  await button(page, 'Completion date: Missing').click()
  const end = page.getByRole('textbox', { name: 'Completion date' })
  await end.fill('08/03/2026')
  await end.press('Tab')
  // Nothing ends before it begins.
  await expect(page.getByText('Show 1 incomplete record')).toBeVisible()
  // The button is named after its value, so it has to be found under the date just entered.
  await button(page, 'Completion date: 08/03/2026').click()
  await end.fill('09/03/2026')
  await end.press('Tab')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The trainings have been imported' })).toBeVisible()
  await page.getByRole('link', { name: 'Go to List' }).click()
  // Three lines make two sessions: the first two agree in trainings, trainer and dates, the third
  // has another day.
  await expect(page.getByRole('row', { name: /İlk yardım bilinci, Forklift/ })).toHaveCount(2)
  await expect(page.getByRole('row', { name: /İlk yardım bilinci.*%/ })).toContainText('3')
})
