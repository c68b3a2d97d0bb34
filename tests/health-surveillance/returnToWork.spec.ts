/*
 * Follows one employee through a return-to-work assessment that also produces a referral, a
 * sick-leave report and a refused permit. The records it starts from are picked from the store
 * first, because the form is filled with their names and times. One save is made to fail halfway,
 * and the retry must complete the set without doubling anything. An edit afterwards changes the
 * cause, and the store is compared once more.
 */
import type { Page } from '@playwright/test'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const path = 'returntowork-assessment'
const referrals = 'healthcare/examination-referral'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * Gives undefined for a missing reference, so records without one drop out of a comparison and
 * don't throw.
 */
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/**
 * A day is counted as 86,400,000 ms, and en-GB writes it as the form takes it: on 1 December 2026,
 * dayIn(3) gives 04/12/2026.
 */
const dayIn = (days: number) => new Date(Date.now() + days * 86_400_000).toLocaleDateString('en-GB')

/** As it is typed in the browser's time zone. */
const timeOf = (time: unknown) =>
  new Date(Number(time))
    .toLocaleString('en-GB', { dateStyle: 'short', timeStyle: 'short', timeZone: 'Europe/Istanbul' })
    .replace(',', '')

/**
 * The option's name is matched in part and the first hit is taken, so a fragment such as "Gebze"
 * or "S93" is enough.
 */
async function choose(page: Page, field: string | RegExp, text: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
  await page.keyboard.press('Escape')
}

