/*
 * Changes the order of a course in the editor by mouse, keyboard and finger, and checks the order
 * that is saved. Each test replaces the draft's sections with small known entries, opens the
 * editor, moves something and saves before reading the store. Entries are addressed by the number
 * shown, which changes with each move. The waits between pointer moves matter, because rows shift
 * while something is dragged.
 */
import type { Locator, Page } from '@playwright/test'
import type { LmsContentItem, LmsCourse } from '../../src/features/lms/course/lmsItemModel.ts'
import { swipe } from '../finger.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

const spec = 'com.halvestor.tulan.model.lms.spec'
/**
 * Builds the least an attendance entry needs. It takes just the id, so it can be handed to map,
 * whose further arguments are ignored.
 */
const click = (id: string) =>
  ({
    _class: `${spec}.ClickContinueAttendanceCourseItem`,
    id,
    _id: id,
    presentWithinSec: 60,
  }) as LmsContentItem
const group = (id: string, title: string, items: LmsContentItem[]) =>
  ({ _class: `${spec}.LmsItemGroup`, id, _id: id, title, items }) as LmsContentItem

/** By its handle, into the middle of a list. */
async function drag(page: Page, number: string, list: Locator): Promise<void> {
  // The row is found by its Duplicate button, whose label carries the number and a space, so 1.1
  // doesn't match 1.1.2. The handle is looked for in the button's parent.
  const row = page.getByRole('button', { name: new RegExp(`^Duplicate: ${number} `) })
  const handle = row.locator('xpath=..').locator('.lms-drag-handle')
  // The rows may still be drawn anew after the last drag.
  await expect(async () => {
    // Lets go of whatever an earlier attempt still held, so that each attempt starts with the
    // button up.
    await page.mouse.up()
    await handle.hover({ timeout: 1000 })
    const from = (await handle.boundingBox())!
    await page.mouse.down()
    // Pressing alone doesn't start a drag; a small movement does, and the marked place proves that
    // it has begun.
    await page.mouse.move(from.x + 10, from.y + 16, { steps: 3 })
    await expect(page.locator('.lms-drag-place')).toBeVisible({ timeout: 500 })
  }).toPass()
  // What is passed on the way makes room, so the list may have moved meanwhile.
  await expect(async () => {
    const to = (await list.boundingBox())!
    await page.mouse.move(to.x + 60, to.y + to.height / 2, { steps: 5 })
    // The marked place must be a direct child, since a place inside a nested group belongs to
    // another list.
    await expect(list.locator('> .lms-drag-place')).toBeVisible({ timeout: 500 })
  }).toPass()
  await page.mouse.up()
}

async function save(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  const reason = page.getByRole('dialog', { name: 'What are you changing, and why?' })
  await reason.getByRole('textbox').fill('Yeni sıra')
  await reason.getByRole('button', { name: 'Save' }).click()
  // The Edit button comes back when saving is done, so callers can read the store right
  // afterwards.
  await expect(page.getByRole('button', { name: 'Edit', exact: true }).first()).toBeVisible()
}

