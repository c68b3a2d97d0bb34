/*
 * Exports lists through the browser and inspects what is saved. Spreadsheets are judged by file
 * name alone, while PDFs are read back with pdf.js for their text and right edge. The `server`
 * fixture sets the scene: rules replace or delay the reply to a path, and store entries supply
 * rows. A rule has to stand before the click that causes its request.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { TextItem } from 'pdfjs-dist/types/src/display/api'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

async function choose(page: Page, testId: string): Promise<void> {
  await page.getByRole('button', { name: 'Export' }).click()
  await page.getByTestId(testId).click()
}

test('a list is exported whole, in parts, or not at all', async ({ page, server }) => {
  await signIn(page, 'safety')
  await page.goto('/main#/list/incidents')
  // The wait begins before the menu is used, because a download that started earlier than its wait
  // would be missed.
  const saved = page.waitForEvent('download')
  await choose(page, 'detailed-excel-button')
  expect((await saved).suggestedFilename()).toMatch(/^Detailed Incident Report-\d{4}-\d\d-\d\d\.xlsx$/)

  // Both parts cover the same days, so only the count tells their rows apart: 900 + 800 = 1700,
  // each below the limit of 1000. The days return in the file name as 01.03.2026_31.03.2026.
  const [from, to] = [Date.parse('2026-03-01T08:00+03:00'), Date.parse('2026-03-31T18:00+03:00')]
  const part = { from, to, count: 900, photoCount: 120 }
  server.control.addRule({
    path: 'tulan/incident/excel-report/check-size',
    status: 200,
    body: {
      withinLimit: false,
      limit: 1000,
      totalCount: 1700,
      dateRangeChunks: [part, { ...part, count: 800 }],
    },
    times: 1,
  })
  await choose(page, 'detailed-excel-with-photo-button')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('1700')
  const savedPart = page.waitForEvent('download')
  await dialog.getByRole('row', { name: '900' }).getByRole('button').click()
  expect((await savedPart).suggestedFilename()).toMatch(/-01\.03\.2026_31\.03\.2026-\d{4}-\d\d-\d\d\.xlsx$/)
  await page.keyboard.press('Escape')

  server.control.addRule({
    path: 'tulan/incident/has-any-queried-items-to-download',
    status: 200,
    body: { value: false },
  })
  await choose(page, 'detailed-excel-button')
  await expect(page.getByRole('dialog')).toContainText('No matching records were found.')
})

/** The first page of what the table's menu saves. */
async function savePdf(page: Page) {
  await page.getByRole('button', { name: 'Export' }).click()
  const saved = page.waitForEvent('download')
  await page.getByText('PDF', { exact: true }).click()
  const data = new Uint8Array(await readFile(await (await saved).path()))
  const paper = await (await getDocument({ data, verbosity: 0 }).promise).getPage(1)
  const items = (await paper.getTextContent()).items as TextItem[]
  // `transform[4]` is where a piece of text starts on the x axis: one at 500 with a width of 60
  // ends at 560. Without any text `end` would be -Infinity, which fits every page, so the text has
  // to be checked as well.
  return {
    text: items.map(({ str }) => str).join(''),
    width: paper.view[2]!,
    end: Math.max(...items.map(({ transform, width }) => transform[4] + width)),
  }
}

test('a file has the rows that were asked for, also while they load', async ({ page, server }) => {
  await signIn(page, 'admin')
  const companyRef = { _id: companyId('textile'), type: 'COMPANY' }
  const data = { name: 'Eski kazan dairesi', zoneType: 'AREA', archived: true, companyRef }
  await page.request.post('/rest/tulan/zone', { data })
  await page.goto(`/main#/company/${companyRef._id}/list/zones`)
  const current = (await page.getByRole('row').nth(1).getByRole('link').first().innerText()).trim()

  // The delay keeps the archived zones loading while the export is pressed. A PDF made from the
  // rows still on screen would contain `current`.
  server.control.addRule({ path: 'tulan/zone/query', delay: 1000, times: 1 })
  await page.getByRole('button', { name: 'Click to see them' }).click()
  const { text } = await savePdf(page)
  expect(text).toContain(data.name)
  expect(text).not.toContain(current)
})

test('a PDF has every column and the whole of long texts', async ({ page, server }) => {
  const name = `${'Yüksekte çalışma gerçekleştirilmemektedir → '.repeat(8)}SON`
  const company = companyId('metal')
  const findings = server.store.all<{ _id: string; companyRef?: { _id: string } }>('non-conformity')
  const finding = findings.find(({ companyRef }) => companyRef?._id === company)!
  server.store.put('non-conformity', { ...finding, name })
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${company}/list/ncrs`)
  await page.getByRole('searchbox').fill('gerçekleştirilmemektedir')
  await expect(page.getByText('1–1 of 1')).toBeVisible()
  const { text, width, end } = await savePdf(page)
  // Wrapping splits a long text into pieces and can lose spaces, so both sides are compared
  // without them. `SON` comes last in the name, hence a shortened text fails.
  expect(text.replaceAll(' ', '')).toContain(name.replaceAll(' ', ''))
  expect(end).toBeLessThan(width)
})
