/*
 * Draws, saves, prints and relates floor plans in a real browser, and compares the result with the
 * blueprint records of the demo server. Places on the canvas are given as fractions of its size
 * and turned into mouse positions by sheetOf, so the tests don't depend on the pixel size of the
 * sheet. Failures are arranged through server.control.addRule or page.route before the action they
 * should hit, and then the same action is repeated to see that nothing is lost or doubled. Stored
 * drawings are JSON text, which is parsed where single parts matter and compared as a string where
 * nothing may have changed.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import { sampleUserId } from '../../demo-server/seed/accounts.ts'
import { companyId, sampleCompanies } from '../../demo-server/seed/companies.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import type { BlueprintDrawing } from '../../src/features/emergency/drawing/format.ts'
import { swipe } from '../finger.ts'
import { expect, test, type TestServer } from '../fixtures.ts'
import { signIn } from '../session.ts'

const metal = companyId(sampleCompanies[0]!.key)
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const saved = (page: Page) => page.getByText('The floor plan has been saved.')

/** Places on the sheet, as parts of its width and height. */
async function sheetOf(page: Page) {
  // The canvas is measured once, so the returned functions hold only while it keeps its place and
  // size. The first test relies on this across a reload.
  const { x, y, width, height } = (await page.locator('canvas.upper-canvas').boundingBox())!
  // With a canvas at x = 100 that is 800 wide, 0.25 across becomes 100 + 0.25 * 800 = 300.
  const place = (across: number, down: number) => [x + across * width, y + down * height] as const
  return {
    click: (across: number, down: number) => page.mouse.click(...place(across, down)),
    doubleClick: (across: number, down: number) => page.mouse.dblclick(...place(across, down)),
    async drag(from: readonly [number, number], to: readonly [number, number]) {
      await page.mouse.move(...place(...from))
      await page.mouse.down()
      // Several steps give the page a series of move events, as a hand would, instead of one jump.
      await page.mouse.move(...place(...to), { steps: 4 })
      await page.mouse.up()
    },
    // The mouse goes down on the tile's button and up on the sheet, so this tries the way of
    // dragging a symbol in, while the door is placed by two clicks.
    async dropHere(tile: string, across: number, down: number) {
      await button(page, tile).hover()
      await page.mouse.down()
      await page.mouse.move(...place(across, down), { steps: 4 })
      await page.mouse.up()
    },
  }
}

