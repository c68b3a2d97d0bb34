/*
 * Drives the sign-in page through whole visits of a user: refused and captcha sign-ins, a one-time
 * password, a new account, a lost password, a provider, an outage and an idle page. Each test
 * opens the page afresh, types as a user would and judges by what is shown. signIn only sends the
 * form; whether it worked is settled by expectSession, which needs both the main page and the
 * server's own word. Messages sent to the user are read from server.outbox, newest last, and
 * failures are arranged through server.control just before the step they should hit.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixtures.ts'

const password = 'Guvenli-2024'

/**
 * The slice drops the leading "0." of the random number: 0.5 is "0.i" in base 36 and leaves "i". A
 * fresh address each time keeps a repeated run from meeting an account that exists already.
 */
const newEmail = () => `ayse.${Math.random().toString(36).slice(2)}@maden.example`

async function signIn(page: Page, email: string, password: string): Promise<void> {
  await page.getByLabel('E-mail').fill(email)
  // Labels match by substring and regardless of case unless exact is set, so "One-time password"
  // or "Repeat new password" would match as well, and fill throws when it finds two fields.
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
}

async function expectSession(page: Page): Promise<void> {
  await page.waitForURL('**/main**')
  // Requests made through page.request share the cookies of the browser context, so the answer is
  // about the session this page has just got.
  const answer = await page.request.get('/rest/tulan-status/is-logged-in')
  expect(await answer.json()).toEqual({ value: true })
}

async function readCaptcha(page: Page): Promise<void> {
  const address = await page.getByAltText('Picture of the characters').getAttribute('src')
  // The last segment of the picture's address identifies the captcha: ".../a/b" gives "b". The
  // control route answers with its text, which no test could read from the picture.
  const answer = await page.request.get(`/control/captcha/${address!.split('/').pop()}`)
  const { text } = (await answer.json()) as { text: string }
  await page.getByLabel('Characters in the picture').fill(text)
}

test('signs in after refusals, with a captcha from the fourth try on', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByLabel('E-mail')).toBeFocused()
  await expect(page.getByText('Your session has ended')).toBeHidden()
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeDisabled()
  const passwordField = page.getByLabel('Password', { exact: true })
  for (const wrong of ['one', 'two', 'three']) {
    await signIn(page, 'turkish@karacinar.example', wrong)
    await expect(page.getByText('The user name or the password is wrong.')).toBeVisible()
    await expect(passwordField).toBeFocused()
    await expect(passwordField).toHaveValue(wrong)
  }
  // Keys go to whatever has the focus and nothing is cleared here. The field still holds "three",
  // so this works only if the refused password is selected and gets replaced; appended text would
  // be refused once more.
  await page.keyboard.type(password)
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Characters in the picture')).toBeFocused()
  // The password isn't typed again after the captcha has appeared, so the form has to keep it.
  await readCaptcha(page)
  await page.keyboard.press('Enter')
  await expectSession(page)

  await page.getByRole('heading', { level: 1 }).waitFor()
  // Without its cookies the browser is no longer signed in, while the page hasn't signed out by
  // itself. The reload must therefore explain itself, unlike the very first visit, where the same
  // notice was hidden.
  await page.context().clearCookies()
  await page.reload()
  // In the language of the account by now.
  await expect(page.getByText('Oturumunuz sona erdi.')).toBeVisible()
})

test('asks for the password sent by SMS and remembers the account', async ({ page, server }) => {
  await page.goto('/login')
  await page.getByLabel('Remember me').check()
  await signIn(page, 'sms@karacinar.example', password)
  // Accepts 03:00 as well as 02:58, since some seconds may have gone by before the check.
  await expect(page.getByRole('timer')).toHaveText(/^0[23]:\d\d$/)
  await page.getByLabel('One-time password').fill(server.outbox.at(-1)!.secret)
  await page.keyboard.press('Enter')
  await expectSession(page)

  const stored = await page.evaluate(() => localStorage.getItem('loginData'))
  // A missing entry reads as null and fails here, so the next check can't pass just because
  // nothing was stored.
  expect(stored).toContain('sealedPassword')
  expect(stored).not.toContain(password)
  // By now the page may speak the language of the account.
  await page.goto('/login')
  await expect(page.getByLabel(/^E-(mail|posta)$/)).toHaveValue('sms@karacinar.example')
  await expect(page.getByLabel(/^(Password|Şifre)$/)).toBeFocused()
})