test('somebody comes back from a sick leave with restrictions, a referral and another leave', async ({
  page,
  server,
  pageErrors,
}) => {
  // The rule for the referral further down answers with a 500, which is announced here as
  // expected.
  pageErrors.expect(/500/)
  // The leave must belong to an incident and have been written by the doctor who signs in below.
  // Employee, incident and earlier assessment are all derived from it.
  const leave = server.store
    .all('examinationReport')
    .find((one) => one.relatedIncidentRef && idOf(one.createdByRef) === sampleUserId('doctor'))!
  const employeeId = idOf(leave.employeeRef)!
  const incident = server.store.get('incident', idOf(leave.relatedIncidentRef)!)!
  const earlier = server.store.all(path).find((one) => idOf(one.employeeRef) === employeeId)!
  // Counts this employee's records from the last hour (3,600,000 ms), which keeps older seeded
  // ones out of the comparisons.
  const made = (address: string) =>
    server.store
      .all(address)
      .filter(
        (one) => idOf(one.employeeRef) === employeeId && Number(one.creationDate) > Date.now() - 3_600_000,
      )

  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/returntowork-assessment/new`)
  const admission = page.getByRole('textbox', { name: /^Admission time/ })
  await admission.fill(timeOf(earlier.startTime))
  await admission.press('Tab')
  await expect(page.getByText('already has a return-to-work assessment at this time').first()).toBeVisible()
  // The discharge time is expected ten minutes (600,000 ms) after admission: 14:05 brings 14:15.
  const yesterday = Date.now() - 86_400_000
  await admission.fill(timeOf(yesterday))
  await admission.press('Tab')
  await expect(page.getByRole('textbox', { name: /^Discharge time/ })).toHaveValue(
    timeOf(yesterday + 600_000),
  )

  await page.getByRole('radio', { name: 'Incident', exact: true }).check()
  await choose(page, 'Related incident', String(incident.uniqueName))
  const notes = page.getByRole('textbox', { name: 'Notes on the cause' })
  await choose(page, 'Sick-leave report of the absence', String(leave.uniqueName))
  await expect(notes).toHaveValue(String(leave.description))
  await notes.fill('Walks without pain')
  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  await expect(section(page, 'Referral')).toBeHidden()

  const permits = section(page, 'Work activity permits')
  await permits.getByRole('switch', { name: 'Decide on work activity permits' }).click()
  // "Unfit" for one permit has to turn the result from "Fit for work" into "Fit with
  // restrictions", and with that the referral section can be used.
  await permits
    .getByRole('radiogroup', { name: 'Work at height' })
    .getByRole('radio', { name: 'Unfit', exact: true })
    .check()
  await expect(page.getByRole('radio', { name: 'Fit with restrictions' })).toBeChecked()
  await section(page, 'Referral').getByRole('switch').click()
  await choose(page, 'Clinic', 'Orthopaedics')
  const report = section(page, 'Sick-leave report')
  await report.getByRole('switch', { name: 'Sick-leave report' }).click()
  await expect(report.getByRole('radio', { name: 'Occupational accident' })).toBeChecked()
  // Another cause was pressed by mistake.
  await report.getByRole('radio', { name: 'Illness', exact: true }).check()
  await report.getByRole('radio', { name: 'Occupational accident' }).check()
  await report.getByRole('combobox', { name: 'Related incident' }).click()
  await page.getByRole('option', { name: String(incident.uniqueName) }).click()
  await report.getByRole('textbox', { name: /^Last day/ }).fill(dayIn(3))
  await report.getByRole('textbox', { name: /^Physician/ }).fill('Dr. Selin Arıkan')
  // So was another result.
  await page.getByRole('radio', { name: 'Fit for work', exact: true }).check()
  await expect(report).toBeHidden()
  // Nothing in the report is typed again from here on, so what was entered before it was hidden
  // has to come back with it.
  await page.getByRole('radio', { name: 'Fit with restrictions' }).check()

  await choose(page, /^Issued by/, 'Gebze')

  // Fails the first POST of a referral and no later one. The first press of Save stops at the
  // missing diagnosis before that request is sent; the second press runs into the failure.
  server.control.addRule({ path: `tulan/${referrals}`, method: 'POST', status: 500, times: 1 })
  await button(page, 'Save and complete').first().click()
  await page.getByRole('alert').filter({ hasText: 'Not saved yet' }).getByRole('button').first().click()
  await choose(page, 'Diagnosis *', 'S93')
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText('“Referral” could not be saved.')).toBeVisible()
  await button(page, 'Try again').click()

  await expect(
    page.getByRole('heading', { name: 'The return-to-work assessment has been saved' }),
  ).toBeVisible()
  await expect(page.getByRole('button', { name: 'Print the sick-leave report' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Print the referral' })).toBeVisible()
  await expect(permits.getByText('Unfit')).toBeVisible()
  // The save was pressed again after a partial failure, so a second assessment would show up in
  // others.
  const [assessment, ...others] = made(path)
  expect(others).toEqual([])
  // The list has to match in length and order: the leave first, then the incident.
  expect(assessment).toMatchObject({
    notes: 'Walks without pain',
    result: 'RESTRICTED',
    state: 'COMPLETED',
    stemmingEntityRefs: [{ _id: leave._id }, { _id: incident._id }],
  })
  const origin = { _id: assessment!._id }
  expect(made(referrals)).toMatchObject([{ stemmingEntityRefs: [origin] }])
  expect(made('examinationReport')).toMatchObject([
    { stemmingEntityRefs: [origin], relatedAbstractExaminationRef: origin, relatedIncidentId: incident._id },
  ])
  expect(made('activity-permission')).toMatchObject([
    { stemmingEntityRefs: [origin], approvalStatus: 'DENIED' },
  ])

  // What was typed stays when another cause is chosen.
  await button(page, 'Edit').first().click()
  await page.getByRole('radio', { name: 'Other', exact: true }).check()
  // Emptying the field removes the leave from the stored references, while the notes that were
  // once filled from it stay.
  await page.getByRole('combobox', { name: 'Sick-leave report of the absence' }).fill('')
  await page.keyboard.press('Control+Enter')

  await expect(button(page, 'Edit')).toBeVisible()
  expect(server.store.get(path, assessment!._id)).toMatchObject({
    notes: 'Walks without pain',
    stemmingEntityRefs: [{ _id: incident._id }],
  })
  // Saving the edit must not create the permit decision a second time.
  expect(made('activity-permission')).toHaveLength(1)

  await page.getByRole('link', { name: 'Return-to-work assessments' }).click()
  const row = page.getByRole('row', { name: String(incident.name) }).first()
  await expect(row.getByText('Fit with restrictions')).toBeVisible()
})
