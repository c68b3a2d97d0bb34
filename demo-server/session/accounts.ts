/*
 * Serves the routes by which people open an account, ask for a new password and set one through a
 * mailed link. Opening an account makes a tenant and its first user, an administrator. A password
 * is then either set here and sent through the outbox, or chosen by the user behind a random
 * token. Tokens and the times of the last SMS live in maps of this one router, so a restart
 * forgets them, while users and tenants go to the store.
 */
import { randomBytes } from 'node:crypto'
import { Hono } from 'hono'
import type { Env, Services, User } from '../context.ts'
import type { OauthIdentities } from './oauth.ts'
import { passwordForm } from './passwords.ts'
import { Refusal } from '../refusal.ts'
import type { Sessions } from './session.ts'
import { createTenant, createUser } from '../access/tenants.ts'

/**
 * Both are in milliseconds: an hour for a link, a minute between two SMS to one user.
 */
const linkLifetime = 3600_000
const smsPause = 60_000

interface AccountRequest {
  accountName?: string
  givenName?: string
  surname?: string
  managingEntityName?: string
}

const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)
/**
 * Keeps the last ten digits, so +90 212 555 01 00 and 0212 555 01 00 both become 2125550100. A
 * missing phone gives an empty text.
 */
const digits = (phone?: string) => (phone ?? '').replace(/\D/g, '').slice(-10)

/** New accounts, forgotten passwords and the links with which a password is set. */
export function accountRoutes(
  services: Services,
  sessions: Sessions,
  identities: OauthIdentities,
): Hono<Env> {
  // info is the object that the server's reset writes back into, so its fields must be read on
  // each request, not copied here.
  const { store, passwords, captchas, outbox, info } = services
  const links = new Map<string, { userId: string; until: number }>()
  const lastSms = new Map<string, number>()

  function requireCaptcha(checkCaptcha?: string, captcha?: string): void {
    if (!captchas.solve(checkCaptcha, captcha)) throw new Refusal(400, 'INSUFFICIENT_CAPTCHA_TOKEN')
  }

  function mailLink(user: User, origin: string): void {
    const token = randomBytes(24).toString('base64url')
    links.set(token, { userId: user._id, until: Date.now() + linkLifetime })
    outbox.send({
      kind: 'mail',
      to: user.account.email,
      text: 'Set your password at',
      secret: `${origin}/login?passwordToken=${token}`,
    })
  }

  async function giveNewPassword(user: User, kind: 'mail' | 'sms'): Promise<void> {
    // The fixed start guarantees a capital, a small letter, a digit and a sign, whatever the
    // random part brings; six bytes add eight characters.
    const password = `Aa1-${randomBytes(6).toString('base64url')}`
    await passwords.set(user._id, passwordForm(password))
    // The phone is there: the SMS route has already matched ten digits of it.
    const to = kind === 'sms' ? user.account.phone! : user.account.email
    outbox.send({ kind, to, text: 'Your new password is', secret: password })
  }

  // Unknown and expired tokens look the same to callers. Expiry is judged on each lookup, and a
  // link is over at the very millisecond of until.
  const findLink = (token: string) => {
    const link = links.get(token)
    return link && link.until > Date.now() ? link : undefined
  }

  // All checks come before the first write, so a refused request leaves no tenant without a user.
  // The tenant comes first because the user needs its id. Names of nothing but spaces count as
  // missing.
  function createAccount(request: AccountRequest): User {
    const { accountName = '', givenName = '', surname = '', managingEntityName = '' } = request
    const complete = [givenName, surname, managingEntityName].every((text) => text.trim())
    if (!complete || !isEmail(accountName)) throw new Refusal(400, 'MALFORMED_REQUEST')
    if (sessions.findAccount(accountName)) throw new Refusal(409, 'ACCOUNT_ALREADY_PRESENT')
    const tenant = createTenant(store, { name: managingEntityName.trim() })
    return createUser(store, {
      ownerIds: [tenant._id],
      givenName: givenName.trim(),
      surname: surname.trim(),
      email: accountName.trim(),
      roles: ['ADMIN'],
    })
  }

  return new Hono<Env>()
    .get('/new-account/check-email', (c) => {
      const email = c.req.query('email') ?? ''
      return c.json({ valid: isEmail(email), present: !!sessions.findAccount(email) })
    })
    .post('/new-account', async (c) => {
      const user = createAccount(await c.req.json<AccountRequest>())
      if (info.passwordReminderMethod === 'EmailAndURL') mailLink(user, originOf(c.req.url))
      else await giveNewPassword(user, 'mail')
      return c.json({ accountName: user.account.email })
    })
    .post('/new-account/oauth', async (c) => {
      const request = await c.req.json<{ serviceId?: string; managingEntityName?: string }>()
      const identity = identities.take(request.serviceId)
      if (!identity) throw new Refusal(400, 'TOKEN_EXPIRED')
      // Name and address come from the identity; the request adds only the name of the managing
      // entity. No link or password is sent on this way.
      const user = createAccount({
        ...identity,
        accountName: identity.email,
        managingEntityName: request.managingEntityName,
      })
      return c.json({ accountName: user.account.email })
    })
    .get('/reset-password/sms', async (c) => {
      const { accountName = '', cellPhone, captcha, checkCaptcha } = c.req.query()
      requireCaptcha(checkCaptcha, captcha)
      const user = sessions.findAccount(accountName)
      const phone = digits(cellPhone)
      // One refusal covers an unknown account, a short number and a wrong one. Without the length
      // check, a missing number would equal that of a user who has no phone, as both become empty.
      if (!user || phone.length < 10 || phone !== digits(user.account.phone)) {
        throw new Refusal(400, 'CELL_PHONE_NUMBER_NOT_FOUND')
      }
      if ((lastSms.get(user._id) ?? 0) + smsPause > Date.now()) throw new Refusal(429, 'SMS_TIME_LATENCY')
      // Noted before the await, so a second request that arrives while the password is being set
      // already meets the pause.
      lastSms.set(user._id, Date.now())
      await giveNewPassword(user, 'sms')
      return c.json({ Def: 'PASSWORD_SENT_BY_SMS' })
    })
    .get('/password-reminder', (c) => {
      const { email, emailRepeat, captcha, checkCaptcha } = c.req.query()
      if (!email || !emailRepeat) throw new Refusal(400, 'EMAIL_OR_EMAILREPEAT_IS_NULL')
      if (email !== emailRepeat) throw new Refusal(400, 'EMAIL_AND_EMAILREPEAT_ARE_NOT_EQUAL')
      requireCaptcha(checkCaptcha, captcha)
      const user = sessions.findAccount(email)
      // Always mails a link, whatever passwordReminderMethod says, and leaves the old password as
      // it is.
      if (user) mailLink(user, originOf(c.req.url))
      // The same answer either way, so that nobody learns who has an account.
      return c.json({ Def: 'EMAIL_SEND_SUCCESS' })
    })
    .get('/new-password/:token', (c) => c.json({ valid: !!findLink(c.req.param('token')) }))
    .post('/new-password/:token', async (c) => {
      const token = c.req.param('token')
      const link = findLink(token)
      if (!link) throw new Refusal(410, 'TOKEN_EXPIRED')
      const { password = '' } = await c.req.json<{ password?: string }>()
      const answer = await passwords.change(store.get<User>('user', link.userId)!, password)
      // The link goes only once a password was accepted, so after a refused one the user can try
      // again with the same link until it expires.
      if (answer.successful) links.delete(token)
      return c.json(answer)
    })
}

const originOf = (url: string) => new URL(url).origin
