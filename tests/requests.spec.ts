/*
 * Checks how the page bears requests that fail: an expired session, a server error and refusals
 * with 403. A refusal of the page's own record must be told, while one of something beside it must
 * neither cover the page nor be mistaken for missing data. The rules are set up before the page or
 * step that meets them, and those without times stay in force for the rest of the test.
 */
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { reopenAs, signIn } from './session.ts'

test('failed requests lose nothing that was typed, and are told once', async ({ page, server }) => {
  const change = 'tulan/user/change-password-v2'
  await signIn(page, 'plant')
  await page.goto('/main')
  await expect(page.getByRole('heading', { name: 'Cockpit' })).toBeVisible()
  await page.goto('/main#/password-change')
  const password = page.getByLabel('New password', { exact: true })
  await password.fill('Yepyeni-2027')
  await page.getByLabel('Repeat new password').fill('Yepyeni-2027')
  const save = page.getByRole('button', { name: 'Set password' })

  // Both rules are for the same path and are spent in this order: the first press meets the 401,
  // the second the 500.
  server.control.addRule({ path: change, status: 401, times: 1 }, { path: change, status: 500, times: 1 })
  await save.click()
  await page.getByRole('dialog', { name: 'Not saved' }).getByRole('button', { name: 'Stay' }).click()
  await expect(password).toHaveValue('Yepyeni-2027')
  // Listening starts before the press that causes the report. The filter on the path picks the
  // report about this request from others that may be sent.
  const reported = page.waitForRequest(
    (request) => request.url().endsWith('/tulan/error') && !!request.postData()?.includes(change),
  )
  await save.click()
  await expect(page.getByText('The server could not complete the request.')).toBeVisible()
  // An error report must name the failed request without carrying the password that was typed.
  expect((await reported).postData()).not.toContain('Yepyeni')

  // What the page only reads beside its own record may be refused; the record may not.
  server.control.addRule({ path: 'tulan/name-list/*', status: 403 })
  await page.reload()
  await expect(page.getByLabel('New password', { exact: true })).toBeVisible()
  // The answer is held back for 300 ms, so the refusal arrives after the address has already
  // changed.
  server.control.addRule({ path: 'tulan/zone/*', status: 403, delay: 300 })
  await page.goto('/main#/zone/0123456789abcdef01234567')
  const forbidden = page.getByRole('dialog', { name: 'No permission' })
  await forbidden.getByRole('button', { name: 'Go back' }).click()
  await expect(forbidden).toBeHidden()
  // Going back has to lead to the form before the refused record, not to another page that is
  // refused.
  await expect(page).toHaveURL(/#\/password-change$/)
  await expect(page.getByLabel('New password', { exact: true })).toBeVisible()
})

test('what is refused beside a record covers no page, and is not taken for missing', async ({
  page,
  server: { control, store },
}) => {
  const refused = ['job', 'sensitive-info', 'command-request', 'health-vital', 'healthcare/*']
  // Turns each name into the path of its query, for example job into tulan/job/query. The star in
  // the last one covers any kind of healthcare record.
  control.addRule(...refused.map((path) => ({ path: `tulan/${path}/query`, status: 403 })))
  await signIn(page, 'doctor')
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })

  await page.goto(`/main#/company/${companyId('metal')}/appointment/////`)
  // The heading is awaited first, because an absent text would also be absent from a page that is
  // still empty.
  await expect(heading('How appointments are planned')).toBeVisible()
  await expect(page.getByText('No occupational health service')).toHaveCount(0)
  await page.goto(`/main#/company/${companyId('metal')}`)
  await expect(heading('About the company')).toBeVisible()
  await expect(page.getByText(/No service has been set up|has no contract/)).toHaveCount(0)

  const examination = store
    .all('examination')
    .find(({ _class }) => String(_class).endsWith('AdHocExamination'))!
  const { _id } = examination.employeeRef as { _id: string }
  await page.goto(`/main#/employee/${_id}/examination/${examination._id}/policlinic`)
  // Edit shows that the examination itself has loaded, so the headings missing below are missing
  // because of the refusals.
  await expect(page.getByRole('button', { name: 'Edit', exact: true }).first()).toBeVisible()
  for (const name of ['Approval requests', 'Vital signs', 'Medical tests'])
    await expect(heading(name)).toBeHidden()

  // Some may report what they may not open afterwards.
  const scoring = 'tulan/managing-entity-config-strategy/*'
  // The second rule refuses only GET, so the near miss can still be posted and just can't be
  // opened afterwards.
  control.addRule({ path: scoring, status: 403 }, { path: 'tulan/near-miss/*', method: 'GET', status: 403 })
  await reopenAs(page, 'safety', `/main#/company/${companyId('metal')}/near-miss-new`)
  await page.getByRole('textbox', { name: 'Description *' }).fill('Çatıdan cıvata düştü')
  await expect(heading('Effect on people')).toBeVisible()
  await expect(heading('Prioritization')).toBeHidden()
  await page.keyboard.press('Control+Enter')
  await expect(page.getByText('The near miss has been saved.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Add document' }).first()).toBeVisible()
  // A dialog here would be the refusal of the new record, which the user never asked to see.
  await expect(page.getByRole('dialog')).toBeHidden()
  // A reload would open the Cockpit, and the logo does.
  await expect(page).toHaveURL(/#\/$/)
  await page.locator('.frame-logo').click()
  await expect(heading('Cockpit')).toBeVisible()
})
