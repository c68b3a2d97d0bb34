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

/** Ends transitions and animations at once: they cost a fifth of a flow's time, and tests would meet their middle. */
export async function holdStill(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const still = new CSSStyleSheet()
    still.replaceSync('*, ::before, ::after { transition: none !important; animation: none !important }')
    document.adoptedStyleSheets = [...document.adoptedStyleSheets, still]
  })
}

/** Keeps away the dialog that would cover the dashboard after two seconds. */
export async function declinePermissionPrompt(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    // Blank pages and sandboxed frames have no storage, and neither has a new window at its start.
    if (origin !== 'null')
      (localStorage as Storage | null)?.setItem('do-not-ask-for-notification-permission', 'true')
  })
}
