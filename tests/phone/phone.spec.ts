/*
 * Walks the phone build through its whole use in a browser: choosing a server, signing in, links,
 * push messages, files, idling and starting offline. Each test but the last gets a `page`, the
 * `app` origin that serves the build, and a demo `server` whose store tells what the page should
 * show. What the phone itself would send goes in through `window.simulatedPhone`, so a page of the
 * app must be loaded before a link or a message is sent. The chosen server's address is kept in
 * that origin's localStorage under `SERVER`, which several tests set directly instead of going
 * through the picker.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { sampleEmail, samplePassword, sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import type { PushPayload } from '../../src/ui/deviceBridge'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { phoneFolder, test } from './phoneApp.ts'

/**
 * The link is handed over as an argument because the inner function runs in the browser, where
 * nothing from this module's scope exists.
 */
const openLink = (page: Page, link: string) =>
  page.evaluate((one) => window.simulatedPhone.openLink(one), link)
/**
 * `evaluate` passes on a single argument, hence the pair; `as const` keeps it a tuple, so that
 * both parts keep their own types.
 */
const push = (page: Page, payload: PushPayload, isTapped: boolean) =>
  page.evaluate(([one, tapped]) => window.simulatedPhone.push(one, tapped), [payload, isTapped] as const)
const title = (page: Page, name: unknown) => page.getByRole('heading', { name: String(name) }).first()
/**
 * The record travels as JSON inside a string, not as an object: `_id: 'a1'` and `_class: 'X'` end
 * up as `entityRef: { _id: 'a1', type: 'X' }` within `message`. The subject is the text that a
 * test looks for when the message is shown.
 */
const messageAbout = ({ _id, _class }: { _id: string; _class?: unknown }) => ({
  message: JSON.stringify({
    _id: 'f'.repeat(24),
    subject: 'Please look',
    read: true,
    entityRef: { _id, type: _class },
  }),
})

/**
 * localStorage belongs to an origin, so the app has to be open before the address can be set
 * there.
 */
async function storeServer(page: Page, app: string, server: string): Promise<void> {
  await page.goto(app)
  // Before that the picker would find the address, and lead on by itself.
  await expect(page.getByLabel('Please enter server address.')).toBeVisible()
  await page.evaluate((address) => localStorage.setItem('SERVER', address), server)
}

/**
 * `route` brings its own `#`: `#/list/zones` opens `/main#/list/zones`.
 */
async function openSignedIn(page: Page, app: string, server: string, route: string): Promise<void> {
  await signIn(page, 'admin')
  await storeServer(page, app, server)
  await page.goto(`${app}/main${route}`)
}

test('picks a server, signs in, follows a link, takes a photo, saves a PDF and taps a message', async ({
  page,
  app,
  server,
}) => {
  const { store } = server
  await page.goto(app)
  await page.getByLabel('Please enter server address.').fill(server.url)
  await page.getByRole('button', { name: 'NEXT' }).click()
  await page.getByLabel('E-mail').fill(sampleEmail('admin'))
  await page.getByLabel('Password', { exact: true }).fill(samplePassword)
  await page.keyboard.press('Enter')
  await page.waitForURL('**/main.html#/dash')
  // The address in the browser can change before the push registration has gone through, so both
  // traces of it on the server are polled.
  await expect.poll(() => server.push.listeners(sampleUserId('admin'))).toBe(1)
  await expect
    .poll(() => store.get('user', sampleUserId('admin'))!.properties)
    .toMatchObject({ firebaseId: 'simulated-push-token' })

  await openLink(page, `${server.url}/main#/company/${companyId('metal')}/resource/RC10/NewDocument`)
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  // This message isn't tapped. If it led to its list all the same, the dialog would be gone and
  // the next click would fail.
  await push(page, { data: { url: 'main#/list/zones' } }, false)
  await dialog.getByRole('button', { name: 'Take a photo' }).click()
  await dialog.getByRole('button', { name: 'Upload', exact: true }).click()
  await expect(dialog).toBeHidden()
  await expect(page.getByText(/^Photo [\d .-]+\.jpg$/).first()).toBeVisible()

  // `Number` turns a missing value into NaN, which is not above 3, so such incidents drop out. Two
  // different ones are needed: the second title shows later that the tapped message really led on.
  const [incident, other] = store.all('incident').filter(({ lostDays }) => Number(lostDays) > 3)
  await openLink(page, `tasmolinde://main#/incident/${incident!._id}`)
  await expect(title(page, incident!.name)).toBeVisible()
  await page.getByRole('button', { name: 'Report', exact: true }).click()
  await page.getByText('Download', { exact: true }).click()
  // Gives undefined until a file has been opened, which is why it is polled. Only the first four
  // characters come back from the page; a PDF starts with `%PDF`.
  const saved = () =>
    page.evaluate(async () => {
      const { opened, files } = window.simulatedPhone
      return opened[0] && { ...opened[0], start: await files.get(opened[0].address)!.slice(0, 4).text() }
    })
  await expect
    .poll(saved)
    .toEqual({ address: expect.stringMatching(/\.pdf$/), type: 'application/pdf', start: '%PDF' })

  await push(page, messageAbout(other!), true)
  await expect(title(page, other!.name)).toBeVisible()
})

