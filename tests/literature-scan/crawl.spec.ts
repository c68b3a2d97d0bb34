/*
 * Follows literature sources through the pages of a pharma account: a source group is defined,
 * renamed, indexed and put into a literature set, and an indexing session is deleted. The steps of
 * the first test build on each other, as the group saved at its start is later looked up under its
 * new name. Results are checked on the page and in the demo server's store, which also tells what
 * was saved behind the visible text.
 */
import type { Page } from '@playwright/test'
import type { StoredContainer } from '../../demo-server/areas/literature-scan/crawlSources.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

/**
 * Names match as part of a longer one and in any case by default; exact keeps a short name such as
 * Save from meeting several buttons.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const section = (page: Page, name: string | RegExp) => page.getByRole('region', { name })
const row = (page: Page, name: string | RegExp) => page.getByRole('row', { name })

test('a source is defined, put into a set and indexed, and its documents are read', async ({
  page,
  server,
}) => {
  await signIn(page, 'pharma')
  await page.goto('/main#/list/crawl-containers')
  await button(page, 'New source group').click()
  await page.getByRole('textbox', { name: 'Name' }).first().fill('Klinik dergileri')
  // The blank entry between the commas has to be dropped and the spaces trimmed, which leaves the
  // two tags checked in the store below.
  await page.getByRole('textbox', { name: 'Tags' }).fill('ulusal, , hakemli')

  const form = section(page, /^Sources/)
  const address = form.getByRole('textbox', { name: 'Start address' })
  await form.getByRole('textbox', { name: 'Name' }).fill('Ege')
  // With the short name the kinds of source are not offered yet; the longer name that follows
  // brings them up.
  await expect(form.getByLabel('Website')).toBeHidden()
  await form.getByRole('textbox', { name: 'Name' }).fill('Ege Kliniği 2')
  await form.getByLabel('Manual (FTP)').check()
  // The address is derived from the name: capitals throughout, with an underscore for the space
  // and for the letter ğ, so “Ege Kliniği 2” ends in EGE_KLINI_I_2. The Folder switch then changes
  // only the part before it, from lokal to global.
  await expect(address).toHaveValue(/\/ftp\/lokal\/EGE_KLINI_I_2$/)
  await form.getByLabel('Folder').click()
  await expect(address).toHaveValue(/\/ftp\/global\/EGE_KLINI_I_2$/)

  await form.getByLabel('Website').check()
  await address.fill('https://anadoluklinik.example/')
  await expect(form).toContainText('already defined (as Tıp fakültesi dergileri)')
  await expect(button(page, 'Complete')).toBeDisabled()
  // The whole address is compared, not just the host: a further path on the same site is no
  // duplicate, and Complete can be clicked again.
  await address.fill('https://anadoluklinik.example/2026')
  await button(page, 'Complete').click()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Klinik dergileri', level: 1 })).toBeVisible()
  const stored = server.store
    .all<StoredContainer>('crawl-container')
    .find(({ name }) => name === 'Klinik dergileri')!
  expect(stored.tags).toEqual(['ulusal', 'hakemli'])
  expect(Object.keys(stored.crawlResources![0]!)).not.toContain('beingEdited')

  // Its own address is no duplicate, and nothing in the table has to be touched.
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Name' }).first().fill('Klinik dergileri 2026')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Klinik dergileri 2026', level: 1 })).toBeVisible()

  await page.getByRole('link', { name: 'Ege Kliniği 2' }).click()
  await button(page, 'Index now').click()
  const documents = section(page, /^Indexed documents/)
  const article = documents.getByRole('row', { name: /setirizin-dusme\.pdf/ })
  await expect(article).toContainText('Yes')
  await article.getByRole('button', { name: 'Not initial' }).click()
  await expect(article).toContainText('No')
  await article.getByRole('button', { name: 'View' }).click()
  await expect(page.getByRole('dialog')).toContainText('Page 1 of 1')
  await page.keyboard.press('Escape')

  await page.goto('/main#/list/crawl-buckets')
  await button(page, 'New literature set').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Klinikler')
  await row(page, /Klinik dergileri 2026/)
    .getByRole('checkbox')
    .check()
  await row(page, /Narvel/)
    .getByRole('checkbox')
    .check()
  await row(page, /Tuvana/)
    .getByRole('checkbox')
    .check()
  // Narvel is ticked and unticked again, with Tuvana ticked in between. Only Tuvana may remain,
  // both on the page and in the stored references.
  await row(page, /Narvel/)
    .getByRole('checkbox')
    .uncheck()
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Klinikler', level: 1 })).toBeVisible()
  await expect(section(page, 'Companies')).not.toContainText('Narvel')
  // The id was read before the group was renamed, the name is the later one: the reference follows
  // the record and carries its current name.
  expect(server.store.all('crawl-bucket').find(({ name }) => name === 'Klinikler')).toMatchObject({
    crawlContainerRefs: [{ _id: stored._id, name: 'Klinik dergileri 2026' }],
    crawlReferences: [{ name: 'Tuvana İlaç Sanayi' }],
  })
})

test('a session is left only once it is deleted, and its documents go with it', async ({
  page,
  server,
  pageErrors,
}) => {
  await signIn(page, 'pharma')
  await page.goto('/main#/crawl-sessions')
  await page.getByRole('table').getByRole('link').first().click()
  const stored = () => server.store.all('crawl-result').length
  const before = stored()

  await row(page, /Pubmed özetleri/)
    .getByRole('button', { name: 'Mark as initial' })
    .click()
  await expect(page.getByText('is now marked as initial data')).toBeVisible()
  expect(server.store.all('crawl-result').filter(({ initialCrawl }) => initialCrawl)).toHaveLength(1)

  pageErrors.expect(/500/)
  // Only the first request to delete fails. The dialog then closes, but the session stays open
  // under its date and time; the second attempt gets through and leads to the list.
  server.control.addRule({ path: 'tulan/crawl-result/action/reset/session/*', status: 500, times: 1 })
  const confirmed = page.getByRole('dialog').getByRole('button', { name: 'Delete' })
  await button(page, 'Delete').click()
  await confirmed.click()
  await expect(confirmed).toBeHidden()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(/\d{4} \d\d:\d\d/)
  await button(page, 'Delete').click()
  await confirmed.click()
  await expect(page.getByRole('heading', { name: 'Indexing sessions', level: 1 })).toBeVisible()
  // The opened session holds a single document, so deleting it lowers the count by one.
  expect(stored()).toBe(before - 1)
})
