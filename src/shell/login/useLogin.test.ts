/*
 * Drives the whole login state without mounting a page: each test opens a login against a test
 * server, fills in the forms as a user would, and checks the state, the requests sent, the alerts
 * and what stays in localStorage. The answers are an object that tests change between two steps,
 * so one login can meet a refusal first and success later. Storage, cache, alerts and page.appInfo
 * outlive a login, and are therefore emptied before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import serverTexts from '@/core/texts/tr.json'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page, type AppInfo } from '@/core/page'
import { forgetOfflineAnswers } from '@/offline/start'
import { alerts } from '@/ui/messages/myalert'
import { addTexts } from '@/ui/translate'
import type { PageParameters } from './pageParameters'
import loginTexts from './texts/tr.json'
import { createLogin, type Mode } from './useLogin'

// The mocked functions do none of the real work. Since gotoServer calls catch on what
// forgetOfflineAnswers returns, the test that uses it supplies an async implementation.
vi.mock('@/offline/start')
const assign = vi.spyOn(location, 'assign').mockImplementation(() => {})
addTexts('tr', serverTexts)
addTexts('tr', loginTexts)
const { SERVER } = serverTexts.SERVICE_MESSAGES

beforeEach(() => {
  // Timers and Date are faked by name, so that whatever else the requests wait on keeps running
  // and an awaited login can finish without moving the clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  localStorage.clear()
  page.appInfo = undefined
  clearCache()
  alerts.splice(0)
  // mockClear empties the recorded calls but keeps the implementation. One set with
  // mockImplementation inside a test therefore lasts beyond it, while mockImplementationOnce is
  // used up by the next call.
  assign.mockClear()
})

/**
 * Keyed by request path. Null stands for a server that cannot be reached, which differs from an
 * answer with an error status.
 */
type Answers = Record<string, { status?: number; body?: unknown } | null>

/** A started login page with a server that gives these answers, by path. */
async function open(info: AppInfo = {}, parameters: PageParameters = {}, answers: Answers = {}) {
  // Looks the answer up at the time of the request, so a later change to answers counts for the
  // next one. The test is "path in answers" because null is an answer of its own, which a fallback
  // with ?? would turn into an empty success.
  const server = testServer(({ path }) =>
    path === 'tulan-status/info' ? { body: info } : path in answers ? answers[path]! : { body: {} },
  )
  const login = createLogin(parameters)
  await login.start()
  // Filters the requests seen up to this call, so it has to be called again after further steps.
  const sent = (path: string) =>
    server.seen.filter((request) => request.path === path).map(({ body, query }) => ({ body, query }))
  return { login, answers, sent }
}

const everyProvider = ['GOOGLE', 'MICROSOFT', 'LINKEDIN']
/**
 * What a server with passwords shows during sign-in when no provider is on offer; the cases below
 * state their differences from it.
 */
const usual = { passwords: true, help: true, ways: true, signIn: [], register: [] }

// The info of a case is spread last and overrides the defaults. Without an authenticationType both
// ways are open, whereas DB and LDAP hide the providers although the server still lists all three.
it.each<[string, AppInfo, Mode, object]>([
  ['DB', { authenticationType: 'DB' }, 'signIn', usual],
  ['LDAP', { authenticationType: 'LDAP' }, 'signIn', usual],
  ['both', {}, 'signIn', { ...usual, signIn: everyProvider }],
  [
    'OAUTH',
    { authenticationType: 'OAUTH' },
    'signIn',
    { passwords: false, help: false, ways: false, signIn: everyProvider, register: [] },
  ],
  ['DB', { authenticationType: 'DB' }, 'newAccount', { ...usual, help: false }],
  ['both', {}, 'newAccount', { ...usual, help: false, register: everyProvider }],
])('shows with authentication by %s (%o) as %s: %o', async (_name, info, mode, shown) => {
  const { login } = await open({
    allowManagingEntityGeneration: true,
    oauthProviders: everyProvider,
    ...info,
  })
  if (mode === 'newAccount') login.showCreateNewAccount()
  expect({
    passwords: login.withPassword,
    help: login.showsPasswordHelp,
    ways: login.canSwitch,
    signIn: login.loginProviders,
    register: login.registerProviders,
  }).toEqual(shown)
})

