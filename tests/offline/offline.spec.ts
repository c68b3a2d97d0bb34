/*
 * Takes the phone through lost, dead and silent connections and checks what it shows, keeps and
 * finally sends. A test usually signs in, waits for the worker, disturbs `line`, enters something
 * and then restores the connection with `reconnect`. The result is checked twice, on the page and
 * in the demo server's store, where counts reveal lost or doubled writes. Other cases cover
 * refused writes, a full device, logouts, and a desktop, where nothing is kept.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { Store } from '../../demo-server/records/store.ts'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import {
  button,
  company,
  openFindings,
  openForm,
  saveFinding,
  score,
  offlineSign,
  reconnect,
  signOut,
  storedAnswers,
  test,
  workerIsReady,
} from './phone.ts'

/**
 * All photos have the same bytes, so they are told apart by name alone.
 */
const photo = (name: string) => ({ name, mimeType: 'image/png', buffer: samplePhoto(1) })
const kept = (page: Page) => page.getByText('Your entry is kept on this device')
const cards = (page: Page) => page.getByRole('main').getByRole('listitem')
/**
 * Gives all matches, so that the length also shows a write stored twice.
 */
const named = (store: Store, path: string, name: string) => store.all(path).filter((one) => one.name === name)
/**
 * Accepts one reference, a list or nothing: a single `{ _id: 'a' }` gives `['a']`, and undefined
 * gives an empty list.
 */
const idsOf = (references: unknown) => ([references ?? []].flat() as Reference[]).map(({ _id }) => _id)
/**
 * Newest first, whether a record names its company in `companyRef` or among several in
 * `companyRefs`.
 */
const ofShipyard = (store: Store, path: string) =>
  store
    .all(path)
    .filter((one) => idsOf(one.companyRef ?? one.companyRefs).includes(companyId('shipyard')))
    .toSorted((a, b) => Number(b.creationDate) - Number(a.creationDate))
const link = (page: Page, name: unknown) => page.getByRole('main').getByRole('link', { name: String(name) })

