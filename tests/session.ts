import type { Page } from '@playwright/test'
import { passwordForm } from '../demo-server/session/passwords.ts'
import { sampleEmail, samplePassword } from '../demo-server/seed/accounts.ts'

/** Signs a sample account in without the login page. */
export async function signIn(page: Page, account: string, password = samplePassword): Promise<void> {
  const answer = await page.request.post('/rest/login', {
    form: { AccountName: sampleEmail(account), Password: passwordForm(password) },
  })
  if (!answer.ok()) throw new Error(`"${account}" can't sign in: ${await answer.text()}`)
}