test('an office floor is drawn, saved, changed after a reload, downloaded and printed', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/list/blueprints`)
  await button(page, 'New floor plan').click()
  await expect(button(page, 'Save')).toBeEnabled()
  const sheet = await sheetOf(page)

  await button(page, 'Choose a line style').click()
  await page.getByText('Outer wall').click()
  const corners = [
    [0.1, 0.2],
    [0.6, 0.2],
    [0.6, 0.8],
    [0.1, 0.8],
  ] as const
  // The first corner is clicked again to close the outline. That must join the existing point and
  // not add a fifth: four points and four lines are expected below.
  for (const [across, down] of [...corners, corners[0]]) await sheet.click(across, down)

  await button(page, /^Building/).click()
  await button(page, 'Door').click()
  await sheet.click(0.3, 0.6)
  await button(page, /^Fire equipment/).click()
  await sheet.dropHere('Fire extinguisher', 0.4, 0.4)
  await button(page, 'Text').click()
  await sheet.click(0.2, 0.3)
  await expect(button(page, 'Delete')).toBeEnabled()
  // The point lies slightly to the right of and below where the text was placed, so that the
  // double click lands on the text and opens it for typing.
  await sheet.doubleClick(0.215, 0.315)
  await page.keyboard.type('Kitchen')

  await button(page, /^Uploaded pictures/).click()
  await button(page, 'Upload pictures').click()
  const upload = page.getByRole('dialog')
  // The wait is set up before the click that opens the chooser, and awaited only after it.
  const chooser = page.waitForEvent('filechooser')
  await upload.getByRole('button', { name: 'Choose files' }).click()
  await (await chooser).setFiles({ name: 'Otopark.png', mimeType: 'image/png', buffer: samplePhoto(2) })
  await upload.getByRole('button', { name: 'Upload', exact: true }).click()
  await button(page, 'Otopark.png').click()
  await sheet.click(0.75, 0.7)

  await button(page, 'Add legend').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Take rows from the drawing' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Place on the drawing' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await sheet.click(0.8, 0.3)

  // Its answer is lost, and what was drawn since is stored in the same floor plan.
  const path = 'tulan/blueprint'
  const plans = () => server.store.all('blueprint').length
  const before = plans()
  server.control.addRule(
    { path, method: 'POST', done: true, status: 504, times: 1 },
    { path: `${path}/query`, status: 504, times: 1 },
  )
  await button(page, 'Save').click()
  await expect(page.getByText('this may have been done')).toBeVisible()
  // The picture is moved between the failed save and the next one, so the second request carries a
  // different drawing from the first.
  await sheet.drag([0.75, 0.7], [0.75, 0.75])
  await button(page, 'Save').click()
  await expect(saved(page)).toBeVisible()
  // Two saves were sent but only one record may be added. A page that simply repeated the creation
  // would leave before + 2.
  expect(plans()).toBe(before + 1)
  await expect(page).toHaveURL(/#\/blueprint\/\w{24}$/)
  // The id is the last 24 characters of the address, whose form the line above has just checked.
  const id = page.url().slice(-24)
  const stored = () => JSON.parse(String(server.store.get('blueprint', id)!.json)) as BlueprintDrawing
  const first = stored()
  expect(first.connectionSystem.connectionPoints).toHaveLength(4)
  expect(first.connectionSystem.lines).toHaveLength(4)
  // An object is named by its source, else by its text, else by its type, and the names are sorted
  // so that the order of drawing doesn't matter. The walls are missing here because they are kept
  // in connectionSystem.
  expect(first.objects.map(({ sourceName, text, type }) => sourceName ?? text ?? type).toSorted()).toEqual([
    'Door',
    'Fire extinguisher',
    'Group',
    'Kitchen',
    'Otopark.png',
  ])
  const picture = first.objects.find(({ sourceName }) => sourceName === 'Otopark.png')!
  // A path without a host keeps the picture loadable when the same drawing is opened under another
  // address.
  expect(picture.src, 'found under any host').toMatch(/^\/rest\//)

  await page.reload()
  await expect(button(page, 'Save')).toBeEnabled()
  // The second corner, index 1, is dragged from (0.6, 0.2) to (0.65, 0.1). It is the only point
  // that is moved after the reload.
  await sheet.drag(corners[1], [0.65, 0.1])
  await button(page, 'Cancel').click()
  // Cancelling the question keeps the page open with the unsaved corner, which the following save
  // needs.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  // What was stored without an answer is nobody else's.
  server.control.addRule({ path: 'tulan/blueprint', method: 'PUT', done: true, vanish: true, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByText('it is not certain that this was done')).toBeVisible()
  // The corner moves once more after the unanswered save, so the last save has something newer to
  // store than the server already holds.
  await sheet.drag([0.65, 0.1], [0.7, 0.15])
  await button(page, 'Save').click()
  await expect(saved(page)).toBeVisible()
  const moved = stored()
  // Moving a corner may change the point alone; the lines must come back exactly as they were.
  expect(moved.connectionSystem.lines).toEqual(first.connectionSystem.lines)
  const places = ({ connectionSystem }: BlueprintDrawing) =>
    connectionSystem.connectionPoints.map(({ left, top }) => [Math.round(left / 35), Math.round(top / 25)])
  // The sheet measures 3508 by 2480 units, so 35 and 25 are about a hundredth of its width and
  // height, and rounding absorbs small mouse inaccuracies. The corner at (0.7, 0.15) gives 2455.6
  // / 35 = 70.2 and 372 / 25 = 14.9, hence [70, 15]. The other points must equal their first
  // places.
  expect(places(moved)).toEqual(places(first).map((place, index) => (index === 1 ? [70, 15] : place)))

  const download = page.waitForEvent('download')
  await button(page, 'Download JPEG').click()
  expect((await download).suggestedFilename()).toBe('drawing.jpg')

  // The browser of the tests has no dialog for printing: what it would print is asked for here.
  await page.evaluate(() => (window.print = () => document.body.setAttribute('data-prints', '')))
  await button(page, 'Print').click()
  await expect(page.locator('body[data-prints]')).toHaveCount(1)
  // Latin-1 turns each byte into one character, so the binary PDF can be searched with regular
  // expressions.
  const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1')
  // The word boundary keeps the '/Type /Pages' node of the page tree from being counted as a page.
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(1)
  // About 842 by 595 points is A4 in landscape.
  expect(pdf).toMatch(/\/MediaBox \[0 0 84\d(\.\d+)? 59\d/)
  // The replaced print function fires no event of its own, so the end of printing is announced by
  // hand.
  await page.evaluate(() => window.dispatchEvent(new Event('afterprint')))
  await page.getByRole('link', { name: 'Floor plans', exact: true }).click()
  await expect(page.getByRole('link', { name: /floor plan$/ })).toBeVisible()

  const pictures = server.store
    .all<{ _id: string; resourceCategoryRef?: { _id: string } }>('resource/managed-resource')
    .filter(({ resourceCategoryRef }) => resourceCategoryRef?._id === 'RC13')
  // Searching the serialised records finds the floor plan's id in whichever field it is kept.
  expect(JSON.stringify(pictures)).toContain(id)
})

test('nothing is saved over a drawing that was not read, and only a deleted floor plan is left', async ({
  page,
  server,
}) => {
  const plans = server.store.all('blueprint')
  const withPicture = plans.find(({ json }) => String(json).includes('/binary-resource/'))!
  const [picture] = /binary-resource\/\w{24}/.exec(String(withPicture.json))!
  // The promise hands its resolve function to sendPicture, so the test decides when the held
  // picture request may go on. Until then the page has to stay in its loading state.
  let sendPicture = () => {}
  const isWanted = new Promise<void>((resolve) => (sendPicture = resolve))
  await page.route(`**/${picture}`, async (route) => {
    await isWanted
    await route.continue()
  })
  await signIn(page, 'admin')
  // Returning at the commit, without waiting for the load event, lets the next checks see the page
  // while the picture is still missing.
  await page.goto(`/main#/blueprint/${withPicture._id}`, { waitUntil: 'commit' })
  await expect(page.getByRole('status').filter({ hasText: 'Loading' })).toBeVisible()
  await expect(page.locator('[inert] canvas.upper-canvas'), 'nobody draws on it yet').toBeVisible()
  sendPicture()
  await expect(button(page, 'Save')).toBeEnabled()
  await expect(page.locator('[inert] canvas.upper-canvas')).toHaveCount(0)

  const [broken] = plans.filter(({ json }) => json === '[]')
  // The text breaks off inside an array, so it cannot be parsed. An empty drawing, '[]', is what
  // the record held before.
  server.store.put('blueprint', { ...broken!, json: '{"objects": [' })
  await page.goto(`/main#/blueprint/${broken!._id}`)
  await expect(page.getByRole('alert').filter({ hasText: 'could not be read' })).toBeVisible()
  await expect(button(page, 'Save')).toBeDisabled()

  // A locator is looked up anew at each use, so this one serves both confirmation dialogs.
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Delete' })
  server.control.addRule({ path: `tulan/blueprint/${broken!._id}`, method: 'DELETE', status: 500, times: 1 })
  await page.getByTestId('delete-button').click()
  await confirm.click()
  await expect(page.getByTestId('delete-button')).toBeEnabled()
  // After the failed deletion the page must stay where it is and let the user try again; only the
  // second, successful one may lead to the list.
  await expect(page).toHaveURL(new RegExp(broken!._id))
  await page.getByTestId('delete-button').click()
  await confirm.click()
  await expect(page).toHaveURL(/list\/blueprints/)
  expect(server.store.get('blueprint', broken!._id)).toBeUndefined()
})