test('with the server gone the client starts, an inspection and an audit set are entered, and all is sent on return', async ({
  page,
  server: { store },
  line,
}) => {
  // The two newest findings. One is opened while online, the other is just seen in the list.
  const [seen, unseen] = ofShipyard(store, 'non-conformity')
  await signIn(page, 'admin')
  await openFindings(page)
  await workerIsReady(page)
  await link(page, seen!.name).first().click()
  await expect(page.getByRole('heading', { name: String(seen!.name) })).toBeVisible()
  // Counts different keys, so a question list that is stored twice counts once.
  const questionLists = async () =>
    new Set((await storedAnswers(page)).filter((key) => key.includes('checklist-spec-item/query'))).size
  const templates = (await (await page.request.post('/rest/tulan/checklist-spec/query', { data: {} })).json())
    .list
  // Each template's questions must be on the device before the line is cut, or the inspection
  // below could have none.
  await expect.poll(questionLists).toBe(templates.length)

  line.cut()
  // With the line cut, both the client and the opened record have to come from the device.
  await page.reload()
  await expect(offlineSign(page)).toBeVisible()
  await expect(page.getByRole('heading', { name: String(seen!.name) })).toBeVisible()
  await page.goto('/main#/')
  await expect(page).toHaveURL(/dash$/)
  // The list is there and names the record, but its page was never opened, so a message has to
  // explain why it can't be shown.
  await page.goto(`${company}/list/ncrs`)
  await link(page, unseen!.name).first().click()
  await expect(page.getByText('this record is not on your device')).toBeVisible()
  await button(page, 'OK').click()

  await page.goto(`${company}/inspection-new`)
  await page.getByRole('combobox', { name: /^Template/ }).fill('Ofis')
  await page.getByRole('option', { name: 'Ofis' }).click()
  // The space after the number keeps "1.1" from finding "1.10".
  const question = (index: string) => page.getByRole('listitem', { name: new RegExp(`^${index} `) })
  for (const [index, name] of Object.entries({ '1.1': 'Yes', '1.2': 'No', '1.3': 'Sufficient' }))
    await question(index).getByRole('radio', { name, exact: true }).check()
  // Awaited from before the click, since the chooser may open at once.
  const chooser = page.waitForEvent('filechooser')
  await button(question('1.2'), 'Add a photo').click()
  await button(question('1.2'), 'Take a photo').click()
  await (await chooser).setFiles(photo('desk.png'))
  await expect(question('1.2').getByRole('img', { name: 'Photo' })).not.toHaveJSProperty('naturalWidth', 0)
  await button(page, 'Complete').click()
  await expect(kept(page)).toHaveCount(1)
  await expect(page.getByText('has been completed. For now only on this device.')).toBeVisible()
  await expect(page.getByText('The inspection has been saved')).toBeVisible()
  await expect(page.getByText('Waiting to be sent: 1')).toBeVisible()
  await button(page, 'Show entries not sent yet').click()
  const unsent = page.getByRole('dialog').getByRole('listitem')
  // An array with one pattern also demands that there is exactly one entry.
  await expect(unsent).toHaveText([/^[\d-]+ inspection.*Waiting/])
  await page.keyboard.press('Escape')
  await page.goto(`${company}/list/inspections`)
  // Inspections from the server and the unsent one stand in the same list, the latter under a
  // temporary name.
  await expect(page.getByText(String(ofShipyard(store, 'inspection')[0]!.uniqueName))).toBeVisible()
  await cards(page).filter({ hasText: 'TEMP-INS-' }).getByRole('link').first().click()
  // Opened again from the list, so the photo has to come from what was kept.
  await expect(question('1.2').getByRole('img', { name: 'Photo' })).not.toHaveJSProperty('naturalWidth', 0)

  await page.goto(`${company}/ncr-set/new`)
  await page.getByRole('textbox', { name: /^Date/ }).fill('05/03/2025')
  await page.getByRole('textbox', { name: /^Name/ }).fill('Dry dock walk')
  const entry = page.getByRole('region', { name: 'Report a non-conformity' })
  for (const name of ['Blocked exit', 'Oil on the floor']) {
    await entry
      .locator('input[type=file]')
      .last()
      .setInputFiles(photo(`${name}.png`))
    await entry.getByRole('textbox', { name: 'Short description' }).fill(name)
    await entry.getByRole('radio', { name: 'Unsafe condition' }).check()
    await score(entry)
    await button(entry, 'Save').click()
    // The emptied field shows that the finding was saved. Filling in the next one earlier could
    // mix the two.
    await expect(entry.getByRole('textbox', { name: 'Short description' })).toBeEmpty()
  }
  await page.goto(`${company}/list/ncrs`)
  await expect(link(page, 'Blocked exit')).toBeVisible()
  await page.goto('/main#/list/nonConformitySets')
  await expect(link(page, 'Dry dock walk')).toBeVisible()
  // After a reload nothing is left in the page's memory, so the set and both pictures must have
  // been stored.
  await page.reload()
  await link(page, 'Dry dock walk').click()
  await expect(page.locator('.finding-table tbody tr img')).toHaveCount(2)
  await button(page, 'Show entries not sent yet').click()
  await page.keyboard.press('Escape')

  await page.goto(`${company}/list/inspections`)
  await expect(page.getByText('Building of ships')).toBeVisible()
  await reconnect(page, line)
  await page.getByText('Your entries have been sent').waitFor()
  await expect(page.getByText('Waiting to be sent')).toBeHidden()
  // One card, not the kept entry and the stored record side by side.
  await expect(cards(page).filter({ hasText: 'TEMP-INS-' })).toHaveCount(1)
  // Looks past the page into the store: one completed inspection, and three answers that refer to
  // the id it has there.
  const inspections = store.all('inspection').filter(({ specRef }) => (specRef as Reference).name === 'Ofis')
  expect(inspections).toMatchObject([{ completed: true }])
  const answers = store
    .all('inspection-checklist-item')
    .filter(({ inspectionRef }) => idsOf(inspectionRef).includes(inspections[0]!._id))
  expect(answers).toHaveLength(3)
  const sets = named(store, 'non-conformity-set', 'Dry dock walk')
  // Both findings belong to the set, in the order in which they were entered.
  expect(sets).toMatchObject([{ ncrRefs: [{ name: 'Blocked exit' }, { name: 'Oil on the floor' }] }])
  // The comparison with a list of one catches a photo that is missing, altered or uploaded twice.
  for (const name of ['desk.png', 'Blocked exit.png', 'Oil on the floor.png']) {
    const files = named(store, 'resource/managed-resource', name).map(
      ({ _id }) => store.get('#files', _id)?.data,
    )
    expect(files).toEqual([samplePhoto(1).toString('base64')])
  }
})

