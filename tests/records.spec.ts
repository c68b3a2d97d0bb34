/*
 * Walks records through their life in the browser: a location is created, edited and deleted, a
 * template in use is revised and taken back, a zone is created and opened by a link. Failures are
 * planted as rules on the server, or on the account answer within the browser, shortly before the
 * step they are to hit. Several tests then compare what the page shows with the requests the
 * server recorded or with the records in its store. They share the locator helpers below, but no
 * records or variables.
 */
import type { Page } from '@playwright/test'
import { userRef } from '../demo-server/seed/accounts.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Unlike the button helper this one matches part of a name, so a label may carry more text, such
 * as a mark for required fields.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name })
const title = (page: Page, name: string) => page.getByRole('heading', { name, level: 1, exact: true })
const dialogButton = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name })

test('a record is made, changed and deleted, and survives what goes wrong on the way', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/location-new`)
  await button(page, 'Save').click()
  await page.getByRole('alert').getByRole('button', { name: 'Address' }).click()
  await expect(field(page, 'Address')).toBeFocused()
  await page.keyboard.type('İpek Yolu No: 12')
  await field(page, 'Location').fill('Merkez Depo')
  // Gives the methods of all requests to the location path, with or without an id of 24 hex
  // digits, in the order of their arrival. Reads are among them, and other paths yield an empty
  // array, which flatMap drops.
  const written = () =>
    server.control.requests.flatMap(({ method, path }) =>
      /^tulan\/location(\/[0-9a-f]{24})?$/.test(path) ? method : [],
    )
  // The first press of Save was stopped by the missing address, before anything went out.
  expect(written()).toEqual([])
  // With times 1 the rule is used up by the first POST, so the same form can be saved by pressing
  // again.
  server.control.addRule({ path: 'tulan/location', method: 'POST', status: 500, times: 1 })
  await button(page, 'Save').click()
  // Save is enabled again only after the failure has been dealt with. Looking at the field earlier
  // would say nothing about what the failure does to it.
  await expect(button(page, 'Save')).toBeEnabled()
  await expect(field(page, 'Location')).toHaveValue('Merkez Depo')
  await button(page, 'Save').click()
  await expect(page.getByText('The location has been created')).toBeVisible()

  await button(page, 'Edit').click()
  await field(page, 'Location').fill('Yanlış Depo')
  await button(page, 'Cancel').click()
  await expect(field(page, 'Location')).toBeHidden()
  await expect(page.getByText('Yanlış Depo')).toBeHidden()

  await button(page, 'Edit').click()
  await field(page, 'Location').fill('Ana Depo')
  server.control.addRule({ path: 'tulan/location', method: 'PUT', status: 500, times: 1 })
  await button(page, 'Save').click()
  await expect(button(page, 'Save')).toBeEnabled()
  // After the refused PUT the heading still has the old name: a change isn't shown as made before
  // the server accepts it.
  await expect(title(page, 'Merkez Depo')).toBeVisible()
  await button(page, 'Save').click()
  await expect(title(page, 'Ana Depo')).toBeVisible()
  expect(server.store.all('location').filter(({ name }) => name === 'Ana Depo')).toHaveLength(1)
  await page.reload()
  await expect(title(page, 'Ana Depo')).toBeVisible()
  // The notice belongs to the moment of creation and must not come back with a reload.
  await expect(page.getByText('The location has been created')).toBeHidden()

  await button(page, 'Delete').click()
  await dialogButton(page, 'Cancel').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  // The server carries out the deletion, but its answer never arrives. The page can't know the
  // outcome, so it has to say that trying again is harmless, and the second try has to end in the
  // list although the record is gone by then.
  server.control.addRule({ path: 'tulan/location/*', method: 'DELETE', vanish: true, done: true, times: 1 })
  await button(page, 'Delete').click()
  await dialogButton(page, 'Delete').click()
  await expect(page.getByText('nothing is done twice')).toBeVisible()
  await button(page, 'Delete').click()
  await dialogButton(page, 'Delete').click()
  await expect(page).toHaveURL(new RegExp(`company/${companyId('textile')}/list/locations`))
  // Two of each: a POST and a PUT refused with 500 and then repeated, and a DELETE whose answer
  // was lost and then repeated. A write that the page repeated by itself would lengthen the list.
  const writes = written().filter((method) => method !== 'GET')
  expect(writes).toEqual(['POST', 'POST', 'PUT', 'PUT', 'DELETE', 'DELETE'])
})

test('whoever may not delete a record asks somebody who may', async ({ page, server }) => {
  const [location] = server.store.all('location')
  const approversWithOr = [userRef('admin'), userRef('doctor'), userRef('safety')]
  // The answer has status 200 although nothing was removed, so the page must read the body to
  // learn that an approval is needed.
  server.control.addRule({
    path: `tulan/location/${location!._id}`,
    method: 'DELETE',
    status: 200,
    body: { removed: false, resolution: 'ApprovalNeeded', approversWithOr },
  })
  await signIn(page, 'admin')
  await page.goto(`/main#/location/${location!._id}`)
  await button(page, 'Delete').click()
  await dialogButton(page, 'Delete').click()
  await field(page, 'Reason').fill('İki kez girilmiş')
  // A reason alone isn't enough, an approver has to be chosen too.
  await expect(dialogButton(page, 'Send request')).toBeDisabled()
  await page.getByRole('combobox', { name: 'Approver' }).press('ArrowDown')
  // The rule names three approvers, but the signed-in admin is one of them and isn't offered,
  // which leaves two.
  await expect(page.getByRole('option')).toHaveCount(2)
  await page.getByRole('option', { name: approversWithOr[1]!.name }).click()
  await dialogButton(page, 'Send request').click()
  await expect(page.getByText('Your request has been sent')).toBeVisible()
  const sent = server.control.requests.find(({ path }) => path === 'tulan/command-request')
  expect(sent?.body).toMatchObject({
    requestReason: 'İki kez girilmiş',
    contextEntityRef: { _id: location!._id },
    approvalStrategy: { approverRefs: [approversWithOr[1]] },
  })
  // The record still exists until somebody approves, so the page stays on it.
  await expect(page).toHaveURL(new RegExp(location!._id))
})

