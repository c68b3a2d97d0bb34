/*
 * Follows reports from the incident list: its chart and filters, the comparison of companies,
 * saved templates and a PDF sent by e-mail. The counter of the list serves as the measure, going
 * from 74 incidents to 34 and back as filters and the comparison come and go. Comparisons are
 * stored as templates, either through the dialog or directly through the API, and opened again
 * from the list.
 */
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

test('a list is narrowed by a value of its chart, and by a comparison while that is shown', async ({
  page,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/incidents')
  const shows = (text: string) => expect(page.getByText(text, { exact: true })).toBeVisible()
  // The list opens with a date filter of its own, which would distort the counts below.
  await page.getByRole('button', { name: /^Remove the filter “Date/ }).click()
  await shows('1–10 of 74')
  const companies = page.getByRole('figure', { name: 'Companies' })
  // A canvas has no elements to ask for by name, so the click goes to a fixed point in it. A chart
  // with another layout or order would give another company.
  await companies.locator('canvas').click({ position: { x: 40, y: 10 } })
  await shows('1–10 of 34')
  await shows('Companies: Mavikum Tersanecilik')

  const compare = page.getByRole('button', { name: 'Compare companies' })
  const dialog = page.getByRole('dialog', { name: 'Compare companies' })
  const close = async () => {
    // Looks in the footer only, in case another button of the dialog has a matching name.
    await dialog.getByRole('contentinfo').getByRole('button', { name: 'Close' }).click()
    await expect(dialog).toBeHidden()
  }
  await compare.click()
  await dialog.getByText('Mavikum Tersanecilik', { exact: true }).click()
  await dialog.getByText('Karasu Döküm Torbalı', { exact: true }).click()
  await dialog.getByRole('button', { name: 'Save As Template' }).click()
  const naming = page.getByRole('dialog', { name: 'Save as a report template' })
  await naming.getByRole('textbox').fill('Tersane ve döküm')
  await naming.getByRole('button', { name: 'Save' }).click()
  await expect(naming).toBeHidden()
  await close()
  await page.getByRole('button', { name: 'Companies: Mavikum Tersanecilik', exact: true }).press('Enter')
  await page.locator('.v-menu').getByText('Karasu Döküm Torbalı').click()
  await shows('Companies: Karasu Döküm Torbalı')
  await page.getByRole('button', { name: 'Remove the filter “Companies: Karasu Döküm Torbalı”' }).click()
  await shows('1–10 of 74')

  await page.getByRole('button', { name: 'Report templates' }).click()
  await dialog.getByText('Tersane ve döküm').click()
  const compared = dialog.getByRole('figure', { name: 'By creation date' })
  // The first heading may be any text, then the companies follow in the order in which they were
  // picked. The array also fixes the number of columns at three.
  await expect(compared.getByRole('columnheader')).toHaveText([
    /./,
    'Mavikum Tersanecilik',
    'Karasu Döküm Torbalı',
  ])
  // The comparison narrows the list only as long as it is shown, so closing it brings the 74 back.
  await shows('1–10 of 34')
  await close()
  await shows('1–10 of 74')
})

test('a saved comparison stands under its own period, and not under that of the list', async ({ page }) => {
  await signIn(page, 'admin')
  // Both ends carry the offset +03:00, and the end is the last millisecond of its day. That is why
  // the dialog is expected to show 30 Apr and not the day after.
  const reportConfigWithQuery = {
    comparisonNeeded: false,
    dateFrom: Date.parse('2026-02-01T00:00+03:00'),
    dateTo: Date.parse('2026-04-30T23:59:59.999+03:00'),
  }
  const data = { name: 'Spring', reportPathId: 'incident', reportConfigWithQuery }
  // The request shares the cookies of the page, so it has to come after the sign-in.
  await page.request.post('/rest/tulan/report-spec', { data })
  await page.goto('/main#/list/incidents')
  const ownPeriod = page.getByRole('button', { name: /^Remove the filter “Date/ })
  // The list must have a date filter here, or its absence from the dialog would prove nothing.
  await expect(ownPeriod).toBeVisible()
  await page.getByRole('button', { name: 'Report templates' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByText('Spring').click()
  await expect(dialog.getByText(/: 1 Feb 2026 - 30 Apr 2026$/)).toBeVisible()
  await expect(dialog.getByRole('button', { name: /^Remove the filter/ })).toHaveCount(0)
})

test('a report of a record is sent by e-mail', async ({ page, server }) => {
  await signIn(page, 'admin')
  const [incident] = server.store.all('incident')
  await page.goto(`/main#/incident/${incident!._id}`)
  await page.getByRole('button', { name: /SGK/ }).click()
  await page.getByText('Send by Email').click()
  const mail = page.getByRole('dialog')
  await mail.getByRole('combobox', { name: 'Recipients' }).fill('ayse@ornek.example')
  await mail.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('The e-mail has been sent.')).toBeVisible()
  // Matching an array also checks its length, so exactly two mails may have gone out, both with
  // the path of this incident's PDF.
  const secret = `/rest/tulan/incident/${incident!._id}/pdf/SGK`
  // The injured employee gets it too.
  expect(server.outbox).toMatchObject([{ to: 'ayse@ornek.example', secret }, { secret }])
})
