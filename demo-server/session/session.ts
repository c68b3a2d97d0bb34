/*
 * Lets people in and tells whom a request belongs to. A sign-in passes its gates in a fixed order:
 * block, captcha, password, active account, one-time code and override; a session starts only
 * after the last. The browser holds a random token and the store only its hash, by which later
 * requests find session and user. Failure counts and one-time codes live in memory and go with
 * `reset` or a restart.
 */
import { createHash, randomBytes, randomInt } from 'node:crypto'
import { Hono, type Context, type MiddlewareHandler } from 'hono'
import { deleteCookie, getCookie, setCookie } from 'hono/cookie'
import type { Env, Services, Session, User } from '../context.ts'
import { passwordForm } from './passwords.ts'
import { Records } from '../records/records.ts'
import { Refusal } from '../refusal.ts'
import { openEnvelope } from './transport.ts'

const cookie = 'TULANSESSION'
const visitorCookie = 'TULANVISITOR'
const sessionLifetime = 12 * 3600_000
const oneTimePasswordLifetime = 180_000
const failuresBeforeCaptcha = 3
const failuresBeforeBlocking = 10
const blockingTime = 5 * 60_000

/**
 * A function, so that each throw gets an error of its own.
 */
const wrongCredentials = () => new Refusal(401, 'WRONG_USERNAME_OR_PASSWORD')
/**
 * Unsalted on purpose of lookup: the same token must always give the same key, and the stored key
 * does not give the token back.
 */
export const keyOf = (token: string) => createHash('sha256').update(token).digest('hex')
/**
 * Replaces a digit when two more follow it directly: "5551234567" becomes "********67".
 */
const masked = (phone: string) => phone.replace(/\d(?=\d{2})/g, '*')

/** Signing in and out, and who a request belongs to. */
export class Sessions {
  /**
   * Keyed by the trimmed, lower-case name as typed, so names without an account are counted too.
   */
  private readonly failures = new Map<string, { count: number; last: number }>()
  private readonly oneTimePasswords = new Map<string, { code: string; until: number }>()

  /** The anonymous sessions of this run; they end with it. */
  private readonly visitors = randomBytes(16).toString('base64url')

  constructor(private readonly services: Services) {}

  findAccount(name: string): User | undefined {
    const wanted = name.trim().toLowerCase()
    return this.services.store.all<User>('user').find((user) => user.account.email.toLowerCase() === wanted)
  }

  start(c: Context<Env>, user: User, accountOverride?: string): void {
    const token = randomBytes(32).toString('base64url')
    const expires = Date.now() + sessionLifetime
    const session: Session = { _id: keyOf(token), userId: user._id, accountOverride, expires }
    this.services.store.put('#sessions', session)
    // Set without a maximum age, so the browser drops it when it closes; `expires` in the store
    // sets the limit on the server.
    setCookie(c, cookie, token, { httpOnly: true, sameSite: 'Lax', path: '/' })
  }

  end(c: Context<Env>): void {
    const token = getCookie(c, cookie)
    if (token) this.services.store.remove('#sessions', keyOf(token))
  }

  /** The session that a cookie's token opens, with its user. */
  find(token: string | undefined): { session: Session; user: User } | undefined {
    const { store } = this.services
    const session = token ? store.get<Session>('#sessions', keyOf(token)) : undefined
    if (!session) return undefined
    const user = store.get<User>('user', session.userId)
    // Checked on each lookup, so deactivating a user ends their sessions at the next request. The
    // record is then removed and does not revive if the user becomes active again.
    if (session.expires > Date.now() && user && this.isActive(user)) return { session, user }
    store.remove('#sessions', session._id)
    return undefined
  }

  /**
   * Fields with arrow functions rather than methods, so they keep `this` when handed over as
   * handlers.
   */
  findByCookies = (cookies: Record<string, string>) => this.find(cookies[cookie])
  current = (c: Context<Env>) => this.findByCookies(getCookie(c))

  required: MiddlewareHandler<Env> = async (c, next) => {
    const found = this.current(c)
    if (!found) throw new Refusal(401, 'NOT_AUTHENTICATED')
    c.set('session', found.session)
    c.set('user', found.user)
    c.set('records', new Records(this.services, found.user))
    await next()
  }

  /**
   * All visitors of a run share one value, which tells nothing about who they are. A valid session
   * counts as a visit as well.
   */
  private isVisited = (c: Context<Env>) => getCookie(c, visitorCookie) === this.visitors || !!this.current(c)

  /** Pages without an account have a session too, which begins when they ask for the server's information. */
  visit(c: Context<Env>): void {
    if (!this.isVisited(c))
      setCookie(c, visitorCookie, this.visitors, { httpOnly: true, sameSite: 'Lax', path: '/' })
  }

  anonymous: MiddlewareHandler<Env> = async (c, next) => (this.isVisited(c) ? next() : c.body(null, 401))

  /** Forgets failed attempts and codes that are under way. */
  reset(): void {
    this.failures.clear()
    this.oneTimePasswords.clear()
  }

