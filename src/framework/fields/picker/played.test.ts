/*
 * Lets a random but repeatable user work on a `RecordPicker` and checks that it ends with exactly
 * what that user meant. `steps` holds what the user can do; a step acts on the page and notes its
 * effect in `wanted`. One page lives through all 30 rounds of a case, so the choice of one round
 * is the start of the next, and after each round `wanted` is compared with the value. Time is
 * faked and moved on by `pass`, so answers can fall between two keys.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { type Component, defineComponent, h, ref } from 'vue'
import { clock } from '@/ui/clock'
import { fold } from '@/ui/fold'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import { registerRecordDialog } from './recordForms'
import RecordPicker from './RecordPicker.vue'

interface Person {
  _id: string
  name: string
}
/**
 * Shared first and last names make many halves fit several people: 'Can' begins both 'Can Su' and
 * 'Canan Su'.
 */
const names = ['Ahmet Akkuş', 'Ahmet Bozkurt', 'Ayşe Bozkurt', 'Can Su', 'Canan Su', 'Mert Koç', 'Ömer Akkuş']

/** Without a layout it would show one line. */
const VVirtualScroll = defineComponent({
  props: { items: { type: Array, required: true } },
  setup(props, { slots, expose }) {
    expose({ scrollToIndex() {} })
    const lines = () => props.items.map((item, index) => slots.default!({ item, index }))
    return () => h('div', lines())
  },
})

vi.stubGlobal('visualViewport', new EventTarget())
enableAutoUnmount(afterEach)
beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())
const pass = (time: number) => vi.advanceTimersByTimeAsync(time)

const find = <Kind extends HTMLElement>(selector: string) => document.querySelector<Kind>(selector)!
const findAll = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]