it('asks for what the server wants, keeps what was typed, and opens the main page when all is remembered', async () => {
  // One sign-in in three rounds: the server first wants a captcha, then a one-time password, then
  // accepts. The same signIn object goes through them all, so whatever the user typed must survive
  // each refusal.
  const answers: Answers = { login: { status: 401, body: { Def: 'INSUFFICIENT_CAPTCHA_TOKEN' } } }
  const { login, sent } = await open({ authenticationType: 'LDAP' }, {}, answers)
  const { signIn } = login
  Object.assign(signIn, { accountName: ' ayse ', accountPassword: 'secret', remember: true })
  await signIn.login()
  expect(signIn.messageFor('captcha')).toBe(SERVER.INSUFFICIENT_CAPTCHA_TOKEN)
  expect(signIn.refusal?.isQuestion).toBe(true)

  signIn.captcha.captcha = 'XYZ'
  // Kept for two checks: the next refusal must bring a new image, and the second request must name
  // the image that the user was looking at when typing XYZ.
  const firstImage = signIn.captcha.captchaImageUrl
  const DefParams = ['***07', 90]
  answers.login = { status: 401, body: { Def: 'INSUFFICIENT_OTP_RESULT', DefParams } }
  await signIn.login()
  expect(signIn.captcha.captchaImageUrl).not.toBe(firstImage)
  expect(signIn.oneTimePassword).toMatchObject({ filteredCellPhone: '***07', smsOtpCounter: 90 })
  expect(signIn.accountPassword).toBe('secret')

  signIn.oneTimePassword.otpSmsResult = '123456'
  answers.login = { body: {} }
  // The check runs inside assign, at the moment the page would be left: storing the login any
  // later would be too late.
  assign.mockImplementationOnce(() => expect(localStorage.getItem('loginData')).toContain('"ayse"'))
  await signIn.login()
  expect(assign).toHaveBeenCalledWith('./main')
  // Still waiting after success, as the page is about to be replaced and the form must not be sent
  // twice.
  expect(signIn.waiting).toBe(true)

  // Index 0 is the attempt without a captcha, 1 the one with it, 2 the one with the SMS code. The
  // name was typed as " ayse " and is sent without its spaces.
  const forms = sent('login').map(({ body }) => Object.fromEntries(body as URLSearchParams))
  expect(forms[1]).toMatchObject({ AccountName: 'ayse', Password: 'secret', Captcha: 'XYZ' })
  expect(firstImage).toContain(forms[1]!.CheckCaptcha)
  expect(forms[2]).toMatchObject({ OTPSmsResult: '123456' })
})

// A refusal that concerns one field is told at that field; the others have no field and become an
// alert. DefParams fill the text, so [5] for a blocked account yields "5 dk".
it.each([
  [{ status: 401, body: { Def: 'WRONG_PASSWORD' } }, 'accountPassword', SERVER.WRONG_PASSWORD],
  [{ status: 401, body: { Def: 'NO_SUCH_ACCOUNT' } }, 'accountName', SERVER.NO_SUCH_ACCOUNT],
  [{ status: 429, body: { Def: 'ACCOUNT_BLOCKED', DefParams: [5] } }, undefined, '5 dk'],
  [{ status: 401 }, undefined, SERVER.NOT_AUTHENTICATED],
  [null, undefined, 'Sunucuya ulaşılamıyor'],
] as const)('tells why %j', async (answer, field, text) => {
  const { login } = await open({}, {}, { login: answer })
  Object.assign(login.signIn, { accountName: 'ayse', accountPassword: 'secret' })
  await login.signIn.login()
  expect(field ? login.signIn.messageFor(field) : alerts[0]?.message).toContain(text)
  // Even an unreachable server leaves the form in place here, unlike the 503 tested further down.
  expect(login.serviceUnavailable).toBe(false)
  // Typing in a field withdraws its message, which was about the old value.
  login.signIn.accountPassword = login.signIn.accountName = 'other'
  if (field) expect(login.signIn.messageFor(field)).toBeUndefined()
})

it('forgets the remembered login of whoever signed in before on this device', async () => {
  // The accountOverride belongs to ali. Once another name is typed it must not be sent along, or
  // ayse would sign in with the override of someone else.
  localStorage.setItem('loginData', JSON.stringify({ accountName: 'ali', accountOverride: 'veli' }))
  const { login, sent } = await open()
  expect(login.signIn).toMatchObject({ accountName: 'ali', accountPassword: '', remember: true })
  Object.assign(login.signIn, { accountName: 'ayse', accountPassword: 'secret', remember: false })
  await login.signIn.login()
  expect((sent('login')[0]!.body as URLSearchParams).has('AccountOverride')).toBe(false)
  expect(localStorage.getItem('loginData')).toBeNull()
})

it('keeps no password once the server has switched that off', async () => {
  localStorage.setItem('loginData', JSON.stringify({ accountName: 'ayse', sealedPassword: 'x' }))
  const { login } = await open({ disableRememberMe: true })
  // The remember option is left as it was, so it is the server's setting that removes the stored
  // entry.
  login.signIn.accountPassword = 'secret'
  await login.signIn.login()
  expect(localStorage.getItem('loginData')).toBeNull()
})

