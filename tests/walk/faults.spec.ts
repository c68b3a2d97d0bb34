/*
 * Tests the walk's `Visitor` by planting known faults in working pages and expecting them to be
 * named. The first test covers texts, accessibility, width, refused calls and page errors, the
 * second what a page offers for making records, the third how lists open and close. Each starts
 * with its own signed-in visitor.
 */
import { companyId } from '../../demo-server/seed/companies.ts'
import { expect, test } from '../fixtures.ts'
import { Visitor } from './visitor.ts'

test('the walk sees what is wrong with a page', async ({ context, pageErrors, server }) => {
  const visitor = await Visitor.signIn(context, 'admin')
  // Signing in has already loaded the page with full texts, so the route takes effect only through
  // the `load` below.
  await visitor.page.route('**/translations/**', async (route) => {
    const texts = await (await route.fetch()).json()
    delete texts.ZONE?.MULTIPLE_NAME
    delete texts.ZONE?.TYPES.UNIT
    await route.fulfill({ json: texts })
  })
  await visitor.load()
  await visitor.open('zones', {})
  // Added after the first visit, whose query is still answered; the second enters the state anew
  // and meets the 404.
  server.control.addRule({ path: 'tulan/zone/query*', status: 404 })
  expect(await visitor.open('zones', {})).toBe('zones')
  // The button has no name and, at 900 px, is wider than the phone's 360. The rejection stays
  // unhandled to surface as a page error.
  await visitor.page.evaluate(() => {
    const button = document.querySelector('main')!.appendChild(document.createElement('button'))
    button.style.width = '900px'
    button.style.height = '40px'
    void Promise.reject(new Error('Planted'))
  })

  expect(await visitor.inspect()).toEqual(
    expect.arrayContaining([
      'shows ZONE.MULTIPLE_NAME in place of a text',
      expect.stringContaining('axe-core button-name'),
      expect.stringContaining('at 360 px: scrolls sideways'),
    ]),
  )
  expect(visitor.takeRefusals()).toContainEqual({ status: 404, call: expect.stringContaining('zone/query') })
  // Sorted, because the order of arrival may vary; the list must match in full.
  expect(pageErrors.take().toSorted()).toEqual([
    'Code without a text: ZONE.TYPES.UNIT',
    expect.stringContaining('Planted'),
    'Missing text: ZONE.MULTIPLE_NAME',
  ])
})

test('the walk sees what a page lets its visitor make', async ({ context }) => {
  const visitor = await Visitor.signIn(context, 'admin')
  for (const [state, offer] of [
    ['zones', 'has a button for a new record'],
    ['user-import', 'has an import'],
    ['user-detail', 'has a form'],
  ] as const) {
    expect(await visitor.open(state, {})).toBe(state)
    expect(await visitor.findOffers()).toEqual([offer])
  }
})

test('the walk sees a list that stays, covers its field or moves the page', async ({ context }) => {
  const visitor = await Visitor.signIn(context, 'admin')
  const state = 'company.new-zone'
  expect(await visitor.open(state, { companyId: companyId('shipyard') })).toBe(state)
  expect(await visitor.openLists()).toEqual([])
  // Plants stay in place and add up. `openList` names only the first fault it meets, checking
  // movement, then the gap, then Escape, so they are planted in the reverse order.
  for (const [planted, told] of [
    ["addEventListener('keydown', (event) => event.stopImmediatePropagation(), true)", 'closed by Escape'],
    [
      "document.adoptedStyleSheets[0].insertRule('.v-overlay__content { translate: 0 20px }')",
      'from its field',
    ],
    ["addEventListener('mousedown', () => scrollBy(0, -20))", 'moves the page'],
  ] as const) {
    await visitor.page.evaluate(planted)
    expect(await visitor.openLists()).toContainEqual(expect.stringContaining(told))
  }
})
