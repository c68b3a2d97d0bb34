/*
 * Mounts the PDF step with a mocked renderer and a clock that is moved by hand, so that reading to
 * the end and waiting can be tested apart. The helper show() gives the page its size and a way to
 * scroll, and wait() lets time pass. The renderer's mocks are shared by the tests, so failures set
 * on them have to be cleared.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { clock } from '@/ui/clock'
import { useRealTexts } from '@/ui/testTexts'
import { LmsPdfRangeItem, type LmsCourseItem } from '../../course/lmsItemModel'
import PdfStep from './PdfStep.vue'
import { showStep } from './testStep'

/**
 * vi.mock is lifted above the imports, so the object it hands out has to be hoisted as well.
 */
const pdf = vi.hoisted(() => ({ getDocument: vi.fn(), renderPage: vi.fn(), invalidateCache: vi.fn() }))
vi.mock('../../pdf/pdfRenderService', () => pdf)
beforeAll(() => useRealTexts('en'))

/**
 * Two pages share the five seconds, and the first one shown asks for 3.
 */
const item: LmsCourseItem = {
  _class: LmsPdfRangeItem,
  id: 'i1',
  pdfResourceRef: { _id: 'f1' },
  pdfPageIndices: [2, 5],
  minViewDurationSec: 5,
}

let now = 0
/**
 * Holds only the latest repeated action; stopping puts an empty one in its place.
 */
let tick = () => {}
vi.spyOn(clock, 'now').mockImplementation(() => now)
vi.spyOn(clock, 'every').mockImplementation((_, action) => {
  tick = action
  return () => (tick = () => {})
})
const wait = (seconds: number) => {
  // The time moves before the tick, because the elapsed seconds are read from the clock. One tick
  // is enough for several seconds.
  now += seconds * 1000
  tick()
}
afterEach(() => void pdf.renderPage.mockReset())

/** Gives the page's area the size that it would have on a screen. */
async function show(given = item) {
  const shown = showStep(PdfStep, given)
  const area = shown.view.get('.lms-course-player-pdf-canvas-wrap').element
  // Without layout both sizes would be 0 and the page would count as read at once. These leave 900
  // - 400 = 500 pixels to scroll.
  Object.defineProperties(area, { scrollHeight: { value: 900 }, clientHeight: { value: 400 } })
  await flushPromises()
  const scrollTo = (top: number) => {
    area.scrollTop = top
    area.dispatchEvent(new Event('scroll'))
  }
  return { ...shown, scrollTo }
}

test('a page holds until it was read to its end and for its share of the time', async () => {
  const { view, isHeld, scrollTo } = await show()
  expect(pdf.renderPage.mock.lastCall![1]).toBe(2)
  expect(view.text()).toContain('Scroll to the end of the page')
  expect(view.text()).toContain('You can continue in 0:03.')
  // Five pixels short of the end is within the tolerance of 8, and scrolling back up doesn't undo
  // it.
  scrollTo(495)
  scrollTo(0)
  await flushPromises()
  expect(view.text()).not.toContain('Scroll to the end')
  wait(2)
  expect(isHeld()).toBe(true)
  wait(1)
  expect(isHeld()).toBe(false)
  view.unmount()
  expect(pdf.invalidateCache).toHaveBeenCalled()
})

test('the preview’s switch starts the time again', async () => {
  const { player, isHeld, scrollTo } = await show()
  scrollTo(500)
  wait(3)
  expect(isHeld()).toBe(false)
  player.isStepValidationEnabled = false
  // Watchers have to see the switch off before it goes on again; both changes in one go would look
  // like none.
  await flushPromises()
  player.isStepValidationEnabled = true
  await flushPromises()
  expect(isHeld()).toBe(true)
  wait(3)
  expect(isHeld()).toBe(false)
})

test('nobody is held by a page that can’t be shown, unless it is for the line, or that may be skipped', async () => {
  expect((await show({ ...item, skippable: true })).isHeld()).toBe(false)
  // An error without a status is judged by its message: "fetch" points to the line, so the trainee
  // is held. "Damaged" doesn't, so the retry lets them go on.
  pdf.getDocument.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const { view, isHeld } = await show()
  expect(isHeld()).toBe(true)
  pdf.renderPage.mockRejectedValue(new Error('Damaged'))
  await view.get('.read-failure button').trigger('click')
  await flushPromises()
  expect(view.text()).toContain("The page can't be shown.")
  expect(isHeld()).toBe(false)
})
