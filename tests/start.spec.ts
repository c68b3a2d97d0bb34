/*
 * Checks how the client starts and ends a session: the first page of each account, the order of
 * the opening requests, a forced password change, missing records, the idle question, signing out
 * and a failed start. Most tests sign in by request and then open an address. Rules on the server
 * or held routes create the unusual answers, and a simulated clock stands in for the idle time.
 */
import type { Page } from '@playwright/test'
import { sampleEmail, samplePassword } from '../demo-server/seed/accounts.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const addressOf = (page: Page) => new URL(page.url()).hash

// Each account has a start page of its own, and an unknown address must lead there.
for (const [account, address, title] of [
  ['safety', '#/dash', 'Cockpit'],
  ['employee', '#/velshare', 'Cockpit'],
  ['security', '#/security', 'Gate'],
  ['subcontractor', '#/list/subcontractors', 'Subcontractors'],
] as const)
  test(`"${account}" begins at ${address}`, async ({ page }) => {
    await signIn(page, account)
    await page.goto('/main#/no-such-page')
    await expect(page.getByRole('heading', { name: title, level: 1 })).toBeVisible()
    expect(addressOf(page)).toBe(address)
    // This only changes the hash of a client that is already running, so the redirect has to work
    // without a fresh start too; it follows after `goto` returns, hence the poll.
    await page.goto('/main#/nor-this-one')
    await expect.poll(() => addressOf(page)).toBe(address)
  })

test('reads the session in order, and waits for nothing else', async ({ page }) => {
  const chain = [
    'tulan-status/is-logged-in',
    'tulan/user/self',
    'account',
    'tulan/managing-entity/mine',
    'tulan/managing-entity/users-mine',
  ]
  const reads: string[] = []
  const nameOf = (address: string) => chain.find((path) => new URL(address).pathname === `/rest/${path}`)
  // Logs ">" when a request leaves and "<" when its answer arrives, in one list, so that
  // overlapping reads would show up as two ">" in a row.
  page.on('request', (request) => nameOf(request.url()) && reads.push(`> ${nameOf(request.url())}`))
  page.on('response', (response) => nameOf(response.url()) && reads.push(`< ${nameOf(response.url())}`))

  await signIn(page, 'safety')
  let release = () => {}
  // The promise runs its callback at once, so `release` is the real resolver before any route can
  // wait for it.
  const shown = new Promise<void>((resolve) => (release = resolve))
  // Holds these reads back until the heading is visible. If the start waited for one of them, the
  // heading would never come and the test would fail.
  await page.route(/\/rest\/tulan\/(message|reference|name-list|stats)\//, (route) =>
    shown.then(() => route.continue()),
  )
  await page.goto('/main#/tasks')
  await expect(page.getByRole('heading', { name: 'Tasks', level: 1 })).toBeVisible()
  release()
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
  // Each read must be answered before the next begins, and none may be repeated, not even by the
  // later move to the cockpit.
  expect(reads).toEqual(chain.flatMap((name) => [`> ${name}`, `< ${name}`]))
})

