import { rmSync } from 'node:fs'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import { Hono, type MiddlewareHandler } from 'hono'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { secureHeaders } from 'hono/secure-headers'
import { accountRoutes } from './session/accounts.ts'
import { areas, loadAreas } from './areas.ts'
import { Captchas } from './session/captcha.ts'
import type { Env, Services, ServerInfo } from './context.ts'
import { Control, controlRoutes } from './testing/control.ts'
import { OauthIdentities, oauthRoutes } from './session/oauth.ts'
import { Nulls } from './records/nulls.ts'
import { Outbox, type SentMessage } from './messages/outbox.ts'
import { pageRoutes } from './pages.ts'
import { Passwords } from './session/passwords.ts'
import { Push } from './messages/push.ts'
import { recordRoutes } from './records/recordRoutes.ts'
import { answerFailure, notFound } from './refusal.ts'
import { seed } from './seed/index.ts'
import { openWithSamples } from './seed/snapshot.ts'
import { sessionRoutes, Sessions } from './session/session.ts'
import { Store } from './records/store.ts'
import { transportKeys } from './session/transport.ts'

export interface ServerOptions {
  /** 0 for any that is free. */
  port: number
  host?: string
  dataFolder: string
  /** The built client, when this server is to hand it out too. */
  distFolder?: string
  /** Runs before the service worker's own script. */
  workerPrelude?: string
  /** Begins with fresh sample data. */
  reset?: boolean
  /** People of the largest sample company, for trying long lists. */
  employees?: number
  /** Opens `/control`, with which tests disturb the server. */
  control?: boolean
  /** Leaves out what only costs time on one machine: compressed records, and pages kept apart from their openers. */
  plain?: boolean
  /** Passwords travel sealed with the server's public key. */
  transport?: boolean
  /** Keeps what would be mailed or sent by SMS off the console. */
  quiet?: boolean
  info?: Partial<ServerInfo>
}

const defaultInfo: Omit<ServerInfo, 'transport'> = {
  applicationName: 'Tasmolinde',
  serverState: 'demo',
  releaseVersion: '24.2.0',
  buildNumber: 'demo-1',
  authenticationType: 'DB',
  passwordReminderMethod: 'EmailAndURL',
  supportPhone: '+90 212 555 01 00',
  supportEmail: 'destek@tasmolinde.example',
  defaultCountryId: '792',
  oauthProviders: ['GOOGLE', 'MICROSOFT'],
  allowManagingEntityGeneration: true,
}

export type RunningServer = Awaited<ReturnType<typeof startServer>>

export async function startServer(options: ServerOptions) {
  await loadAreas()
  const { employees } = options
  if (options.reset) rmSync(Store.fileIn(options.dataFolder), { force: true })
  const { store, keep } = employees
    ? { store: new Store(options.dataFolder), keep: undefined }
    : openWithSamples(options.dataFolder)
  const transport = { enabled: !!options.transport, publicKeyPem: transportKeys(store).publicKey }
  const services: Services = {
    info: { ...defaultInfo, transport, ...options.info },
    store,
    passwords: new Passwords(store),
    captchas: new Captchas(),
    outbox: new Outbox(options.quiet),
    push: new Push(),
    control: options.control ? new Control() : undefined,
  }
  await seed(services, { employees })
  await keep?.()
  if (options.control) store.checkpoint()

  const startInfo = structuredClone(services.info)
  const sessions = new Sessions(services)
  /** Ends what a test has set up; with `data` also its sessions and whatever it has saved. */
  async function reset(data = false): Promise<void> {
    services.control?.clear()
    services.outbox.messages.length = 0
    sessions.reset()
    Object.assign(services.info, structuredClone(startInfo))
    if (data) {
      services.push.disconnect()
      store.restore()
    }
    await store.saved()
  }

  const app = createApp(services, sessions, reset, options)
  const host = options.host ?? '127.0.0.1'
  const server = await new Promise<Server>((resolve, reject) => {
    const address = { fetch: app.fetch, port: options.port, hostname: host }
    const server = serve(address, () => resolve(server)) as Server
    server.once('error', reject)
  })
  services.push.listen(server, (cookies) => sessions.findByCookies(cookies)?.user)
  const { port } = server.address() as AddressInfo

  return {
    url: `http://${host}:${port}`,
    store,
    control: services.control && Object.assign(services.control, { reset }),
    outbox: services.outbox.messages as readonly SentMessage[],
    push: services.push,
    broadcast: services.push.broadcast.bind(services.push),
    async close(): Promise<void> {
      services.push.close()
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      await store.close()
    },
  }
}

