/*
 * Checks what the page says about entries that haven't reached the server, and what becomes of
 * them when they are sent, discarded, refused or overtaken by another change. The tests sign in
 * over a working line, make requests under `/rest/` fail, save, and in most cases let the traffic
 * flow again. The state of the line and the `online` and `offline` events are set separately, so a
 * test can have the line work while the page still believes it is offline. Direct changes to the
 * store stand for a colleague's work, and server rules for a single refusal.
 */
import type { Page } from '@playwright/test'
import type { Line } from '../../demo-server/testing/line.ts'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { button, company, offlineSign, reconnect, score, test } from './phone.ts'

test.use({ serviceWorkers: 'block' })

async function openZone(page: Page): Promise<string> {
  await signIn(page, 'admin')
  await page.goto(`${company}/list/zones`)
  // A link must have a name and lead to a zone to count; which zone it is doesn't matter, so the
  // first is taken.
  await page
    .getByRole('main')
    .getByRole('listitem')
    .getByRole('link', { name: /./ })
    .and(page.locator('[href*="/zone/"]'))
    .first()
    .click()
  await button(page, 'Edit').click()
  await expect(button(page, 'Save')).toBeVisible()
  // The id is the last part of the address: `…/zone/abc` gives `abc`. This needs editing to leave
  // the address of the zone as it is.
  return page.url().split('/').at(-1)!
}

async function rename(page: Page, name: string): Promise<void> {
  await page.getByRole('textbox', { name: /name/i }).first().fill(name)
  await button(page, 'Save').click()
  // The heading shows the new name whether the change was sent or only queued, so this works
  // offline too.
  await expect(page.getByRole('heading', { name })).toBeVisible()
}

async function goOffline(page: Page, line: Line): Promise<void> {
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
  // Sending the event by hand tells the page at once, but leaves the browser's own
  // `navigator.onLine` as it was.
  await page.evaluate(() => window.dispatchEvent(new Event('offline')))
  await expect(offlineSign(page)).toBeVisible()
}

test('a change that is saved before the phone knows it is back undoes nothing', async ({
  page,
  server: { store },
  line,
}) => {
  const id = await openZone(page)
  await goOffline(page, line)
  // `put` is given the whole record, so the other fields are spread in. The open page knows
  // nothing of the new description.
  store.put('zone', { ...store.get('zone', id)!, description: 'By a colleague' })
  // The line works from here on, but no `online` event has been sent, so the change is saved by a
  // page that still takes itself for offline.
  line.disturb = () => undefined
  await rename(page, 'Mine')
  await reconnect(page, line)
  // Both changes have to survive. Had the page sent its older copy of the whole zone, the
  // colleague's description would be gone.
  await expect
    .poll(() => store.get('zone', id))
    .toMatchObject({ name: 'Mine', description: 'By a colleague' })
})

