import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, BrowserContext, Page } from '@playwright/test'
import type { RunningServer } from '../../demo-server/server.ts'
import { type Mishap, openLine, type Passing } from '../../demo-server/testing/line.ts'
import { signIn } from '../../tests/session.ts'
import { endSession, openContext } from './phone.ts'

const isPhoto = ({ method, path }: Passing) => method === 'POST' && path.endsWith('/resource/binary-resource')
const isChange = ({ method, path }: Passing) => method === 'PUT' && path.endsWith('/near-miss')

/** A browser without a window has no background sync: this wakes the worker as soon as a page asks for it. */
async function offerBackgroundSync(context: BrowserContext, origin: string): Promise<void> {
  const tools = await context.newCDPSession(await context.newPage())
  let registrationId = ''
  tools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
    registrationId = registrations[0]?.registrationId ?? registrationId
  })
  await tools.send('ServiceWorker.enable')
  const wake = (tag: string) =>
    tools.send('ServiceWorker.dispatchSyncEvent', { origin, registrationId, tag, lastChance: false })
  await context.exposeFunction('wakeWorker', (tag: string) => void wake(tag).catch(() => {}))
  await context.addInitScript(`Object.defineProperty(ServiceWorkerRegistration.prototype, 'sync', {
    get: () => ({ register: async (tag) => wakeWorker(tag) }),
  })`)
}

/** A phone on a line where photos take long. Its pages are closed, and nobody hurries what they leave. */
export async function openLonelyPhone(browser: Browser, server: RunningServer, photoTime: () => number) {
  const line = await openLine(server.url)
  const context = await openContext(browser, line.url)
  context.setDefaultTimeout(180_000)
  await offerBackgroundSync(context, line.url)
  let answeredAt = 0
  let breakOff = () => {}

  const phone = {
    /** That of the line; at 0 photos stay on their way. */
    speed: 1,
    /** Decides on a request before it travels. */
    meet: (_request: Passing): Mishap | undefined | Promise<Mishap | undefined> => undefined,
    onAnswer: line.onAnswer,

    async open(address = '#/help'): Promise<Page> {
      const page = await context.newPage()
      await page.goto(`/main${address}`)
      return page
    },

    async installWorker(): Promise<void> {
      const page = await phone.open()
      await page.waitForFunction(() => navigator.serviceWorker.controller?.state === 'activated')
      await page.close()
    },

    /** From the next change on the line carries nothing. What hangs by then breaks when this answer is called. */
    hang(): () => void {
      const isBroken = new Promise<Mishap>((resolve) => (breakOff = () => resolve('lost')))
      let isDead = false
      phone.meet = (request) => {
        isDead ||= isChange(request)
        return isDead && request.path.startsWith('/rest/') ? isBroken : undefined
      }
      return breakOff
    },

    /** Changes that a page sends stay on their way until it is closed. Settles with the first. */
    stallChange: () =>
      new Promise<void>((resolve) => {
        phone.meet = (request) => {
          if (!isChange(request) || request.headers['x-offline-sync-replay']) return undefined
          resolve()
          return new Promise(() => {})
        }
      }),

    signIn: () => signIn({ request: context.request }, 'admin'),
    endSession: () => endSession(context, server.store),

    /** A page that is closed sooner can't know of an answer that is on its way to it. */
    async answersAreRead(): Promise<void> {
      while (Date.now() - answeredAt < 500) await pause(100)
    },

    async close(): Promise<void> {
      phone.speed = Infinity
      breakOff()
      // The browser may be gone.
      await context.close().catch(() => {})
      await line.close()
    },
  }

  async function travel(): Promise<void> {
    for (let left = photoTime(); left > 0; left -= 50 * phone.speed) await pause(50)
  }
  line.disturb = async (request) => {
    const mishap = await phone.meet(request)
    if (!mishap && isPhoto(request)) await travel()
    return mishap
  }
  line.onAnswer = (request, answer) => {
    if (request.method !== 'GET') answeredAt = Date.now()
    phone.onAnswer(request, answer)
  }
  return phone
}

export type LonelyPhone = Awaited<ReturnType<typeof openLonelyPhone>>