test('an author puts a course into another order, by dragging and with the keyboard', async ({
  page,
  server,
}) => {
  const draft = server.store.all('lms-course').find(({ state }) => state === 'Draft')!
  const sections = [
    {
      sectionId: 'one',
      title: 'Bir',
      contentItems: [click('a'), click('b'), group('g', 'Grup', [click('c')])],
    },
    { sectionId: 'two', title: 'İki', contentItems: [] },
  ]
  server.store.put('lms-course', { ...draft, sections })
  await signIn(page, 'admin')
  // Mouse positions are relative to the window, so it is made tall enough to show the source and
  // the target together.
  await page.setViewportSize({ width: 1280, height: 1600 })
  await page.goto(`/main#/lms-course/${draft._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()

  // Into an empty section.
  await drag(page, '1.1', page.locator('.lms-section:has-text("İki") > .lms-content-rows'))
  // With a gone to the second section, b has moved up to 1.1. The next drag therefore uses the
  // same number for another entry.
  await expect(page.getByRole('button', { name: /^Duplicate: 2.1 Attendance/ })).toBeVisible()
  // Into a group.
  await drag(page, '1.1', page.locator('.lms-group .lms-content-rows'))
  // Without b before it, the group becomes 1.1, and its second item is 1.1.2.
  await expect(page.getByRole('button', { name: /^Duplicate: 1.1.2 Attendance/ })).toBeVisible()

  const up = page.getByRole('button', { name: 'Move up: 2 İki' })
  await up.focus()
  await page.keyboard.press('Enter')
  // The focus stays with the moved section. Being first now, it can only go down, so that button
  // receives it.
  await expect(page.getByRole('button', { name: 'Move down: 1 İki' })).toBeFocused()

  await save(page)
  const stored = server.store.all('lms-course').find(({ _id }) => _id === draft._id) as LmsCourse
  // The drop in the middle of the group may fall before or after c, so both orders are accepted
  // there. The other places are fixed.
  expect(stored.sections).toMatchObject([
    { title: 'İki', contentItems: [{ id: 'a' }] },
    {
      title: 'Bir',
      contentItems: [
        {
          id: 'g',
          items: expect.arrayContaining(
            [{ id: 'b' }, { id: 'c' }].map((item) => expect.objectContaining(item)),
          ),
        },
      ],
    },
  ])
})

test('an entry is dragged right after another one was deleted', async ({ page, server }) => {
  const draft = server.store.all('lms-course').find(({ state }) => state === 'Draft')!
  const sections = [{ sectionId: 'one', title: 'Bir', contentItems: ['a', 'b', 'c', 'd'].map(click) }]
  server.store.put('lms-course', { ...draft, sections })
  await signIn(page, 'admin')
  await page.setViewportSize({ width: 1280, height: 1600 })
  await page.goto(`/main#/lms-course/${draft._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()

  const handles = page.locator('.lms-content-rows .lms-drag-handle')
  const gap = page.locator('[data-gap]')
  await page.getByRole('button', { name: /^Delete: 1.1 / }).click()
  // The deleted entry leaves a gap behind for the time being, and the drag has to start while it
  // is there.
  await expect(gap).toHaveCount(1)
  // After a is deleted, b, c and d remain, so index 1 is c. Dropped before b, it gives c, b, d.
  const { x, y } = (await handles.nth(1).boundingBox())!
  await page.mouse.move(x + 5, y + 5)
  await page.mouse.down()
  await page.mouse.move(x + 5, y - 5, { steps: 3 })
  // It may not go while the entry is on its way.
  await expect(gap).toHaveCount(0)
  // While rows move, they make no room for it.
  await expect(async () => {
    const first = (await handles.first().boundingBox())!
    await page.mouse.move(first.x + 10, first.y, { steps: 8 })
    await expect(page.locator('.lms-content-rows > :first-child')).toHaveClass(/lms-drag-place/, {
      timeout: 500,
    })
  }).toPass()
  await page.mouse.up()

  await save(page)
  const stored = server.store.get('lms-course', draft._id) as unknown as LmsCourse
  expect(stored.sections![0]!.contentItems!.map(({ id }) => id)).toEqual(['c', 'b', 'd'])
})

test('a finger drags an entry far below the field that was typed in last', async ({ openAs, server }) => {
  const draft = server.store.all('lms-course').find(({ state }) => state === 'Draft')!
  const ids = Array.from({ length: 20 }, (_, place) => `entry${place}`)
  const sections = [{ sectionId: 'one', title: 'Bir', contentItems: ids.map(click) }]
  server.store.put('lms-course', { ...draft, sections })
  const tablet = { viewport: { width: 820, height: 1000 }, hasTouch: true }
  const page = await openAs('admin', `/main#/lms-course/${draft._id}`, tablet)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  // The focus stays in this field at the top while the last entry is dragged far below. The name
  // is checked at the end, so the typing must survive the drag.
  await page.locator('[name=lmsCourseName]').fill('Yeni ad')

  const rows = page.locator('.lms-content-rows > li')
  // Positions are measured after this scrolling, as they would be out of date otherwise.
  await rows.last().evaluate((row) => row.scrollIntoView({ block: 'center' }))
  const { x, y } = (await rows.last().locator('.lms-drag-handle').boundingBox())!
  const target = (await rows.nth(17).boundingBox())!
  await swipe(page, [x + 14, y + 14], [x + 14, target.y + 4], 0, () =>
    expect(rows.nth(17)).toHaveClass(/lms-drag-place/),
  )

  await save(page)
  const stored = server.store.get('lms-course', draft._id) as unknown as LmsCourse
  expect(stored.name).toBe('Yeni ad')
  // entry19 is dropped at index 17 and pushes entry17 and entry18 one place down.
  expect(stored.sections![0]!.contentItems!.slice(-3).map(({ id }) => id)).toEqual([
    'entry19',
    'entry17',
    'entry18',
  ])
})