test.describe('without a worker', () => {
  // Shows that keeping and sending writes doesn't depend on a service worker.
  test.use({ serviceWorkers: 'block' })

  test('refused writes are named, and are sent again or discarded', async ({ page, server, line }) => {
    await signIn(page, 'admin')
    await openForm(page)
    line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
    for (const name of ['First', 'Second', 'Third']) await saveFinding(page, name)
    const refusal = { path: 'tulan/non-conformity', method: 'POST', times: 1 }
    // Both rules match the same request and work once. The findings go out in order, so "First"
    // gets 403, "Second" gets 409 and "Third" is stored.
    server.control.addRule({ ...refusal, status: 403 }, { ...refusal, status: 409 })
    line.disturb = () => undefined
    await reconnect(page, line)

    await expect(page.getByText('Some entries could not be sent')).toBeVisible()
    await expect(page.getByText('Could not be sent: 2')).toBeVisible()
    await button(page, 'Show entries not sent yet').click()
    const rows = page.getByRole('dialog', { name: 'Entries not sent yet' }).getByRole('listitem')
    await expect(rows).toHaveText([
      /First.*Non-conformities · new.*don't have the right/,
      /Second.*Refused.*409/,
    ])
    // Discarding asks again, because the entry exists nowhere else.
    await button(rows.last(), 'Discard').click()
    await button(page.getByRole('dialog').filter({ hasText: 'only on this device' }), 'Discard').click()
    // The rule for 403 is used up, so this time the server accepts it.
    await button(rows.first(), 'Send again').click()
    await expect(page.getByText('Nothing is left to send.')).toBeVisible()
    const counts = ['First', 'Second', 'Third'].map(
      (name) => named(server.store, 'non-conformity', name).length,
    )
    // "First" after its second attempt, "Second" discarded, "Third" at once, and none of them
    // twice.
    expect(counts).toEqual([1, 0, 1])
  })

  test('a device that refuses the write does not call it kept', async ({ page, line }) => {
    await signIn(page, 'admin')
    await openForm(page)
    line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'lost' : undefined)
    // Stands in for a device without room. It holds for this page until the next load.
    await page.evaluate(() => {
      IDBObjectStore.prototype.add = () => {
        throw new DOMException('Full', 'QuotaExceededError')
      }
    })
    await page.getByRole('textbox', { name: 'Description *' }).fill('No room')
    await score(page)
    await button(page, 'Save').click()
    await expect(page.getByText('This device could not keep your entry')).toBeVisible()
    await expect(kept(page)).toBeHidden()
    // The text stays in the form, as it is now the only copy.
    await expect(page.getByRole('textbox', { name: 'Description *' })).toHaveValue('No room')
  })
})

test('behind a gateway that answers for a dead server the phone works as without a connection', async ({
  page,
  server,
  line,
}) => {
  await signIn(page, 'admin')
  await page.goto(`${company}/near-miss-new`)
  await workerIsReady(page)
  await page.getByRole('textbox', { name: 'Description *' }).fill('Behind the gateway')
  // Here something does answer, but not the server. The client must treat that like a lost
  // connection and keep the entry.
  line.disturb = ({ path }) => (path.startsWith('/rest/') ? 'busy' : undefined)
  await button(page, 'Save').click()
  await expect(kept(page)).toBeVisible()
  await page.reload()
  await expect(page.getByText('Waiting to be sent: 1')).toBeVisible()
  await page.goto('/main#/list/nonConformities')
  // This list was not opened before, so the page has to say that records are missing and not show
  // an empty list.
  await expect(page.getByText('this device has no records of this list')).toBeVisible()
  await page.goto('/main#/list/near-misses')
  // The server's records are missing here too, but the user's own entry is listed, with a note
  // that it is not the whole list.
  await expect(link(page, 'Behind the gateway')).toBeVisible()
  await expect(page.getByText('only your entries that are not sent yet')).toBeVisible()
  line.disturb = () => undefined
  await reconnect(page, line)
  await expect(page.getByText('Your entries have been sent')).toBeVisible()
  await expect(page.getByText('not available right now')).toBeHidden()
  expect(named(server.store, 'near-miss', 'Behind the gateway')).toHaveLength(1)
})

test('a logout takes the answers along, and an unsent write waits for its own user', async ({
  page,
  server,
  line,
}) => {
  await signIn(page, 'safety')
  await openForm(page)
  await workerIsReady(page)
  // Just this one write is lost. The logout itself still reaches the server.
  line.disturb = ({ path }) => (path === '/rest/tulan/non-conformity' ? 'lost' : undefined)
  await saveFinding(page, 'Only mine')
  // The connection is tried again, but the write is still lost, so it is waiting when the user
  // signs out.
  await reconnect(page, line)
  await signOut(page)
  await expect(page.getByText('Entries not sent yet: 1.')).toBeVisible()
  await button(page, 'Sign out anyway').click()
  await page.waitForURL('**/login')
  // Answers read by one user must be gone before another signs in on the same phone.
  expect(await storedAnswers(page)).toEqual([])

  line.disturb = () => undefined
  await signIn(page, 'admin')
  await openFindings(page)
  // Waits until the second user's answers are stored, so that the checks below don't run too
  // early.
  await expect.poll(async () => (await storedAnswers(page)).join()).toContain('/inspection/query')
  await expect(cards(page).filter({ hasText: 'Only mine' })).toHaveCount(0)
  await signOut(page)
  await page.waitForURL('**/login')
  // Sending it in the second user's session would have stored it under the wrong name.
  expect(named(server.store, 'non-conformity', 'Only mine')).toEqual([])

  await signIn(page, 'safety')
  await openFindings(page)
  await expect(link(page, 'Only mine')).toBeVisible()
  await expect(page.getByText('Your entries have been sent')).toBeVisible()
  // Sent once, after its author signed in again, and with that author as its creator.
  expect(named(server.store, 'non-conformity', 'Only mine')).toMatchObject([
    { createdByRef: { _id: sampleUserId('safety') } },
  ])
})

