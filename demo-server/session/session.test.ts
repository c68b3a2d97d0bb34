// @vitest-environment node
import { constants, publicEncrypt } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { passwordForm } from './passwords.ts'
import { sampleEmail, samplePassword } from '../seed/accounts.ts'
import { useServer, type Client } from '../testing/testServer.ts'

const server = useServer({ transport: true })
/**
 * Compares the code alone, whatever parameters come with it.
 */
const refusal = (Def: string) => expect.objectContaining({ Def })
/**
 * The newest message only, so it must be read before another step sends one. For an SMS it holds
 * the code, for a mail the link.
 */
const lastSecret = () => server.get().outbox.at(-1)!.secret

/**
 * Fetching the picture draws the text for this check value; the control address then gives that
 * text in plain form.
 */
async function solveCaptcha(client: Client, check: string): Promise<string> {
  await client.get(`captcha/${check}`)
  const { data } = await client.send('GET', `control/captcha/${check}`)
  return (data as { text: string }).text
}

test('a session lasts from sign-in to logout', async () => {
  const client = server.newClient()
  expect((await client.get('tulan/user/self')).data).toEqual(refusal('NOT_AUTHENTICATED'))
  const answer = await client.signIn('safety')
  expect(answer.headers.get('set-cookie')).toMatch(/HttpOnly; SameSite=Lax/)
  expect((await client.get('tulan-status/is-logged-in')).data).toEqual({ value: true })
  expect((await client.get('tulan/user/self')).data).toMatchObject({ name: 'Emre Taşdelen' })

  // The old cookie is put back after logout to show that the server has dropped the session, not
  // just the browser its cookie.
  const { cookie } = client
  expect((await client.get('logout')).data).toEqual({ value: true })
  client.cookie = cookie
  expect((await client.get('tulan/user/self')).status).toBe(401)
})

test('a wrong password and an unknown account are told apart by nobody', async () => {
  const client = server.newClient()
  const wrong = await client.signIn('safety', { Password: passwordForm('other') })
  const unknown = await client.signIn('nobody')
  expect([wrong.status, unknown.status]).toEqual([401, 401])
  expect([wrong.data, unknown.data]).toEqual(Array(2).fill(refusal('WRONG_USERNAME_OR_PASSWORD')))
})

test('failed attempts first cost a captcha, then the account is blocked for a while', async () => {
  const client = server.newClient()
  const wrong = { Password: passwordForm('other') }
  // Three failures reach the captcha threshold, so the right password is then turned away before
  // it is looked at. That refusal does not count as a failure.
  for (let attempt = 0; attempt < 3; attempt++) await client.signIn('safety', wrong)
  expect((await client.signIn('safety')).data).toEqual(refusal('INSUFFICIENT_CAPTCHA_TOKEN'))

  const captcha = { CheckCaptcha: 'check', Captcha: await solveCaptcha(client, 'check') }
  expect((await client.signIn('safety', captcha)).status).toBe(200)
  // Passes without a captcha because the success before it cleared the count.
  expect((await client.signIn('safety')).status).toBe(200)

  for (let attempt = 0; attempt < 10; attempt++) {
    // Each attempt needs a fresh captcha: from the fourth on, an attempt without a valid one is
    // refused uncounted, and the count would stay at 3 instead of reaching 10.
    const Captcha = await solveCaptcha(client, `check${attempt}`)
    await client.signIn('safety', { ...wrong, CheckCaptcha: `check${attempt}`, Captcha })
  }
  const blocked = await client.signIn('safety')
  expect(blocked.status).toBe(429)
  expect(blocked.data).toMatchObject({ Def: 'ACCOUNT_BLOCKED', DefParams: [5] })
  // Failures are counted by account name, so the same client can still sign in to another account.
  expect((await client.signIn('doctor')).status).toBe(200)
})

