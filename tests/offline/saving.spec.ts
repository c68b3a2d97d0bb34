/*
 * Checks that entries and photos saved over a bad line end up in the server's store once, and that
 * the page says truthfully where they are. The tests fill in the forms in the browser, shape the
 * traffic with the line's `disturb` and `workFor` or a server rule, and then look into the store
 * with `described` and `photosOf`. Two of them close the page while its requests still hang and
 * leave the rest to another page of the same browser context, which shares the stored queue.
 */
import type { Locator, Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { Store } from '../../demo-server/records/store.ts'
import type { Line } from '../../demo-server/testing/line.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { button, company, openForm, reconnect, score, signOut, test } from './phone.ts'

test.use({ serviceWorkers: 'block' })

/**
 * Either field may hold the text: the tests look up near misses by their description, findings and
 * inspections by their name. The match is exact, so a duplicate shows as a second record.
 */
const described = (store: Store, path: string, text: string) =>
  store.all(path).filter(({ name, description }) => name === text || description === text)
/**
 * A photo is tied to its record through `ownerEntityRefs`. Resources without that field count as
 * belonging to no one.
 */
const photosOf = (store: Store, { _id }: { _id: string }) =>
  store
    .all('resource/managed-resource')
    .filter(({ ownerEntityRefs }) =>
      (ownerEntityRefs as Reference[] | undefined)?.some((one) => one._id === _id),
    )
    .map(({ name }) => name)

async function addPhoto(form: Page | Locator, name: string): Promise<void> {
  // The same picture is used each time, so photos are told apart by their names alone.
  const photo = { name, mimeType: 'image/png', buffer: samplePhoto(1) }
  await form.locator('input[type=file]').last().setInputFiles(photo)
}

async function saveFinding(page: Page, name: string): Promise<void> {
  const entry = page.getByRole('region', { name: 'Report a non-conformity' })
  await addPhoto(entry, `${name}.png`)
  await entry.getByRole('textbox', { name: 'Short description' }).fill(name)
  await entry.getByRole('radio', { name: 'Unsafe condition' }).check()
  await score(entry)
  await button(entry, 'Save').click()
}

test('the next near miss and the next site inspection take nothing’s place', async ({
  page,
  server: { store },
  line,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  // Addresses outside `/rest/` still work, so `goto` can load pages while saves don't get through.
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
  await page.goto(`${company}/near-miss-new`)
  await expect(page.getByRole('heading', { name: 'New near miss' })).toBeVisible()
  const description = page.getByRole('textbox', { name: 'Description *' })
  for (const text of ['Fallen tool', 'Slippery stairs']) {
    await addPhoto(page, `${text}.png`)
    await description.fill(text)
    await button(page, 'Save').click()
    // Waiting for the empty field keeps the second text from being typed into the form of the
    // first.
    await expect(description).toBeEmpty()
  }

  await page.goto(`${company}/ncr-set/new`)
  const name = page.getByRole('textbox', { name: /^Name/ })
  await name.fill('Morning walk')
  await saveFinding(page, 'Blocked exit')
  await expect(page.getByText('Finding 1 is saved: Blocked exit')).toContainText('only on this device')
  await name.fill('Evening walk')
  // The saved finding has fixed the inspection's name, so typing another one leaves the heading
  // alone. A further inspection begins only with the button.
  await expect(page.getByRole('heading', { name: 'Morning walk' })).toBeVisible()
  await button(page, 'New site inspection').click()
  await button(page.getByRole('dialog'), 'Leave without saving').click()
  // The fresh form must carry over neither of the two names.
  await expect(name).not.toHaveValue(/walk/)
  await name.fill('Evening walk')
  await button(page, 'Save inspection').click()
  await expect(page.getByRole('heading', { name: 'Evening walk' })).toBeVisible()

  line.disturb = () => undefined
  await reconnect(page, line)
  await expect(page.getByText('Your entries have been sent')).toBeVisible()
  for (const text of ['Fallen tool', 'Slippery stairs']) {
    const records = described(store, 'near-miss', text)
    // One inner list means one record, and one name in it means one photo. A near miss sent twice
    // would add a list, a photo sent twice a name.
    expect(records.map((one) => photosOf(store, one))).toEqual([[`${text}.png`]])
  }
  expect(described(store, 'non-conformity-set', 'Morning walk')).toMatchObject([
    { ncrRefs: [{ name: 'Blocked exit' }] },
  ])
  // The finding must stay with the inspection it was reported in, so this one has none.
  expect(described(store, 'non-conformity-set', 'Evening walk')).toMatchObject([{ ncrRefs: [] }])
})

test('a phone that closes the page in the middle of a save sends all of it later', async ({
  page,
  context,
  server: { store },
  line,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  await page.goto(`${company}/ncr-set/new`)
  await page.getByRole('textbox', { name: /^Name/ }).fill('Morning walk')
  // The line is there, but carries nothing.
  line.workFor = ({ path }) => (path.startsWith('/rest/') ? 2 ** 31 - 1 : 0)
  // The wait begins before the save, since a request that had already gone out would be missed.
  const isSent = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/non-conformity'),
  )
  await saveFinding(page, 'Blocked exit')
  await isSent
  const next = await context.newPage()
  await page.close()

  line.cut()
  line.restore()
  line.workFor = () => 0
  // The list of zones has nothing to do with inspections, so the sending can't depend on the form
  // being open.
  await next.goto('/main#/list/zones')
  await expect(next.getByText('Your entries have been sent')).toBeVisible()
  const [finding, ...others] = described(store, 'non-conformity', 'Blocked exit')
  expect(others).toEqual([])
  expect(photosOf(store, finding!)).toEqual(['Blocked exit.png'])
  // Comparing the `_id` shows that the inspection points to the very finding that was stored, not
  // to another copy.
  expect(described(store, 'non-conformity-set', 'Morning walk')).toMatchObject([
    { ncrRefs: [{ _id: finding!._id }] },
  ])
})

/** The page's photos are on their way, and never get there. */
function stallPhotos(line: Line): void {
  // Uploads that carry the `x-offline-sync-replay` header pass without delay, so what the page
  // itself can't finish may still be sent from the queue.
  line.workFor = ({ path, headers }) =>
    path.endsWith('/binary-resource') && !headers['x-offline-sync-replay'] ? 2 ** 31 - 1 : 0
}

async function saveNearMiss(page: Page, description: string, photos: string[]): Promise<void> {
  await page.goto(`${company}/near-miss-new`)
  for (const name of photos) await addPhoto(page, name)
  await page.getByRole('textbox', { name: 'Description *' }).fill(description)
  await button(page, 'Save').click()
}

test('another tab sends what a closed page has left, and nothing that was stopped, deleted or answered', async ({
  page,
  context,
  server: { store },
  line,
}) => {
  await signIn(page, 'admin')
  // Opened before the photos are held up and left open, so this tab is there when the first one
  // closes.
  const other = await context.newPage()
  await other.goto('/main#/list/zones')
  stallPhotos(line)

  await saveNearMiss(page, 'Deleted', ['deleted.png'])
  await expect(page.getByRole('heading', { name: 'Deleted' })).toBeVisible()
  await button(page, 'Delete').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Reported twice')
  await button(page.getByRole('dialog'), 'Delete').click()
  // The reason was asked for in one dialog and the deletion is confirmed in another, which is
  // picked by its text.
  await button(page.getByRole('dialog').filter({ hasText: 'Delete this near miss?' }), 'Delete').click()
  await expect(page.getByRole('region', { name: 'Files' })).toBeHidden()

  await saveNearMiss(page, 'Fallen tool', ['stopped.png', 'sent.png'])
  // This photo is stopped while its upload hangs; `sent.png` is still under way and is the one to
  // arrive later.
  await button(page, "Don't upload stopped.png").click()
  await expect(page.getByRole('heading', { name: 'Fallen tool' })).toBeVisible()
  await signOut(page)
  // The count is 1 because just `sent.png` is left: neither the stopped photo nor that of the
  // deleted record counts. Cancelling keeps the user signed in for the other tab.
  await expect(page.getByText('Entries not sent yet: 1.')).toBeVisible()
  await button(page.getByRole('dialog'), 'Cancel').click()
  const [nearMiss] = described(store, 'near-miss', 'Fallen tool')
  // The near miss itself was already answered. If it were sent again, it would overwrite this new
  // description, and the search for `A hammer` below would find nothing.
  store.put('near-miss', { ...nearMiss!, description: 'A hammer' })
  await page.close()

  await expect(other.getByText('Your entries have been sent')).toBeVisible()
  expect(photosOf(store, nearMiss!)).toEqual(['sent.png'])
  expect(described(store, 'near-miss', 'A hammer')).toHaveLength(1)
  expect(store.all('resource/managed-resource').filter(({ name }) => name === 'deleted.png')).toEqual([])
})

test('a photo whose session has ended is kept, and what is saved is said', async ({ page, server }) => {
  await signIn(page, 'admin')
  // The rule holds for one upload. The next try gets through, which is why the photo is polled for
  // at the end.
  server.control.addRule({ path: 'tulan/resource/binary-resource', method: 'POST', times: 1, status: 401 })
  await saveNearMiss(page, 'Fallen tool', ['tool.png'])
  await expect(page.getByText('The record is saved. Its files are kept on this device')).toBeVisible()
  const [nearMiss] = described(server.store, 'near-miss', 'Fallen tool')
  await expect.poll(() => photosOf(server.store, nearMiss!)).toEqual(['tool.png'])
})
