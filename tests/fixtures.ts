import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import {
  test as base,
  type BrowserContext,
  type BrowserContextOptions,
  expect,
  type Page,
} from '@playwright/test'
import { startServer, type RunningServer } from '../demo-server/server.ts'
import { clockScript, holdStill } from './clock.ts'
import { PageErrors } from './pageErrors.ts'
import { declinePermissionPrompt, signIn } from './session.ts'

export { expect }

type Control = NonNullable<RunningServer['control']>
export type TestServer = RunningServer & { control: Control }

interface Fixtures {
  /** The dashboard opens its dialogs: unread notifications, and the question of the browser's permission. */
  greetings: boolean
  /** Undisturbed and with the sample data alone at the start of each test. */
  server: TestServer
  /** Opens the client in another browser, as somebody else. */
  openAs(account: string, address: string, settings?: BrowserContextOptions): Promise<Page>
  /** A page error or a missing text in any tab fails the test, unless the test expects it. */
  pageErrors: PageErrors
}

export function markAllRead({ store }: TestServer): void {
  const path = 'message/notification'
  store.putAll(
    path,
    store.all(path).map((notification) => ({ ...notification, read: true })),
  )
}

/** Every worker has a server of its own, with the built client and fresh sample data. */
export const test = base.extend<Fixtures, { workerServer: TestServer }>({
  workerServer: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const dataFolder = mkdtempSync(join(tmpdir(), 'tulan-data-'))
      const distFolder = process.env.DIST_FOLDER ?? 'dist'
      const server = await startServer({
        port: 0,
        dataFolder,
        distFolder,
        workerPrelude: clockScript,
        control: true,
        quiet: true,
        plain: true,
      })
      await use(server as TestServer)
      await server.close()
      rmSync(dataFolder, { recursive: true, force: true })
    },
    { scope: 'worker' },
  ],
  greetings: [false, { option: true }],
  context: async ({ context, greetings }, use) => {
    await holdStill(context)
    if (!greetings) await declinePermissionPrompt(context)
    await use(context)
  },
  server: async ({ workerServer, greetings }, use) => {
    await workerServer.control.reset(true)
    if (!greetings) markAllRead(workerServer)
    await use(workerServer)
    expect(workerServer.control.unknownWords, 'words of queries that the records don’t know').toEqual([])
  },
  openAs: async ({ browser, baseURL, pageErrors }, use) => {
    const contexts: BrowserContext[] = []
    await use(async (account, address, settings) => {
      const context = await browser.newContext({ baseURL, ...settings })
      contexts.push(context)
      pageErrors.watch(context)
      await holdStill(context)
      await declinePermissionPrompt(context)
      const page = await context.newPage()
      await signIn(page, account)
      await page.goto(address)
      return page
    })
    for (const context of contexts) await context.close()
  },
  pageErrors: [
    async ({ context }, use) => {
      const errors = new PageErrors(context)
      await use(errors)
      expect(errors.take(), 'page errors and missing texts').toEqual([])
    },
    { auto: true },
  ],
  baseURL: ({ server }, use) => use(server.url),
})