test('a captcha is good for one try', async () => {
  const client = server.newClient()
  for (let attempt = 0; attempt < 3; attempt++) await client.signIn('safety', { Password: 'x' })
  const captcha = { CheckCaptcha: 'once', Captcha: await solveCaptcha(client, 'once') }
  // Gets past the captcha and fails on the password, which spends the check value; the right
  // password with the same captcha then fails.
  expect((await client.signIn('safety', { ...captcha, Password: 'x' })).data).toEqual(
    refusal('WRONG_USERNAME_OR_PASSWORD'),
  )
  expect((await client.signIn('safety', captcha)).data).toEqual(refusal('INSUFFICIENT_CAPTCHA_TOKEN'))
})

test('some accounts also need the code that is sent by SMS', async () => {
  const client = server.newClient()
  // Signing in without a code sends one. The phone number comes back with all but its last two
  // digits masked, along with the 180 seconds that the code lasts.
  expect((await client.signIn('sms')).data).toMatchObject({
    Def: 'INSUFFICIENT_OTP_RESULT',
    DefParams: [expect.stringMatching(/^\*{8}\d{2}$/), 180],
  })
  const OTPSmsResult = lastSecret()
  // A wrong code leaves the one under way in force, so the right one still works on the next line.
  expect((await client.signIn('sms', { OTPSmsResult: '0' })).status).toBe(401)
  expect((await client.signIn('sms', { OTPSmsResult })).status).toBe(200)
  // The code was deleted when it was accepted, so this attempt only causes a new one to be sent.
  expect((await client.signIn('sms', { OTPSmsResult })).status).toBe(401)
})

