/*
 * Plays a user working down a list with made-up DOM events, and compares what is left in sight as
 * a string: "a.cd" is a list whose second row became a gap. A test presses rows, changes the list
 * and settles, so that the observer has reacted before it looks. Pressed rows and open gaps live
 * on inside leaveGaps, so a key press after each test drops them.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { leaveGaps, restTime } from './gaps'

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Once for all tests: its listeners stay on the window, and a second call would add another set
  // with its own gaps.
  leaveGaps()
})
afterEach(() => {
  pressKey()
  document.body.replaceChildren()
})

const pressKey = (target: Element = document.body) =>
  target.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))
/**
 * Mutation observers report in a microtask; waiting zero milliseconds lets them run without
 * bringing the gap's timer closer.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

async function show(names: string): Promise<HTMLElement> {
  document.body.innerHTML = `<input><ul role="listbox">${[...names].map((name) => `<li data-row><b>${name}</b></li>`).join('')}</ul>`
  await settle()
  return document.querySelector('ul')!
}
/** What is seen, with a dot for each gap. */
const seen = (list: Element) =>
  [...list.children]
    .filter((row) => (row as HTMLElement).style.display !== 'none')
    .map((row) => row.textContent || '.')
    .join('')
const row = (name: string) => [...document.querySelectorAll('li')].find((one) => one.textContent === name)!
/**
 * A click with `detail` 0 counts as one made by a key and marks no row.
 */
const press = (target: Element) => target.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
const newRow = (name: string) => Object.assign(document.createElement('li'), { textContent: name })

/** Vue has empty texts around what a template repeats. */
function removeWithMarks(row: Element): void {
  // The three removals are reported one by one, each naming the next node as its sibling, so they
  // can only be put back last first.
  row.before('')
  row.after('')
  for (const node of [row.previousSibling!, row, row.nextSibling!]) (node as ChildNode).remove()
}

// An empty `data-row` is no id: "B" beside the old "b" counts as the same row drawn anew. With the
// id 4, "d" leaves a gap and "e" waits unseen.
test.each<[string, string, (list: HTMLElement) => unknown, string]>([
  ['the pressed row goes', 'b', () => row('b').remove(), 'a.cd'],
  ['its marks go with it', 'b', () => removeWithMarks(row('b')), 'a.cd'],
  ['answers come late, and together', 'bc', () => [row('c').remove(), row('b').remove()], 'a..d'],
  ['another row comes up', 'b', (list) => [row('b').remove(), list.append(newRow('e'))], 'a.cd'],
  ['a row is drawn anew', 'b', () => row('b').replaceWith(newRow('B')), 'aBcd'],
  [
    'its place is taken by the next page',
    'd',
    () => [(row('d').dataset.row = '4'), row('d').replaceWith(newRow('e'))],
    'abc.',
  ],
  ['others go along, as what belongs to it', 'b', () => [row('b').remove(), row('c').remove()], 'a..d'],
  ['another row goes', 'b', () => row('c').remove(), 'abd'],
  ['the list gets another order', 'b', (list) => [row('b').remove(), list.append(row('a'))], 'cda'],
])('%s', async (_what, pressed, change, expected) => {
  const list = await show('abcd')
  for (const name of pressed) press(row(name).firstElementChild!)
  change(list)
  await settle()
  expect(seen(list)).toBe(expected)
})

test.each<[string, (list: HTMLElement) => unknown]>([
  ['the pointer rests', () => vi.advanceTimersByTime(restTime)],
  ['a key is pressed', () => pressKey()],
  ['a long list is scrolled', (list) => list.dispatchEvent(new Event('scroll'))],
  ['something else is pressed', () => press(document.querySelector('input')!)],
  ['an entry is dragged', (list) => list.dispatchEvent(new Event('start'))],
])('the gap closes when %s, and what waited shows', async (_what, happen) => {
  const list = await show('abcd')
  press(row('b'))
  row('b').remove()
  list.append(newRow('e'))
  await settle()
  expect(seen(list)).toBe('a.cd')
  // A press in the list holds it.
  vi.advanceTimersByTime(restTime - 1)
  press(row('c'))
  press(list.children[1]!)
  // Neither is a listbox, so these only start the rest time again: 1499 ms pass twice, and the gap
  // is still there.
  for (const around of [document.body, document]) around.dispatchEvent(new Event('scroll'))
  window.dispatchEvent(new Event('pointerdown'))
  vi.advanceTimersByTime(restTime - 1)
  expect(seen(list)).toBe('a.cd')
  // The scroll and "start" events don't bubble, but listeners on the window that capture get them
  // all the same.
  happen(list)
  await settle()
  expect([...seen(list)].toSorted().join('')).toBe('acde')
})

test('only a pressed row leaves a gap', async () => {
  document.body.innerHTML = '<ul><li><b>text</b></li><li><b>others</b></li></ul>'
  await settle()
  press(document.querySelector('b')!)
  document.querySelector('li')!.remove()
  await settle()
  expect(document.querySelector('[data-gap]')).toBeNull()
})

test('a question about a row is answered above it, with the mouse or a key', async () => {
  const list = await show('abcd')
  document.body.insertAdjacentHTML('beforeend', '<div class="v-overlay"><button>Delete</button></div>')
  const answer = document.querySelector('button')!
  for (const [name, give] of [
    ['b', press],
    ['c', pressKey],
  ] as const) {
    // The button lies in another layer than the list, so answering keeps "b" and "c" pressed, and
    // the first gap open.
    press(row(name))
    give(answer)
    row(name).remove()
    await settle()
  }
  expect(seen(list)).toBe('a..d')
})
