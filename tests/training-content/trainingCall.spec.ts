/*
 * Takes one training's invitation dialog from its first refusal to the sent message. The test
 * first arranges the server's store so that a single employee without a phone number remains, then
 * gives that person an address in the dialog, sends, and checks page, outbox and store. The store
 * has to be prepared before the page is opened.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('employees are invited to an online training once all of them can be reached', async ({
  page,
  server,
}) => {
  const [someone, ...others] = server.store.all('employee').filter(({ cellPhone }) => !cellPhone)
  // Everybody but the first gets a number, so one person is left without, and the counts in the
  // alert and after sending are both 1.
  server.store.putAll(
    'employee',
    others.map((employee) => ({ ...employee, cellPhone: '5550000000' })),
  )

  await signIn(page, 'admin')
  await page.goto('/main#/custom-training-spec/TDK')
  await page.getByRole('button', { name: 'Invite to online training' }).click()
  const dialog = page.getByRole('dialog', { name: 'Invite to online training' })
  const approve = dialog.getByRole('button', { name: 'Approve' })
  await expect(dialog.getByRole('alert')).toContainText('e-mail address: 1.')
  await expect(approve).toBeHidden()

  const row = dialog.getByRole('row', { name: String(someone!.name) })
  const save = dialog.getByRole('button', { name: 'Save and check again' })
  await row.getByRole('textbox', { name: /E-mail/ }).fill('nobody')
  await save.click()
  await expect(row.getByText(/e-mail/i)).toBeVisible()
  await row.getByRole('textbox', { name: /E-mail/ }).fill('biri@kurum.example')
  await save.click()
  await approve.click()
  await expect(page.getByText(/^The training invitation has been sent/)).toContainText('by e-mail: 1')
  expect(server.outbox.at(-1)?.text).toContain('Temel İSG eğitimi')
  expect(server.store.get('employee', someone!._id)).toMatchObject({ email: 'biri@kurum.example' })
})