test('an expired password is changed before anything else', async ({ page }) => {
  await signIn(page, 'expired')
  await page.goto('/main#/companies')
  await expect(page.getByText('Please change your password before you go on.')).toBeVisible()
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await expect(page).toHaveURL(/#\/password-change\?reason=expired$/)

  // Plants stored login data, which the successful change has to remove.
  await page.evaluate(() => localStorage.setItem('loginData', '{"accountName":"expired"}'))
  const save = page.getByRole('button', { name: 'Set password' })
  const type = async (one: string, two = one) => {
    await page.getByLabel('New password', { exact: true }).fill(one)
    await page.getByLabel('Repeat new password').fill(two)
  }
  // Five characters keep the button disabled; the six of "geheim" enable it, so the later
  // complaints appear only after a click.
  await type('12345')
  await expect(save).toBeDisabled()
  await type('geheim', 'geheim2')
  await save.click()
  await expect(page.getByText('Both passwords must be the same.')).toBeVisible()
  await type('geheim')
  await save.click()
  await expect(
    page.getByText('The password is too short. The password needs at least one upper-case letter.'),
  ).toBeVisible()
  await expect(page.getByText('Your last 3 passwords cannot be used again.')).toBeVisible()
  await type('Yepyeni-2027')
  await save.click()
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
  expect(await page.evaluate(() => localStorage.getItem('loginData'))).toBeNull()
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
})

test('whoever may make companies and has none makes the first', async ({ page, server }) => {
  await signIn(page, 'plant')
  // Pretends that the account has no companies, whatever the store holds.
  server.control.addRule({ path: 'tulan/stats/COMPANY/ALL', status: 200, body: { count: 0 } })
  await page.goto('/main#/tasks')
  await expect(page.getByRole('heading', { name: 'New facility' })).toBeVisible()
  expect(addressOf(page)).toBe('#/managing-entity//wiz/new-company-hse')
})

test('a page opened without its record asks for it', async ({ page, server }) => {
  await signIn(page, 'plant')
  // With two organisations to choose from, the client can't pick one by itself for an address
  // whose id is empty.
  const body = ['one', 'two'].map((_id) => ({ _id, name: _id }))
  server.control.addRule({ path: 'tulan/managing-entity/mine', status: 200, body })
  await page.goto('/main#/managing-entity//modules')
  await expect(page.getByRole('heading', { name: 'Choose an organisation' })).toBeVisible()
  expect(decodeURIComponent(addressOf(page))).toBe(
    '#/redirect/managing-entity.modules/{}/managing-entity/modules',
  )
  await page.goto('/main#/managing-entity/two/modules')
  await expect(page.getByRole('heading', { name: 'Modules', level: 1 })).toBeVisible()
})

test('asks after 20 idle minutes whether to stay signed in', async ({ page }) => {
  await signIn(page, 'plant')
  // Installed before the page loads, so that the client's own timers run on the simulated clock.
  await page.clock.install()
  const question = page.getByText('Do you want to stay signed in?')
  const heading = page.getByRole('heading', { name: 'Tasks', level: 1 })
  await page.goto('/main#/tasks')
  await expect(heading).toBeVisible()
  // Twice 19 minutes 50 seconds, with a mouse movement between them. Together that is far beyond
  // 20 minutes, so the question stays away only if the movement restarts the count.
  await page.clock.fastForward(1_190_000)
  await page.mouse.move(200, 200)
  await page.clock.fastForward(1_190_000)
  await expect(question).toBeHidden()

  // Eleven seconds more make 20 minutes and 1 second since the movement.
  await page.clock.fastForward(11_000)
  await expect(question).toBeVisible()
  const reloaded = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Yes' }).click()
  await reloaded
  await expect(heading).toBeVisible()

  await page.clock.fastForward(1_201_000)
  await expect(question).toBeVisible()
  // Ten minutes without an answer end the session.
  await page.clock.fastForward(600_000)
  await page.waitForURL('**/login')
})

test('logging out leaves nothing of the user on the device, and the next sign-in leads on to the link that asked for it', async ({
  page,
}) => {
  await signIn(page, 'plant')
  await page.goto('/main')
  await page.getByRole('button', { name: 'Helen Brackwater' }).click()
  await page.getByText('Sign out').click()
  await page.waitForURL('**/login')
  // The request uses the browser's cookies, so it shows that the session has ended on the server
  // as well.
  const answer = await page.request.get('/rest/tulan-status/is-logged-in')
  expect(await answer.json()).toEqual({ value: false })
  expect(await page.evaluate(() => localStorage.getItem('userProfile'))).toBeNull()
  await page.goto('/main#/tasks')
  await page.waitForURL('**/login?sessionEnded=true')
  await page.getByLabel('E-mail').fill(sampleEmail('safety'))
  await page.getByLabel('Password', { exact: true }).fill(samplePassword)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: 'Tasks', level: 1 })).toBeVisible()
})

test('a start that fails says so and can be tried again', async ({ page, server }) => {
  await signIn(page, 'plant')
  // Without `times` the rule refuses every attempt until `clear()` removes it.
  server.control.addRule({ path: 'tulan/user/self', status: 500 })
  await page.goto('/main')
  await expect(page.getByRole('heading', { name: 'The page did not open' })).toBeVisible()
  server.control.clear()
  // Without the tenant's modules the menu is nearly empty.
  server.control.addRule({ path: 'tulan/managing-entity/mine', status: 502, times: 1 })
  await page.getByRole('button', { name: 'Try again' }).click()
  // The second attempt meets the single 502 and reports it in a dialog; the third one finds the
  // rule used up.
  await page.getByRole('dialog').getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByRole('heading', { name: 'Cockpit' })).toBeVisible()
  await expect(page.getByRole('navigation', { name: 'Menu' }).getByText('Safety')).toBeVisible()
})