// The two flags stand for userProfile and sessionOwner. The same address in other capitals is the
// same user and keeps both; another address loses both. A bare "ayse" cannot be matched with an
// e-mail address, so the profile goes but the session owner stays.
it.each([
  ['Ayse@maden.example', true, true],
  ['ali@maden.example', false, false],
  ['ayse', false, true],
])('after %s signs in, what is stored of ayse stays: %s, and her tabs: %s', async (accountName, ...stay) => {
  localStorage.setItem('userProfile', JSON.stringify({ _id: 'u1', account: { email: 'ayse@maden.example' } }))
  localStorage.setItem('sessionOwner', 'u1')
  const { login } = await open()
  Object.assign(login.signIn, { accountName, accountPassword: 'secret' })
  await login.signIn.login()
  expect(['userProfile', 'sessionOwner'].map((key) => localStorage.getItem(key) !== null)).toEqual(stay)
})

it('leaves nothing of the last user behind when it leads to a provider', async () => {
  localStorage.setItem('loginData', JSON.stringify({ accountName: 'ali' }))
  localStorage.setItem('userProfile', JSON.stringify({ _id: 'u1', account: {} }))
  // The server answers with the address of the provider, and the page goes there. Both entries
  // must be gone by then, since the sign-in is completed elsewhere.
  const { login } = await open({}, {}, { 'oauth-redirect': { body: 'https://provider.example' } })
  login.signIn.remember = false
  await login.signIn.loginWithProvider('GOOGLE')
  expect(assign).toHaveBeenCalledWith('https://provider.example')
  expect([localStorage.getItem('loginData'), localStorage.getItem('userProfile')]).toEqual([null, null])
})

it('replaces the form while the service is down, and gives it back as it was', async () => {
  // The 503 reaches the login through the serviceUnavailable event, for which start has registered
  // a listener.
  const { login, answers } = await open({}, {}, { login: { status: 503 } })
  Object.assign(login.signIn, { accountName: 'ayse', accountPassword: 'secret' })
  await login.signIn.login()
  expect(login.serviceUnavailable).toBe(true)
  answers.login = {}
  // Asks for the server info again and does not repeat the sign-in; the typed password is still
  // there because the forms were never rebuilt.
  await login.tryAgain()
  expect(login).toMatchObject({ serviceUnavailable: false, signIn: { accountPassword: 'secret' } })
})

it('checks the e-mail of a new account when typing pauses, and drops late answers', async () => {
  const { login, answers, sent } = await open({}, { newAccount: true })
  const { newAccount } = login
  const type = (email: string) => {
    newAccount.accountName = email
    newAccount.validateEmail()
  }
  // An incomplete address is refused at once, without waiting for the pause or asking the server.
  type('ayse@')
  expect(newAccount).toMatchObject({ invalidEmail: true, emailAccepted: false })

  answers['new-account/check-email'] = { body: { valid: true, present: true } }
  type('ayse@maden.example')
  // The pause of 400 ms sends the first check, and the next address is typed before its answer is
  // in. That answer says "present" about an address no longer in the field, so it must change
  // nothing.
  vi.advanceTimersByTime(400)
  type('ayse2@maden.example')
  // With fake timers, waitFor moves the clock itself by a small step between its attempts.
  await vi.waitFor(() => expect(sent('new-account/check-email')).toHaveLength(1))
  expect(newAccount).toMatchObject({ emailAlreadyPresent: false, emailAccepted: false })

  answers['new-account/check-email'] = { body: { valid: true, present: false } }
  vi.advanceTimersByTime(400)
  await vi.waitFor(() => expect(newAccount.emailAccepted).toBe(true))
})

it('finishes a registration that began at a provider, then offers only that provider', async () => {
  // With readable userInfo the page opens in the mode organisation, where just the name is still
  // missing.
  const createManagingEntity = {
    serviceId: '7',
    oauthProvider: 'MICROSOFT',
    userInfo: { email: 'a@b.example' },
  }
  const { login, sent } = await open({ oauthProviders: everyProvider }, { createManagingEntity })
  expect(login.mode).toBe('organisation')
  login.newAccount.managingEntityName = ' Yeni '
  expect(login.newAccount.organisationComplete).toBe(false)
  login.newAccount.managingEntityName = 'Yeni Maden'
  await login.createNewAccountFromOauth()
  expect(sent('new-account/oauth')[0]?.body).toEqual({
    ...createManagingEntity,
    managingEntityName: 'Yeni Maden',
  })
  // Of the three enabled providers one is left, as the new account can be entered through
  // Microsoft alone. The alert has to follow the change of mode, which calls myalert without a
  // text.
  expect(login).toMatchObject({ mode: 'signIn', loginProviders: ['MICROSOFT'] })
  expect(alerts[0]?.message).toContain('Microsoft')
})

