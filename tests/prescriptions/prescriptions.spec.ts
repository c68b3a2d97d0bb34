/*
 * Takes prescriptions through the browser from writing to signing, sending and deletion, and
 * reports an examination to the ministry. The tests pick their employee or record from the demo
 * server's store, act on the page with the small locator helpers below, and then compare the store
 * with what the page says. Failures are arranged beforehand as rules on the server's control,
 * which also keeps the requests that came in, so a test can tell a repeated submission from a mere
 * question about its state. The steps within a test build on each other and can't be reordered.
 */
import type { Locator, Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'

type Scope = Page | Locator

/**
 * The exact name matters: "Save" would otherwise also find "Save and complete" and "Save As
 * Template".
 */
const button = (within: Scope, name: string) => within.getByRole('button', { name, exact: true })
/**
 * Limits the search to the header of the record, since buttons such as "Delete" also occur in
 * dialogs.
 */
const header = (page: Page, name: string) => button(page.locator('.record-header'), name)
const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true }).first()
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

/**
 * Options are looked for on the whole page, as the list need not lie inside the part that holds
 * the field. Escape then closes a list that stays open after a choice, which could cover the next
 * control.
 */
async function choose(page: Page, within: Scope, field: string | RegExp, text: string): Promise<void> {
  await within.getByRole('combobox', { name: field }).fill(text)
  await page.getByRole('option', { name: text }).first().click()
  await page.keyboard.press('Escape')
}

const signer = 'tulan/user/velsign/check-signature-client'
const signing = 'Electronic signature and submission'

/**
 * Takes the first employee of the company who isn't archived. If there is none, the result is
 * undefined despite its type, and the caller fails at the first access.
 */
function employeeOf(all: StoredRecord[], fits: (one: StoredRecord) => boolean = () => true) {
  return all.find((one) => idOf(one.companyRef) === companyId('metal') && !one.archived && fits(one))!
}

test('a prescription in an examination: template, signed send, refusals, and deletion at the insurer first', async ({
  page,
  server,
  pageErrors,
}) => {
  // Two of the rules below answer with status 500, so errors of that kind are announced as
  // expected.
  pageErrors.expect(/500/)
  const employee = employeeOf(server.store.all('employee'))
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employee._id}/examination//policlinic`)
  await choose(page, page, /^Diagnosis/, 'M54.5')
  const prescription = section(page, 'Prescription')
  await prescription.getByRole('switch').first().click()

  // The template of the diagnosis, which belongs to everybody, and one more drug.
  const templates = dialog(page, 'Templates for these diagnoses')
  // Deleting the shared template is refused, and it must still be there to be used afterwards.
  await button(templates, 'Delete').click()
  await button(page.getByRole('dialog').filter({ hasText: 'Delete this template?' }), 'Delete').click()
  await button(page.getByRole('dialog').filter({ hasText: 'You may not delete this record.' }), 'OK').click()
  await button(templates, 'Use').click()
  await expect(prescription.getByRole('group', { name: 'Diklofenak jel' })).toBeVisible()
  await choose(page, prescription, /^Drug/, 'Paracetamol')
  const paracetamol = prescription.getByRole('group', { name: /^Paracetamol/ })
  await paracetamol.getByRole('textbox', { name: /^Boxes/ }).fill('2')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('heading', { name: 'The examination has been saved' })).toBeVisible()
  // Each new line has the Turkish names.
  await expect(prescription.getByRole('row', { name: /^Paracetamol/ })).toContainText(/Piece.*By mouth/)

  const ofEmployee = () =>
    server.store.all('prescription').filter((one) => idOf(one.employeeRef) === employee._id)
  // The employee may have older prescriptions, so the new one is recognised by the start of its
  // identifier. From here on its id is enough to find it.
  const { _id } = ofEmployee().find(({ identifier }) => String(identifier).startsWith('P4000'))!
  // Reads the store at each call, and gives undefined once the prescription is deleted, which the
  // end of the test waits for.
  const stored = () => ofEmployee().find((one) => one._id === _id)

  // The signing application isn't running at first, the insurer can't be reached once, then the page can't ask
  // what has become of it, and at last only the answer is lost: what was sent isn't sent again.
  const perform = `tulan/prescription/sign/perform/${_id}`
  // Each rule serves one request. The two for the same path are used up in the order given: the
  // first submission fails with 500, the second is carried out but its answer is lost.
  server.control.addRule(
    { path: signer, status: 200, body: { ready: false }, times: 1 },
    { path: perform, status: 500, times: 1 },
    { path: `tulan/prescription/${_id}`, method: 'GET', status: 500, times: 1 },
    { path: perform, done: true, vanish: true, times: 1 },
  )
  await header(page, 'Sign and Send').click()
  const signature = dialog(page, signing)
  const send = button(signature, 'Send to SGK')
  // The first check of the signing application says it isn't ready, so sending has to wait for a
  // later check.
  await expect(send).toBeDisabled()
  const requests = (wanted: string) => server.control.requests.filter(({ path }) => path === wanted).length
  // Submissions and questions counted after each press of Enter. First a submission fails: 1 and
  // 0. Then the question about its state fails, and nothing is sent: 1 and 1. Then the question is
  // answered and a second submission goes out, whose answer is lost: 2 and 2. At last the question
  // alone shows that it was accepted: 2 and 3.
  for (const [sent, read] of [
    [1, 0],
    [1, 1],
    [2, 2],
    [2, 3],
  ]) {
    await expect(signature.getByText(/signing application is running/)).toBeVisible()
    // Enter works on the focused button, so the focus has to return to it after each failure.
    await expect(send).toBeFocused()
    await page.keyboard.press('Enter')
    await expect.poll(() => [requests(perform), requests(`tulan/prescription/${_id}`)]).toEqual([sent, read])
  }
  await expect(signature).toBeHidden()
  await expect(prescription.getByText('Accepted by SGK')).toBeVisible()
  // The list must have exactly three lines, of which the empty objects accept any content. The
  // amount is the 2 boxes typed above.
  expect(stored()).toMatchObject({
    items: [{ amount: 2 }, {}, {}],
    medulaInfo: { medulaState: 'SENT_SUCCESSFUL' },
  })

  // It can't be changed now: the examination is saved without it. It goes only after the insurer has deleted it.
  await header(page, 'Edit').click()
  await expect(prescription.getByText(/To change it, delete it there first/)).toBeVisible()
  await choose(page, page, /^Diagnosis/, 'J06')
  await page.keyboard.press('Control+Enter')
  await header(page, 'Edit').click()
  // The examination now has a second diagnosis, but the prescription that was sent keeps its
  // single one.
  expect(stored()?.prescriptionDiagnosis).toHaveLength(1)
  // Switching the prescription off asks for consent, then for the deletion at the insurer, and
  // only then for the deletion of the record here.
  await prescription.getByRole('switch').first().click()
  await button(page.getByRole('dialog'), 'Yes').click()
  await button(signature, 'Delete at SGK').click()
  await button(dialog(page, 'Delete this record?'), 'Delete').click()
  await expect.poll(stored).toBeUndefined()
})

