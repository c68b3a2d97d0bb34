/*
 * Plans visits and examinations on a calendar and checks the result on the page and in the demo
 * server's store. Dragging is done with the mouse on a desktop page and with a finger on a
 * phone-sized one, while server rules delay, refuse or drop single answers to see whether the page
 * keeps the right state. Hours are compared in the browser's time zone, and counting requests
 * tells whether a gesture has moved anything. The last test reads the capacity plan and the audit
 * reports from the page alone.
 */
import type { Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { swipe } from '../finger.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const day = 86_400_000

/** In the time zone of the tests' browser. */
const hourOf = (time: unknown) =>
  new Date(Number(time)).toLocaleTimeString('en-GB', { timeZone: 'Europe/Istanbul', timeStyle: 'short' })

/** Drags what is under the pointer to an hour of the first day that is shown. */
async function dragTo(page: Page, hour: string, beforeDrop?: () => Promise<unknown>): Promise<void> {
  const row = (await page.getByText(hour, { exact: true }).boundingBox())!
  const first = (await page.getByRole('columnheader').first().boundingBox())!
  // The column header gives the middle of the day, and the hour's label gives the height. A header
  // at x 100 with a width of 120 and a label at y 300 lead to the point (160, 305).
  const [x, y] = [first.x + first.width / 2, row.y + 5]
  // The pointer must already rest on what is to be dragged, so callers hover over it first.
  await page.mouse.down()
  // Goes past the target and comes back in small steps, so that the page gets a series of moves,
  // as from a hand, and not a single jump.
  await page.mouse.move(x + 20, y + 60, { steps: 5 })
  await page.mouse.move(x, y, { steps: 5 })
  // Runs while the button is still held, which lets a caller wait for something in the middle of a
  // drag.
  await beforeDrop?.()
  await page.mouse.up()
}

test('visits are dragged into the week, moved, resized by keyboard and taken off again', async ({
  page,
  server,
}) => {
  // Reads the store afresh at each call. It refers to a constant declared further down, which
  // works because it is first called after that declaration has run.
  const stored = () =>
    server.store.all('visit').find(({ _id }) => _id === waiting._id) as Record<string, unknown>
  await signIn(page, 'safety')
  const waiting = server.store.all('visit').find(
    (visit) =>
      !visit.dueDate &&
      visit.name === 'Mavikum Tersanecilik ziyareti' &&
      // The physician's: whoever may plan visits plans those of the others too.
      visit.relatedConcept === 'VISIT_DOCTOR',
  )!
  await page.goto(`/main#/company/${companyId('metal')}/list/visit`)
  await page.getByRole('button', { name: 'Next week' }).click()

  const entry = page.getByRole('listitem').filter({ hasText: /Mavikum.*Defne Yalınkaya · 180 min/ })
  await entry.getByText('Mavikum').hover()
  await dragTo(page, '10:00')
  const event = page.getByRole('button', { name: /^\d.*Mavikum Tersanecilik · Defne/ })
  // 180 minutes from 10:00 end at 13:00. The dot in the pattern stands for whichever character
  // separates the two times.
  await expect(event).toHaveAccessibleName(/^10:00.13:00/)
  await expect(entry).toHaveCount(0)
  // Polled, because the page may show the new time before the server has stored it.
  await expect.poll(() => hourOf(stored().dueDate)).toBe('10:00')
  // The hour alone would also fit a week in the past; this rules out a date more than a day back.
  expect(Number(stored().dueDate)).toBeGreaterThan(Date.now() - day)

  // By its edge, where it must not jump, and once more before the first move is answered.
  server.control.addRule({ path: 'tulan/scheduleable', delay: 1500, times: 1 })
  // The wait is set up before the drag that causes the answer, and is not awaited yet, since a
  // second drag has to begin in the meantime.
  const answer = page.waitForResponse(/tulan\/scheduleable$/)
  await event.hover({ position: { x: 20, y: 3 } })
  await dragTo(page, '11:00')
  await event.hover({ position: { x: 20, y: 3 } })
  // Holds the visit over 14:00 until the late answer about 11:00 has arrived, plus a moment for
  // the page to take it in. That answer must not pull the visit back to 11:00.
  await dragTo(page, '14:00', async () => {
    await (await answer).finished()
    await page.waitForTimeout(100)
  })
  await expect(event).toHaveAccessibleName(/^14:00.17:00/)
  await expect.poll(() => hourOf(stored().dueDate)).toBe('14:00')

  // The next save is refused once, and the visit has to return from 09:00 to the 14:00 that is
  // stored.
  server.control.addRule({ path: 'tulan/scheduleable', status: 500, times: 1 })
  await event.hover({ position: { x: 20, y: 8 } })
  await dragTo(page, '09:00')
  await expect(page.getByText('The calendar entry could not be saved.')).toBeVisible()
  await expect(event).toHaveAccessibleName(/^14:00.17:00/)

  await event.press('Enter')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Duration' }).fill('90')
  // Stored, though the answer doesn't say how.
  server.control.addRule({ path: 'tulan/scheduleable', status: 200, done: true, times: 1 })
  await dialog.getByRole('button', { name: 'Save' }).click()
  // The page has to show the new length by itself: 90 minutes from 14:00 end at 15:30.
  await expect(event).toHaveAccessibleName(/^14:00.15:30/)

  await page.getByRole('spinbutton', { name: 'Working day starts at' }).fill('6')
  await expect(page.getByText('06:00', { exact: true })).toBeVisible()

  // Kept now, because the due date disappears from the store when the visit is taken off, and its
  // day is needed again for the dialog.
  const planned = new Date(Number(stored().dueDate))
  await event.hover({ position: { x: 20, y: 8 } })
  await page.mouse.down()
  // Drops the visit on the list beside the calendar. The steps are spelled out because dragTo can
  // only aim at an hour of the first day.
  const box = (await page.getByRole('heading', { name: 'To be planned' }).boundingBox())!
  await page.mouse.move(box.x + 40, box.y + 80, { steps: 5 })
  await page.mouse.move(box.x + 40, box.y + 10, { steps: 5 })
  await page.mouse.up()
  await expect(event).toHaveCount(0)
  expect(stored().dueDate).toBeUndefined()

  await page.getByRole('button', { name: 'Plan: Mavikum Tersanecilik' }).last().click()
  // This locale writes day, month and year, such as 05/03/2030, in the order the field is given
  // them.
  const date = planned.toLocaleDateString('en-GB', { timeZone: 'Europe/Istanbul' })
  await dialog.getByRole('textbox', { name: 'Date and time' }).fill(`${date} 08:30`)
  await dialog.getByRole('button', { name: 'Save' }).click()
  // The 90 minutes set earlier have outlived the time off the calendar: 08:30 to 10:00.
  await expect(event).toHaveAccessibleName(/^08:30.10:00/)
  await event.press('Enter')
  await dialog.getByRole('button', { name: 'Take off the calendar' }).click()
  await expect(event).toHaveCount(0)
})

test('on a phone a swipe over a visit moves nothing, also after a finger has rested on it', async ({
  openAs,
  server,
}) => {
  const page = await openAs('safety', `/main#/company/${companyId('metal')}/list/visit`, {
    viewport: { width: 390, height: 700 },
    hasTouch: true,
    isMobile: true,
  })
  const plan = page.getByRole('button', { name: /^Plan: / }).first()
  // The label is "Plan: " followed by the name, so cutting off the prefix leaves what the planned
  // visit is later found by.
  const company = (await plan.getAttribute('aria-label'))!.slice('Plan: '.length)
  await plan.tap()
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).tap()
  const event = page.getByRole('button', { name: new RegExp(`^\\d\\d:.*${company}`) }).first()
  await expect(event).toBeVisible()
  const moves = () => server.control.requests.filter(({ path }) => path.endsWith('tulan/scheduleable')).length
  // Counted after the visit was planned, so that any request from that step is left out.
  const before = moves()

  async function drag(down: number, rest: number): Promise<void> {
    // Brings the visit to the middle before each gesture, since an earlier swipe may have scrolled
    // it away and the finger needs room to move.
    await event.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    const { x, y, height } = (await event.boundingBox())!
    const start = [x + 30, y + height / 2] as const
    await swipe(page, start, [start[0], start[1] + down], rest)
    // A finger on a page that still glides would only stop it.
    await page.waitForTimeout(700)
  }
  // Resting without moving, and moving without resting, must send nothing. Only the third gesture,
  // 60 pixels after a rest of 600, counts as a move, which makes the total before + 1.
  await drag(0, 600)
  await drag(60, 0)
  await drag(60, 600)
  await expect.poll(moves).toBe(before + 1)
  await drag(60, 0)
  // No polling is needed here: the pause at the end of drag has given an unwanted request time to
  // appear.
  expect(moves()).toBe(before + 1)
})