it('says that a registration failed when the provider’s user data is unreadable', async () => {
  // The registration data is there but its userInfo is not, and that alone counts as a failure. No
  // reason is given, so accountPresent stays false.
  const { login } = await open({}, { createManagingEntity: { userInfo: undefined } })
  expect(login).toMatchObject({
    mode: 'newAccount',
    showOauthRegisterFailedAlert: true,
    accountPresent: false,
  })
})

it('sends a new password by SMS only with an account, ten digits and the captcha', async () => {
  const { login, sent } = await open()
  const { smsReset } = login
  smsReset.open()
  smsReset.cellPhone = '5321234567'
  expect(smsReset.ready).toBe(false)
  login.signIn.accountName = 'ayse'
  smsReset.cellPhone = '532123456'
  expect(smsReset.ready).toBe(false)
  smsReset.cellPhone = '5321234567'
  // Account and ten digits are complete, yet without a captcha this attempt ends in a message and
  // sends nothing. That is why the list at the end holds a single request.
  await smsReset.resetPassword()
  expect(smsReset.captchaMessage).toBe(SERVER.INSUFFICIENT_CAPTCHA_TOKEN)
  smsReset.captcha.captcha = 'XYZ'
  await smsReset.resetPassword()
  expect(smsReset.progress).toBe('sent')
  expect(sent('reset-password/sms').map(({ query }) => query)).toEqual([
    expect.stringContaining('accountName=ayse&cellPhone=5321234567&captcha=XYZ'),
  ])
})

it.each([
  ['', '', { email: 'LOGIN.EMAIL_ADDRESS_IS_EMPTY', repeat: 'LOGIN.EMAIL_ADDRESS_IS_EMPTY' }],
  ['a@b.example', 'a@c.example', { repeat: 'LOGIN.EMAIL_ADDRESS_IS_NOT_THE_SAME' }],
])('sends no link to "%s" and "%s"', async (first, second, errors) => {
  const { login, sent } = await open()
  const { linkRequest } = login
  linkRequest.open()
  // Filled in so that nothing but the two addresses can hold the request back.
  linkRequest.captcha.captcha = 'XYZ'
  linkRequest.emailForPasswordReset = first
  linkRequest.emailForPasswordResetRepeat = second
  // Errors stay hidden until the first attempt to send.
  expect(linkRequest.errors).toEqual({})
  await linkRequest.requestNewPassword()
  expect(linkRequest.errors).toEqual(errors)
  expect(sent('password-reminder')).toEqual([])
})

// Checking the link and setting the password use the same path. The one request counted after the
// mismatch is thus the check made by start, and "short" against "shirt" was never sent.
it('sets a password from a mailed link and explains each broken rule once', async () => {
  const path = 'new-password/t1'
  const { login, answers, sent } = await open(
    {},
    { passwordToken: 't1' },
    { [path]: { body: { valid: true } } },
  )
  const { newPassword } = login
  Object.assign(newPassword, { newPassword: 'short', newPasswordRepeat: 'shirt' })
  await newPassword.submitNewPassword()
  expect(newPassword.showsDifference).toBe(true)
  expect(sent(path)).toHaveLength(1)

  newPassword.newPasswordRepeat = 'short'
  // TOO_SHORT comes twice but is explained once, in the order of first appearance. The form stays
  // open for another try.
  const faultCodes = ['TOO_SHORT', 'INSUFFICIENT_DIGIT', 'TOO_SHORT']
  answers[path] = { body: { successful: false, faultCodes } }
  await newPassword.submitNewPassword()
  const { TOO_SHORT, INSUFFICIENT_DIGIT } = loginTexts.LOGIN.PASSWORD_FAULTCODES
  expect(newPassword).toMatchObject({ progress: 'open', alertContent: `${TOO_SHORT} ${INSUFFICIENT_DIGIT}` })
  answers[path] = { body: { successful: true } }
  await newPassword.submitNewPassword()
  expect(newPassword).toMatchObject({ progress: 'done', alertContent: '' })
})

it('says that a mailed link has expired, even while the service is down', async () => {
  const { login } = await open({}, { passwordToken: 't1' }, { 'new-password/t1': { body: { valid: false } } })
  expect(login.mode).toBe('expiredLink')
  // Changing the mode closes the link request, so it has to be opened after that to end up open.
  login.sendMailNewPasswordUrl()
  expect(login).toMatchObject({ mode: 'signIn', linkRequest: { progress: 'open' } })
})

it('forgets what the device holds of a server before another one is chosen', async () => {
  const { login } = await open()
  // Set by the mocked call and read inside assign, which fixes the order: forgetting begins before
  // the page is left.
  let isForgotten = false
  vi.mocked(forgetOfflineAnswers).mockImplementation(async () => void (isForgotten = true))
  assign.mockImplementation(() => expect(isForgotten).toBe(true))
  await login.gotoServer()
  expect(assign).toHaveBeenCalledWith('./server-picker')
})
