/*
 * Drives the sign-in functions through a fake `fetch` and judges them by the requests sent, the
 * record in localStorage and the address opened. `beforeEach` rebuilds the shared state: `answers`
 * holds the reply for each path and `sent` collects the requests, so a test changes a reply before
 * it calls. Callbacks waiting for a sign-in live in the tested module and are not reset here, so a
 * test that adds some must also let them run.
 */
import { constants, generateKeyPairSync, privateDecrypt, webcrypto } from 'node:crypto'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import { page, type AppInfo } from '@/core/page'
import { setKeyStore } from '@/core/crypto/deviceSeal'
import {
  addPostLoginCallback,
  forgetUser,
  isLoggedOut,
  localLogin,
  loginWithOauth,
  performLoginIfNeededAndApplicable,
  rememberedUser,
  rememberUser,
  type LoginData,
} from './loginService'

/**
 * What the form carries for the password "secret" unless the server uses LDAP.
 */
const md5OfSecret = '5ebe2294ecd0e0f08eab7690d2a6ee69'
const day = 86_400_000
/**
 * The clock is frozen here, so ends of remembered logins can be compared exactly.
 */
const now = Date.UTC(2024, 0, 10)

/** What the server answers to each path, and what it was sent. */
let answers: Record<string, () => Response>
let sent: { path: string; body: string; headers: Headers }[]
/**
 * Matches by prefix because `path` keeps its query; "/login" catches neither "/logout" nor the
 * status paths.
 */
const sentTo = (path: string) => sent.filter((request) => request.path.startsWith(path))
/**
 * Pairs instead of an object, so that the order of the fields can be checked too.
 */
const lastForm = () => [...new URLSearchParams(sentTo('/login').at(-1)!.body)]

function serve(info: AppInfo): void {
  answers['/tulan-status/info'] = () => Response.json(info)
}

beforeEach(() => {
  // `setImmediate` and microtasks stay real, so the asynchronous crypto calls still finish while
  // the time stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now })
  localStorage.clear()
  page.appInfo = undefined
  sent = []
  answers = {
    '/tulan-status/is-logged-in': () => Response.json({ value: false }),
    '/login': () => Response.json({}),
    '/oauth-redirect': () => new Response('https://provider.example/sign-in'),
  }
  serve({ authenticationType: 'DB' })
  // Undoing has to come before the stubs and the spy below, or it would remove them again.
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.stubGlobal('crypto', webcrypto)
  vi.stubGlobal('isSecureContext', true)
  vi.stubGlobal('fetch', async (url: string, request: RequestInit) => {
    // Keys of `answers` are what follows "/rest", without the query. A path that has no entry
    // makes the fake reject, but the request has been recorded by then.
    const path = url.split('/rest')[1]!
    sent.push({ path, body: String(request.body ?? ''), headers: new Headers(request.headers) })
    return answers[path.split('?')[0]!]!()
  })
  vi.spyOn(location, 'assign').mockImplementation(() => {})
  // A key store in memory, new for each case. The first key kept wins: a later `keep` gets that
  // one back, so what was sealed before can still be opened.
  let key: CryptoKey | undefined
  setKeyStore({ load: async () => key, keep: async (made) => (key ??= made) })
})

// Only an explicit `false` from the server counts as signed out. The 503 and the network error
// both leave `hasSession` undefined, which is neither signed in nor signed out.
it.each([
  [true, 'says so', () => Response.json({ value: false })],
  [false, 'knows the session', () => Response.json({ value: true })],
  [false, 'is starting', () => new Response('', { status: 503 })],
  [false, 'is out of reach', () => Response.error()],
])('%s: the user is signed out when the server %s', async (isOut, _, answer) => {
  answers['/tulan-status/is-logged-in'] = answer
  expect(await isLoggedOut()).toBe(isOut)
})