test('creates an account whose password is set from the mailed link', async ({ page, server }) => {
  const email = newEmail()
  await page.goto('/login')
  await page.getByRole('button', { name: 'No account yet?' }).click()
  // The notice comes from filling in a taken address, before anything is submitted. Filling the
  // same field again then replaces it.
  await page.getByLabel('E-mail').fill('admin@karacinar.example')
  await expect(page.getByText('There is already an account with this address.')).toBeVisible()
  await page.getByLabel('E-mail').fill(email)
  await page.getByLabel('First name').fill('Ayşe')
  await page.getByLabel('Last name').fill('Çınar')
  await page.getByLabel('Organisation').fill('Yeni Maden')
  await page.getByRole('button', { name: 'Create account' }).click()
  await expect(page.getByText('Your account is ready')).toBeVisible()

  // What the outbox calls secret is a whole link here, and was the one-time password in the SMS
  // test. Checking the recipient first makes sure that the newest message belongs to this account.
  const { to, secret: link } = server.outbox.at(-1)!
  expect(to).toBe(email)
  await page.goto(link)
  // The refused password comes first because the form must stay open after it for the second pair;
  // the accepted one ends the form.
  for (const [tried, answer] of [
    ['short', 'The password is too short.'],
    [password, 'Your new password is set.'],
  ] as const) {
    await page.getByLabel('Password', { exact: true }).fill(tried)
    await page.getByLabel('Repeat new password').fill(tried)
    await page.keyboard.press('Enter')
    await expect(page.getByText(answer)).toBeVisible()
  }
  await page.getByRole('button', { name: 'Sign in now' }).click()
  await signIn(page, email, password)
  await expectSession(page)
})

test('mails a new link to whoever comes with an expired one', async ({ page, server }) => {
  await page.goto('/login?passwordToken=old')
  await page.getByRole('button', { name: 'Reset password' }).click()
  // Without exact, "Repeat e-mail" would match too.
  await page.getByLabel('E-mail', { exact: true }).fill('doctor@karacinar.example')
  await page.getByLabel('Repeat e-mail').fill('doctor@karacinar.exampel')
  // Filled in once, while the addresses still differ. The second Enter sends the same text, so the
  // mismatch must not use the captcha up.
  await readCaptcha(page)
  await page.keyboard.press('Enter')
  await expect(page.getByText('The two addresses are not the same.')).toBeVisible()
  await page.getByLabel('Repeat e-mail').fill('doctor@karacinar.example')
  await page.keyboard.press('Enter')
  await expect(page.getByText('The e-mail has been sent.')).toBeVisible()
  await page.goto(server.outbox.at(-1)!.secret)
  await expect(page.getByRole('heading', { name: 'New password' })).toBeVisible()
})

test('registers and signs in through a provider', async ({ page }) => {
  // Switched before the page is opened, so that the provider buttons are there from the first
  // load.
  await page.request.post('/control/info', { data: { authenticationType: 'OAUTH' } })
  await page.goto('/login?newAccount')
  await page.getByRole('button', { name: 'Sign up with Microsoft' }).click()
  const email = newEmail()
  await page.getByPlaceholder('Given name').fill('Şule')
  await page.getByPlaceholder('Surname').fill('Öz')
  await page.getByPlaceholder('E-mail').fill(email)
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByLabel('Organisation').fill('Öz İnşaat')
  await page.keyboard.press('Enter')
  await expect(page.getByText('From now on, sign in with Microsoft.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Sign in with Google' })).toBeHidden()
  await page.getByRole('button', { name: 'Sign in with Microsoft' }).click()
  await page.getByRole('button', { name: 'Refuse' }).click()
  await expect(page.getByText('Signing in with Microsoft did not work.')).toBeVisible()
})

test('keeps what was typed while the service is down and in another language', async ({ page, server }) => {
  await page.goto('/login')
  // Waits until the page has loaded; otherwise its own start could use up the single failure meant
  // for the first retry.
  await expect(page.getByLabel('E-mail')).toBeVisible()
  server.control.addRule(
    { path: 'login', status: 503, times: 1 },
    { path: 'tulan-status/info', status: 503, times: 1 },
  )
  await signIn(page, 'admin@karacinar.example', password)
  const notice = page.getByRole('heading', { name: 'The service is not available right now' })
  const tryAgain = page.getByRole('button', { name: 'Try again' })
  await expect(notice).toBeVisible()
  await tryAgain.click()
  // The button is enabled again once the retry has ended. Looking for the notice earlier would
  // prove nothing, as it was already there.
  await expect(tryAgain).toBeEnabled()
  await expect(notice).toBeVisible()
  await tryAgain.click()
  await page.getByLabel('Language').selectOption('tr')
  await expect(page.getByLabel('E-posta')).toHaveValue('admin@karacinar.example')
  // Only the e-mail is checked by sight. The password isn't typed again either, so signing in
  // shows that it outlived both the outage and the change of language.
  await page.getByRole('button', { name: 'Oturum aç' }).click()
  await expectSession(page)
})

test('asks after 20 minutes without a sign of the user whether to stay', async ({ page }) => {
  // Must come before the page is opened, so that the page's timers are set on the clock the test
  // moves.
  await page.clock.install()
  await page.goto('/login')
  await page.getByLabel('E-mail').fill('admin')
  // The limit is tested from both sides: nothing is asked at 20:00, and the question is there at
  // 20:02. Saying yes brings back an empty form, without the "admin" typed before.
  await page.clock.runFor('20:00')
  await expect(page.getByText('Your sign-in has expired.')).toBeHidden()
  await page.clock.runFor('00:02')
  await page.getByRole('button', { name: 'Yes' }).click()
  await expect(page.getByLabel('E-mail')).toHaveValue('')
})
