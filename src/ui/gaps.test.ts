import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { leaveGaps, restTime } from './gaps'

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  leaveGaps()
})
afterEach(() => {
  window.dispatchEvent(new KeyboardEvent('keydown'))
  document.body.replaceChildren()
})

const settle = () => vi.advanceTimersByTimeAsync(0)

async function show(names: string): Promise<HTMLElement> {
  document.body.innerHTML = `<input><ul>${[...names].map((name) => `<li><b>${name}</b></li>`).join('')}</ul>`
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
const press = (target: Element) => target.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
const newRow = (name: string) => Object.assign(document.createElement('li'), { textContent: name })

test.each<[string, string, (list: HTMLElement) => unknown, string]>([
  ['the pressed row goes', 'b', () => row('b').remove(), 'a.cd'],
  ['answers come late, and together', 'bc', () => [row('c').remove(), row('b').remove()], 'a..d'],
  ['another row comes up', 'b', (list) => [row('b').remove(), list.append(newRow('e'))], 'a.cd'],
  ['a row is drawn anew', 'b', () => row('b').replaceWith(newRow('B')), 'aBcd'],
  ['it goes with others, as by a filter', 'b', () => [row('b').remove(), row('c').remove()], 'ad'],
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
  ['a key is pressed', () => window.dispatchEvent(new KeyboardEvent('keydown'))],
  ['the page is scrolled', () => document.dispatchEvent(new Event('scroll'))],
  ['something else is pressed', () => press(document.querySelector('input')!)],
  ['the list gets another order', (list) => list.prepend(row('d'))],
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
  document.querySelector('input')!.dispatchEvent(new Event('scroll'))
  window.dispatchEvent(new Event('pointerdown'))
  vi.advanceTimersByTime(restTime - 1)
  expect(seen(list)).toBe('a.cd')
  happen(list)
  await settle()
  expect([...seen(list)].toSorted().join('')).toBe('acde')
})

test('a part of the page that goes later leaves no gap, though others have the same buttons', async () => {
  document.body.innerHTML = '<ul><li><button>Health</button><li><a href="#">Cockpit</a></ul>'.repeat(2)
  await settle()
  const [first, second] = document.querySelectorAll('ul')
  press(first!.querySelector('button')!)
  press(second!.querySelector('a')!)
  first!.remove()
  await settle()
  expect(document.querySelector('[data-gap]')).toBeNull()
})

test('a dialog that closes over another one leaves no gap', async () => {
  document.body.innerHTML = '<div class="v-overlay"><p><button>Cancel</button></p></div>'.repeat(2)
  await settle()
  const above = document.body.lastElementChild!
  press(above.querySelector('button')!)
  above.remove()
  await settle()
  expect(document.querySelector('[data-gap]')).toBeNull()
})
