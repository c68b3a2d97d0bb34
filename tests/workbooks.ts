import type { Page } from '@playwright/test'
import writeSheet from 'write-excel-file/universal'

/** Gives the page's file input a workbook with these rows. */
export async function chooseWorkbook(page: Page, rows: unknown[][]): Promise<void> {
  const sheet = await writeSheet(rows as never).toBlob()
  await page.locator('input[type=file]').setInputFiles({
    name: 'calisanlar.xlsx',
    mimeType: sheet.type,
    buffer: Buffer.from(await sheet.arrayBuffer()),
  })
}

/** A valid identity number for each serial number. */
export function identityNumber(serial: number): string {
  const digits = [...String(900_000_000 + serial)].map(Number)
  const tenth = digits.reduce((sum, digit, place) => sum + digit * (place % 2 ? 9 : 7), 0) % 10
  return [...digits, tenth, digits.reduce((sum, digit) => sum + digit, tenth) % 10].join('')
}
