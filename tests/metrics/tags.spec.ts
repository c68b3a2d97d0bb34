/*
 * Takes tags through their life: made by typing on a zone, shown with their records, merged into
 * another, and guarded when a name is taken or the tag is in use. The first test makes the demo
 * server fail or delay its answers, to see that saving the zone waits for its tags. The second
 * works with tags from their own pages and follows an export down to the request it sends.
 */
import type { Page } from '@playwright/test'
import { sampleCompanies, zoneRef } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const zone = zoneRef(
  sampleCompanies.find(({ key }) => key === 'textile')!,
  'Konfeksiyon',
)
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const dialogButton = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true })
const chooser = (page: Page) => page.getByTestId('tagging-input')

/**
 * Picks a tag by what is typed. For a tag that exists the text may be spelled differently from the
 * option; for a new one both are the same, and choosing it creates the tag.
 */
async function chooseTag(page: Page, text: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: 'Tags' }).fill(text)
  await page.getByRole('option', { name: option }).click()
}

test('a tag is made by typing, shows its records, and is merged into another', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/zone/${zone._id}`)
  await expect(chooser(page)).toHaveText('Not specified')
  await button(page, 'Edit').click()
  // Finds the tag in spite of capitals and of plain letters in place of the Turkish ones.
  await chooseTag(page, 'BAKIM DURUSU', 'Bakım duruşu')

  // The creation of 'Kayıp' fails once, so that tag must be missing from the zone after saving.
  server.control.addRule({ path: 'tulan/tag', method: 'POST', status: 500, times: 1 })
  await chooseTag(page, 'Kayıp', 'Kayıp')
  await expect(page.getByText('could not complete the request')).toBeVisible()
  // The record is saved before the tag's answer is there.
  server.control.addRule({ path: 'tulan/tag', method: 'POST', delay: 1200 })
  // The delay has no limit on its uses, so it also holds for the tag that Save makes from the
  // typed text.
  await chooseTag(page, 'Gece vardiyası', 'Gece vardiyası')
  // Typed, and not chosen from the list.
  await page.getByRole('combobox', { name: 'Tags' }).fill('Bakım')
  await button(page, 'Save').click()
  // The tags stand in the order in which they were entered, with the delayed one and the one left
  // in the field, and without the failed one.
  await expect(chooser(page).getByRole('link')).toHaveText(['Bakım duruşu', 'Gece vardiyası', 'Bakım'])
  // 'Bakım' was created last, which puts this tag second from the end. It is limited to zones
  // because it was typed on one.
  expect(server.store.all('tag').at(-2)).toMatchObject({
    name: 'Gece vardiyası',
    restrictToClasses: ['com.halvestor.tulan.model.company.Zone'],
  })

  await page.getByRole('link', { name: 'Gece vardiyası' }).click()
  await expect(page.locator('.stat-tile')).toHaveText([/Zone.*1/])
  await expect(page.getByRole('table').getByRole('link', { name: /Konfeksiyon/ })).toBeVisible()
  await expect(button(page, 'Detailed Excel')).toHaveCount(0)

  await button(page, 'Merge and delete').click()
  await page.getByRole('combobox', { name: 'Tag that takes over the records' }).press('ArrowDown')
  // The number rests on the tags in the store, so it may have to change with the demo data.
  await expect(page.getByRole('option')).toHaveCount(5)
  await page.getByRole('option', { name: 'Bakım duruşu' }).click()
  await dialogButton(page, 'Merge and delete').click()
  await expect(page).toHaveURL(/list\/tags/)
  await expect(page.getByRole('link', { name: 'Bakım duruşu' })).toBeVisible()
  await expect(page.getByRole('link', { name: 'Gece vardiyası' })).toHaveCount(0)
  // The zone already had the tag that takes over, and must not have it twice: of three tags, two
  // remain.
  expect(server.store.get('zone', zone._id)!.tags).toMatchObject([
    { name: 'Bakım duruşu' },
    { name: 'Bakım' },
  ])
})

test('a tag needs a name of its own, and warns before its records lose it', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/tags')
  await button(page, 'New tag').click()
  // The stored name is 'Yeni ekipman', so the comparison must ignore case, the Turkish dotted and
  // dotless i included.
  await page.getByRole('textbox', { name: 'Tag name' }).fill('YENI EKIPMAN')
  await expect(page.getByText('Another tag already has this name.')).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Tag name' }).fill('Sıcak iş')
  await page.getByRole('combobox', { name: 'Record types' }).fill('Near')
  await expect(page.getByRole('option')).toHaveText([/^Near miss/])
  // Filling the field again replaces the search, so no near-miss type is chosen, just the zone.
  await page.getByRole('combobox', { name: 'Record types' }).fill('Zone')
  await page.getByRole('option', { name: 'Zone' }).click()
  await button(page, 'Save').click()
  await expect(page.getByText('The tag has been created')).toBeVisible()
  // A type the tag is limited to is shown even with no records, but without records there is
  // nothing to merge.
  await expect(page.locator('.stat-tile')).toHaveText([/Zone.*0/])
  await expect(button(page, 'Merge and delete')).toHaveCount(0)

  const used = server.store.all('tag').find(({ name }) => name === 'Yeni ekipman')!
  await page.goto(`/main#/tag/${used._id}`)
  const risks = page.getByRole('region', { name: /^Risks/ })
  // Searching for the first row's reference narrows the table to one risk, which the export below
  // depends on.
  const reference = await risks.locator('tbody td').first().innerText()
  await risks.getByRole('searchbox').fill(reference)
  await expect(risks.getByRole('status')).toHaveText(/of 1$/)
  await risks.getByRole('button', { name: 'Export' }).click()
  const download = page.waitForEvent('download')
  await page.getByText('Detailed Excel with photos').click()
  expect((await download).suggestedFilename()).toMatch(/^Detailed Risk Report-.*\.xlsx$/)
  // Exactly one id is expected, so the export must follow the search and not take all risks with
  // the tag.
  expect(server.control.requests.find(({ path }) => path === 'tulan/risk/excel-report')).toMatchObject({
    body: { withPhoto: true, tagsIdsIn: [used._id], entityQuery: { ids: [expect.any(String)] } },
  })
  await button(page, 'Delete').click()
  await expect(page.getByText('This tag is in use')).toBeVisible()
  await dialogButton(page, 'Cancel').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Cancelling the warning must leave the tag in the store.
  expect(server.store.get('tag', used._id)).toBeDefined()
})
