/*
 * Tests how a change or deletion that a user may not make directly is requested, decided and then
 * carried out. The first three tests share a path: `openAs` opens a zone as the asking account,
 * `ask` sends the request, and `openAs` comes back as admin to decide it. Outcomes are read from
 * the request's row on the page and from the store. The remaining tests write requests into the
 * store themselves or undo an import.
 */
import type { Page } from '@playwright/test'
import { commandPackage } from '../../demo-server/areas/tasks/rollbacks.ts'
import { sampleUserId, userRef } from '../../demo-server/seed/accounts.ts'
import { companyRef, sampleCompanies, zoneRef } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const company = sampleCompanies[0]!
/**
 * Flattens the company's zones into one list and takes the ids of the first two. The cast only
 * informs the compiler: with fewer than two zones an id would be undefined.
 */
const [first, second] = Object.values(company.zones)
  .flat()
  .map((name) => zoneRef(company, name)._id) as [string, string]

/**
 * Must equal the reason of a seeded request to the letter, as that request is looked up with
 * `===`.
 */
const changeReason = 'Etiketi periyodik kontrollere de açmak istiyorum.'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The page and its dialog often share a label, such as "Approve", so the confirming button is
 * searched for inside the dialog.
 */
const dialogButton = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true })
/**
 * Finds a request by any text it contains. The text has to be unique among those listed, or
 * actions on the row fail for matching several.
 */
const row = (page: Page, text: string) => page.locator('.command-request').filter({ hasText: text })

async function openAs(page: Page, account: string, address: string): Promise<void> {
  // An address that differs only after the # doesn't reload the page, and the app would keep the
  // former account's state. Leaving for a blank page forces a fresh load.
  await page.goto('about:blank')
  await signIn(page, account)
  await page.goto(`/main#/${address}`)
}

/**
 * Sends a request from the open record and returns once it is listed as waiting, with no buttons
 * for the one who asked. The names in `toggled` are clicked, which flips each box rather than
 * setting it: with "Delete" and "Change" the request ends up asking for Delete alone.
 */
async function ask(page: Page, kind: 'delete' | 'ask', reason: string, toggled: string[] = []) {
  await page.locator(`[data-test-id=${kind}-button]`).click()
  for (const name of toggled) await page.getByRole('checkbox', { name }).click()
  await page.getByRole('textbox', { name: 'Reason' }).fill(reason)
  await page.getByRole('combobox', { name: 'Approver' }).press('ArrowDown')
  await page.getByRole('option', { name: 'Selin Karaçınar' }).click()
  await dialogButton(page, 'Send request').click()
  await dialogButton(page, 'OK').click()
  await expect(row(page, reason)).toContainText('Waiting for approval')
  await expect(row(page, reason).getByRole('button')).toHaveCount(0)
}

