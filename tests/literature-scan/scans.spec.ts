/*
 * Takes literature scans through the browser and checks each outcome on the page and in the demo
 * server's store. The first test carries one scan from keyboard decisions through a failed and
 * repeated publication into a report, which it then downloads, renames and empties. The second
 * starts a scan from a company page and renews it, telling new records from old ones by the ids it
 * noted beforehand. In the first test every stage builds on the one before, so its steps can't be
 * reordered.
 */
import { pharmaCompanyRef } from '../../demo-server/areas/literature-scan/drugs.ts'
import type { Scan } from '../../demo-server/areas/literature-scan/scans.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('findings are decided from the keyboard, and their scan is published once', async ({ page, server }) => {
  const { store, control } = server
  const scans = store.all<Scan>('pharma/literature-scan').filter(({ revisionInfo }) => !revisionInfo)
  // The scan with the most findings is taken, because the test needs at least three: one to
  // reject, one to approve, and the rest for the loop that starts at index 2.
  const scan = scans.toSorted((a, b) => b.keywordScanResultItems.length - a.keywordScanResultItems.length)[0]!
  const findings = scan.keywordScanResultItems
  expect(findings.length).toBeGreaterThan(2)
  const row = (index: number) => page.locator(`[data-finding="${findings[index]!._id}"]`)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const dialog = page.getByRole('dialog')
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })

  await signIn(page, 'pharma')
  await page.goto('/main#/list/literature-scans')
  // The list opens with a filter for the last 30 days. Without it, a scan of any age can be found
  // by its name.
  await page.getByRole('button', { name: /^Remove .*Last 30 days/ }).click()
  await page.getByPlaceholder('Search in this list').fill(scan.name)
  await page.getByRole('link', { name: scan.name, exact: true }).click()
  await expect(row(0)).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(dialog.getByText(/^Page 1 of \d/)).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(row(0)).toBeFocused()

  await button('Publish').click()
  await expect(page.getByText('Decide all findings first')).toBeVisible()
  // The refusal gives the focus back to the first undecided finding, and the key pressed next
  // depends on that.
  await expect(row(0)).toBeFocused()

  // A decision that failed can be made again.
  control.addRule({ path: '*/update-resultitem-revision/*', status: 500, times: 1 })
  await page.keyboard.press('2')
  await expect(page.getByText('could not complete the request')).toBeVisible()
  // The rule used itself up on the key press, so this second attempt reaches the server and the
  // count goes to 1.
  await row(0).getByRole('button', { name: 'Reject' }).click()
  await expect(heading('Rejected (1)')).toBeVisible()
  await expect(row(1)).toBeFocused()
  await page.keyboard.press('1')
  // This key opens a question first, and the finding counts as approved only after it is answered.
  await dialog.getByRole('button', { name: 'No', exact: true }).click()
  await expect(heading('Approved (1)')).toBeVisible()
  for (let index = 2; index < findings.length; index++) {
    await expect(row(index)).toBeFocused()
    await page.keyboard.press('3')
    // The count is one behind the index because findings 0 and 1 went under other headings: index
    // 2 gives (1), index 4 gives (3).
    await expect(heading(`Clinical research (${index - 1})`)).toBeVisible()
  }

  await button('Publish').click()
  await dialog.getByRole('button', { name: 'New literature report' }).click()
  await dialog.getByLabel('Name of the report').fill('Yıl sonu raporu')
  // Just the PUT fails, and just once. The report itself has been made by then, so the second
  // press has only the publication to repeat.
  control.addRule({ method: 'PUT', path: 'tulan/pharma/literature-scan', status: 500, times: 1 })
  await dialog.getByRole('button', { name: 'Publish' }).click()
  await expect(dialog.getByText('Only its publication is left')).toBeVisible()
  await dialog.getByRole('button', { name: 'Publish' }).click()
  await expect(page).toHaveURL(/list\/literature-scans\/\w+/)
  // The list is another one than that which was searched.
  await expect(page.getByText(/^Company: \w/)).toBeVisible()
  await expect(page.getByPlaceholder('Search in this list')).toHaveValue('')
  const reports = store.all('pharma/literature-scan-report').filter(({ name }) => name === 'Yıl sonu raporu')
  // An array in toMatchObject has to agree in length too, so a second report of the same name,
  // left by the repeated press, would fail here.
  expect(reports).toMatchObject([
    { itemCount: 1, sections: [{ keywordScanPerEntityRefs: [{ _id: scan._id }] }] },
  ])

  await page.goto(`/main#/literature-scan-report/${reports[0]!._id}`)
  await expect(page.getByRole('cell', { name: '1 finding' })).toBeVisible()
  const download = page.getByRole('link', { name: /^Download the report/ })
  const pdf = await page.request.get((await download.getAttribute('href'))!)
  expect(pdf.headers()['content-type']).toBe('application/pdf')

  // Cancel has to come first: it expects the old name, which is gone once Save has run.
  for (const answer of ['Cancel', 'Save']) {
    await button('Edit').click()
    await page.getByLabel('Name of the report').fill('Aralık raporu')
    await button(answer).click()
    await expect(heading(answer === 'Save' ? 'Aralık raporu' : 'Yıl sonu raporu')).toBeVisible()
  }
  expect(store.get('pharma/literature-scan-report', reports[0]!._id)?.sections).toHaveLength(1)

  await button('Remove the findings from the report').click()
  await dialog.getByRole('button', { name: 'Yes' }).click()
  await expect(page).toHaveURL(/list\/literature-scan-reports/)
  // Emptying the report doesn't delete it. The record is still found, without sections and with
  // its count at zero.
  expect(store.get('pharma/literature-scan-report', reports[0]!._id)).toMatchObject({
    sections: [],
    itemCount: 0,
  })
})

test('a scan for a company finds what is new, and a renewed one finds it again', async ({ page, server }) => {
  const { store } = server
  const scansNow = () => store.all<Scan>('pharma/literature-scan')
  const known = new Set(scansNow().map(({ _id }) => _id))
  await signIn(page, 'pharma')
  await page.goto(`/main#/company/${pharmaCompanyRef('tuvana')._id}`)
  await page.getByRole('button', { name: 'Scan the literature' }).click()
  await page.getByRole('button', { name: 'Start the scan' }).click()
  await expect(page.getByRole('heading', { name: 'Companies (1)' })).toBeVisible()

  // The store is read once, without waiting, so this must come after the heading has shown that
  // the scan is there.
  const found = scansNow().find(({ _id }) => !known.has(_id))!
  await expect(page.getByRole('link', { name: found.entityRef.name, exact: true })).toBeVisible()
  await page.goto(`/main#/literature-scan/${found._id}`)
  await page.getByRole('button', { name: 'Whole scan' }).click()
  await page.getByText('Renew the scan').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page).toHaveURL(/literature-scan-session/)
  expect(store.get('pharma/literature-scan', found._id)).toBeUndefined()
  // The old scan has just been deleted, so the same name with an id not known before can belong
  // only to the renewed one.
  const renewed = scansNow().find(({ name, _id }) => name === found.name && !known.has(_id))
  expect(renewed?.keywordScanResultItems).toHaveLength(found.keywordScanResultItems.length)
})