/** The pages of the phone app come from the device itself. */
const phoneApp = /^(capacitor|https?):\/\/(localhost|127\.0\.0\.1)(:\d+)?$/
const allowOrigin = cors({
  origin: (origin) => origin,
  credentials: true,
  exposeHeaders: ['Content-Disposition'],
  maxAge: 600,
})
const allowPhoneApp: MiddlewareHandler = (c, next) => {
  const origin = c.req.header('Origin') ?? ''
  return phoneApp.test(origin) && origin !== new URL(c.req.url).origin ? allowOrigin(c, next) : next()
}

function createApp(
  services: Services,
  sessions: Sessions,
  reset: (data?: boolean) => Promise<void>,
  { distFolder, workerPrelude, plain }: ServerOptions,
): Hono<Env> {
  const identities = new OauthIdentities()
  const nulls = new Nulls(services.store)
  const app = new Hono<Env>()
  app.onError(answerFailure)
  app.notFound((c) => answerFailure(notFound(), c))
  app.use(
    secureHeaders({
      contentSecurityPolicy: { frameAncestors: ["'self'"] },
      referrerPolicy: 'same-origin',
      strictTransportSecurity: false,
      // The server picker of another origin asks whether the login page is there.
      crossOriginResourcePolicy: false,
      // With it, the browser starts a second process for each tab that began blank.
      crossOriginOpenerPolicy: !plain,
    }),
  )
  for (const address of ['/rest/*', '/httpatmosphere']) app.use(address, allowPhoneApp)
  // As the web server in front of the real service does.
  if (!plain) app.use('/rest/*', compress({ encoding: 'gzip', contentTypeFilter: /^application\/json/ }))
  app.use('/rest/*', nulls.middleware)
  if (services.control) {
    app.use('/rest/*', services.control.middleware)
    app.route('/control', controlRoutes(services.control, services, reset))
  }
  app.use('/rest/*', async (c, next) => {
    await next()
    await services.store.saved()
    if (!c.res.headers.has('Cache-Control')) c.header('Cache-Control', 'no-store')
  })
  app.route('/', services.push.routes(sessions.required))
  app.route('/rest', sessionRoutes(services, sessions))
  app.route('/rest', oauthRoutes(services, sessions, identities))
  app.route('/rest', accountRoutes(services, sessions, identities))
  const tokened = new Hono<Env>()
  for (const { tokenRoutes } of areas.all) tokenRoutes?.(tokened, services)
  tokened.all('*', () => {
    throw notFound()
  })
  app.use('/rest/tulan/tokened-content/*', sessions.anonymous)
  app.route('/rest/tulan/tokened-content/:tokenId', tokened)
  for (const address of ['/rest/tulan/*', '/rest/account', '/rest/admin/*'])
    app.use(address, sessions.required)
  const signedIn = new Hono<Env>()
  for (const { routes } of areas.all) routes?.(signedIn, services)
  for (const { fallbackRoutes } of areas.all) fallbackRoutes?.(signedIn, services)
  app.route('/rest', signedIn)
  app.route('/rest', recordRoutes(nulls))
  if (distFolder) app.route('/', pageRoutes(distFolder, workerPrelude))
  return app
}