test('one deletion is approved with a reason, another is refused', async ({ page, server }) => {
  await openAs(page, 'safety', `zone/${first}`)
  // Goes past the page with the same session, to show that the server itself holds the deletion
  // back and not just the interface.
  const direct = await page.request.delete(`/rest/tulan/zone/${first}`)
  expect(await direct.json()).toMatchObject({ removed: false, resolution: 'ApprovalNeeded' })
  // The reason contains markup on purpose. The last check of this test expects the tags to be
  // shown as plain text.
  await ask(page, 'delete', '<b>Hat</b> söküldü')
  await openAs(page, 'safety', `zone/${second}`)
  await ask(page, 'delete', 'İki kez girilmiş')

  await openAs(page, 'admin', `zone/${first}`)
  await button(page, 'Approve').click()
  await expect(dialogButton(page, 'Approve')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Reason for the decision' }).fill('  Yerinde görüldü ')
  // Two requests have just been sent, so the last but one is the one for the first zone.
  const { _id } = server.store.all('command-request').at(-2)!
  // Fails the approval once. Until it succeeds the zone must still exist, and the dialog stays
  // open for the second press.
  server.control.addRule({ path: `tulan/command-request/${_id}/approve`, status: 500, times: 1 })
  await dialogButton(page, 'Approve').click()
  await expect(page.getByText('could not complete the request')).toBeVisible()
  expect(server.store.get('zone', first)).toBeDefined()
  await dialogButton(page, 'Approve').click()
  await expect(page).toHaveURL(/list\/zones/)
  expect(server.store.get('zone', first)).toBeUndefined()
  // The reason was typed with spaces around it and must be stored without them.
  expect(server.store.get('command-request', _id)!.decisionDescription).toBe('Yerinde görüldü')

  await page.goto('/main#/user-command-request-list')
  // A colleague has been faster.
  const decided = server.store.all('command-request').find((one) => one.requestReason === changeReason)!
  await row(page, changeReason).waitFor()
  // The row must be on screen before the store is changed behind it, so that the page still offers
  // "Approve" for a request already rejected. The earlier decision has to win.
  server.store.put('command-request', { ...decided, approvalState: 'REJECTED' })
  await row(page, changeReason).getByRole('button', { name: 'Approve' }).click()
  await dialogButton(page, 'Continue').click()
  await expect(row(page, changeReason)).toContainText('Rejected')

  await expect(row(page, 'İki kez girilmiş')).toContainText(company.name)
  // The rule interferes once with the refusal. The row must still end as rejected and lose its
  // buttons, and the zone must stay.
  server.control.addRule({ path: 'tulan/command-request/*/reject', vanish: true, done: true, times: 1 })
  await row(page, 'İki kez girilmiş').getByRole('button', { name: 'Refuse' }).click()
  await expect(row(page, 'İki kez girilmiş')).toContainText('Rejected')
  await expect(row(page, 'İki kez girilmiş').getByRole('button')).toHaveCount(0)
  expect(server.store.get('zone', second)).toBeDefined()

  await openAs(page, 'safety', 'user-command-request-list')
  await expect(page.getByRole('region', { name: 'My requests' })).toContainText(
    /Hat<\/b> söküldü.*Approved.*Yerinde görüldü/,
  )
})

test('a change is possible only after its approval, which here needs a photo', async ({ page, server }) => {
  await openAs(page, 'safety', `zone/${first}`)
  // The zone is sent back unchanged, so the 403 is about the missing right and not about the data.
  const direct = await page.request.put('/rest/tulan/zone', { data: server.store.get('zone', first) })
  expect(direct.status()).toBe(403)
  await ask(page, 'ask', 'Adı yanlış')
  // Adds the demand for a photo to the request just sent, which is the last one in the store. It
  // is done before the approver opens the page.
  const request = server.store.put('command-request', {
    ...server.store.all('command-request').at(-1)!,
    completionSatisfactionRequirementStrategy: {
      _class: `${commandPackage}satisfaction.PhotoRequiredSatisfactionStrategy`,
    },
  })

  await openAs(page, 'admin', `command-request/${request._id}`)
  await button(page, 'Approve').click()
  // This attempt is turned down for want of a photo and the dialog closes. The next press on
  // "Approve" leads to the file field.
  await dialogButton(page, 'Approve').click()
  await expect(page.getByText('a photo is required')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Approve').click()
  // The upload fails once, which leaves the dialog holding a photo that has not been sent.
  server.control.addRule({ path: 'tulan/resource/binary-resource', status: 500, times: 1 })
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'levha.png', mimeType: 'image/png', buffer: samplePhoto(1) })
  // "Approve" sends it again, and waits for it.
  await expect(page.getByRole('dialog').getByText('Not uploaded')).toBeVisible()
  await dialogButton(page, 'Approve').click()
  await expect(row(page, 'Adı yanlış')).toContainText('Approved')
  const { photoRef } = server.store.get<{ _id: string; photoRef: { _id: string } }>(
    'command-request',
    request._id,
  )!
  // The uploaded photo has to be filed under this very request, as its single owner.
  expect(server.store.get('resource/managed-resource', photoRef._id)).toMatchObject({
    ownerEntityRefs: [{ _id: request._id }],
    resourceCategoryRef: { _id: 'RC10' },
  })

  // The same account that was refused above can now edit the zone.
  await openAs(page, 'safety', `zone/${first}`)
  await button(page, 'Edit').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Yeni hat')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Yeni hat' })).toBeVisible()
})

