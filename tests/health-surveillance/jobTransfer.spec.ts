/*
 * Follows a job-transfer examination from the request that called for it to the decision on that
 * request. The employee is taken from a pending request in the sample data. A second request
 * arises from a change made in the form and is dismissed there; a third, which gives no reasons
 * for an examination, is put into the store and must stay pending. The requests are read from the
 * store anew at each call, so the same expressions serve before and after the saving.
 */
import type { Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const idOf = (reference: unknown) => (reference as { _id?: string } | undefined)?._id

test('an examination decides the requests that called for it, once all else is stored', async ({
  page,
  server,
  pageErrors,
}) => {
  // One refusal is provoked below, and its error must not fail the test.
  pageErrors.expect(/500/)
  const path = 'jobtransfer-examination'
  const requests = () => server.store.all('command-request').filter(({ examReasons }) => examReasons)
  // From the pending requests to their employees, and from those to the first who works for the
  // metal company.
  const employeeId = requests()
    .filter(({ approvalState }) => approvalState === 'PENDING')
    .map(({ contextEntityRef }) => idOf(contextEntityRef)!)
    .find((id) => idOf(server.store.get('employee', id)!.companyRef) === companyId('metal'))!
  const employee = server.store.get('employee', employeeId)!
  const ofEmployee = () =>
    requests().filter(({ contextEntityRef }: StoredRecord) => idOf(contextEntityRef) === employeeId)
  const stateOf = ({ approvalState }: StoredRecord) => approvalState
  // A copy of the employee's request under an id of its own. Without reasons for an examination it
  // is left out by the filter above, yet it keeps the pending state that is checked at the end.
  const deletion = server.store.put('command-request', {
    ...ofEmployee()[0]!,
    _id: 'de'.repeat(12),
    examReasons: undefined,
  })

  await signIn(page, 'doctor')
  await page.goto(`/main#/employee/${employeeId}/jobtransfer-examination/new`)
  const reasons = page.getByRole('region', { name: 'Reasons for the examination' }).first()
  // One row only: the copy must not be listed as a reason.
  await expect(reasons.getByRole('row', { name: /Tibor Szalai/ })).toHaveCount(1)

  // Another change calls for an examination too, unless the physician says otherwise.
  await button(page, 'Employee details').click()
  const dialog = page.getByRole('dialog')
  // It must differ from the present department, or there would be no change to request.
  const other = server.store
    .all('department')
    .find(
      ({ _id, companyRef }) =>
        idOf(companyRef) === companyId('metal') && _id !== idOf(employee.departmentRef),
    )!
  await dialog.getByRole('combobox', { name: 'Department' }).fill(String(other.name))
  await page
    .getByRole('option', { name: String(other.name) })
    .first()
    .click()
  await button(page, 'Save').last().click()
  const added = reasons.getByRole('row', { name: `/${String(other.name)}` })
  await added.getByRole('button', { name: 'No examination needed' }).click()
  await expect(added).toHaveCount(0)
  // The first request still waits, and the one just dismissed is rejected already. Sorting makes
  // the order in the store irrelevant.
  expect(ofEmployee().map(stateOf).toSorted()).toEqual(['PENDING', 'REJECTED'])

  const permits = page.getByRole('region', { name: 'Work activity permits' }).first()
  await permits.getByRole('switch').click()
  await permits
    .getByRole('radiogroup', { name: 'Driving a fork-lift truck' })
    .getByRole('radio', { name: 'Unfit', exact: true })
    .check()
  // Being unfit for one activity must bring this result about by itself. The physician then
  // overrides it with a stricter one.
  await expect(page.getByRole('radio', { name: 'Fit with restrictions', exact: true })).toBeChecked()
  await page.getByRole('radio', { name: 'Unfit for work', exact: true }).check()
  await page.getByRole('textbox', { name: /^Limitations/ }).fill('Hearing loss')
  // Added only after the dismissal above, which also leaves a request rejected and could otherwise
  // use up the single failure.
  server.control.addRule({ path: 'tulan/command-request/*/reject', method: 'POST', status: 500, times: 1 })
  await button(page, 'Save and complete').first().click()
  await expect(page.getByText('“Decision on the requested changes” could not be saved.')).toBeVisible()
  await button(page, 'Try again').click()
  await expect(
    page.getByRole('heading', { name: 'The job-transfer examination has been saved' }),
  ).toBeVisible()
  await expect(reasons.getByRole('row', { name: /Tibor Szalai/ })).toBeVisible()
  await expect(permits.getByText('Driving a fork-lift truck')).toBeVisible()

  const made = server.store.all(path).filter(({ description }) => description === 'Hearing loss')
  // The empty object stands for one reference with any content. A second examination from the
  // repeated saving would fail the match.
  expect(made).toMatchObject([{ state: 'COMPLETED', result: 'CANNOTWORK', examReasonRefs: [{}] }])
  expect(ofEmployee().map(stateOf)).toEqual(['REJECTED', 'REJECTED'])
  // Just one of the two has to name the examination, as the other was rejected before it was
  // stored.
  expect(ofEmployee().map(({ relatedExamRef }) => idOf(relatedExamRef))).toContain(made[0]!._id)

  // Whether the employee is deleted is for others to decide.
  expect(stateOf(server.store.get('command-request', deletion._id)!)).toBe('PENDING')

  await page.getByRole('link', { name: 'Go to the list' }).click()
  await expect(
    page.getByRole('row', { name: /Unfit for work/ }).getByText(String(employee.name)),
  ).toBeVisible()
})
