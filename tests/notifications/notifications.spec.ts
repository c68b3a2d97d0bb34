/*
 * Drives the notification features in a browser page against the demo server: landing dialog,
 * bell, notifications page, settings, browser permission and message log. Tests usually enter
 * through `open`, which signs in and then loads a route of the client. What the user sees is
 * checked on the page, often by the unread count in the bell's name. The server is reached from
 * the other side: `server.store` seeds or reads records, `server.control.addRule` makes requests
 * fail or wait, and `server.control.requests` tells what was sent. Many counts start from the five
 * unread notifications of the admin account, so a change to the samples moves them.
 */
import type { Page } from '@playwright/test'
import { sampleUserId, userRef } from '../../demo-server/seed/accounts.ts'
import { refTo } from '../../demo-server/seed/samples.ts'
import { providerId } from '../../demo-server/seed/tenants.ts'
import { expect, test } from '../fixtures.ts'
import { declinePermissionPrompt, signIn } from '../session.ts'

// Set at the top level, so the option holds for all tests below.
test.use({ greetings: true })

/**
 * Takes a page or a locator, since `getByRole` is all it needs. The exact name matters: without it
 * "Show" would also find "Show all notifications".
 */
const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true })
/**
 * Found by its id because its accessible name changes with the unread count.
 */
const bell = (page: Page) => page.locator('#header_notification_bar')
/**
 * A string has to match the whole name, so 5 is not satisfied by 50. The assertion retries until
 * the bell catches up, and callers must await the returned promise.
 */
const hasUnread = (page: Page, count: number) =>
  expect(bell(page)).toHaveAccessibleName(`Unread notifications: ${count}`)
const rows = (page: Page) => page.locator('.data-table tbody tr')
/**
 * Matches any row containing the text, so the text has to be distinctive where a single row is
 * needed.
 */
const row = (page: Page, hasText: string) => rows(page).filter({ hasText })

/**
 * The address is the route after "#/", without a leading slash.
 */
async function open(page: Page, account: string, address: string): Promise<void> {
  await signIn(page, account)
  await page.goto(`/main#/${address}`)
}

