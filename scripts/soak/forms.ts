/*
 * Drives the screens for near misses, inspections and findings through Playwright, finding fields
 * and buttons mostly by role and label. Nothing is remembered between calls: the caller passes the
 * page and must have it on the screen where the step starts. Entering or changing a record ends
 * with a click and does not wait for the server, so callers follow up with a check such as
 * isViewed or findingIsSaved. Deleting and taking out do wait until the page shows the result.
 */
import type { Locator, Page } from '@playwright/test'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'

/**
 * Starts at the hash because the phone's open puts /main in front of it.
 */
const company = `#/company/${companyId('shipyard')}`
export const nearMissForm = `${company}/near-miss-new`
export const inspectionForm = `${company}/ncr-set/new`

/**
 * Without exact, 'Save' would also match 'Save inspection', since Playwright compares names as
 * substrings. It has no effect on a RegExp.
 */
const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })
const save = (form: Page | Locator) => button(form, 'Save').click()
const entryOf = (page: Page) => page.getByRole('region', { name: 'Report a non-conformity' })
const table = (page: Page) => page.locator('.finding-table')

async function addPhotos(form: Page | Locator, names: string[]): Promise<void> {
  // One file at a time, with the last file input looked up anew for each. Two names get
  // samplePhoto(0) and samplePhoto(1), and the count starts at 0 again in the next call, so photos
  // are told apart by name.
  for (const [number, name] of names.entries())
    await form
      .locator('input[type=file]')
      .last()
      .setInputFiles({ name, mimeType: 'image/png', buffer: samplePhoto(number) })
}

async function giveReason(page: Page, then: string): Promise<void> {
  // The button is searched inside the dialog because the page behind it can have one of the same
  // name, as with 'Complete'.
  const question = page.getByRole('dialog')
  await question.getByRole('textbox').fill('Entered by mistake')
  await button(question, then).click()
}

/** What a user does on the screens of near misses and site inspections. */
export const forms = {
  async enterNearMiss(page: Page, name: string, description: string, photos: string[]): Promise<void> {
    // The asterisk matters: names match as substrings regardless of case, so 'Description' alone
    // would also find 'Short description'.
    await page.getByRole('textbox', { name: 'Description *' }).fill(description)
    await page.getByRole('textbox', { name: 'Short description' }).fill(name)
    await addPhotos(page, photos)
    await save(page)
  },

  /** The page of the record follows on its form once it is saved. */
  isNearMissShown: (page: Page) => /near-miss\/\w{24}/.test(page.url()),
  /** For the next one: this one waits for a connection. */
  isFormEmptied: (page: Page) =>
    page.evaluate(() => document.querySelector('textarea')?.value === '').catch(() => false),

  // Needs the record's own page, not its form. The text is replaced as a whole, and saving a
  // change asks for a reason, which a new record does not.
  async changeNearMiss(page: Page, description: string, photos: string[] = []): Promise<void> {
    await page.locator('[data-test-id=edit-button]').first().click()
    await page.getByRole('textbox', { name: 'Description *' }).fill(description)
    await addPhotos(page, photos)
    await save(page)
    await giveReason(page, 'Save')
  },
  /** Its save has ended. */
  isViewed: (page: Page) => page.locator('[data-test-id=edit-button]').first().waitFor(),

  async completeNearMiss(page: Page): Promise<void> {
    await button(page, 'Complete').click()
    await giveReason(page, 'Complete')
  },

  stopPhoto: (page: Page, name: string) => button(page, `Don't upload ${name}`).click(),

  async deletePhoto(page: Page, name: string): Promise<void> {
    const row = page
      .getByRole('region', { name: /^Documents/ })
      .getByRole('listitem')
      .filter({ hasText: name })
    await button(row, 'Delete').click()
    await button(page.getByRole('dialog'), 'Delete').click()
    // The locator is evaluated again on every look, so this ends once no list item contains the
    // name.
    await row.waitFor({ state: 'detached' })
  },

  async deleteNearMiss(page: Page): Promise<void> {
    await button(page, 'Delete').first().click()
    await giveReason(page, 'Delete')
    // A second dialog follows the one for the reason. Its text picks it out, in case the first is
    // still closing.
    await button(page.getByRole('dialog').filter({ hasText: 'Please confirm' }), 'Delete').click()
    // The record's own address has 'near-miss/' and does not match, so this waits until the page
    // has left it.
    await page.waitForURL(/near-misses/)
  },

  /** It is stored before its first finding, and its page goes on in the same form. */
  async beginInspection(page: Page, name: string): Promise<void> {
    await page.getByRole('textbox', { name: /^Name/ }).fill(name)
    await button(page, 'Save inspection').click()
    // The form's address ends in ncr-set/new; only a stored inspection has an id of 24 characters
    // here.
    await page.waitForURL(/non-conformity-set\/\w{24}/)
    // Nobody chooses a photo in the moment of the answer.
    await page.locator('.v-btn--loading').first().waitFor({ state: 'detached' })
  },

  async enterFinding(page: Page, name: string, photos: string[]): Promise<void> {
    const entry = entryOf(page)
    await addPhotos(entry, photos)
    await entry.getByRole('textbox', { name: 'Short description' }).fill(name)
    await entry.getByRole('radio', { name: 'Unsafe condition' }).check()
    await entry.getByRole('radio', { name: 'Matrix', exact: true }).check()
    // Options are found by the digit that their label starts with, within one group, since the
    // other group may have the same digits.
    const choose = (group: string, name: RegExp) =>
      entry.getByRole('radiogroup', { name: group }).getByRole('radio', { name }).check()
    await choose('Severity', /^4/)
    await choose('Likelihood', /^3/)
    await save(entry)
  },

  // The words before the name keep findings apart: 'is saved: Finding 7-3' is not part of 'is
  // saved: Refused finding 7-3'.
  findingIsSaved: (page: Page, name: string) => page.getByText(`is saved: ${name}`).waitFor(),

  async takeOutFinding(page: Page, name: string): Promise<void> {
    const row = table(page).getByRole('row').filter({ hasText: name })
    await button(row, 'Remove').click()
    await row.waitFor({ state: 'detached' })
  },

  /** The device may still answer for the server. */
  async showsAgain(page: Page, text: string): Promise<boolean> {
    await page.reload()
    // Much shorter than the lonely phone's default of 180 s: the caller repeats this, and a new
    // reload helps more than a long wait.
    const shown = page.getByText(text).first().waitFor({ timeout: 10_000 })
    return shown.then(
      () => true,
      () => false,
    )
  },

  isOffline: (page: Page) => page.getByTitle('You are offline').waitFor(),

  /** Whether the session's end is said to have cost the whole save. */
  async hearNothingSaved(page: Page): Promise<boolean> {
    const question = page.getByRole('dialog')
    // Either the page leaves for the login or a dialog opens. isVisible does not wait, so it may
    // only be asked after one of them has happened.
    await Promise.race([page.waitForURL('**/login**'), question.waitFor()])
    return question.getByText('nothing was saved').isVisible()
  },
}