test('a prescription on its own is copied from an earlier one and kept as a template; an old one stays', async ({
  page,
  server,
}) => {
  // The oldest accepted prescription of the company is wanted, because the end of the test needs
  // one whose drugs were given out. Sorting makes a copy, so the store's own list keeps its order.
  const earlier = server.store
    .all('prescription')
    .toSorted((one, other) => Number(one.creationDate) - Number(other.creationDate))
    .find(
      ({ companyRef, medulaInfo }) =>
        idOf(companyRef) === companyId('metal') &&
        (medulaInfo as { medulaState: string }).medulaState === 'SENT_SUCCESSFUL',
    )!
  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${idOf(earlier.employeeRef)}/new-prescription`)
  // Saving the empty form must fail and name the missing drug in the notice.
  await button(page, 'Save and complete').first().click()
  const notice = page.getByRole('alert').filter({ hasText: 'Not saved yet' })
  await expect(notice.getByRole('button', { name: /^Drug/ })).toBeVisible()
  const drugs = section(page, 'Drugs')
  const diagnosis = 'R51'
  await choose(page, page, /^Diagnosis/, diagnosis)
  await choose(page, drugs, /^Drug/, 'Artificial tears')
  // What is chosen already stays.
  await button(page, 'Copy an earlier prescription').click()
  // The copied lines are added to the one chosen by hand, so there are at least two groups
  // afterwards.
  await button(dialog(page, 'Earlier prescriptions'), 'Choose').last().click()
  await expect(drugs.getByRole('group').nth(1)).toBeVisible()
  await expect(drugs.getByRole('group', { name: 'Artificial tears' })).toBeVisible()

  // Typed by hand only what the insurer doesn't get; nine drugs at most.
  await drugs.getByRole('switch', { name: 'Type by hand' }).click()
  await expect(drugs.getByText(/can't have drugs that were typed by hand/)).toBeVisible()
  // Drugs typed by hand are allowed once the prescription is no longer meant for the insurer.
  await section(page, 'Prescription').getByRole('switch', { name: 'Send to SGK' }).click()
  await expect(button(drugs, 'Add')).toBeDisabled()
  // Goes one beyond the limit on purpose. With 3 drugs present it types "Ointment 3" to "Ointment
  // 9": the first six fill the lines up to nine, and the last is refused and stays in the field.
  for (let count = await drugs.getByRole('group').count(); count < 10; count++) {
    await drugs.getByRole('textbox', { name: 'Another drug' }).fill(`Ointment ${count}`)
    await page.keyboard.press('Enter')
  }
  await expect(page.getByText('A prescription takes 9 drugs at most.')).toBeVisible()
  await expect(drugs.getByRole('group')).toHaveCount(9)

  // What is typed and not added yet goes with the save, once there is room for it.
  await button(page, 'Save and complete').first().click()
  await expect(notice.getByRole('button', { name: /^Another drug/ })).toBeVisible()
  // Removing one line makes room, and the next save takes in the "Ointment 9" still waiting in the
  // field. The template below must therefore have nine items, that one among them.
  await button(drugs.getByRole('group').last(), 'Remove').click()
  await button(page, 'Save and complete').first().click()
  await expect(page.getByRole('heading', { name: 'The prescription has been saved' })).toBeVisible()
  await expect(header(page, 'Sign and Send')).toBeHidden()
  await button(page, 'Save As Template').click()
  const template = dialog(page, 'Save as a prescription template')
  await template.getByRole('textbox', { name: /^Template name/ }).fill('Usual drugs')
  await button(template, 'Save').click()
  await expect(template).toBeHidden()
  const saved = server.store.all('user-saved-info-template').find(({ name }) => name === 'Usual drugs')
  expect(saved?.items).toHaveLength(9)
  expect(saved?.items).toContainEqual(expect.objectContaining({ name: 'Ointment 9' }))
  const diagnoses = (saved!.diagnosis as { diagnosisRef: unknown }[]).map((one) => idOf(one.diagnosisRef))
  // The diagnosis chosen by hand stays first, and those of the copied prescription come after it.
  expect(diagnoses[0]).toBe(diagnosis)
  expect(diagnoses.length).toBeGreaterThan(1)

  // The pharmacy has given out the drugs of the old one: the insurer deletes it no more, so it stays.
  await page.goto(`/main#/prescription/${earlier._id}`)
  await expect(header(page, 'Edit')).toBeDisabled()
  await header(page, 'Delete').click()
  await button(page.getByRole('dialog'), 'Yes').click()
  const signature = dialog(page, signing)
  await button(signature, 'Delete at SGK').click()
  await expect(signature.getByText(/The pharmacy has given out the drugs/)).toBeVisible()
  await button(signature, 'Cancel').click()
  await expect(section(page, 'Submission to SGK').getByText('SGK could not delete it')).toBeVisible()
  // The refusal at the insurer must also stop the deletion here.
  expect(server.store.get('prescription', earlier._id)).toBeDefined()

  await reopenAs(page, 'nurse', `/main#/employee/${idOf(earlier.employeeRef)}/prescriptions`)
  await expect(page.getByText('You do not have permission to do this.').first()).toBeVisible()
})

