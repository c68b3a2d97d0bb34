/*
 * Checks how vital signs travel between the questionnaire, the examination, their own records and
 * a sheet. Measurements are entered through the pages or put straight into the store, as if
 * somebody else had taken them. The tests then look at which value wins: the last answers, a newer
 * measurement or what the doctor has typed. They also hold the stored times against those of the
 * visit, and see that records go when they are deleted.
 */
import { newRecordId } from '../../demo-server/records/recordIds.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'

test('vital signs are stored with their examination and deleted with it', async ({ page, server }) => {
  const vitals = () => server.store.all('health-vital')
  // The latest measurement by start time. Its employee has earlier answers for the form to begin
  // with.
  const [last] = vitals().toSorted((one, other) => Number(other.startTime) - Number(one.startTime))
  const { _id: employeeId } = last!.employeeRef as { _id: string }
  // Compared after the dialog, where nothing may be stored yet, and again after the deletion.
  const count = vitals().length
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/examination//periodic`)
  // The questionnaire begins with the last answers, which must not replace what is measured now.
  const pressure = page.getByRole('textbox', { name: /^Blood pressure/ })
  await expect(pressure).toHaveValue(`${last!.sistolicPressure}/${last!.diastolicPressure}`)

  // The examination took place two days ago.
  const admission = page.getByRole('textbox', { name: /^Admission/ })
  // The day is taken in Istanbul time, since around midnight the machine's own zone could give
  // another date.
  const day = new Date(Date.now() - 2 * 86_400_000).toLocaleDateString('en-GB', {
    timeZone: 'Europe/Istanbul',
  })
  await admission.fill(`${day} 09:30`)
  await admission.press('Tab')
  // Discharge follows admission by ten minutes.
  await expect(page.getByRole('textbox', { name: /^Discharge/ })).toHaveValue(`${day} 09:40`)
  const changeSource = page.getByRole('button', { name: 'Click here' })
  // Switches from the last answers to a blank questionnaire. A second click further down switches
  // back.
  await changeSource.click()
  await expect(pressure).toHaveValue('')

  const section = page.getByRole('region', { name: 'Vital signs' })
  await section.getByRole('button', { name: 'Add vital signs' }).click()
  const dialog = page.getByRole('dialog', { name: 'Vital signs' })
  await expect(dialog.getByText(/taken over from the last measurement/)).toBeVisible()
  await expect(dialog.getByRole('textbox', { name: /^Weight/ })).toHaveValue(String(last!.weight))
  // Three digits behind a comma are thousands.
  await dialog.getByRole('textbox', { name: /^Temperature/ }).fill('36,575')
  await page.keyboard.press('Tab')
  await expect(dialog.getByText('At most 50')).toBeVisible()
  await dialog.getByRole('textbox', { name: /^Temperature/ }).fill('36,5')
  // Just above the upper limit of 330, so the message has to appear before a plausible value is
  // entered.
  await dialog.getByRole('textbox', { name: 'Systolic' }).fill('335')
  await expect(dialog.getByText(/lies between 10 and 330/)).toBeVisible()
  await dialog.getByRole('textbox', { name: 'Systolic' }).fill('135')
  await dialog.getByRole('textbox', { name: 'Diastolic' }).fill('85')
  await dialog.getByRole('button', { name: 'OK' }).click()
  await expect(section.getByRole('cell', { name: '135 / 85' })).toBeVisible()
  // OK only adds the measurement to the form. The record is created when the examination is saved.
  expect(vitals()).toHaveLength(count)

  // What was measured now stands in the questionnaire too, whichever answers it begins with.
  await expect(pressure).toHaveValue('135/85')
  await changeSource.click()
  await expect(page.getByText(/^The answers below are those of/)).toBeVisible()
  await expect(pressure).toHaveValue('135/85')
  // The dialog had taken over the last weight. Changing it in the questionnaire must reach the
  // vital signs as well, which are stored with 70.5 below.
  await page.getByRole('textbox', { name: /^Weight/ }).fill('70,5')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  // After saving, the address holds the id of the new examination, 24 hexadecimal digits.
  const examinationId = /examination\/([0-9a-f]{24})/.exec(page.url())?.[1]
  const timeOfVisit = () => server.store.get('examination', examinationId!)!.startTime
  // The record carries the time of the visit, not that of the entry, and points back to its
  // examination.
  expect(vitals()).toContainEqual(
    expect.objectContaining({
      startTime: timeOfVisit(),
      sistolicPressure: 135,
      diastolicPressure: 85,
      weight: 70.5,
      stemmingEntityRefs: [expect.objectContaining({ _id: examinationId })],
    }),
  )

  // They move along when the time of the examination is corrected.
  const entered = timeOfVisit()
  // Kept to the header of the record, so that an Edit button elsewhere on the page cannot match.
  const edit = page.locator('.record-header').getByRole('button', { name: 'Edit', exact: true })
  await edit.click()
  await admission.fill(`${day} 08:15`)
  await admission.press('Tab')
  await page.keyboard.press('Control+Enter')
  await expect(edit).toBeVisible()
  expect(timeOfVisit()).not.toBe(entered)
  // One record at the new time means that the old one was moved and not copied.
  expect(vitals().filter(({ startTime }) => startTime === timeOfVisit())).toHaveLength(1)

  await page.getByRole('button', { name: 'Delete', exact: true }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click()
  await expect(page).toHaveURL(new RegExp(`employee/${employeeId}$`))
  // Polled because the store is read directly, and the deletion of the vital signs may finish
  // after the page has changed.
  await expect.poll(() => vitals().length).toBe(count)

  // The blank questionnaire of the next employee is blank.
  const companyOf = ({ companyRef }: Record<string, unknown>) => (companyRef as { _id: string })._id
  // Another employee of the same company who has had an examination, so there are answers that
  // could be taken over.
  const others = server.store
    .all('examination')
    .filter((one) => companyOf(one) === companyOf(last!))
    .map(({ employeeRef }) => (employeeRef as { _id: string })._id)
  await page.goto(`/main#/employee/${others.find((id) => id !== employeeId)}/examination//periodic`)
  await changeSource.click()
  await expect(page.getByText(/^To take over the answers of/)).toBeVisible()
  // Neither that employee's last answers nor the 135/85 entered before may appear here.
  await expect(pressure).toHaveValue('')
})

test('an examination begins with what the nurse has measured since the last one', async ({
  page,
  server,
}) => {
  const { store } = server
  // The latest periodic examination that has answers, so that the new form has something to begin
  // with.
  const last = store
    .all('examination')
    .filter(({ _class, observations }) => String(_class).endsWith('PeriodicExamination') && observations)
    .toSorted((one, other) => Number(one.startTime) - Number(other.startTime))
    .at(-1)!
  const { employeeRef, companyRef, ownerId } = last
  const { _id: employeeId } = employeeRef as { _id: string }
  // Puts a measurement straight into the store, past the open page. The time is taken at each
  // call, so a later call is also the newer measurement.
  const measure = (measures: object) => {
    const startTime = Date.now()
    const vital = { _id: newRecordId(), employeeRef, companyRef, ownerId, startTime, creationDate: startTime }
    store.put('health-vital', { ...vital, ...measures })
  }
  measure({ sistolicPressure: 165, diastolicPressure: 102 })
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/examination//periodic`)
  const field = (name: RegExp) => page.getByRole('textbox', { name })
  await expect(field(/^Blood pressure/)).toHaveValue('165/102')
  // The new measurement has no weight, so this value must come from earlier answers. Newer values
  // replace only what was measured.
  await expect(field(/^Weight/)).not.toHaveValue('')
  await expect(page.getByText('165 / 102 mmHg')).toBeVisible()

  // An examination of the day before knows nothing of it.
  for (const [admission, pressure] of [
    ['27/12/2026 09:30', /^(?!165).+\/\d+$/],
    ['28/12/2026 09:30', '165/102'],
  ] as const) {
    // Moving admission to the day before must bring back an older pressure, which the pattern
    // accepts as long as it does not begin with 165. Moving it forward again restores 165/102.
    await field(/^Admission/).fill(admission)
    await field(/^Admission/).press('Tab')
    await expect(field(/^Blood pressure/)).toHaveValue(pressure)
  }

  // What comes while the form is open is shown before it is stored, and leaves alone what was typed.
  await field(/^Blood pressure/).fill('150/90')
  measure({ sistolicPressure: 170, diastolicPressure: 100, pulseRate: 111 })
  // The first attempt stores nothing and shows what has arrived: the untouched pulse becomes 111,
  // while the typed 150/90 stays and 170/100 is passed over. The second attempt saves.
  await page.keyboard.press('Control+Enter')
  await expect(page.getByText(/new vital signs have been entered meanwhile/)).toBeVisible()
  await expect(field(/^Pulse/)).toHaveValue('111')
  await expect(field(/^Blood pressure/)).toHaveValue('150/90')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()

  // A measurement taken after the examination was saved must not change its answers, even when it
  // is opened for editing.
  measure({ pulseRate: 55 })
  await page.reload()
  await page.locator('.record-header').getByRole('button', { name: 'Edit', exact: true }).click()
  await expect(field(/^Pulse/)).toHaveValue('111')
})

test('vital signs that were taken by themselves', async ({ page, server }) => {
  const path = 'health-vital'
  const [employee] = server.store.all('employee')
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee!._id}/health-vital-new`)
  const time = page.getByRole('textbox', { name: /^Time of measurement/ })
  await time.fill('01/12/2026 10:00')
  await time.press('Tab')
  // Height and weight of an earlier day alone are no measurement.
  await expect(page.getByText(/taken over from the last measurement/)).toBeVisible()
  await expect(page.getByText('Enter at least one measurement.')).toBeVisible()
  // Any real measurement is enough to lift the message. The unusual pulse also serves to find the
  // new record in the store.
  await page.getByRole('textbox', { name: 'Pulse' }).fill('111')
  await expect(page.getByText('Enter at least one measurement.')).toBeHidden()
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'The vital signs have been saved' })).toBeVisible()
  const { _id, uniqueName, startTime, endTime } = server.store
    .all(path)
    .find(({ pulseRate }) => pulseRate === 111)!
  // Ten minutes in milliseconds, although only the start was entered.
  expect(Number(endTime) - Number(startTime)).toBe(600_000)

  await page.getByRole('link', { name: 'Go to the list' }).click()
  await page.getByRole('searchbox', { name: 'Search in this list' }).fill(String(uniqueName))
  const row = page.getByRole('row', { name: String(uniqueName) })
  await expect(row).toBeVisible()
  // On a phone the card leads to the record too.
  const size = page.viewportSize()!
  // At this width the list shows cards instead of table rows. The old size comes back afterwards
  // because the deletion looks for the row again.
  await page.setViewportSize({ ...size, width: 360 })
  await expect(page.getByRole('listitem').getByRole('link', { name: String(uniqueName) })).toBeVisible()
  await page.setViewportSize(size)
  await row.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(row).toBeHidden()
  expect(server.store.get(path, _id)).toBeFalsy()
})

test('vital signs from a sheet', async ({ page, server }) => {
  const company = companyId('metal')
  const employee = server.store
    .all('employee')
    .find(({ companyRef }) => (companyRef as { _id: string })._id === company)!
  await signIn(page, 'doctor')
  await page.goto(`/main#/company/${company}/health-vital-import`)
  await chooseWorkbook(page, [
    ['Registry or identity no.', 'Height', 'Weight', 'Pulse', 'Systolic', 'Diastolic', 'Date of measurement'],
    [employee.internalUniqueName, 175, '70,5', 72, 120, 80, '15.03.2026'],
  ])
  await page.getByRole('button', { name: 'Check the file' }).click()
  await expect(page.getByText(String(employee.name))).toBeVisible()
  // It was in the evening of another day.
  await page.getByRole('button', { name: /^Date of measurement:/ }).click()
  const time = page.getByRole('textbox', { name: 'Date of measurement' })
  await time.fill('16/03/2026 22:15')
  await time.press('Tab')
  await expect(page.getByText('16/03/2026 22:15')).toBeVisible()
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'The vital signs have been imported' })).toBeVisible()
  // The time typed in the page is Istanbul time, so 22:15 is 19:15 UTC.
  const startTime = Date.parse('2026-03-16T22:15+03:00')
  // The index is worked out on import: 70.5 / (1.75 × 1.75) is about 23.02, stored as 23. The end
  // again lies ten minutes after the start.
  expect(server.store.all('health-vital').at(-1)).toMatchObject({
    weight: 70.5,
    bodyMassIndex: 23,
    startTime,
    endTime: startTime + 600_000,
  })
})
