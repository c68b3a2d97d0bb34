/*
 * Takes a workplace policy from an empty form to a stored record, past refused input and a server
 * error, and then changes the subject of an existing policy. The outcome is checked on the page
 * and in the store.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test('a policy needs a name and a group, and takes documents once it is stored', async ({
  page,
  server,
  pageErrors,
}) => {
  // Announces the 500 that is provoked further down, before anything can cause it.
  pageErrors.expect(/500/)
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  const documents = page.getByRole('region', { name: /^Documents/ })
  const name = page.getByRole('textbox', { name: 'Policy name' })
  const groups = page.getByRole('combobox', { name: 'Chosen employee groups' })
  await signIn(page, 'admin')
  await page.goto('/main#/list/workplace-policies')
  await expect(page.getByRole('link', { name: 'Yüksekte çalışma prosedürü' })).toBeVisible()
  await button('New policy').click()
  await expect(button('Save')).toBeDisabled()
  // Three letters are enough to enable Save but are refused when it is pressed. With a longer name
  // the focus moves on to the next thing lacking, the groups.
  await name.fill('Gec')
  await button('Save').click()
  await expect(name).toHaveAttribute('aria-invalid', 'true')
  await name.fill('Gece çalışması politikası')
  await button('Save').click()
  await expect(groups).toBeFocused()
  await expect(documents).toBeHidden()

  const categories = page.getByText('Sustainability category')
  await expect(categories).toHaveCount(0)
  await page.getByRole('radio', { name: 'Sustainability' }).check()
  await expect(categories.first()).toBeVisible()
  await groups.fill('Kadın')
  await page.getByRole('option', { name: 'Kadın çalışanlar' }).click()
  // The server makes a group of an occupation: a press waits for it.
  const making = { path: '*/create-or-return-from-template/*', delay: 1000, times: 1 }
  // Two rules for the same path, each used once and each a second late. The loop relies on the
  // failing one being used first.
  server.control.addRule({ ...making, status: 500 }, making)
  for (const isRefused of [true, false]) {
    await groups.fill('Elektrikçi')
    await page.getByRole('option', { name: 'Elektrikçi' }).click()
    // Pressed while the group is still being made, so the save has to wait for it. After the
    // refusal the occupation is chosen again.
    await button('Save').click()
    if (isRefused) await expect(page.getByText('The ready-made group could not be set up.')).toBeVisible()
  }
  await expect(page.getByRole('heading', { name: 'The policy has been created' })).toBeVisible()
  await expect(documents).toBeVisible()
  await expect(page.getByRole('region', { name: /^Tags?/ })).toBeVisible()
  // The group chosen before the failure must have survived it, and the occupation must be there
  // once, not twice.
  expect(
    server.store.all('workplace-policy').find((one) => one.name?.toString().startsWith('Gece')),
  ).toMatchObject({
    _class: 'com.halvestor.tulan.model.policy.hr.EmployeeGroupHRPolicy',
    domainContext: 'SUSTAINABILITY',
    requirementStrategy: { dynamicGroupRefs: [{ name: 'Kadın çalışanlar' }, { name: 'Elektrikçi' }] },
  })

  // What was chosen for the other subject goes with it.
  const stored = server.store
    .all('workplace-policy')
    .find(({ relatedStandardRefs }) => [relatedStandardRefs ?? []].flat().length > 0)!
  await page.goto(`/main#/workplace-policy/${stored._id}`)
  await button('Edit').click()
  await page.getByRole('radio', { name: 'Occupational health and safety' }).check()
  await button('Save').click()
  await expect(button('Edit')).toBeVisible()
  await expect(page.getByText('Occupational health and safety')).toBeVisible()
  const { domainContext, relatedStandardRefs } = server.store.get('workplace-policy', stored._id)!
  // This subject is stored as no domainContext at all, and the standards that belonged to the
  // other one end as an empty list.
  expect([domainContext, relatedStandardRefs]).toEqual([undefined, []])
})
