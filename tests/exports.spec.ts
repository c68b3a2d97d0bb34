import type { Page } from '@playwright/test'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

async function choose(page: Page, testId: string): Promise<void> {
  await page.getByRole('button', { name: 'Export' }).click()
  await page.getByTestId(testId).click()
}

test('a list is exported whole, in parts, or not at all', async ({ page, server }) => {
  await signIn(page, 'safety')
  await page.goto('/main#/list/incidents')
  const saved = page.waitForEvent('download')
  await choose(page, 'detailed-excel-button')
  expect((await saved).suggestedFilename()).toMatch(/^Detailed Incident Report-\d{4}-\d\d-\d\d\.xlsx$/)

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