/**
 * The length of the JSON text serves as the measure of size. toSorted works on a copy, and at
 * least one blueprint must exist.
 */
const largest = ({ store }: TestServer) =>
  store.all('blueprint').toSorted((a, b) => String(b.json).length - String(a.json).length)[0]!

test('on a phone a swipe over a floor plan moves the view alone', async ({ openAs, server }) => {
  const { _id, json } = largest(server)
  const page = await openAs('admin', `/main#/blueprint/${_id}`, {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  })
  await expect(button(page, 'Save')).toBeEnabled()
  const { x, y, width, height } = (await page.locator('canvas.upper-canvas').boundingBox())!
  for (const { left, top } of (JSON.parse(String(json)) as BlueprintDrawing).objects.slice(0, 6)) {
    // The object's place in sheet units is scaled to the screen: left 1754 of 3508 falls on half
    // the canvas width. Each swipe so starts on an object, where a mouse drag could move it.
    const [across, down] = [x + (Number(left) / 3508) * width, y + (Number(top) / 2480) * height]
    await swipe(page, [across, down], [across + 20, down + 30])
  }
  await button(page, 'Save').tap()
  await expect(saved(page)).toBeVisible()
  // The saved text must be identical character by character, so neither the swipes nor reading and
  // writing the drawing again may alter it.
  expect(server.store.get('blueprint', _id)!.json).toBe(json)
})

test('emergency plans get no picture of a floor plan without its symbols', async ({ page, server }) => {
  const { _id } = largest(server)
  // The requests are counted afresh at each call, which lets expect.poll below wait for a picture
  // still to come.
  const pictures = () =>
    server.control.requests.filter(({ path }) => path.endsWith('binary-resource/base-64')).length
  const symbols = '**/asset/images/blueprint/ISO7010/**'
  await page.route(symbols, (route) => route.abort())
  await signIn(page, 'admin')
  await page.goto(`/main#/blueprint/${_id}`)
  await expect(button(page, 'Save')).toBeEnabled()
  // The symbols are blocked, but the drawing is changed and saved all the same; only the making of
  // its picture should be held back.
  await button(page, 'Rectangle').click()
  await (await sheetOf(page)).drag([0.1, 0.05], [0.2, 0.1])
  await button(page, 'Save').click()
  await expect(page.getByText('Some symbols could not be loaded')).toBeVisible()
  // This is checked after the warning has appeared, because a count of zero right after the click
  // would prove nothing.
  expect(pictures()).toBe(0)

  // The block is lifted before the reload, so that the new page can fetch the symbols.
  await page.unroute(symbols)
  await page.reload()
  await button(page, 'Save').click()
  await expect.poll(pictures).toBe(1)
})