describe('sign-in form', () => {
  it('sends its fields in order, empty ones too, and no blank override', async () => {
    // The override of two spaces is blank, so the form must end after five fields; the empty
    // captcha fields are still sent.
    const loginData = { accountName: 'ayşe@example.com', accountPassword: 'secret', accountOverride: '  ' }
    await localLogin({ loginData })
    expect(lastForm()).toEqual([
      ['AccountName', 'ayşe@example.com'],
      ['Password', md5OfSecret],
      ['Captcha', ''],
      ['CheckCaptcha', ''],
      ['OTPSmsResult', ''],
    ])
    expect(sentTo('/login')[0]!.headers.get('Content-Type')).toBe(
      'application/x-www-form-urlencoded;charset=utf-8;',
    )
  })

  it('sends a directory password as typed, and everything that the user was asked for', async () => {
    serve({ authenticationType: 'LDAP' })
    await localLogin({
      loginData: {
        accountName: 'a',
        accountPassword: 'secret',
        captcha: 'x7',
        checkCaptcha: 'c',
        otpSmsResult: '123456',
        accountOverride: 'b',
      },
    })
    // The override comes last because it is set on the form after the regular fields are built.
    expect(lastForm().map(([, value]) => value)).toEqual(['a', 'secret', 'x7', 'c', '123456', 'b'])
  })

  it('rejects with what the server says, without what was sent', async () => {
    answers['/login'] = () => Response.json({ Def: 'WRONG_PASSWORD' }, { status: 401 })
    const failure = await localLogin({ loginData: { accountName: 'a', accountPassword: 'secret' } }).catch(
      (error: unknown) => error,
    )
    expect(failure).toMatchObject({ status: 401, data: { Def: 'WRONG_PASSWORD' } })
    // The error carries the status and the server's data, not the request, whose body holds the
    // digest.
    expect(JSON.stringify(failure)).not.toContain(md5OfSecret)
  })
})

describe('password transport', () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  })
  // The hash must be named: Node's default for OAEP is SHA-1, while the page encrypts with
  // SHA-256.
  const opened = (password: string) =>
    privateDecrypt(
      { key: privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
      Buffer.from(password, 'base64'),
    ).toString()
  const transport = { enabled: true, publicKeyPem: publicKey }

  // The text is compared exactly, so the order of the envelope's keys counts as well. For DB the
  // digest is what gets encrypted, not the typed password.
  it.each([
    ['DB', `{"v":1,"mode":"MD5","credential":"${md5OfSecret}"}`],
    ['LDAP', '{"v":1,"mode":"PLAIN","credential":"secret"}'],
  ] as const)('encrypts the envelope of a %s password', async (authenticationType, envelope) => {
    serve({ authenticationType, transport })
    await localLogin({ loginData: { accountName: 'a', accountPassword: 'secret' } })
    const [, [, password], transportField] = lastForm() as [unknown, [string, string], unknown]
    expect(opened(password)).toBe(envelope)
    expect(transportField).toEqual(['PasswordTransport', 'RSA_OAEP_V1'])
  })

  it('sends the plain forms outside a secure context', async () => {
    vi.stubGlobal('isSecureContext', false)
    serve({ authenticationType: 'DB', transport })
    await localLogin({ loginData: { accountName: 'a', accountPassword: 'secret' } })
    expect(lastForm()[1]).toEqual(['Password', md5OfSecret])
    // Captcha directly after the password proves that no PasswordTransport field was sent, though
    // the server offers a key.
    expect(lastForm()[2]).toEqual(['Captcha', ''])
  })

  // The long password needs LDAP: 200 characters exceed the 190 bytes that this key can take,
  // whereas an MD5 digest has 32 characters whatever was typed. Both failures occur while the
  // fields are built, before the form could leave.
  it.each([
    ['a bad key', 'DB', 'secret', { enabled: true, publicKeyPem: 'no key' }],
    ['a password too long for the key', 'LDAP', 'x'.repeat(200), transport],
  ] as const)('sends nothing with %s', async (_, authenticationType, accountPassword, transport) => {
    serve({ authenticationType, transport })
    await expect(localLogin({ loginData: { accountName: 'a', accountPassword } })).rejects.toThrow()
    expect(sentTo('/login')).toEqual([])
  })
})