/** A person who types quickly on a slow line, and never waits to see what became of it. */
test.each([
  ['one', 'list', 1],
  ['one', 'search', 3],
  ['several', 'list', 2],
  ['several', 'search', 4],
])(
  '%s of a %s: what is typed, ticked and not taken away is chosen, in any order',
  async (count, source, seed) => {
    const upTo = (limit: number) => {
      // One sequence for all chance, kept to 32 bits without a sign. Seed 1 becomes 1015568748,
      // about 0.236 of the range, so `upTo(3)` gives 0. `answer` draws from it too: a picker that
      // searches once more or once less changes the steps after that.
      seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0
      return Math.floor((seed / 2 ** 32) * limit)
    }
    const oneOf = <Kind>(all: readonly Kind[]) => all[upTo(all.length)]!
    const answer = () => clock.wait(oneOf([0, 400, 1500]))

    const isOne = count === 'one'
    const people: Person[] = names.map((name) => ({ _id: name, name }))
    const value = ref<Person | Person[]>()
    const list = ref<Person[]>()
    if (source === 'list') void answer().then(() => (list.value = people))
    async function search(text: string): Promise<Person[]> {
      await answer()
      return people.filter(({ name }) => fold(name).includes(fold(text.trim())))
    }
    const page = mount(
      () => [
        h(RecordPicker as Component, {
          modelValue: value.value,
          'onUpdate:modelValue': (chosen: Person) => (value.value = chosen),
          ...(source === 'list' ? { entries: list.value, isWaiting: !list.value } : { search }),
          describe: ({ _id, name }: Person) => ({ key: _id, title: name }),
          newRecord: { type: 'person' },
          multiple: !isOne,
        }),
        h('button', { id: 'next' }),
      ],
      { attachTo: document.body, global: { plugins: [vuetify, texts], stubs: { VVirtualScroll } } },
    )
    const input = find<HTMLInputElement>('input')
    registerRecordDialog('person', async () => {
      // An opened form takes the focus away while the picker still waits for its record. With
      // seven people the first new one is 'Yeni 7'.
      input.blur()
      await answer()
      people.push({ _id: `${people.length}`, name: `Yeni ${people.length}` })
      return people.at(-1)
    })

    async function press(key: string): Promise<void> {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
      // As in a browser, a key changes the text only if no handler prevented it and the input
      // still has the focus.
      if (document.activeElement!.dispatchEvent(event) && document.activeElement === input) {
        const [start, end] = [input.selectionStart!, input.selectionEnd!]
        if (key.length === 1) input.setRangeText(key, start, end, 'end')
        else if (key === 'Backspace') input.setRangeText('', start === end ? start - 1 : start, end, 'end')
        input.dispatchEvent(new InputEvent('input'))
      }
      // Shorter than the pause of 250 in `useFoundEntries`, so quick typing stays one text.
      await pass(70)
    }
    async function type(text: string): Promise<void> {
      for (const key of text) await press(key)
    }
    async function begin(text: string): Promise<void> {
      input.focus()
      // Whoever sees another name there replaces it.
      if (isOne) input.select()
      await type(text)
    }
    async function open(): Promise<void> {
      input.focus()
      if (!find('.record-picker--open')) await page.get('.v-field').trigger('mousedown')
    }
    async function leave(): Promise<void> {
      find('#next').focus()
      await pass(upTo(600))
    }
    async function see<Seen>(look: () => Seen): Promise<Seen> {
      // Looks again every 100 ms for up to 6 seconds, then returns what the last look gave, which
      // may be nothing.
      for (let waited = 0; !look() && waited < 6000; waited += 100) await pass(100)
      return look()
    }

    const wanted = new Set<string>()
    function want(name: string): void {
      if (isOne) wanted.clear()
      wanted.add(name)
    }
    async function tick(name: string): Promise<void> {
      const line = (await see(() =>
        findAll('[role=option]').find(({ textContent }) => textContent === name),
      ))!
      // In a field for one, a click on the chosen line keeps the choice, so only a field for
      // several can untick.
      const isTicked = !isOne && line.getAttribute('aria-selected') === 'true'
      if (isTicked && !chips().length) return press('Escape')
      if (isTicked) wanted.delete(name)
      else want(name)
      line.click()
    }
    /** Nobody takes a name away while half of one is looked for, or one that stands there already. */
    function chips(): HTMLElement[] {
      const all = findAll('.v-chip')
      const isSettled = all.length === wanted.size && all.every(({ textContent }) => wanted.has(textContent))
      return isSettled ? all : []
    }

    const steps: Record<string, (name: string, half: string) => Promise<unknown>> = {
      async 'types and presses Enter'(name) {
        await begin(name)
        await press('Enter')
        want(name)
      },
      async 'types and leaves'(name) {
        await begin(name)
        await leave()
        want(name)
      },
      async 'presses Enter too early'(name, half) {
        await begin(half)
        await press('Enter')
        // The rest must still join the half that Enter was pressed on: 'Can', Enter and ' Su' mean
        // 'Can Su'.
        await type(name.slice(half.length))
        await oneOf([leave, () => press('Enter')])()
        want(name)
      },
      async 'gives up'(_name, half) {
        await begin(half)
        await press('Escape')
      },
      async ticks(name) {
        await open()
        await tick(name)
      },
      async 'types and ticks'(name, half) {
        await begin(half)
        await tick(name)
      },
      async 'takes away'() {
        const chip = oneOf(chips())
        const button = isOne ? find('.v-field__clearable .v-icon') : chip?.querySelector('button')
        if (isOne) wanted.clear()
        else if (chip) wanted.delete(chip.textContent)
        button?.click()
      },
      async 'presses Backspace'() {
        // This types nothing but, in a field for one, selects the name that Backspace then
        // deletes. With several, the last chip takes two keys, and is left alone while a text
        // stands in the input.
        await begin('')
        const chip = chips().at(-1)
        if (isOne) wanted.clear()
        else if (input.value || !chip) return
        else wanted.delete(chip.textContent)
        await press('Backspace')
        if (!isOne) await press('Delete')
      },
      async 'creates a new one'() {
        await open()
        const before = people.length
        ;(await see(() => find('.picker-list footer button'))).click()
        await see(() => people.length > before)
        want(people.at(-1)!.name)
      },
      leaves: leave,
    }

    for (let order = 0; order < 30; order++) {
      const done: string[] = []
      for (let left = 1 + upTo(4); left; left--) {
        const [step, act] = oneOf(Object.entries(steps))
        // The key of a step decides here: only those with 'tick' in it may get a name that is
        // already wanted, as they can take it away again. With all seven wanted, nothing is left
        // to draw and the first name is used.
        const name = oneOf(names.filter((one) => step.includes('tick') || !wanted.has(one))) ?? names[0]
        // At least two characters are typed and at least two are left: 'Can Su' is cut after 2 to
        // 4.
        const half = name.slice(0, 2 + upTo(name.length - 3))
        done.push(`${step} (${half}|${name.slice(half.length)})`)
        await act(name, half)
        await pass(oneOf([0, 300, 2000]))
      }
      await leave()
      // Longer than the slowest answer of 1500, so one that is still on its way can arrive before
      // the outcome is read.
      await pass(6000)
      const chosen = [value.value ?? []].flat().map(({ name }) => name)
      // `done` names the steps of the round if it fails. The order of the names doesn't count; the
      // input must hold the name for one and be empty for several, and no error may show.
      expect([chosen.toSorted(), input.value, page.find('[role=alert]').text()], done.join(', ')).toEqual([
        [...wanted].toSorted(),
        isOne ? [...wanted].join() : '',
        '',
      ])
    }
  },
  60_000,
)