test('an examination is reported to the ministry, once the occupation is known', async ({ page, server }) => {
  const examination = server.store
    .all('examination')
    .find(
      (one) =>
        idOf(one.companyRef) === companyId('metal') &&
        one.state === 'COMPLETED' &&
        one.ministerySendState === 'NOT_SENT',
    )!
  const employee = server.store.get('employee', idOf(examination.employeeRef)!)!
  // Taking the code out leaves an employee without that key, and keeps the code for the comparison
  // below.
  const { occupationCode, ...withoutCode } = employee
  server.store.put('employee', withoutCode)
  await signIn(page, 'doctor')
  await page.goto(`/main#/examination-proxy-state/${examination._id}`)
  await expect(page.getByText(/has not been reported to the Ministry/)).toBeVisible()
  await header(page, 'Report to the ministry').click()
  await page.getByText('With a USB e-signature').click()

  const duty = dialog(page, "Employee's occupation")
  await duty.getByRole('group').getByRole('button').first().click()
  await button(duty, 'Save').click()
  const path = 'tulan/ibys/action/send-ibys/by-id'
  // The submission is carried out, but the page gets no answer and has to find the result another
  // way.
  server.control.addRule({ path, done: true, vanish: true, times: 1 })
  await button(dialog(page, signing), 'Send to the ministry').click()
  // The heading and a single submission: nothing was sent twice after the lost answer.
  await expect(page.getByRole('region', { name: /^İBYS submissions/ }).getByRole('row')).toHaveCount(2)
  // The first occupation offered in the dialog must be the one removed above, and choosing it must
  // store it with the employee.
  expect(server.store.get('employee', employee._id)?.occupationCode).toMatchObject({
    _id: (occupationCode as { _id: string })._id,
  })
  // Takes the latest such request, to see that it named this examination and the chosen way of
  // signing.
  expect(server.control.requests.findLast(({ path }) => path.endsWith('by-id'))?.body).toMatchObject({
    signatureType: 'VELSIGN',
    target: 'ACTUAL',
    id: examination._id,
  })

  // The ministry takes a while.
  await expect(page.getByText(/has been reported .* and accepted/)).toBeVisible({ timeout: 20_000 })
  await expect(header(page, 'Report to the ministry')).toBeHidden()
})
