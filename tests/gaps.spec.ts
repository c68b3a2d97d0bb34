/*
 * Checks that rows, options and cards stay where they were seen while others around them go. Most
 * of the tests measure places once, with placesOf, and then press those places instead of looking
 * the elements up again, so a list that closes up too early makes them hit a neighbour. What was
 * hit is read from the server's requests or from the page. The last test measures one card before
 * and after a gap closes.
 */
import type { Locator, Page } from '@playwright/test'
import type { StoredRecord } from '../demo-server/records/store.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })

/** Where each of them is seen now. */
async function placesOf(elements: Locator): Promise<{ x: number; y: number }[]> {
  // Reading all elements doesn't wait for them, so the third one is awaited first.
  await elements.nth(2).waitFor()
  const boxes = await elements.evaluateAll((all) =>
    all.map((one) => one.getBoundingClientRect().toJSON() as DOMRect),
  )
  // The middle of each box, relative to the window as the mouse and touch calls expect: a button
  // at x 100 with a width of 40 gives 120. The places hold only until something scrolls.
  return boxes.map(({ x, y, width, height }) => ({ x: x + width / 2, y: y + height / 2 }))
}

test('whoever works down the tasks completes those that were seen, and a double click only one', async ({
  page,
  server,
}) => {
  // The first row makes the table wider than the window, and it is scrolled to its last columns.
  const { store } = server
  const first = store.all<StoredRecord & { state: string }>('simple-task').find((one) => one.state === 'Open')
  store.put('simple-task', { ...first!, name: 'Vinç halatlarının ve kancalarının gözle kontrolü' })
  await page.setViewportSize({ width: 1000, height: 800 })
  await signIn(page, 'admin')
  await page.goto('/main#/tasks?showAllUsers=true')
  const rows = page.getByRole('main').locator('tbody').getByRole('row')
  // The wheel turns whatever lies under the pointer, so the pointer has to be over the table
  // first.
  await rows.first().hover()
  await page.mouse.wheel(500, 0)
  const places = await placesOf(button(rows, 'Complete'))
  const addresses = await rows
    .getByRole('link')
    .evaluateAll((links) => links.map((link) => link.getAttribute('href') ?? ''))
  // Read in the order of the rows, like the places, so that the same index means the same task in
  // both.
  const tasks = addresses.flatMap((address) => /task\/(\w{24})/.exec(address)?.[1] ?? [])
  const widths = () =>
    rows
      .last()
      .getByRole('cell')
      .evaluateAll((cells) => cells.map((cell) => cell.getBoundingClientRect().width))
  const before = await widths()

  server.control.addRule({ path: '*/complete', delay: 200 })
  // The place of the last one is free for the next page.
  const pressed = [9, 0, 1]
  // The rows must go from 10 to 9, 8 and 7. The second click falls on the place just emptied and
  // must do nothing, and after place 0 is emptied, place 1 must still hold its own row.
  for (const [count, place] of pressed.entries()) {
    const { x, y } = places[place]!
    await page.mouse.click(x, y)
    await expect(rows).toHaveCount(9 - count)
    await page.mouse.click(x, y)
  }
  expect(await widths()).toEqual(before)
  // Others come up once the user rests.
  await expect(rows).toHaveCount(10)
  // Exactly three requests, in the order of the presses; one more from a second click would make
  // the list longer.
  expect(server.control.requests.flatMap(({ path }) => /(\w{24})\/complete$/.exec(path)?.[1] ?? [])).toEqual(
    pressed.map((place) => tasks[place]),
  )
})

test('lines are chosen where they were seen', async ({ page, server }) => {
  await signIn(page, 'admin')
  await page.goto(`/main#/department/${server.store.all('department')[0]!._id}`)
  await button(page, 'Add or remove employees').click()
  const [offered, chosen] = [0, 1].map((place) =>
    page.getByRole('dialog').getByRole('listbox').nth(place).getByRole('option'),
  )
  const places = (await placesOf(offered!)).slice(0, 3)
  // Read before the clicks, which take these options out of the list.
  const names = (await offered!.allInnerTexts()).slice(0, 3)
  // If the list closed up after the first click, the second would hit the option that was third.
  for (const { x, y } of places) await page.mouse.click(x, y)
  for (const name of names) await expect(chosen!.filter({ hasText: name.split('\n')[0]! })).toHaveCount(1)
})

test('on a phone a question about a card leaves the others in their places', async ({ openAs, server }) => {
  const { store } = server
  const { relatedEntityRef } = store.all<StoredRecord & { relatedEntityRef: StoredRecord }>(
    'timeline-item',
  )[0]!
  const page = await openAs('admin', `/main#/incident/${relatedEntityRef._id}`, {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  })
  const events = page.getByRole('region', { name: /^Timeline/ }).getByRole('listitem')
  // The places are measured after this scroll, since any later one would make them wrong.
  await button(events, 'Delete').nth(2).scrollIntoViewIfNeeded()
  const names = await events.locator('.data-table__title').allInnerTexts()
  // The second tap goes where the second card was before the first was deleted. Had the cards
  // moved up, it would ask about the third.
  for (const { x, y } of (await placesOf(button(events, 'Delete'))).slice(0, 2)) {
    await page.touchscreen.tap(x, y)
    await button(page.getByRole('dialog'), 'Delete').tap()
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  await expect(events.locator('.data-table__title')).toHaveText(names.slice(2))
})

test('what is read stays where it is when a gap closes above or below it', async ({ openAs }) => {
  const page = await openAs('admin', '/main#/tasks?showAllUsers=true', {
    viewport: { width: 390, height: 500 },
    hasTouch: true,
    isMobile: true,
  })
  const cards = page.getByRole('main').locator('li[data-row]')
  const gap = page.locator('[data-gap]')
  // First the gap is above the card that is read, then below it.
  for (const [pressed, read] of [
    [2, 7],
    [7, 3],
  ] as const) {
    await button(cards.nth(pressed), 'Complete').tap()
    await expect(gap).toHaveCount(1)
    // A handle stays with this one element, while a locator by index could find another card once
    // the gap has closed.
    const card = (await cards.nth(read).elementHandle())!
    await card.evaluate((one) => one.scrollIntoView())
    const { y } = (await card.boundingBox())!
    await expect(gap).toHaveCount(0)
    // With 0 digits the card may move by less than half a pixel.
    expect((await card.boundingBox())!.y).toBeCloseTo(y, 0)
  }
})