test('the landing dialog greets once and leads to the record; the bell has the rest', async ({ page }) => {
  await declinePermissionPrompt(page.context())
  await open(page, 'doctor', 'dash')
  const dialog = page.getByRole('dialog', { name: 'You have unread notifications' })
  const entry = (hasText: string) => dialog.getByRole('listitem').filter({ hasText })
  // Waiting for the entry comes first: the zero count below would also pass on a dialog that isn't
  // drawn yet.
  await expect(entry('Facility updated')).toBeVisible()
  await expect(button(entry('Facility updated'), 'Show')).toHaveCount(0)
  // Counted while the dialog is open, so the test doesn't depend on a fixed number. With four
  // entries the bell must read 3 after the first is opened and 2 after the second.
  const count = await dialog.getByRole('listitem').count()
  await button(entry('Incident reported'), 'Show').click()
  await expect(page).toHaveURL(/#\/incident\/\w{24}/)
  await hasUnread(page, count - 1)

  await bell(page).click()
  // "Facility updated" has no "Show" in the dialog, yet its entry under the bell does lead to the
  // company.
  await page.getByRole('button', { name: /^Facility updated/ }).click()
  await expect(page).toHaveURL(/#\/company\/\w{24}/)
  await hasUnread(page, count - 2)
})

test('a tour comes first, and the landing dialog after it', async ({ page }) => {
  await declinePermissionPrompt(page.context())
  await open(page, 'admin', 'help')
  await page.getByRole('link', { name: 'Getting to know the cockpit' }).click()
  // Left without a name on purpose: the same locator finds the tour now and the landing dialog
  // later.
  const dialog = page.getByRole('dialog')
  await expect(dialog).toHaveAccessibleName('Welcome!')
  await hasUnread(page, 5)
  // Another page ends the tour, and would take the landing dialog away with the dashboard.
  await page.locator('#stats1').getByRole('link').first().click()
  // The page must have left the dashboard before the missing dialog proves that the tour has
  // ended.
  await expect(page).not.toHaveURL(/#\/(dash|landing)/)
  await expect(dialog).toHaveCount(0)
  // Back on the dashboard with the tour over, the landing dialog gets its turn.
  await page.goBack()
  await expect(dialog).toHaveAccessibleName('You have unread notifications')
})

test('all is marked read at once; then the browser’s permission and the app are offered', async ({
  page,
  server,
}) => {
  await open(page, 'admin', 'dash')
  await hasUnread(page, 5)
  await button(page, 'Mark all as read').click()
  await hasUnread(page, 0)
  // The bell may show 0 before the server has recorded all requests, hence the poll. One request
  // is expected for each of the five notifications.
  await expect
    .poll(() => server.control.requests.filter(({ path }) => path.endsWith('/markAsRead')).length)
    .toBe(5)

  // The permission question is answered first, then the app is offered.
  await button(page.locator('#browser-notification-permission-modal'), "Don't ask again").click()
  await button(page, 'Android').click()
  const dialog = page.getByRole('dialog', { name: 'Get the app' })
  await expect(dialog.getByRole('img', { name: /app\/android$/ })).toHaveAttribute('src', /svg/)
  await button(dialog, 'Cancel').click()
  // Limited to the main area because the permission question has a button of the same name.
  await button(page.getByRole('main'), "Don't ask again").click()
  await expect(button(page, 'Android')).toHaveCount(0)
  // The spread turns the storage into a plain object that can be handed back from the browser.
  // Other keys in it are ignored.
  expect(await page.evaluate(() => ({ ...localStorage }))).toMatchObject({
    'do-not-ask-for-notification-permission': 'true',
    'mobile-app-suggestion-disabled': 'true',
  })
})

test('“OK” asks the browser, and the question stays away until the page is loaded anew', async ({ page }) => {
  // Installed before the page loads, so that its timers run on the clock that is moved forward
  // below.
  await page.clock.install()
  // Runs before the page's own scripts on each load. The replacement avoids a real browser prompt
  // and leaves a mark on the body that the test can read.
  await page.addInitScript(() => {
    Notification.requestPermission = async () => {
      document.body.dataset.asked = 'true'
      return 'denied'
    }
  })
  const prompt = page.locator('#browser-notification-permission-modal')
  await open(page, 'admin', 'dash')
  await button(page, 'Mark all as read').click()
  await button(prompt, 'OK').click()
  await expect(page.locator('body')).toHaveAttribute('data-asked', 'true')

  // Leaves the dashboard and comes back without a load, which is the case in which the question
  // must not return.
  await page.getByRole('link', { name: 'Scorecard' }).click()
  await expect(page.getByText('of 12')).toBeVisible()
  await page.goBack()
  await expect(button(page, 'Android')).toBeVisible()
  // Gives a delayed question three seconds of page time to appear, so that its absence below means
  // something.
  await page.clock.runFor(3000)
  await bell(page).click()
  await expect(page.getByText('No unread notifications')).toBeVisible()
  await expect(prompt).toHaveCount(0)

  // The replaced function never changed the browser's own permission, so a new load finds it
  // undecided and asks again.
  await page.reload()
  await expect(button(prompt, 'OK')).toBeVisible()
})

test('the bell tells of a failed read and tries again', async ({ page, server }) => {
  // Used up by the first query, so "Try again" gets a real answer.
  server.control.addRule({ path: '*/notification/query', status: 500, times: 1 })
  await open(page, 'admin', 'list/zones')
  await bell(page).click()
  await expect(button(page, 'Try again')).toBeVisible()
  // A failed read must not look like an empty list.
  await expect(page.getByText('No unread notifications')).toHaveCount(0)
  await button(page, 'Try again').click()
  await hasUnread(page, 5)
})

test('a notification leads to the page of its record, whatever its type', async ({ page, server }) => {
  const paths = [
    'non-conformity',
    'preventive',
    'risk',
    'inspection',
    'machinery',
    'equipmentMaintenance',
    'ppe-spec',
  ]
  const records = paths.map((path) => {
    // Must belong to the provider, like the notification made from it. A path without such a
    // record fails the test here.
    const record = server.store.all(path).find(({ ownerId }) => ownerId === providerId)!
    // Borrows the record's id for the notification and points to the record through `entityRef`.
    // The subject carries the path, so the entry can be found under the bell by it.
    server.store.put('message/notification', {
      _id: record._id,
      ownerId: providerId,
      userId: sampleUserId('admin'),
      subject: `About ${path}.`,
      content: 'For {{user.account.givenName}}',
      creationDate: 1,
      validUntil: Number.MAX_SAFE_INTEGER,
      entityRef: refTo(path, record),
    })
    return { path, record }
  })
  await open(page, 'admin', 'notifications')
  // Shows that the placeholder in the content is replaced by the user's given name, and that the
  // list has arrived before the bell is used.
  await expect(rows(page).last()).toContainText('For Selin')
  for (const { path, record } of records) {
    await bell(page).click()
    await page.getByRole('button', { name: `About ${path}.` }).click()
    await expect(page).toHaveURL(new RegExp(record._id))
    // Some types have no `name`, and their `uniqueName` is looked for instead.
    await expect(page.getByRole('main')).toContainText(String(record.name ?? record.uniqueName))
  }
})

test('the page marks notifications and decides their approval requests', async ({ page, server }) => {
  await open(page, 'admin', 'notifications')
  await expect(rows(page)).toHaveCount(5)
  await hasUnread(page, 5)
  // The page begins with unread notifications, so marking one as read takes its row away: 5 become
  // 4.
  await button(row(page, 'Facility updated'), 'Mark as read').click()
  await expect(rows(page)).toHaveCount(4)
  await hasUnread(page, 4)

  const request = row(page, 'Yeni ekipman')
  await expect(button(request, 'Show')).toHaveCount(0)
  // The first refusal fails. The request must stay in the list, because the same button is pressed
  // again below.
  server.control.addRule({ path: '*/reject', status: 500, times: 1 })
  await button(request, 'Refuse').click()
  await expect(page.getByText('The server could not complete the request.')).toBeVisible()
  // The next request is decided while the first is on its way.
  server.control.addRule({ path: '*/reject', delay: 1000, times: 1 })
  await button(request, 'Refuse').click()
  await button(row(page, 'Yaz kampanyası'), 'Approve').click()
  await page.getByRole('dialog').getByRole('textbox').fill('No longer in use')
  // The slow refusal finishes while the approval dialog is open. The row goes, but the dialog and
  // the text typed into it must survive.
  await expect(request).toHaveCount(0)
  await button(page.getByRole('dialog'), 'Approve').click()
  await expect(page.getByText('The request has been approved.')).toBeVisible()
  // Four were unread; one refused and one approved leave 2.
  await hasUnread(page, 2)

  await button(page, 'Show all notifications').click()
  await expect(rows(page)).toHaveCount(6)
  await expect(button(page, 'Approve')).toHaveCount(0)
  // Listening starts before the click, or a quick answer could be missed. It is awaited before the
  // filter changes, so the unread list is read after the change: 2 and 1 make 3.
  const marked = page.waitForResponse('**/markAsUnread')
  await button(row(page, 'Annual work plan'), 'Mark as unread').click()
  await marked
  await button(page, 'Show unread only').click()
  await expect(rows(page)).toHaveCount(3)
})

test('the settings change only once they are stored, here and in the user’s own form', async ({
  page,
  server,
}) => {
  // A function, so that each call reads the store anew.
  const stored = () => server.store.get('user', sampleUserId('admin'))!.preferences
  const reminders = page.getByRole('switch', { name: 'Weekly and monthly reminder e-mails' })
  const trainings = page.getByRole('switch', { name: 'Trainings', exact: true })
  await open(page, 'admin', 'notifications')
  await button(page, 'Click here').click()
  await button(page, 'Edit').click()
  await expect(rows(page).first()).toBeHidden()
  // Ticked and then cancelled: opening the form again must show the stored value, not the dropped
  // one.
  await reminders.check()
  await button(page, 'Cancel').click()
  await button(page, 'Edit').click()
  await expect(reminders).not.toBeChecked()
  await expect(trainings).toHaveCount(0)

  // The order matters, as the switch for trainings appears once the reminders are on.
  await reminders.check()
  await trainings.check()
  server.control.addRule({ path: '*/update-user-preferences', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('The server could not complete the request.')).toBeVisible()
  // After the failed save the form is still open with its entries, and a second "Save" is enough.
  await expect(trainings).toBeChecked()
  await button(page, 'Save').click()
  await expect(button(page, 'Edit')).toBeVisible()
  // Describes just the parts that matter here: the reminders stay on, and the list must hold a
  // training entry with the given state, whatever other groups it has.
  const withTrainings = (enabled: boolean) => ({
    uiPreferences: {},
    notificationPreferences: { EMAIL: { DAILYSCHEDULEABLE: true } },
    notificationSettings: expect.arrayContaining([
      expect.objectContaining({ summaryGroupId: 'TRAINING', enabled }),
    ]),
  })
  expect(stored()).toMatchObject(withTrainings(true))

  await page.goto(`/main#/user-detail/${sampleUserId('admin')}`)
  await trainings.uncheck()
  await button(page, 'Save').click()
  // Polled because the test waits for no sign on the page that this save is done.
  await expect.poll(stored).toMatchObject(withTrainings(false))

  // Switched off on the phone meanwhile.
  const user = server.store.get('user', sampleUserId('admin'))!
  // Written straight to the store, so the open page isn't involved. The notifications page must
  // then show the reminders as off and not repeat what it knew before.
  const preferences = { ...user.preferences!, notificationPreferences: { EMAIL: {} } }
  server.store.put('user', { ...user, preferences })
  await expect(page).toHaveURL(/#\/user\//)
  await page.goto('/main#/notifications')
  await button(page, 'Click here').click()
  await button(page, 'Edit').click()
  await expect(reminders).not.toBeChecked()
})

test('a pushed message arrives without a reload', async ({ page, playwright, server }) => {
  // Awaited from before the load, as the socket may open while the page is still starting. The
  // message is sent only after it exists.
  const channel = page.waitForEvent('websocket')
  await open(page, 'admin', 'notifications')
  await channel
  await hasUnread(page, 5)

  // A separate context has its own cookies, so signing in as another user leaves the admin's
  // session in the page alone.
  const request = await playwright.request.newContext({ baseURL: server.url })
  await signIn({ request }, 'safety')
  await request.post('/rest/tulan/command-request', {
    data: {
      _class: 'com.halvestor.tulan.model.command.approval.ModifyUnownedEntityApprovalCommandRequest',
      requestReason: 'A date is wrong.',
      approvalStrategy: { approverRefs: [userRef('admin')] },
    },
  })
  await request.dispose()
  await hasUnread(page, 6)
  await expect(page.getByText(/asks for your decision\.$/)).toHaveCount(2)
  // The locator is strict, so exactly one "Approve" button may be found in the rows with this
  // text.
  await expect(button(row(page, 'asks for your decision.'), 'Approve')).toBeVisible()
})

test('a click on a notification of the browser opens its record', async ({ page, server }) => {
  const pushed = server.store
    .all('message/notification')
    .find(({ userId, subject }) => userId === sampleUserId('admin') && subject === 'New task')
  await open(page, 'admin', 'notifications')
  await hasUnread(page, 5)
  // A browser notification is outside the page and can't be clicked from here. The event a
  // worker's message would cause is dispatched instead, with the notification as JSON text.
  await page.evaluate((message) => {
    const data = { type: 'notificationClick', data: { message } }
    navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }))
  }, JSON.stringify(pushed))
  await expect(page).toHaveURL(/task\/\w{24}/)
  // Opening the record this way also counts as reading: 5 become 4.
  await hasUnread(page, 4)
})

test('the log has the sent messages of the last week', async ({ page, server }) => {
  await open(page, 'admin', 'list/user-comm')
  // Once rows are shown the query has been recorded, so the lookup below needs no poll.
  await expect(rows(page).filter({ hasText: 'Text message' }).first()).toContainText('+90 555')
  const query = server.control.requests.find(({ path }) => path === 'tulan/user-communication-log/query')!
  const { sent, creationDateFrom } = query.body as { sent: boolean; creationDateFrom: number }
  // The difference is rounded to whole days: 604,800,000 ms plus the seconds the test has taken
  // still gives 7.
  expect([sent, Math.round((Date.now() - creationDateFrom) / 86_400_000)]).toEqual([true, 7])
  await expect(page.getByText(/Date: \d+ [A-Z][a-z]+ \d{4} and later/)).toBeVisible()
})
