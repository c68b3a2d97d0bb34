import type { BrowserContext, Page } from '@playwright/test'
import { passwordForm } from '../demo-server/session/passwords.ts'
import { sampleEmail, samplePassword } from '../demo-server/seed/accounts.ts'

/** Signs a sample account in without the login page. */
export async function signIn(
  page: Pick<Page, 'request'>,
  account: string,
  password = samplePassword,
): Promise<void> {
  const answer = await page.request.post('/rest/login', {
    form: { AccountName: sampleEmail(account), Password: passwordForm(password) },
  })
  if (!answer.ok()) throw new Error(`"${account}" can't sign in: ${await answer.text()}`)
}

/**
 * Shows the page to another account. It is left before: a request that it still has on its way would be refused with
 * the old session, and send the page to the login in the middle of the reload.
 */
export async function reopenAs(page: Page, account: string, address = page.url()): Promise<void> {
  await page.goto('about:blank')
  await signIn(page, account)
  await page.goto(address)
}

/** Keeps away the dialog that would cover the dashboard after two seconds. */
export async function declinePermissionPrompt(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    try {
      localStorage.setItem('do-not-ask-for-notification-permission', 'true')
    } catch {
      // Blank pages, frames of others and a new window at its start have no storage.
    }
  })
}