test('an approved right to delete becomes a delegation, and the record can be deleted', async ({
  page,
  server,
}) => {
  await openAs(page, 'safety', `zone/${first}`)
  await ask(page, 'ask', 'Hat kalkacak', ['Delete', 'Change'])

  await openAs(page, 'admin', `zone/${first}`)
  await expect(row(page, 'Hat kalkacak')).toContainText('Rights asked for: Delete')
  await button(page, 'Approve').click()
  await dialogButton(page, 'Continue').click()
  await expect(row(page, 'Hat kalkacak')).toContainText('Approved')
  await page.goto('/main#/list/auth-delegations')
  // The approval has turned into a delegation that covers a single record, and the deletion below
  // relies on it.
  await expect(page.getByRole('row', { name: /Single record.*Emre Taşdelen/ })).toBeVisible()

  await openAs(page, 'safety', `zone/${first}`)
  await button(page, 'Delete').click()
  await dialogButton(page, 'OK').click()
  await expect(page).toHaveURL(/list\/zones/)
  expect(server.store.get('zone', first)).toBeUndefined()
})

test('a request about a user is decided on their page, which then shows the change', async ({
  page,
  server,
}) => {
  // Turns the first seeded request into a pending one about an archived user. Spreading keeps its
  // `_id`, and the requirement is set to undefined so that the approval asks for nothing more.
  server.store.put('command-request', {
    ...server.store.all('command-request')[0]!,
    _class: `${commandPackage}approval.UnarchiveUserOnEmployeeRevivalApprovalCommandRequest`,
    approvalState: 'PENDING',
    contextEntityRef: userRef('former'),
    completionSatisfactionRequirementStrategy: undefined,
  })
  await openAs(page, 'admin', `user/${sampleUserId('former')}`)
  await button(page, 'Approve').click()
  await dialogButton(page, 'Continue').click()
  await expect(button(page, 'Edit')).toBeVisible()
  await expect(page.locator('.command-request')).toContainText('Approved')
})

test('an import is undone by its author, and is not among the own requests', async ({ page, server }) => {
  await signIn(page, 'admin')
  const before = server.store.all('machinery').length
  const newEntities = ['Torna', 'Freze'].map((name) => ({ name, companyRef: companyRef(company) }))
  // Posted with the page's session, which makes the admin the author of the import and so the one
  // who can undo it.
  await page.request.post('/rest/tulan/machinery/import/bulk', { data: { newEntities } })
  expect(server.store.all('machinery')).toHaveLength(before + 2)

  await page.goto('/main#/user-command-request-list')
  await expect(page.getByRole('region', { name: 'My requests' })).toContainText('There are no requests')
  await page.goto('/main#/managing-entity//bulk-import-rollback')
  await row(page, 'Import of work equipment').getByRole('button', { name: 'Undo' }).click()
  await dialogButton(page, 'Undo').click()
  await expect(page.getByText('You have no imports that can be undone.')).toBeVisible()
  // The two imported machines are gone again, so the count is back where it started.
  expect(server.store.all('machinery')).toHaveLength(before)
})

test('a second press on "Refuse" refuses no other request', async ({ page, server: { store } }) => {
  const sample = store.all('command-request').find(({ requestReason }) => requestReason === changeReason)!
  // The places 0 and 1 give ids of 24 zeros and 24 ones. Subtracting the place makes "Birinci" one
  // millisecond newer, so it is listed above "İkinci".
  for (const [place, requestReason] of ['Birinci', 'İkinci'].entries())
    store.put('command-request', {
      ...sample,
      _id: String(place).repeat(24),
      requestReason,
      creationDate: Date.now() - place,
    })
  await page.setViewportSize({ width: 390, height: 740 })
  await openAs(page, 'admin', 'user-command-request-list')
  const refuse = (reason: string) => row(page, reason).getByRole('button', { name: 'Refuse' })
  // Here the names stand for button positions and hide the zone ids declared above. Both are
  // measured before the refusal, as the layout may change after it.
  const [first, second] = [await refuse('Birinci').boundingBox(), await refuse('İkinci').boundingBox()]
  await refuse('Birinci').click()
  await expect(row(page, 'Birinci')).toContainText('Rejected')
  // Clicks where the first "Refuse" button was. If the list closed up after the refusal, the
  // second request's button could lie there and be pressed by mistake.
  await page.mouse.click(first!.x + 20, first!.y + 10)
  // A precision of 0 allows less than half a pixel of movement.
  expect((await refuse('İkinci').boundingBox())!.y).toBeCloseTo(second!.y, 0)
  // Only after a reload may the decided request give up its place. "İkinci" is then first and can
  // still be refused.
  await page.reload()
  await expect(page.locator('.command-request').first()).toContainText('İkinci')
  await expect(refuse('İkinci')).toBeVisible()
})