test('a discarded change goes from its page too, and a deletion asks nothing that it can’t use', async ({
  page,
  server: { store },
  line,
}) => {
  const id = await openZone(page)
  // Read before the renaming, to compare with the heading once the change is discarded.
  const name = String(store.get('zone', id)!.name)
  await goOffline(page, line)
  await rename(page, 'Never sent')
  await button(page, 'Show entries not sent yet').click()
  await button(page, 'Discard').click()
  // The list of entries has a `Discard` button as well, so the question is picked by its text.
  await button(page.getByRole('dialog').filter({ hasText: 'only on this device' }), 'Discard').click()
  await expect(page.getByText('Nothing is left to send.')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Never sent' })).toBeHidden()

  await button(page, 'Delete').click()
  // The page is still offline, so it says so straight away instead of asking for a confirmation
  // that would lead nowhere.
  await expect(page.getByText('This needs a connection.')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('a refused change outlives a later save, and asks before it replaces that', async ({
  page,
  server,
  line,
}) => {
  const id = await openZone(page)
  // Reads the store at each call, so later checks see the zone as it is by then.
  const zone = () => server.store.get('zone', id)!
  const storedName = () => zone().name
  await goOffline(page, line)
  await rename(page, 'Older')
  await expect(page.getByText('Waiting to be sent')).toBeVisible()
  // Just the first `PUT` is refused. The same zone can be saved again below while the refused
  // change stays in the list.
  server.control.addRule({ path: 'tulan/zone', method: 'PUT', times: 1, status: 409 })
  line.disturb = () => undefined
  await reconnect(page, line)
  await expect(page.getByText('Could not be sent: 1')).toBeVisible()

  await button(page, 'Edit').click()
  await rename(page, 'Newer')
  await expect.poll(storedName).toBe('Newer')
  await expect(button(page, 'Edit')).toBeVisible()
  await button(page, 'Show entries not sent yet').click()
  await button(page, 'Send all').click()
  // Sending the older change now would put `Older` over `Newer`, so the page has to ask, and
  // `Cancel` must leave the stored name alone.
  const question = page.getByRole('dialog').filter({ hasText: 'replaces those changes' })
  await button(question, 'Cancel').click()
  await expect(question).toBeHidden()
  expect(storedName()).toBe('Newer')
  // Made after both saves, so neither of them knows this description.
  server.store.put('zone', { ...zone(), description: 'By a colleague' })
  await button(page, 'Send again').click()
  await button(question, 'Send again').click()
  await expect(page.getByText('Nothing is left to send.')).toBeVisible()
  // The repeated change brings back its own field, the name, and leaves the colleague's
  // description in place.
  expect(zone()).toMatchObject({ name: 'Older', description: 'By a colleague' })
})

test('what the server has, or may have, is not said to be gone', async ({
  page,
  server: { store },
  line,
}) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/near-miss-new`)
  const description = page.getByRole('textbox', { name: 'Description *' })
  await description.fill('Fallen tool')
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
  await button(page, 'Save').click()
  await expect(description).toBeEmpty()
  await button(page, 'Show entries not sent yet').click()
  const entries = page.getByRole('dialog').filter({ hasText: 'Entries not sent yet' })
  await button(entries, 'Discard').click()
  // The request went out and was lost on the way, so the page can't claim that the entry is only
  // on this device.
  const question = page.getByRole('dialog').filter({ hasText: 'may have reached the server' })
  await button(question, 'Cancel').click()

  const isBeingSent = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/near-miss'),
  )
  line.disturb = () => undefined
  // The delay keeps the request under way long enough for both clicks on `Discard`.
  line.workFor = ({ path }) => (path.endsWith('/near-miss') ? 4000 : 0)
  await reconnect(page, line)
  await isBeingSent
  await button(entries, 'Discard').click()
  await button(question, 'Discard').click()
  await expect(page.getByText('was sent before it could be discarded')).toBeVisible()
  // Discarding came too late: the near miss is stored, and exactly once.
  expect(store.all('near-miss').filter((one) => one.description === 'Fallen tool')).toHaveLength(1)
})

test('who has closed the list of entries is not asked about them any more', async ({ page, line }) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/near-miss-new`)
  const description = page.getByRole('textbox', { name: 'Description *' })
  await description.fill('Fallen tool')
  // An own property on `navigator` hides the browser's value. It goes on saying false even after
  // the `online` event below.
  await page.evaluate(() =>
    Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => false }),
  )
  await goOffline(page, line)
  await button(page, 'Save').click()
  await expect(description).toBeEmpty()
  await button(page, 'Show entries not sent yet').click()
  await button(page, 'Discard').click()
  const question = page.getByRole('dialog').filter({ hasText: 'is only on this device' })
  await expect(question).toBeVisible()

  const isBeingSent = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/near-miss'),
  )
  // The near miss goes out but gets no answer, so the page can't know whether it was stored.
  line.disturb = ({ path }) => (path.endsWith('/near-miss') ? 'unanswered' : undefined)
  line.workFor = ({ path }) => (path.endsWith('/near-miss') ? 4000 : 0)
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await isBeingSent
  await button(question, 'Discard').click()
  await expect(question).toBeHidden()
  // The list is closed while the discarding still waits for the request to end.
  await page.keyboard.press('Escape')
  await expect(page.getByText('Some entries could not be sent')).toBeVisible()
  // With the outcome unknown, the entry stays in the queue. The page may say so, but must not open
  // a dialog for a list that the user has left.
  await expect(page.getByText('Waiting to be sent: 1')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})

test('a finding that was sent is not called “only on this device” for the sake of another entry', async ({
  page,
  server: { control, store },
  line,
}) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/ncr-set/new`)
  await page.getByRole('textbox', { name: /^Name/ }).fill('Morning walk')
  const entry = page.getByRole('region', { name: 'Report a non-conformity' })
  // Each finding has its own message, found by its name, so one message can be checked while
  // another stays on the page.
  const saved = (name: string) => page.getByText(`is saved: ${name}`)
  async function saveFinding(name: string): Promise<void> {
    await entry.getByRole('textbox', { name: 'Short description' }).fill(name)
    await entry.getByRole('radio', { name: 'Unsafe condition' }).check()
    await score(entry)
    await button(entry, 'Save').click()
    await expect(saved(name)).toBeVisible()
  }
  await saveFinding('Wet floor')
  await goOffline(page, line)
  await saveFinding('Blocked exit')
  await expect(saved('Blocked exit')).toContainText('only on this device')
  // Refuses the change to the inspection but not the finding itself, so one of the two entries
  // fails and the other arrives.
  control.addRule({ path: 'tulan/non-conformity-set', method: 'PUT', times: 1, status: 409 })
  line.disturb = () => undefined
  await reconnect(page, line)
  await expect(page.getByText('Could not be sent: 1')).toBeVisible()
  // One entry still couldn't be sent, yet this message is about the finding, which the server has.
  await expect(saved('Blocked exit')).not.toContainText('only on this device')
  expect(store.all('non-conformity').filter(({ name }) => name === 'Blocked exit')).toHaveLength(1)
})
