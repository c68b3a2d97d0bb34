/*
 * Checks that a signed-in page goes on hearing the server when its push channel is cut, when
 * sockets are refused and when the session ends, and that a push message reaches the service
 * worker. The tests watch both ends: the server's count of listeners for one user, and what the
 * page shows. Replacing the socket class has to come before the page is opened, and a cut makes
 * sense only once a listener is counted.
 */
import type { Page } from '@playwright/test'
import { sampleUserId } from '../demo-server/seed/accounts.ts'
import { providerId } from '../demo-server/seed/tenants.ts'
import type { RunningServer } from '../demo-server/server.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const userId = sampleUserId('safety')
/** The channel waits five seconds before each new try. */
const afterRetries = { timeout: 30_000 }

/** Leaves the page long polling. */
const refuseSockets = (page: Page) =>
  page.addInitScript(() => {
    const Socket = WebSocket
    window.WebSocket = class extends Socket {
      constructor(address: string | URL) {
        super(String(address).replace('/wsatmosphere', '/refused'))
      }
    }
  })

/**
 * Returns once the server counts exactly one listener. A message sent earlier could find nobody
 * listening.
 */
async function open(page: Page, { push }: RunningServer): Promise<void> {
  await signIn(page, 'safety')
  await page.goto('/main#/list/zones')
  await expect.poll(() => push.listeners(userId), afterRetries).toBe(1)
}

async function expectArrival(page: Page, { store, push }: RunningServer): Promise<void> {
  const now = Date.now()
  const notification = {
    userId,
    ownerId: providerId,
    read: false,
    creationDate: now,
    validUntil: now + 600_000,
  }
  // The record is stored first, because the message only says that there is a notification. The
  // text the page shows has to come from the store.
  store.put('message/notification', { ...notification, _id: 'f'.repeat(24), subject: 'Crane 4 is down' })
  push.send(userId, { type: 'NOTIFICATION' })
  await expect(page.getByText('Crane 4 is down').first()).toBeVisible()
}

test('after a cut the page has one socket again, and hears the server', async ({ page, server }) => {
  let sockets = 0
  // Counting starts before the page is opened, so the first socket is included.
  page.on('websocket', () => sockets++)
  await open(page, server)
  server.push.disconnect()
  // One socket from the start and one after the cut. The single listener checked next shows that
  // the old one is gone.
  await expect.poll(() => sockets, afterRetries).toBe(2)
  await expect.poll(() => server.push.listeners(userId)).toBe(1)
  await expectArrival(page, server)
  // Still two: no further socket was opened while the message arrived.
  expect(sockets).toBe(2)
})

test('without sockets the page polls', async ({ page, server }) => {
  await refuseSockets(page)
  await open(page, server)
  await expectArrival(page, server)
})

test('a channel that is refused for want of a session leads to the login page', async ({ page, server }) => {
  await refuseSockets(page)
  await open(page, server)
  // The session has to be gone before the cut, so that the next try to connect is the one refused.
  await page.context().clearCookies()
  server.push.disconnect()
  await expect(page.getByText('Your session has ended')).toBeVisible()
})

test('a page that has waited for its user hears the server again', async ({ page, context, server }) => {
  await open(page, server)
  // Makes the browser ask before this page is left, as for unsaved input.
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()))
  // Both pages share one context, and with it cookies and local storage, so ending the session
  // here ends it for the first page too.
  const other = await context.newPage()
  await other.goto('/login')
  await context.clearCookies()
  await other.evaluate(() => localStorage.removeItem('sessionOwner'))
  // Set up before the cut, as the refusal may follow at once.
  const refusal = page.waitForResponse((answer) => answer.status() === 401)
  server.push.disconnect()
  await refusal
  await signIn(page, 'safety')
  await other.goto('/main')
  // One listener for each of the two pages.
  await expect.poll(() => server.push.listeners(userId), afterRetries).toBe(2)
})

test.describe('with the worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a push message becomes a notification of the system', async ({ page, context, server }) => {
    await open(page, server)
    // The worker may have started already while the page was opened; if not, its start is awaited.
    const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'))
    await page.evaluate(() => navigator.serviceWorker.ready)
    // The headless browser shows no notifications.
    await worker.evaluate('void (registration.showNotification = async (...given) => (self.shown = given))')

    const tools = await context.newCDPSession(page)
    // Listens before the domain is enabled, so the first report isn't missed. Reports with an
    // empty list are passed over, and the first registration settles the promise.
    const known = new Promise<string>((resolve) =>
      tools.on(
        'ServiceWorker.workerRegistrationUpdated',
        ({ registrations: [one] }) => one && resolve(one.registrationId),
      ),
    )
    await tools.send('ServiceWorker.enable')
    const data = JSON.stringify({ notification: { title: 'New task' }, data: { url: 'main#/tasks' } })
    await tools.send('ServiceWorker.deliverPushMessage', {
      origin: server.url,
      registrationId: await known,
      data,
    })
    // The worker handles the message in its own time, hence the polling. The recorded arguments
    // are the title and the options, with the title used again as the tag.
    await expect
      .poll(() => worker.evaluate('self.shown'))
      .toMatchObject(['New task', { tag: 'New task', data: { url: 'main#/tasks' } }])
  })
})