test('examinations are planned one by one and all at once', async ({ page, server }) => {
  const metal = companyId('metal')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const appointments = () =>
    server.store
      .all('appointment')
      .filter(({ companyRef }) => (companyRef as { _id: string } | undefined)?._id === metal)
  // Shrinks as appointments get a date, because the store is read at each call.
  const waiting = () => appointments().filter(({ dueDate }) => !dueDate)
  const next = new Date(Date.now() + 40 * day)
  const date = next.toLocaleDateString('en-GB', { timeZone: 'Europe/Istanbul' })

  await signIn(page, 'doctor')
  // Visiting the company's page first gives the browser something to go back to from the address
  // of the dialog.
  await page.goto(`/main#/company/${metal}`)
  await expect(page.getByRole('heading', { name: 'About the company' })).toBeVisible()
  await page.goto(`/main#/company/${metal}/appointment/Vaccination/A%C5%9F%C4%B1///`)
  const dialog = page.getByRole('dialog', { name: 'New appointment' })
  await expect(dialog.getByRole('combobox', { name: 'Type' })).toHaveValue('Vaccination')
  await expect(dialog.getByRole('combobox', { name: 'Physician' })).toHaveValue('Defne Yalınkaya')
  const { name: employee } = waiting()[0]!
  await dialog.getByRole('combobox', { name: 'Employee' }).fill(String(employee))
  await page
    .getByRole('option', { name: String(employee) })
    .first()
    .click()
  await dialog.getByRole('textbox', { name: 'Date and time' }).fill(`${date} 10:15`)
  await dialog.getByRole('textbox', { name: 'Duration' }).fill('5')
  // On phones that closes things.
  await page.goBack()
  // Going back with a half-filled form has to ask first; after Cancel the address still belongs to
  // the appointment.
  const question = page.getByRole('dialog', { name: 'Please confirm' })
  await question.getByRole('button', { name: 'Cancel' }).click()
  await expect(page).toHaveURL(/appointment/)
  // What the agenda has by now tells that it was made.
  server.control.addRule({ path: 'tulan/appointment', method: 'POST', vanish: true, done: true, times: 1 })
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('The appointment has been created.')).toBeVisible()
  await expect(dialog).toHaveCount(0)
  const made = appointments().find(({ appointmentType }) => appointmentType === 'Vaccination')!
  expect(made).toMatchObject({
    durationInMilliseconds: 300_000,
    employeeRef: { type: 'EMPLOYEE', name: employee },
    assigneeRefs: [{ name: 'Defne Yalınkaya' }],
  })
  expect(hourOf(made.dueDate)).toBe('10:15')

  // Taken before the automatic planning, which leaves nothing waiting; the message must name this
  // earlier number.
  const count = waiting().length
  await button('Plan automatically').click()
  await expect(button('Create')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Start date' }).fill(`${date} 08:00`)
  // The end is the start with its year raised by one: 05/03/2030 becomes 05/03/2031.
  await page
    .getByRole('textbox', { name: 'End date' })
    .fill(`${date.replace(/\d{4}$/, (year) => String(Number(year) + 1))} 08:00`)
  await button('Create').click()
  await expect(page.getByText(`Appointments made: ${count}. Still to be planned: 0.`)).toBeVisible()
  await expect(page.getByText('Nothing is waiting to be planned.')).toBeVisible()
  const { body } = server.control.requests.findLast(({ path }) => path.endsWith('auto-generate'))!
  // No length or weekdays were entered, so these are what the form sends by itself: five weekdays
  // and 900,000 milliseconds, or 15 minutes.
  expect(body).toMatchObject({ includedWeekDays: [1, 2, 3, 4, 5], durationMillis: 900_000 })
})

test('capacity and audit risk tell who is overbooked and what it could cost', async ({ page }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/capacity-plan')
  const row = page.getByRole('row', { name: /Emre Taşdelen/ })
  await expect(row.getByText('Overbooked').first()).toBeVisible()
  await page.getByRole('button', { name: /^\d.* - / }).click()
  await page.getByText('This month', { exact: true }).click()
  await expect(row.getByRole('cell')).toHaveCount(3)
  // The chosen period is kept in the address as two numbers.
  await expect(page).toHaveURL(/capacity-plan\/\d+\/\d+$/)

  await page.goto('/main#/list/audit-reports')
  // The table of the chart's values names it too.
  const company = page.getByRole('row', { name: /Yıldırak Metal/ }).first()
  const total = company.getByRole('cell').last()
  // The amount is read from the list, and the report behind the link must show the same text, so
  // the two pages are checked against each other.
  const amount = (await total.innerText()).trim()
  await total.getByRole('link').click()
  await expect(page.getByRole('definition').filter({ hasText: amount }).first()).toBeVisible()
  await expect(page.getByRole('row', { name: /Appointment of health support staff.*At risk/ })).toBeVisible()
})