test('a message that only arrives leaves a form alone; a tap from before the start opens its record', async ({
  page,
  app,
  server,
}) => {
  const incident = server.store.all('incident')[0]!
  await openSignedIn(
    page,
    app,
    server.url,
    `#/machinery/${server.store.all('machinery')[0]!._id}/equipmentMaintenance/new`,
  )
  const inspector = page.getByRole('textbox', { name: 'Inspector' })
  await inspector.fill('Melike Otağ')
  // Neither the record nor the `login` address may take the page away, or the inspector's name
  // typed above would be lost.
  await push(page, { ...messageAbout(incident), data: { url: 'login' } }, false)
  await expect(page.getByText('Please look')).toBeVisible()
  await expect(inspector).toHaveValue('Melike Otağ')

  // A new tab of the same context shares localStorage, and with it the server's address, but
  // starts with a sessionStorage of its own.
  const started = await page.context().newPage()
  await started.goto(`${app}/tokened.html`)
  await push(started, messageAbout(incident), true)
  // The tap has to be stored before the page is left. The entry outlives the step to `/main`,
  // since tab and origin stay the same.
  await expect.poll(() => started.evaluate(() => sessionStorage.length)).toBe(1)
  await started.goto(`${app}/main`)
  await expect(title(started, incident.name)).toBeVisible()
})

