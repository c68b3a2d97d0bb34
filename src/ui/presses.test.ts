/*
 * Sends hand-made presses with chosen times, click counts and places through the listeners of
 * `dropStrayPresses`, and checks which of them have an effect. The first table uses plain markup
 * that changes after a click; the later tests mount `PressButton` and look at the cover it leaves
 * behind, at repeated presses and at its wheel. The clock `now` and the last press that counted
 * carry over from test to test, so those that press begin 5000 ms later.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { openDialog, openDialogs } from './dialogs/dialogs'
import PressButton from './elements/PressButton'
import { dropStrayPresses, noticeTime } from './presses'
import { vuetify } from './theme/vuetify'

// The listeners sit on the window and stay there, so one call serves the whole file.
beforeAll(dropStrayPresses)
afterEach(() => document.body.replaceChildren())

/** Each takes what was pressed and changes the page as its screen would. */
const screens = {
  /** The row goes, and the next one moves up. */
  list: [`<ul>${'<li><button>Complete</button>'.repeat(5)}</ul>`, (it) => it.closest('li')!.remove()],
  /** "Save" would stand there too, on a phone. */
  record: [
    '<button>Edit</button>',
    (it) => it.replaceWith(Object.assign(document.createElement('button'), { textContent: 'Cancel' })),
  ],
  chips: ['<button aria-label="Remove Ayla"></button>', (it) => it.setAttribute('aria-label', 'Remove Berk')],
  menu: ['<button aria-expanded="false">More</button>', (it) => it.setAttribute('aria-expanded', 'true')],
  details: ['<details><summary>More</summary></details>', () => {}],
  stepper: ['<p>1 <button>+</button></p>', (it) => (it.previousSibling!.textContent = '2 ')],
} satisfies Record<string, [string, (pressed: Element) => unknown]>

let now = 10_000
function press(target: Element, { after, detail = 1, touch = false, x = 0 }: Press): void {
  now += after
  // This sets whether the press is a touch, which the `mousedown` after it relies on.
  target.dispatchEvent(
    new PointerEvent('pointerdown', { bubbles: true, pointerType: touch ? 'touch' : 'mouse' }),
  )
  for (const type of ['mousedown', 'mouseup', 'click']) {
    const event = new MouseEvent(type, { bubbles: true, cancelable: true, detail, clientX: x })
    // `timeStamp` can't be given to the constructor, so an own property hides the inherited one.
    target.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: now }))
  }
}
interface Press {
  after: number
  detail?: number
  touch?: boolean
  x?: number
  times?: number
}

// The last number is how many clicks reach the page, the first one included. A dropped press
// doesn't become the last one that counted: of five taps 300 ms apart, the second is dropped, the
// third comes 600 ms after the first and counts, the fourth is dropped and the fifth counts, which
// makes 3. With a mouse the click count decides and not the time, so a double click of 800 ms is
// still one.
test.each<[keyof typeof screens, string, Press, number]>([
  ['list', 'a double click', { after: 400, detail: 2 }, 1],
  ['list', 'presses in one place, of which every other one counts', { after: 300, detail: 2, times: 3 }, 2],
  ['list', 'a double tap, which phones count singly', { after: 400, touch: true }, 1],
  ['list', 'taps at a steady pace', { after: 460, touch: true }, 2],
  ['list', 'quick taps in one place', { after: 300, touch: true, times: 4 }, 3],
  ['list', 'taps in two places', { after: 200, touch: true, x: 40 }, 2],
  ['record', "a slow user's double click", { after: 800, detail: 2 }, 1],
  ['chips', 'a double click', { after: 120, detail: 2 }, 1],
  ['menu', 'a double click', { after: 120, detail: 2 }, 1],
  ['details', 'a double click', { after: 120, detail: 2 }, 1],
  ['stepper', 'quick presses', { after: 120, detail: 2 }, 2],
  ['record', 'a script', { after: 1, detail: 0 }, 2],
])('%s: %s', (screen, _what, second, expected) => {
  const [markup, change] = screens[screen]
  const page = document.body.appendChild(document.createElement('main'))
  page.innerHTML = markup
  let pressed = 0
  // Dropped clicks are stopped at the window while capturing and never get here.
  page.addEventListener('click', ({ target }) => {
    pressed++
    change(target as Element)
  })
  press(document.querySelector('button, summary')!, { after: 5000, touch: second.touch })
  const { times = 1, detail = 1 } = second
  // The button is looked up anew each time, as the press before may have removed or replaced it.
  for (let place = 0; place < times; place++)
    press(document.querySelector('button, summary')!, { ...second, detail: detail + place })
  expect(pressed).toBe(expected)
})

test.each([
  ['saves', { 'data-save-button': '' }, 0, 1],
  ['saves while the user presses elsewhere', { 'data-save-button': '' }, 40, 0],
  ['takes its row away', {}, 0, 0],
])('the place of a button that %s and goes with its answer', (_what, marks, x, covers) => {
  vi.useFakeTimers()
  // It never settles, so the button goes while its answer is still awaited.
  const onClick = () => new Promise(() => {})
  const button = mount(PressButton, {
    attachTo: document.body,
    attrs: { ...marks, onClick },
    global: { plugins: [vuetify] },
  })
  press(button.element, { after: 5000 })
  // This becomes the last press that counted: at x 0 it is where the button was pressed, at 40 it
  // is elsewhere.
  press(document.body, { after: 1000, x })
  // What stood above it is gone, as the message of a failed try.
  button.element.getBoundingClientRect = () => new DOMRect(0, -60)
  button.unmount()
  expect(document.body.children).toHaveLength(covers)
  vi.advanceTimersByTime(noticeTime)
  expect(document.body.children).toHaveLength(0)
  vi.useRealTimers()
})

// With the mark, a press that continues a double click is dropped even on an unchanged button;
// without it, the same button may be pressed quickly again.
test.each([
  ['a double click on a button that saves', { 'data-goes-on': '' }, 2, 1],
  ['a second press of a button that saves', { 'data-goes-on': '' }, 1, 2],
  ['a double click on a button that turns pages', {}, 2, 2],
])('%s, after an answer that came at once', async (_what, marks, detail, times) => {
  const onClick = vi.fn(async () => {})
  const attrs = { ...marks, onClick }
  const button = mount(PressButton, { attachTo: document.body, attrs, global: { plugins: [vuetify] } })
  press(button.element, { after: 5000 })
  // The answer has to be in first, or the button's own waiting could be what stops the second
  // press.
  await flushPromises()
  press(button.element, { after: 200, detail })
  expect(onClick).toHaveBeenCalledTimes(times)
  button.unmount()
})

test('a button turns its wheel while it sends, and not while its question is open', async () => {
  let answer = () => {}
  const onClick = vi.fn(async () => {
    await openDialog({})
    await new Promise<void>((resolve) => (answer = resolve))
  })
  const button = mount(PressButton, { attrs: { onClick }, global: { plugins: [vuetify] } })
  const turns = () => button.classes().includes('v-btn--loading')
  await button.trigger('click')
  expect(turns()).toBe(false)
  // The handler still waits for the dialog, so this click must not start it again.
  await button.trigger('click')
  expect(onClick).toHaveBeenCalledOnce()
  // Closing the dialog lets the handler go on to its second wait, which stands for the sending.
  openDialogs[0]!.close()
  await flushPromises()
  expect(turns()).toBe(true)
  answer()
  await flushPromises()
  expect(turns()).toBe(false)
})
