import { setTimeout as pause } from 'node:timers/promises'
import type { Browser, BrowserContext, Page } from '@playwright/test'
import type { Store } from '../../demo-server/records/store.ts'
import { sampleEmail, samplePassword, sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId } from '../../demo-server/seed/companies.ts'
import { keyOf } from '../../demo-server/session/session.ts'
import type * as SoakClient from '../../tests/samples/soakClient.ts'

type Client = typeof SoakClient

/** Calls a function of the soak client in a tab. */
export function inTab<Name extends keyof Client>(tab: Page, name: Name, ...values: Parameters<Client[Name]>) {
  return tab.evaluate<unknown>(
    `soakClient().then((client) => client.${name}(...${JSON.stringify(values)}))`,
  ) as Promise<Awaited<ReturnType<Client[Name]>>>
}

const nearMissForm = `#/company/${companyId('shipyard')}/near-miss-new`
const descriptionIn = (tab: Page) => tab.getByRole('textbox', { name: 'Description *' })

export async function until(what: string, isReached: () => Promise<unknown>, seconds = 60): Promise<void> {
  const end = Date.now() + seconds * 1000
  while (!(await isReached())) {
    if (Date.now() > end) throw new Error(`Gave up waiting until ${what}`)
    await pause(100)
  }
}

/** A page that is closed within half a second of Save may lose a photo. A busy machine needs some more. */
export async function letKeep(tab: Page): Promise<void> {
  await pause(1500)
  await tab.evaluate('new Promise((resolve) => requestIdleCallback(resolve))')
}

/** A browser at phone width. */
export function openContext(browser: Browser, baseURL: string): Promise<BrowserContext> {
  const viewport = { width: 360, height: 740 }
  return browser.newContext({ baseURL, viewport, locale: 'en-GB', serviceWorkers: 'allow' })
}

export async function endSession(context: BrowserContext, store: Store): Promise<void> {
  for (const { value } of await context.cookies()) store.remove('#sessions', keyOf(value))
}

/** With two tabs of the client. */
export async function openPhone(browser: Browser, baseURL: string) {
  const context = await openContext(browser, baseURL)
  const tabs = [await context.newPage(), await context.newPage()] as const
  const tools = await context.newCDPSession(tabs[0])
  await tools.send('ServiceWorker.enable')

  /** A page that leaves for the login just then may keep the browser from ever answering. */
  const open = (tab: Page, address: string) =>
    tab.goto(address, { timeout: 15_000 }).then(Boolean, () => false)

  const phone = {
    tabs,
    account: '',

    /** A start that meets a busy server says so, and the user tries again. */
    async load(tab: Page): Promise<void> {
      const isIn = async () => (await inTab(tab, 'userId').catch(() => '')) === sampleUserId(phone.account)
      await until('the page has started', async () => {
        await open(tab, `/main?${Date.now()}#/help`)
        return until('', isIn, 10).then(
          () => true,
          () => false,
        )
      })
    },

    async signIn(account: string): Promise<void> {
      const [tab, other] = tabs
      const isOpen = async () => tab.url().includes('/login')
      // Where one tab has left for it, the other one is about to.
      if (phone.isAtLogin()) await until('', isOpen, 5).catch(() => {})
      await until('the login page is open', async () => (await isOpen()) || open(tab, '/login'))
      await tab.locator('input[autocomplete=username]').fill(sampleEmail(account))
      await tab.locator('input[type=password]').fill(samplePassword)
      await tab.keyboard.press('Enter')
      await tab.waitForURL('**/main**')
      phone.account = account
      await phone.load(tab)
      await phone.load(other)
    },

    /** A near miss that the server has taken has led to its own page. */
    async openNearMissForm(tab: Page): Promise<void> {
      if (!tab.url().endsWith(nearMissForm)) await tab.goto(`/main${nearMissForm}`)
      await descriptionIn(tab).waitFor()
    },

    async enterNearMiss(tab: Page, description: string, photo: { name: string; buffer: Buffer }) {
      await phone.openNearMissForm(tab)
      await descriptionIn(tab).fill(description)
      await tab
        .locator('input[type=file]')
        .last()
        .setInputFiles({ ...photo, mimeType: 'image/png' })
      await tab.getByRole('button', { name: 'Save', exact: true }).click()
    },

    isDoneWith: async (tab: Page) =>
      !tab.url().endsWith(nearMissForm) || !(await descriptionIn(tab).inputValue()),

    /** Undefined when the tab is at the login, or on its way there. */
    ask: async <Name extends keyof Client>(tab: Page, name: Name, ...values: Parameters<Client[Name]>) =>
      inTab(tab, name, ...values).catch((failure: unknown) => {
        if (tab.isClosed() || !browser.isConnected()) throw failure
        return undefined
      }),

    isAtLogin: () => tabs.some((tab) => tab.url().includes('/login')),
    hasWorker: () => tabs[0].evaluate('!!navigator.serviceWorker.controller'),
    stopWorker: () => tools.send('ServiceWorker.stopAllWorkers'),
    letKeep,
    endSession: (store: Store) => endSession(context, store),
    close: () => context.close(),
  }
  return phone
}
