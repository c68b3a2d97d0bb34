/*
 * Checks two pages of a plant's user against the demo server: the pandemic dashboard with its
 * journal, and the cards that give employee groups a criticality. The tests act through links,
 * buttons and fields, then compare the page and, for what was saved, the server's store.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('the pandemic dashboard shows who is affected, and where', async ({ page, server }) => {
  await signIn(page, 'plant')
  await page.goto('/main#/managing-entity//pandemy-dashboard/journal')
  await expect(page.getByTestId('normalWorkingEmployees')).toContainText(/\d+/)
  const zones = page.getByRole('listitem').filter({ hasText: /\d affected$/ })
  await expect(zones.first()).toBeVisible()

  await page.getByRole('button', { name: 'New journal entry' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'What happened' }).fill('Visitors are asked to stay away')
  await dialog.getByRole('radio', { name: 'Measure' }).check()
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('row').filter({ hasText: 'Visitors are asked' })).toContainText('Measure')
  // No company was chosen in the dialog, yet the stored entry must refer to the plant.
  const entries = server.store.all('pandemic-journal-entry')
  expect(entries.find(({ name }) => name === 'Visitors are asked to stay away')).toMatchObject({
    companyRefs: [{ name: 'Brackwater Castings Plant 1' }],
  })

  const note = page.getByRole('row').filter({ hasText: 'Masks for four weeks' })
  await note.getByRole('button', { name: 'Delete' }).click()
  // A locator is resolved anew at each use, so `dialog` now finds the confirmation, not the closed
  // entry form.
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(note).toHaveCount(0)

  await page.getByRole('link', { name: 'Zones', exact: true }).last().click()
  await expect(page.getByRole('row').filter({ hasText: 'Moulding Hall' })).toBeVisible()
  // The breadcrumb must still name the dashboard from which the zones were opened.
  await expect(page.getByRole('navigation', { name: 'You are here' })).toContainText('Pandemic dashboard')
})

test('employee groups are given their criticality', async ({ page, server }) => {
  await signIn(page, 'plant')
  await page.goto('/main#/managing-entity//employee-criticality-specs')
  // The cards have buttons with the same labels, so a button is sought within its card.
  const card = (name: string) => page.getByRole('region', { name, exact: true })
  const button = (name: string, label: string) => card(name).getByRole('button', { name: label, exact: true })
  await button('Critical', 'Show the employees').click()
  await expect(card('Critical').getByRole('row')).toHaveCount(6)

  await button('Important', 'Define').click()
  await expect(button('Important', 'Save')).toBeDisabled()
  await card('Important').getByRole('combobox', { name: 'Chosen employee groups' }).press('ArrowDown')
  await page.getByRole('option', { name: 'Furnace crew' }).click()
  await page.keyboard.press('Escape')
  // Applies to one POST only. Whatever becomes of its answer, the store must hold one IMPORTANT
  // spec afterwards, not two.
  server.control.addRule({
    path: 'tulan/employee-criticality-spec',
    method: 'POST',
    vanish: true,
    done: true,
    times: 1,
  })
  await button('Important', 'Save').click()
  await button('Important', 'Show the employees').click()
  await expect(card('Important').getByRole('row')).toHaveCount(6)
  // The group has moved, not been copied: its six rows are gone from Critical.
  await expect(card('Critical').getByRole('row')).toHaveCount(0)
  const specs = server.store
    .all('employee-criticality-spec')
    .filter(({ employeeCriticalityType }) => employeeCriticalityType === 'IMPORTANT')
  expect(specs).toHaveLength(1)
  expect(specs[0]).not.toHaveProperty('beingEdited')

  await button('Important', 'Delete').click()
  await expect(button('Important', 'Define')).toBeVisible()
})
