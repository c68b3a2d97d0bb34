import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { type BrowserContext, chromium } from '@playwright/test'
import { passwordForm } from '../demo-server/session/passwords.ts'
import { sampleEmail, samplePassword } from '../demo-server/seed/accounts.ts'
import { startServer } from '../demo-server/server.ts'
import { buildInto, mustRun } from './setup.mjs'

/** Signs a sample account in without the login page. */
export const signInTo =
  ({ url }: { url: string }) =>
  async (context: BrowserContext, account: string): Promise<void> => {
    const form = { AccountName: sampleEmail(account), Password: passwordForm(samplePassword) }
    const answer = await context.request.post(`${url}/rest/login`, { form })
    if (!answer.ok()) throw new Error(`"${account}" can't sign in: ${await answer.text()}`)
  }

/**
 * Serves the client on a free port with fresh sample data, and starts a browser. The client is built into the run's
 * folder first, unless `DIST_FOLDER` names a build.
 */
export async function openSession(folder: string, { employees }: { employees?: number } = {}) {
  const distFolder = process.env.DIST_FOLDER ?? join(folder, 'dist')
  if (!existsSync(distFolder)) mustRun('npx', buildInto(distFolder))
  const server = await startServer({
    port: 0,
    dataFolder: join(folder, `data${employees ?? ''}`),
    employees,
    distFolder,
    control: true,
    quiet: true,
  })
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM || undefined })
  return {
    server,
    browser,
    signIn: signInTo(server),
    async close(): Promise<void> {
      await browser.close()
      await server.close()
    },
  }
}

export type Session = Awaited<ReturnType<typeof openSession>>