test('a record in use is revised, says what changed, and can go back', async ({ page, server }) => {
  const [checklist] = server.store.all('checklist-spec')
  const { name = '' } = checklist as { name?: string }
  await signIn(page, 'admin')
  await page.goto(`/main#/checklist-spec/${checklist!._id}`)
  // Edit doesn't open the form at once for a record in use: a dialog first offers to create a
  // revision, and the form belongs to that one.
  await button(page, 'Edit').click()
  await dialogButton(page, 'Create').click()
  await page.getByRole('textbox', { name: /^Name/ }).fill('Yeni kontrol')
  await button(page, 'Save').click()
  // Saving a revision asks what has changed, and the answer is what the history lists below.
  await page.getByRole('dialog').getByRole('textbox').fill('Fren eklendi')
  await dialogButton(page, 'Save').click()
  const history = page.getByRole('region', { name: 'History' })
  await expect(history.getByRole('cell', { name: 'Fren eklendi' })).toBeVisible()
  await page.reload()
  await expect(title(page, 'Yeni kontrol')).toBeVisible()
  // A reload shows the saved revision for reading and doesn't reopen its form.
  await expect(page.getByRole('textbox', { name: /^Name/ })).toBeHidden()

  // The id taken at the start still leads to the earlier revision, which is where the way back is
  // offered.
  await page.goto(`/main#/checklist-spec/${checklist!._id}`)
  await button(page, 'Go back to this revision').click()
  await dialogButton(page, 'Go back to this revision').click()
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(title(page, name)).toBeVisible()
  // Going back removes the newer revision from the store, instead of merely hiding it.
  expect(server.store.all('checklist-spec').some((one) => one.name === 'Yeni kontrol')).toBe(false)
})

test('a create without an answer says where to look, and no way back leads to the empty form', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${companyId('textile')}/list/zones`)
  await page.getByTestId('create-button').click()
  await field(page, 'Name').fill('Kazan Dairesi 2')
  // A 504 leaves open whether the zone was stored, unlike the 500 used above, so the page points
  // to the list where the user can look.
  server.control.addRule({ path: 'tulan/zone', method: 'POST', status: 504, times: 1 })
  await button(page, 'Save').click()
  const notice = page.getByRole('alert').filter({ hasText: 'may have been stored' })
  await expect(notice.getByRole('link')).toHaveAttribute('href', /\/list\/zones/)

  await button(page, 'Save').click()
  // This press of Save has only opened the question, and the request goes out with the
  // confirmation. The delay of 500 ms keeps it under way while the test goes back in the history.
  server.control.addRule({ path: 'tulan/zone', method: 'POST', delay: 500, times: 1 })
  await dialogButton(page, 'Do it again').click()
  await page.goBack()
  await expect(page.getByRole('link', { name: 'Kazan Dairesi 2' })).toBeVisible()
  // The entry that held the empty form must now lead to the stored zone, or going forward would
  // invite a second create.
  await page.goForward()
  await expect(title(page, 'Kazan Dairesi 2')).toBeVisible()
})

test('a link to the form gives it only to a user who may edit the record', async ({ page, server }) => {
  const zone = server.store.all('zone').find(({ archived }) => !archived)!
  const link = `/main#/zone/${zone._id}?beingEdited=true`
  await signIn(page, 'admin')
  await page.goto(link)
  await expect(field(page, 'Name')).toHaveValue(zone.name as string)

  // Passes the real account answer on with a single permission switched off. The replacement works
  // on the raw text and needs this exact spelling without spaces: if it matched nothing, the user
  // would keep the permission and the checks below would fail.
  await page.route('**/rest/account', async (route) => {
    const text = await (await route.fetch()).text()
    await route.fulfill({
      json: JSON.parse(text.replace('"UI_GENERAL_MODIFY":true', '"UI_GENERAL_MODIFY":false')),
    })
  })
  await page.reload()
  // The request to edit is taken out of the address too, so a copied link or another reload
  // doesn't ask for the form again.
  await expect(page).not.toHaveURL(/beingEdited/)
  await expect(title(page, zone.name as string)).toBeVisible()
  await expect(button(page, 'Save')).toBeHidden()
})