test('a password may travel sealed with the key that the server names', async () => {
  const client = server.newClient()
  const { data } = await client.get('tulan-status/info')
  const key = (data as { transport: { publicKeyPem: string } }).transport.publicKeyPem
  // Padding and hash have to match those with which the server opens the envelope.
  const seal = (envelope: object) =>
    publicEncrypt(
      { key, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
      Buffer.from(JSON.stringify(envelope)),
    ).toString('base64')
  const PasswordTransport = 'RSA_OAEP_V1'

  // The mode says what is inside: an MD5 credential is compared as it is, a PLAIN one is first put
  // through `passwordForm`.
  const md5 = seal({ v: 1, mode: 'MD5', credential: passwordForm(samplePassword) })
  expect((await client.signIn('safety', { Password: md5, PasswordTransport })).status).toBe(200)
  const plain = seal({ v: 1, mode: 'PLAIN', credential: samplePassword })
  expect((await client.signIn('safety', { Password: plain, PasswordTransport })).status).toBe(200)
  expect((await client.signIn('safety', { Password: 'rubbish', PasswordTransport })).data).toEqual(
    refusal('WRONG_USERNAME_OR_PASSWORD'),
  )
})

test('only an administrator acts as somebody else', async () => {
  const AccountOverride = sampleEmail('doctor')
  const client = server.newClient()
  expect((await client.signIn('safety', { AccountOverride })).status).toBe(401)
  // The next sign-in succeeds with the same administrator, so this refusal is due to the target:
  // `override` wants a tenant in common.
  expect((await client.signIn('admin', { AccountOverride: sampleEmail('plant') })).status).toBe(401)
  await client.signIn('admin', { AccountOverride })
  // The session belongs to the other user outright, and `accountOverride` marks that it was taken
  // on.
  expect((await client.get('tulan/user/self')).data).toMatchObject({
    name: 'Defne Yalınkaya',
    accountOverride: AccountOverride,
  })
})

test('a forgotten password is replaced through a mailed link, once and by the rules', async () => {
  const client = server.newClient()
  const email = sampleEmail('expired')
  const ask = async (email: string) => {
    // Solved anew for each request, as a check value is out of use once it has been tried.
    const captcha = await solveCaptcha(client, 'mail')
    const query = new URLSearchParams({ email, emailRepeat: email, captcha, checkCaptcha: 'mail' })
    return client.get(`password-reminder?${query}`)
  }
  // Both answers must be equal, or they would tell which addresses have an account. The token read
  // next still comes from the first request, so the second sent no newer message.
  expect((await ask(email)).data).toEqual((await ask('nobody@nowhere.example')).data)
  const token = new URL(lastSecret()).searchParams.get('passwordToken')

  expect((await client.post(`new-password/${token}`, { password: 'short1' })).data).toMatchObject({
    successful: false,
    faultCodes: ['TOO_SHORT', 'INSUFFICIENT_UPPERCASE'],
  })
  // The sample password is the current one and breaks no other rule. Refused attempts do not use
  // up the link, which still works below.
  expect((await client.post(`new-password/${token}`, { password: samplePassword })).data).toMatchObject({
    faultCodes: ['HISTORY_VIOLATION'],
  })
  const password = 'Yepyeni-2025'
  expect((await client.post(`new-password/${token}`, { password })).data).toEqual({ successful: true })
  expect((await client.get(`new-password/${token}`)).data).toEqual({ valid: false })

  // Replacing a password removes the expiry date when the tenant sets no period in months.
  await client.signIn('expired', { Password: passwordForm(password) })
  expect((await client.get('tulan/user/self')).data).not.toHaveProperty('account.passwordExpirationDate')
})

test('a new account gets a tenant of its own', async () => {
  const client = server.newClient()
  const account = {
    accountName: 'ada@neufeld.example',
    givenName: 'Ada',
    surname: 'Neufeld',
    managingEntityName: 'Neufeld',
  }
  expect((await client.post('new-account', account)).status).toBe(200)
  // The refused repeat sends nothing, so the newest message is still the link for the first
  // request.
  expect((await client.post('new-account', account)).data).toEqual(refusal('ACCOUNT_ALREADY_PRESENT'))
  const token = new URL(lastSecret()).searchParams.get('passwordToken')
  await client.post(`new-password/${token}`, { password: samplePassword })
  await client.signIn('', { AccountName: account.accountName })
  // Matching against an array also checks its length: the new user sees exactly one tenant.
  expect((await client.get('tulan/managing-entity/mine')).data).toMatchObject([{ name: 'Neufeld' }])
  expect((await client.get('tulan/stats/COMPANY/ALL')).data).toEqual({ count: 0 })
})

test('a provider vouches for a user, or the user refuses', async () => {
  const client = server.newClient()
  // Walks the whole way through the provider, from asking for the address and opening the page to
  // posting the choice, and returns where the browser would be sent.
  const visit = async (redirectAfterLogin: string, choice: Record<string, string>) => {
    const query = new URLSearchParams({ oauthProvider: 'GOOGLE', email: '', redirectAfterLogin })
    const { data: address } = await client.get(`oauth-redirect?${query}`)
    const path = new URL(String(address)).pathname.slice(1)
    expect((await client.send('GET', path)).data).toContain(sampleEmail('doctor'))
    return (await client.send('POST', path, new URLSearchParams(choice))).headers.get('location')
  }
  expect(await visit('/main#/help', { refuse: 'true' })).toBe('/login?oauthLoginUnsuccessful=GOOGLE')
  expect((await client.get('tulan-status/is-logged-in')).data).toEqual({ value: false })
  // Three ways to name another host: directly, through a dot segment that leaves
  // "//elsewhere.example/x", and through backslashes, which URL parsing reads as slashes.
  for (const address of ['//elsewhere.example/', '/.//elsewhere.example/x', '/a/..\\\\elsewhere.example'])
    expect(await visit(address, { account: sampleEmail('doctor') })).toBe('/main')
  expect(await visit('/main#/help', { account: sampleEmail('doctor') })).toBe('/main#/help')
  expect((await client.get('tulan/user/self')).data).toMatchObject({ name: 'Defne Yalınkaya' })
})

test('a session ends by itself', async () => {
  const client = await server.signIn('safety')
  // Thirteen hours on, past the twelve that a session lasts. Only `Date` is faked, so the timers
  // that the request may need keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 13 * 3600_000 })
  const { status } = await client.get('tulan/user/self')
  // Comes before the assertion, so a failure cannot leave the false clock to other tests.
  vi.useRealTimers()
  expect(status).toBe(401)
})
