/*
 * Walks one suggestion from waiting for approval to open, as the safety specialist. The same form
 * serves for approving and for editing, so the test first gives up an approval and sees that the
 * demand for scores is gone. It then scores the three parts, saves with a note, and compares the
 * page with the stored record.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a specialist scores an employee’s suggestion, which opens it', async ({ page, server: { store } }) => {
  const name = 'Taşlama tezgâhlarının yanına göz duşu konulsun.'
  // Looks the record up anew on each call, so that a check after saving doesn't see an older copy.
  const stored = () => store.all('suggestion').find((one) => one.name === name)!
  await signIn(page, 'safety')
  await page.goto('/main#/list/suggestions')
  await page.getByRole('main').getByRole('link', { name }).click()

  // Without a score it can't be opened; giving up the form forgets that it was to be.
  await button(page, 'Approve').click()
  await expect(page.getByText('Score the suggestion first')).toBeVisible()
  await button(page, 'Cancel').click()
  await button(page, 'Edit').click()
  await expect(page.getByText('Give all three scores')).toBeHidden()
  await button(page, 'Cancel').click()

  await button(page, 'Approve').click()
  // The dash in each pattern ends the number, and the sum expected below is 6 + 4 + 8 = 18.
  for (const [part, score] of Object.entries({
    'How well it is worked out': /^6 - /,
    Creativity: /^4 - /,
    'Effect on health': /^8 - /,
  }))
    await page.getByRole('radiogroup', { name: part }).getByRole('radio', { name: score }).check()
  await expect(page.getByText('18 of 30')).toBeVisible()
  // Choosing scores must change nothing in the store until the form is saved.
  expect(stored().state).toBe('AwaitingApproval')
  await button(page, 'Save').click()
  const note = page.getByRole('dialog')
  await note.getByRole('textbox').fill('Scored with the foreman.')
  await note.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(page.getByText('Thank you. The suggestion has been saved.')).toBeVisible()
  await expect(button(page, 'Complete')).toBeVisible()
  expect(stored()).toMatchObject({ state: 'Open', suggestionEvaluation: { suggestionScore: 18 } })
})