test('an emergency plan is given floor plans and loses them again', async ({ page, server }) => {
  const drawn = server.store.all('blueprint').find(({ json }) => String(json).includes('connectionSystem'))!
  // The new plan takes over owner and company from the floor plan, so both belong to the same
  // company.
  const { ownerId, companyRef, createdByRef } = drawn
  const plan = server.store.put('emergencyPlan', {
    _id: 'e'.repeat(24),
    _class: 'com.halvestor.tulan.model.emergencyplan.EmergencyPlan',
    name: 'Acil durum planı',
    ...{ ownerId, companyRef, createdByRef, companyRefs: [companyRef] },
  })
  // The relations are read from the store at each call, never from the copy in drawn, which is
  // outdated after the first change.
  const plansOf = () => server.store.get('blueprint', drawn._id)!.stemmingEntityRefs
  const other = { type: 'EMERGENCY_PLAN', _id: 'f'.repeat(24), name: 'Another plan' }
  await signIn(page, 'admin')
  await page.goto(`/main#/emergencyPlan/${plan._id}`)
  await button(page, 'Relate floor plans').click()
  const dialog = page.getByRole('dialog')
  const row = dialog.getByRole('row').filter({ hasText: String(drawn.name) })
  await expect(row).toBeVisible()
  // Somebody else changes it while the list is open.
  server.store.put('blueprint', { ...drawn, name: 'Kat 1', stemmingEntityRefs: [other] })

  server.control.addRule({ path: 'tulan/blueprint', method: 'PUT', status: 500, times: 1 })
  await row.getByRole('button', { name: 'Choose' }).click()
  await expect(page.getByRole('alert').first()).toBeVisible()
  // The refused request must leave the other person's relation as it was.
  expect(plansOf()).toEqual([other])
  await row.getByRole('button', { name: 'Choose' }).click()
  await expect(row.getByRole('button', { name: 'Remove' })).toBeVisible()
  // The plan is added behind the existing relation. Had the page sent back its older copy of the
  // record, the other plan and the name 'Kat 1' would have been lost.
  expect(plansOf()).toMatchObject([other, { _id: plan._id }])
  expect(server.store.get('blueprint', drawn._id)).toMatchObject({ name: 'Kat 1', json: drawn.json })

  await dialog.getByRole('button', { name: 'Close' }).last().click()
  const section = page.getByRole('region', { name: /^Floor plans/ })
  await section.getByRole('button', { name: 'Remove' }).click()
  await expect(section.getByText('No floor plan belongs to this emergency plan yet.')).toBeVisible()
  // Removing takes away this plan's relation only.
  expect(plansOf()).toEqual([other])
})

test('whoever may only read is offered no change of a floor plan', async ({ page, server }) => {
  const drawn = server.store
    .all('blueprint')
    .find(({ stemmingEntityRefs: plans }) => (plans as Reference[])?.length)!
  const [plan] = drawn.stemmingEntityRefs as [Reference]
  const user = server.store.get('user', sampleUserId('safety'))!
  // The role is replaced in the account and in managingRoles alike, before signing in, so that the
  // session starts with the reduced rights.
  const account = { ...(user.account as object), roleRefs: [{ _id: 'LIMITED_USER' }] }
  server.store.put('user', { ...user, managingRoles: ['LIMITED_USER'], account })
  await signIn(page, 'safety')
  await page.goto(`/main#/emergencyPlan/${plan._id}`)
  const row = page.getByRole('region', { name: /^Floor plans/ }).getByRole('row')
  await row.getByRole('link', { name: String(drawn.name) }).click()
  // The enabled Print button shows that the page is ready. Without this wait, the check for a
  // hidden Save would also pass on a page that is still empty.
  await expect(button(page, 'Print')).toBeEnabled()
  await expect(button(page, 'Save')).toBeHidden()
  await page.goBack()
  // The link has to be there first for the same reason: a row not yet drawn has no Remove button
  // either.
  await expect(row.getByRole('link', { name: String(drawn.name) })).toBeVisible()
  await expect(row.getByRole('button', { name: 'Remove' })).toBeHidden()
})
