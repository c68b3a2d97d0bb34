/*
 * Plays a provider's sign-in in three requests: the first checks the provider and stores a pending
 * sign-in under a random id, the second shows it as a page, and the posted form consumes it. A
 * login ends in a session and a registration in a redirect to the login page, with a refusal
 * reported in the query. Pending sign-ins live in a map that belongs to one call of the route
 * builder. A registration creates no user here: the identity waits in memory under an id that
 * travels in the redirect.
 */
import { randomBytes } from 'node:crypto'
import { Hono } from 'hono'
import { html } from 'hono/html'
import type { Env, Services, User } from '../context.ts'
import { notFound, Refusal } from '../refusal.ts'
import type { Sessions } from './session.ts'

/**
 * Settled by the first request and relied on by the later ones; `redirectAfterLogin` has already
 * passed through `ownPath` and can go into a redirect as it stands.
 */
interface SignIn {
  provider: string
  register: boolean
  redirectAfterLogin: string
  email: string
}

export interface OauthIdentity {
  email: string
  givenName: string
  surname: string
}

const newToken = () => randomBytes(16).toString('hex')

/** People whom a provider has vouched for, until their registration is finished. */
export class OauthIdentities {
  private readonly waiting = new Map<string, OauthIdentity>()

  keep(identity: OauthIdentity): string {
    const serviceId = newToken()
    this.waiting.set(serviceId, identity)
    return serviceId
  }

  /**
   * Reads and deletes in one step, so an id yields its identity once and undefined afterwards.
   */
  take(serviceId = ''): OauthIdentity | undefined {
    const identity = this.waiting.get(serviceId)
    this.waiting.delete(serviceId)
    return identity
  }
}

/** Only a page of this server is a place to return to. */
const ownPath = (address = '') => {
  const base = 'http://own.invalid'
  const url = URL.canParse(address, base) ? new URL(address, base) : undefined
  // A path that begins with "//", as "/.//host" does once it is read, names another host.
  return url?.origin === base && !url.pathname.startsWith('//')
    ? url.pathname + url.search + url.hash
    : '/main'
}

/** Signing in through a provider, whose part a small page of this server plays. */
export function oauthRoutes(services: Services, sessions: Sessions, identities: OauthIdentities): Hono<Env> {
  const signIns = new Map<string, SignIn>()

  // Spends the id before the form is even read, so a second post of the same page is answered as
  // not found.
  const takeSignIn = (id: string) => {
    const signIn = signIns.get(id)
    if (!signIn) throw notFound()
    signIns.delete(id)
    return signIn
  }

  function finishRegistration(provider: string, identity: OauthIdentity): string {
    // Checked before `keep`, so an address that already has an account leaves no identity waiting.
    if (sessions.findAccount(identity.email)) {
      return `/login?oauthRegisterUnsuccessful=${provider}&reason=WRONG_USERNAME_OR_PASSWORD`
    }
    const query = new URLSearchParams({
      createManagingEntity: 'true',
      serviceId: identities.keep(identity),
      oauthProvider: provider,
      userInfo: Buffer.from(JSON.stringify(identity)).toString('base64'),
    })
    return `/login?${query}`
  }

  return new Hono<Env>()
    .get('/oauth-redirect', (c) => {
      const { oauthProvider = '', redirectAfterLogin, email = '', register } = c.req.query()
      // Later redirects and the page title use this name, so only configured providers get past
      // here.
      if (!services.info.oauthProviders.includes(oauthProvider)) throw new Refusal(400, 'MALFORMED_REQUEST')
      const id = newToken()
      signIns.set(id, {
        provider: oauthProvider,
        register: register === 'true',
        redirectAfterLogin: ownPath(redirectAfterLogin),
        email,
      })
      return c.text(`${new URL(c.req.url).origin}/rest/oauth-provider/${id}`)
    })
    .get('/oauth-provider/:id', (c) => {
      // Looks without taking, so the page can be reloaded until its form is posted.
      const signIn = signIns.get(c.req.param('id'))
      if (!signIn) throw notFound()
      const users = services.store.all<User>('user').filter((user) => services.passwords.get(user._id))
      return c.html(signIn.register ? registrationPage(signIn) : accountPage(signIn, users))
    })
    .post('/oauth-provider/:id', async (c) => {
      const { provider, register, redirectAfterLogin } = takeSignIn(c.req.param('id'))
      const form = (await c.req.parseBody()) as Record<string, string>
      if (register) {
        const { email = '', givenName = '', surname = '' } = form
        return form.refuse
          ? c.redirect(`/login?oauthRegisterUnsuccessful=${provider}&reason=REFUSED`, 303)
          : c.redirect(finishRegistration(provider, { email, givenName, surname }), 303)
      }
      // The Refuse button sends no `account`, so refusing a login takes the same way out as an
      // unknown or inactive account.
      const user = form.account ? sessions.findAccount(form.account) : undefined
      if (!user?.account.active) return c.redirect(`/login?oauthLoginUnsuccessful=${provider}`, 303)
      sessions.start(c, user)
      return c.redirect(redirectAfterLogin, 303)
    })
}

/**
 * The form has no action and therefore posts to the address it was loaded from, which carries the
 * id.
 */
const page = (provider: string, content: unknown) =>
  html`<!doctype html>
    <html lang="en">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <title>${provider}</title>
      <style>
        body {
          font: 16px system-ui;
          max-width: 26rem;
          margin: 3rem auto;
          padding: 0 1rem;
        }
        form {
          display: grid;
          gap: 0.5rem;
        }
        button,
        input {
          font: inherit;
          padding: 0.6rem;
          text-align: left;
        }
      </style>
      <h1>${provider}</h1>
      <p>This page plays the sign-in provider of the demo server.</p>
      <form method="post">${content}<button name="refuse" value="true" formnovalidate>Refuse</button></form>
    </html>`

const accountPage = ({ provider, email }: SignIn, users: User[]) =>
  page(
    provider,
    users.map(
      ({ name, account }) =>
        html`<button name="account" value="${account.email}" ${account.email === email ? 'autofocus' : ''}>
          ${name}<br /><small>${account.email}</small>
        </button>`,
    ),
  )

const registrationPage = ({ provider, email }: SignIn) =>
  page(
    provider,
    html`<input name="givenName" placeholder="Given name" required />
      <input name="surname" placeholder="Surname" required />
      <input name="email" type="email" placeholder="E-mail" value="${email}" required />
      <button>Continue</button>`,
  )