test('an idle app, which has no other tab, leaves for the login page also with unsaved work', async ({
  page,
  app,
  server,
}) => {
  // The clock is replaced before the app loads, so that the timers the app starts are the ones
  // moved forward below.
  await page.clock.install()
  await openSignedIn(page, app, server.url, `#/zone/${server.store.all('zone')[0]!._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Dye house')
  // 1,202,000 ms are 20 minutes and 2 seconds.
  await page.clock.fastForward(1_202_000)
  await expect(page.getByText('Do you want to stay signed in?')).toBeVisible()
  // The jump may end a check of the line, and without a connection the page stays.
  await expect(async () => {
    await page.clock.fastForward(600_000)
    await page.waitForURL('**/login*', { timeout: 10_000 })
  }).toPass()
})

test('a link that comes while the page is starting wins over the home page', async ({
  page,
  app,
  server,
}) => {
  let answer = () => {}
  // The promise runs its function at once, so `answer` is already the real `resolve` when the
  // route is set up. Until it is called, the request for the user stays open.
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/tulan/user/self?*', (route) => mayAnswer.then(() => route.continue()))
  await openSignedIn(page, app, server.url, '#/')
  await page.waitForFunction(() => 'tulanRouter' in window)
  await openLink(page, 'tasmolinde://main#/list/zones')
  await page.waitForURL('**/list/zones')
  // Released only after the link has changed the address, so a late jump to the home page would
  // show in the title.
  answer()
  await expect(title(page, 'Zones')).toBeVisible()
})

test('closed and opened again without a connection, the app goes on; a password can wait that has expired', async ({
  page,
  app,
  server,
}) => {
  await openSignedIn(page, app, server.url, '#/list/zones')
  await expect(title(page, 'Zones')).toBeVisible()
  await page.evaluate(() => {
    const profile = JSON.parse(localStorage.userProfile as string) as { account: object }
    Object.assign(profile.account, { passwordExpirationDate: 1 })
    localStorage.userProfile = JSON.stringify(profile)
  })
  // Leaving for an empty page makes the next `goto` a full start of the app. Only requests to the
  // server are cut; the app's own files come from another origin.
  await page.goto('about:blank')
  await page.context().route(`${server.url}/**`, (route) => route.abort())
  await page.goto(app)
  await expect(title(page, 'Cockpit')).toBeVisible()
})

test('a link of another server changes nothing unless the user agrees', async ({ page, app, server }) => {
  await openSignedIn(page, app, server.url, '#/list/zones')
  await expect(title(page, 'Zones')).toBeVisible()
  const stored = () => page.evaluate(() => [localStorage.SERVER, !!localStorage.userProfile])
  const other = 'http://127.0.0.1:9'

  // The handler must stand before the link is opened, as the question blocks the page. `once` lets
  // each answer serve one question, so refusing here doesn't carry over to the second try.
  page.once('dialog', (question) => question.dismiss())
  await openLink(page, `${other}/login`)
  expect(await stored()).toEqual([server.url, true])

  page.once('dialog', (question) => question.accept())
  await openLink(page, `${other}/login`)
  // That server doesn't answer, which must not be a dead end.
  const wayBack = page.getByRole('button', { name: 'Choose another server' })
  await expect(wayBack).toBeVisible()
  // Agreeing swaps the address and drops the profile that belonged to the former server.
  expect(await stored()).toEqual([other, false])
  await wayBack.click()
  await expect(page.getByLabel('Please enter server address.')).toBeVisible()
})

test('the way back to the picker drops the remembered sign-in', async ({ page, app, server }) => {
  await storeServer(page, app, server.url)
  await page.goto(`${app}/login.html`)
  await page.evaluate(() => {
    localStorage.setItem('loginData', '{"accountName":"ayse"}')
    sessionStorage.setItem('addressAfterLogin', '#/zone/1')
  })
  await page.getByText('Choose another server').click()
  await expect(page.getByLabel('Please enter server address.')).toBeVisible()
  // A missing key read as a property gives undefined, where `getItem` would give null.
  expect(await page.evaluate(() => [localStorage.loginData, sessionStorage.length])).toEqual([undefined, 0])
})

// Needs both builds on disk and opens no page.
test('only the phone build has the picker and the bridge', () => {
  const browser = process.env.DIST_FOLDER ?? 'dist'
  for (const file of ['server-picker.html', 'start/device-bridge.js'])
    expect([existsSync(join(phoneFolder, 'www', file)), existsSync(join(browser, file))]).toEqual([
      true,
      false,
    ])
  const marks = /handleOpenURL|tappedPushMessage|LAST_ATTEMPTED_SERVER|device-bridge\.js/g
  // With the `g` flag `match` returns all the marks in a file, or null without one, hence the
  // `[]`. The set counts each mark once, so a size of 4 means that all four alternatives occur
  // somewhere in the folder.
  const marksIn = (folder: string) =>
    new Set(
      readdirSync(folder, { recursive: true, encoding: 'utf8' })
        .filter((name) => /\.(js|html)$/.test(name))
        .flatMap((name) => readFileSync(join(folder, name), 'utf8').match(marks) ?? []),
    )
  expect(marksIn(join(phoneFolder, 'www')).size).toBe(4)
  expect([...marksIn(browser)]).toEqual([])
})