describe('provider sign-in', () => {
  it('asks for the address with its parameters in order and leaves for it', async () => {
    const loginData: LoginData = { accountName: 'a+b@example.com' }
    expect(await loginWithOauth({ provider: 'GOOGLE', loginData, forcePrompt: true })).toBe(true)
    // This path needs no app info, so the redirect is the first request. The "+" must arrive as
    // %2B, since a bare one would be read as a space.
    expect(sent[0]!.path).toBe(
      '/oauth-redirect?force-prompt=true&oauthProvider=GOOGLE&email=a%2Bb%40example.com',
    )
    expect(location.assign).toHaveBeenCalledWith('https://provider.example/sign-in')
  })

  it('leaves it to the device bridge in the phone app', async () => {
    const redirectWithOauth = vi.fn<(answer: { data: string }, restBase: string) => void>()
    vi.stubGlobal('deviceBridge', { redirectWithOauth })
    deviceDetectorService.isPhoneApp = true
    await loginWithOauth({ provider: 'GOOGLE', loginData: { accountName: 'a' } })
    // Set by plain assignment, which the undoing in `beforeEach` doesn't reach, so it is put back
    // here.
    deviceDetectorService.isPhoneApp = false
    const [answer, restBase] = redirectWithOauth.mock.lastCall!
    expect([answer.data, restBase]).toEqual(['https://provider.example/sign-in', clientConfig.restBaseUrl])
    expect(location.assign).not.toHaveBeenCalled()
  })
})

describe('remembered sign-in', () => {
  const remembered = () => localStorage.getItem('loginData') ?? ''
  // Writes the record directly, for states that `rememberUser` doesn't produce, such as a readable
  // password or an end already past.
  const remember = (record: object) => localStorage.setItem('loginData', JSON.stringify(record))

  it('keeps nothing readable and signs in again with it', async () => {
    await rememberUser({ accountName: 'a', accountPassword: 'secret', captcha: 'x7', otpSmsResult: '123456' })
    // The captcha and the SMS code were given too, but are not kept.
    expect(Object.keys(JSON.parse(remembered()))).toEqual(['accountName', 'expireDate', 'sealedPassword'])
    expect(remembered()).not.toContain('secret')
    expect(rememberedUser()).toEqual({ accountName: 'a', expireDate: now + 30 * day })

    // The digest in the form shows that the sealed password was opened to "secret" again.
    expect(await performLoginIfNeededAndApplicable()).toBe(true)
    expect(lastForm().slice(0, 2)).toEqual([
      ['AccountName', 'a'],
      ['Password', md5OfSecret],
    ])
  })

  it.each([
    ['a readable password', { accountPassword: 'secret' }, md5OfSecret],
    ['a bare ciphertext', { encryptedPassword: 'Y2lwaGVy', passwordTransport: 'RSA_OAEP_V1' }, 'Y2lwaGVy'],
  ])('uses an old record with %s and seals it', async (_, credential, password) => {
    remember({ accountName: 'a', expireDate: now + day, ...credential })
    // Round one reads the old record, round two the sealed one that replaced it; both must send
    // the same password.
    for (const round of [1, 2]) {
      expect(await performLoginIfNeededAndApplicable()).toBe(true)
      expect(sentTo('/login')).toHaveLength(round)
      expect(lastForm()[1]).toEqual(['Password', password])
      expect(Object.keys(JSON.parse(remembered()))).toEqual(['accountName', 'expireDate', 'sealedPassword'])
    }
  })

  it('remembers only the account where nothing can be sealed', async () => {
    // Without `subtle` there is no encryption. `getRandomValues` is bound because it fails when
    // called on another object.
    vi.stubGlobal('crypto', { getRandomValues: webcrypto.getRandomValues.bind(webcrypto) })
    await rememberUser({ accountName: 'a', accountPassword: 'secret' })
    expect(Object.keys(JSON.parse(remembered()))).toEqual(['accountName', 'expireDate'])
    expect(await performLoginIfNeededAndApplicable()).toBe(false)
  })

  // An end one day ahead is kept, so remembering again doesn't prolong it; one that is past is
  // replaced by 30 days from now.
  it.each([
    ['an end that lies ahead', now + day, now + day],
    ['an end that is past', now - day, now + 30 * day],
  ])('remembering again with %s', async (_, before, after) => {
    await rememberUser({ accountName: 'a', accountPassword: 'secret', expireDate: before })
    expect(rememberedUser().expireDate).toBe(after)
  })

  it('removes an expired record without signing in', async () => {
    remember({ accountName: 'a', accountPassword: 'secret', expireDate: now - 1 })
    expect(await performLoginIfNeededAndApplicable()).toBe(false)
    expect(remembered()).toBe('')
    expect(sentTo('/login')).toEqual([])
  })

  // The same expired record as above, but the session check answers first and the record is never
  // opened, so nothing removes it.
  it('leaves the record alone while there is a session', async () => {
    remember({ accountName: 'a', accountPassword: 'secret', expireDate: now - 1 })
    answers['/tulan-status/is-logged-in'] = () => Response.json({ value: true })
    expect(await performLoginIfNeededAndApplicable()).toBe(true)
    expect(remembered()).not.toBe('')
  })

  it.each([
    ['it is switched off', () => serve({ disableRememberMe: true })],
    ['the key is gone', () => setKeyStore({ load: async () => undefined, keep: async (key) => key })],
    ['the user was forgotten', forgetUser],
  ])('answers no when %s', async (_, happen) => {
    await rememberUser({ accountName: 'a', accountPassword: 'secret' })
    happen()
    expect(await performLoginIfNeededAndApplicable()).toBe(false)
  })

  // The server's `Def` decides, not the status: of the two 401 rows only the wrong password clears
  // the record. The result is false in every row, because the failure is thrown on and caught by
  // `performLoginIfNeededAndApplicable`.
  it.each([
    [401, 'WRONG_USERNAME_OR_PASSWORD', false],
    [401, 'INSUFFICIENT_CAPTCHA_TOKEN', true],
    [429, 'ACCOUNT_BLOCKED', true],
    [500, undefined, true],
  ])('after the refusal %d %s is kept: %s', async (status, Def, isKept) => {
    await rememberUser({ accountName: 'a', accountPassword: 'secret' })
    answers['/login'] = () => Response.json({ Def }, { status })
    expect(await performLoginIfNeededAndApplicable()).toBe(false)
    expect(remembered() !== '').toBe(isKept)
  })

  it('goes back to the provider, and on without a session when it is out of reach', async () => {
    await rememberUser({ accountName: 'a', oauth: 'MICROSOFT' })
    const settled = vi.fn<() => void>()
    // Not awaited: while the browser leaves for the provider, this promise never settles.
    void performLoginIfNeededAndApplicable().then(settled)
    await vi.waitFor(() => expect(location.assign).toHaveBeenCalledOnce())
    // Lets waiting promise callbacks run first, so that a promise that had settled would be
    // noticed.
    await new Promise(setImmediate)
    expect(settled).not.toHaveBeenCalled()

    // With a 502 no address is named, the page stays, and the answer has to be false instead of
    // pending.
    answers['/oauth-redirect'] = () => new Response(null, { status: 502 })
    expect(await performLoginIfNeededAndApplicable()).toBe(false)
    expect(sentTo('/login')).toEqual([])
  })
})

