import type { Page } from '@playwright/test'

/** Fills in what the form of a new machine requires. */
export async function fillMachine(page: Page, name: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Equipment name' }).fill(name)
  await page.getByRole('textbox', { name: 'Last inspection date' }).fill('31/08/2024')
  await page.getByRole('combobox', { name: 'Equipment type' }).fill('lifting tower')
  await page.getByRole('option', { name: 'Lifting and conveying > Tower crane' }).click()
}