test('a logout without a connection locks the page and reaches the server on return', async ({
  page,
  server,
  line,
}) => {
  await signIn(page, 'admin')
  await openFindings(page)
  await workerIsReady(page)
  await page.getByRole('button', { name: /^Your account/ }).click()
  // The logout alone gets lost, so the server still has the session while the page must already be
  // locked.
  line.disturb = ({ path }) => (path === '/rest/logout' ? 'lost' : undefined)
  await page.getByText('Sign out', { exact: true }).click()
  await page.waitForURL('**/login')
  // The client moves on to the login by itself, so waiting for a complete load could collide with
  // that.
  await page.goto('/main', { waitUntil: 'commit' })
  await page.waitForURL('**/login')
  // The session is still there, which proves that the lock came from the device.
  expect(server.store.all('#sessions')).toHaveLength(1)

  line.cut()
  await page.reload()
  await expect(page.getByText('You are offline')).toBeVisible()
  line.disturb = () => undefined
  line.restore()
  // No click triggers this: the client has to repeat the logout by itself, so it gets up to 20
  // seconds.
  await expect.poll(() => server.store.all('#sessions'), { timeout: 20_000 }).toEqual([])
})

test('online a record is read from the server, and the device keeps what was saved last', async ({
  page,
  server: { store },
  line,
}) => {
  const zone = ofShipyard(store, 'zone')[0]!
  await signIn(page, 'admin')
  await page.goto(`/main#/zone/${zone._id}`)
  await workerIsReady(page)
  await page.reload()
  await expect(page.getByRole('heading', { name: String(zone.name) })).toBeVisible()
  // Changed behind the page's back, which makes the copy on the device outdated. Online, the
  // server's version has to win.
  store.put('zone', { ...zone, name: 'Renamed elsewhere' })
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Renamed elsewhere' })).toBeVisible()
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: /name/i }).first().fill('Renamed here')
  await button(page, 'Save').click()
  // The button returns once the save is through, so the next load begins after it.
  await expect(button(page, 'Edit')).toBeVisible()
  // The line is there, but carries nothing.
  line.workFor = ({ path }) => (path.startsWith('/rest/') ? 60_000 : 0)
  await page.reload()
  // Answers are held back for 60 seconds and the heading gets 45, so the name can't come from the
  // server. An outdated copy on the device would show "Renamed elsewhere".
  await expect(page.getByRole('heading', { name: 'Renamed here' })).toBeVisible({ timeout: 45_000 })
})

test.describe('on a desktop', () => {
  // The wide window is what makes this a desktop for the client.
  test.use({ viewport: { width: 1440, height: 900 } })

  test('nothing is kept, no offline code loads, and a lost connection is told', async ({
    page,
    server,
    line,
  }) => {
    const scripts: string[] = []
    // Listens from before the sign-in, so that the scripts of the first load are recorded too.
    page.on('request', (request) => scripts.push(request.url()))
    await signIn(page, 'admin')
    await openFindings(page)
    await workerIsReady(page)
    await page.reload()
    await expect(button(page, 'New non-conformity')).toBeVisible()
    // Neither a cache nor a database may exist, even after a reload with the worker ready.
    expect(await page.evaluate(async () => [await caches.keys(), await indexedDB.databases()])).toEqual([
      [],
      [],
    ])
    expect(scripts.filter((url) => url.includes('offlineService'))).toEqual([])
    expect(server.control.requests.filter(({ query }) => query.t)).toEqual([])
    line.disturb = ({ path }) => (path.includes('/zone/') ? 'lost' : undefined)
    await page.goto('/main#/list/zones')
    await expect(page.getByText('The server cannot be reached')).toBeVisible()
    // A desktop has nothing stored to work with, so it tells of the failed request and doesn't
    // show the offline sign.
    await expect(offlineSign(page)).toBeHidden()
  })
})