describe('after a sign-in', () => {
  it('runs the callbacks once, in order, a second after the form was accepted', async () => {
    const calls: string[] = []
    addPostLoginCallback(() => calls.push('first'))
    addPostLoginCallback(() => calls.push('second'))
    const loginData = { accountName: 'a', accountPassword: 'secret' }
    await localLogin({ loginData })
    // The list runs from a timer of 1000 ms: nothing at 999, both at 1000. The async variant also
    // lets the queued microtasks run, in which the callbacks are called.
    await vi.advanceTimersByTimeAsync(999)
    expect(calls).toEqual([])
    await vi.advanceTimersByTimeAsync(1)
    expect(calls).toEqual(['first', 'second'])
    // The list was emptied by the first run, so a second sign-in adds no calls.
    await localLogin({ loginData })
    await vi.advanceTimersByTimeAsync(1000)
    expect(calls).toHaveLength(2)
  })

  it('runs them at once after a remembered sign-in', async () => {
    await rememberUser({ accountName: 'a', accountPassword: 'secret' })
    const callback = vi.fn<() => void>()
    addPostLoginCallback(callback)
    // No timer is advanced here: `loginAgain` runs the list itself, and the timer that
    // `localLogin` started would find it empty.
    await performLoginIfNeededAndApplicable()
    expect(callback).toHaveBeenCalledOnce()
  })
})
