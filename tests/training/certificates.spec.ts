/*
 * Covers certificates from their template to the printed file and the policy behind them. One test
 * defines a template and watches a new session take up its text; the other downloads one
 * certificate, then several of one employee, changes the tenant's policy and ends with the
 * training report and plan. Both compare the server's store with what was entered, and the
 * downloads are judged by their addresses. In the second test the single download has to come
 * first, because the bulk form is expected to remember its substitute text.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).first()

test('a certificate is defined from its training, and fixes what sessions print', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  const training = server.store
    .all('custom-training-spec')
    .find(({ name }) => name === 'Kimyasallarla güvenli çalışma')!
  await page.goto(`/main#/custom-training-spec/${training._id}`)
  await button(page, 'Create certificate template').click()
  const form = page.getByRole('dialog', { name: 'Certificate template' })
  // Bound to the dialog, so that fields of the page behind it are not matched.
  const field = (name: string) => form.getByRole('textbox', { name })
  await expect(form.getByText('Kimyasallarla güvenli çalışma')).toBeVisible()
  // Differs from the existing Temel İSG belgesi only in its first letter, so the check for
  // duplicates has to ignore case.
  await field('Name').fill('temel İSG belgesi')
  await expect(form.getByText('There is already a certificate template with this name.')).toBeVisible()
  await field('Name').fill('Kimyasal belgesi')
  await field('Description').fill('Kimyasal kullanan herkes için')
  await field('Text on the certificates').fill('Kimyasallarla güvenli çalışır.')
  await field('Minimum duration').fill('120')
  await field('Validity').fill('24')
  await form.getByRole('radio', { name: 'Mandatory' }).check()
  await form.getByRole('radio', { name: 'All employees' }).check()
  await form.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByRole('link', { name: 'Kimyasal belgesi' })).toBeVisible()
  // The newest record is the last one. Only the listed properties are compared, but the array of
  // trainings has to have exactly this one entry.
  expect(server.store.all('custom-certificate-spec').at(-1)).toMatchObject({
    name: 'Kimyasal belgesi',
    requiredTrainingSpecRefs: [{ _id: training._id }],
    validityPeriodCalculator: { fixedValueInMonths: 24 },
    requirementStrategy: { _class: '.CompanyScaleRequiredRequirementStrategy' },
  })

  // A new session takes its texts from the chosen trainings.
  await page.goto(`/main#/company/${companyId('metal')}/training-new/`)
  await expect(page.getByRole('heading', { name: 'New training session', level: 1 })).toBeVisible()
  await button(page, 'Content').click()
  const texts = page.getByRole('textbox', { name: 'Certificate description' })
  await page.getByRole('option', { name: 'Kimyasallarla güvenli çalışma' }).click()
  await expect(texts).toHaveValue('Kimyasallarla güvenli çalışır.')
  // An own text replaces the proposed one, but gives way as soon as a training with a prescribed
  // text is added.
  await texts.fill('Kendi metnim')
  await page.getByRole('option', { name: 'Yüksekte çalışma' }).click()
  await expect(page.getByText('The certificate description is fixed by regulation')).toBeVisible()
  await expect(page.getByText(/uyarınca yüksekte çalışma eğitimini tamamlamıştır/)).toBeVisible()
  await expect(page.getByRole('textbox', { name: 'Attendee description' })).toHaveValue('Yüksekte çalışanlar')
  await expect(page.getByRole('textbox', { name: 'Subjects' })).toHaveValue(
    /- YÜK\.1\. Düşüş durdurma\n - YÜK\.2\. İskele/,
  )
})

test('certificates are read, printed singly and in bulk, and made as the tenant wants', async ({
  page,
  server,
  pageErrors,
}) => {
  await signIn(page, 'admin')
  // Waits for the download before clicking, so that it can't be missed, and returns its address
  // for the caller to inspect. path() settles when the download has ended and rejects if it
  // failed.
  const asked = async (click: () => Promise<void>) => {
    const [download] = await Promise.all([page.waitForEvent('download'), click()])
    expect((await download.path()).length).toBeGreaterThan(0)
    return new URL(download.url())
  }
  const dialog = (name: string) => page.getByRole('dialog', { name })

  await page.goto('/main#/list/training-certificates')
  await page.getByRole('table').getByRole('button', { name: 'Temel İSG belgesi' }).first().click()
  const detail = dialog('Certificate')
  await expect(detail.getByText('Required minutes')).toBeVisible()
  await expect(detail.getByText('TDK.1 - Çalışma mevzuatı')).toBeVisible()
  await detail.getByRole('button', { name: 'Close' }).click()

  await button(page, 'Download Certificate').click()
  const form = dialog('Certificates')
  const download = form.getByRole('button', { name: 'Download certificate', exact: true })
  await expect(form.getByRole('textbox', { name: 'Title for those who passed' })).toHaveValue(
    'Certificate of achievement',
  )
  // Without the content something has to stand in its place, so the download is blocked until the
  // text is filled in.
  await form.getByRole('switch', { name: /^Content of the training/ }).uncheck()
  await expect(download).toBeDisabled()
  await form.getByRole('textbox', { name: 'Text in place of the content' }).fill('Sekiz saat')
  const single = await asked(() => download.click())
  // The path ends in a single id; the bulk download below carries its ids as JSON in the query
  // instead.
  expect(single.pathname).toMatch(/training\/certificate\/[\da-f]{24}$/)

  // Somebody with two certificates.
  const idOf = (one: Record<string, unknown>) => (one.employeeRef as Reference)._id
  const certificates = server.store.all('training-certificate')
  // The filter finds the certificate itself too, so more than 1 means that its employee has
  // another.
  const first = certificates.find(
    (one) => certificates.filter((other) => idOf(other) === idOf(one)).length > 1,
  )!
  await page.goto(`/main#/employee/${idOf(first)}`)
  await button(page, 'Download Bulk Certificate').click()
  const choice = dialog('Trainings / Certificates')
  // With no row selected there is nothing to print.
  await expect(choice.getByRole('button', { name: 'Download Certificate' })).toBeDisabled()
  await choice.getByRole('checkbox', { name: 'Select all rows of this page' }).check()
  await choice.getByRole('button', { name: 'Download Certificate' }).click()
  await expect(form.getByRole('textbox', { name: 'Text in place of the content' })).toHaveValue('Sekiz saat')
  const bulk = await asked(() => download.click())
  // The ids are compared in order and number: all certificates of this employee, as they stand in
  // the store.
  expect(JSON.parse(bulk.searchParams.get('certificatesString')!)).toMatchObject({
    certificateIds: certificates.filter((one) => idOf(one) === idOf(first)).map(({ _id }) => _id),
    employeeRef: { _id: idOf(first) },
    certificateFormInfo: { alternativeTrainingContentText: 'Sekiz saat' },
  })

  await page.goto(`/main#/managing-entity/${providerId}/corporate-settings`)
  const policy = page.getByRole('region', { name: 'Training certificate policy' })
  await policy.getByRole('button', { name: 'Edit' }).click()
  await policy.getByRole('switch', { name: /^Check minutes/ }).uncheck()
  await policy.getByRole('radio', { name: 'The last training' }).check()
  await policy.getByRole('button', { name: 'Save' }).click()
  await expect(policy.getByText('Saved')).toBeVisible()
  // The display option was not touched here and is expected to be stored along with the changed
  // ones.
  expect(server.store.all('managing-entity-config-strategy').at(-1)).toMatchObject({
    _class: expect.stringMatching(/TrainingPolicyConfigStrategy$/),
    ownerId: providerId,
    durationCheckEnabled: false,
    isgCertificateDisplayOption: 'ISG',
    certificateValidityDateAnchor: 'LAST_TRAINING',
  })

  // The plan is of this year, which may have just begun.
  const trainings = server.store.all('training')
  server.store.putAll(
    'training',
    trainings.map((training) => ({ ...training, dueDate: Date.now() })),
  )
  // The error is announced before it is provoked. The rule holds for one request, so Try again
  // gets an answer.
  pageErrors.expect(/500/)
  server.control.addRule({ path: 'tulan/company-training-report/query', status: 500, times: 1 })
  await page.goto(`/main#/company/${companyId('metal')}/training`)
  const report = page.getByRole('region', { name: 'Training report' })
  await report.getByRole('button', { name: 'Try again' }).click()
  await expect(report.getByRole('row', { name: /Forklift güvenli kullanımı/ })).toBeVisible()
  const plan = page.getByRole('region', { name: 'Annual training plan' })
  await expect(plan.getByRole('row', { name: /Forklift güvenli kullanımı/ })).toBeVisible()
  // The context hears the requests of each of its pages, so the print is found even if it opens in
  // another tab.
  const [print] = await Promise.all([
    page.context().waitForEvent('request', (request) => request.url().includes('training-table')),
    plan.getByRole('button', { name: 'Print' }).click(),
  ])
  expect((await print.response())?.status()).toBe(200)
})