  async signIn(c: Context<Env>, form: Record<string, string>): Promise<User> {
    const accountName = form.AccountName?.trim().toLowerCase() ?? ''
    const failures = this.failuresOf(accountName)
    if (failures >= failuresBeforeBlocking) throw new Refusal(429, 'ACCOUNT_BLOCKED', [blockingTime / 60_000])
    // `solve` runs only from the third failure on, so earlier attempts spend no captcha. A wrong
    // captcha is refused without raising the count.
    if (failures >= failuresBeforeCaptcha && !this.services.captchas.solve(form.CheckCaptcha, form.Captcha)) {
      throw new Refusal(401, 'INSUFFICIENT_CAPTCHA_TOKEN')
    }

    const user = this.findAccount(accountName)
    // The check is awaited even when no user was found, so that an unknown name costs the same
    // derivation; testing `user` first would undo that.
    if (!(await this.services.passwords.check(user?._id, this.sentPassword(form))) || !user) {
      this.countFailure(accountName)
      throw wrongCredentials()
    }
    // Comes after the password, so only somebody who knows it learns that the account is inactive.
    if (!this.isActive(user)) throw new Refusal(401, 'DEACTIVE_USER')
    this.checkOneTimePassword(user, accountName, form.OTPSmsResult?.trim())

    const acting = form.AccountOverride?.trim() ? this.override(user, form.AccountOverride.trim()) : undefined
    // Reached only when no gate has thrown, so a refused override or code leaves both the failure
    // count and the present session as they were.
    this.failures.delete(accountName)
    // Ends the session of the cookie that came with the request, before `start` issues another.
    this.end(c)
    this.start(c, acting ?? user, acting?.account.email)
    return acting ?? user
  }

  private isActive({ account, ownerIds }: User): boolean {
    const isPassive = (id: string) => this.services.store.get('managing-entity', id)?.passive
    // `every` is true for an empty list, so without the length test a user with no tenant would
    // count as passive. One tenant that is not passive is enough to stay active.
    return account.active && !(ownerIds.length && ownerIds.every(isPassive))
  }

  /** The form in which passwords are compared, however this one travelled. */
  private sentPassword(form: Record<string, string>): string {
    const password = form.Password ?? ''
    const plainExpected = this.services.info.authenticationType === 'LDAP'
    // Without an envelope the password normally arrives already in the compared form; under LDAP
    // it comes plain and is converted here.
    if (!form.PasswordTransport) return plainExpected ? passwordForm(password) : password
    if (form.PasswordTransport !== 'RSA_OAEP_V1') throw wrongCredentials()
    const { mode, credential } = openEnvelope(this.services.store, password)
    return mode === 'PLAIN' ? passwordForm(credential) : credential
  }

  /**
   * Returns only if the account needs no code or the right one was given; otherwise it throws with
   * the masked number and the seconds left.
   */
  private checkOneTimePassword(user: User, accountName: string, answer?: string): void {
    if (!this.services.passwords.get(user._id)?.oneTimePassword) return
    const { phone } = user.account
    if (!phone) throw new Refusal(401, 'MFA_PHONE_NUMBER_IS_NULL')
    let sent = this.oneTimePasswords.get(user._id)
    // While a code is valid no second SMS goes out. A wrong answer counts as a failure, a missing
    // one does not.
    if (sent && sent.until > Date.now()) {
      if (answer === sent.code) {
        this.oneTimePasswords.delete(user._id)
        return
      }
      if (answer) this.countFailure(accountName)
    } else {
      // Padding keeps six digits: 427 becomes "000427".
      const code = String(randomInt(1_000_000)).padStart(6, '0')
      sent = { code, until: Date.now() + oneTimePasswordLifetime }
      this.oneTimePasswords.set(user._id, sent)
      this.services.outbox.send({ kind: 'sms', to: phone, text: 'Your one-time password is', secret: code })
    }
    const seconds = Math.ceil((sent.until - Date.now()) / 1000)
    throw new Refusal(401, 'INSUFFICIENT_OTP_RESULT', [masked(phone), seconds])
  }

  /** An administrator may work as another user of the same tenant. */
  private override(user: User, accountName: string): User {
    const other = this.findAccount(accountName)
    const sameTenant = other?.ownerIds.some((id) => user.ownerIds.includes(id))
    // An unknown account, a foreign tenant and a missing role share one refusal, so the answer
    // does not tell which it was.
    if (!other || !sameTenant || !user.managingRoles.includes('ADMIN'))
      throw new Refusal(401, 'NO_SUCH_ACCOUNT')
    return other
  }

  private failuresOf(accountName: string): number {
    const failures = this.failures.get(accountName)
    if (!failures) return 0
    // Once the block has lapsed the count falls back to 3, not 0: the next attempt needs a
    // captcha, and seven more failures block again. Attempts during the block do not extend it, as
    // they are refused before `countFailure`.
    if (failures.count >= failuresBeforeBlocking && failures.last + blockingTime < Date.now()) {
      failures.count = failuresBeforeCaptcha
    }
    return failures.count
  }

  private countFailure(accountName: string): void {
    const count = (this.failures.get(accountName)?.count ?? 0) + 1
    this.failures.set(accountName, { count, last: Date.now() })
  }
}

/** Signing in and out, and what a page asks before anybody is signed in. */
export function sessionRoutes(services: Services, sessions: Sessions): Hono<Env> {
  return new Hono<Env>()
    .post('/login', async (c) => {
      const form = (await c.req.parseBody()) as Record<string, string>
      const user = await sessions.signIn(c, form)
      // Names the account that the session works as, which after an override is the other user's.
      return c.json({ value: true, accountName: user.account.email })
    })
    .get('/logout', (c) => {
      sessions.end(c)
      deleteCookie(c, cookie)
      return c.json({ value: true })
    })
    .get('/tulan-status/info', (c) => {
      // Marks the browser as a visitor, which `anonymous` later asks for; a page without an
      // account has to make this request first.
      sessions.visit(c)
      return c.json(services.info)
    })
    .get('/tulan-status/is-logged-in', (c) => c.json({ value: !!sessions.current(c) }))
    .get('/captcha/:check', (c) =>
      c.body(services.captchas.image(c.req.param('check')), 200, {
        'Content-Type': 'image/svg+xml',
        'Cache-Control': 'no-store',
      }),
    )
}
