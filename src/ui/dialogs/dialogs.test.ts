/*
 * Drives the functions that open dialogs through real DOM events, and judges them by what their
 * promises settle with, by the `openDialogs` stack and by what has the focus. Each test gets a
 * freshly mounted host, while the stack is module state that all tests share and has to be emptied
 * after each one. An answer is mostly kept as a promise first and awaited only after the press
 * that settles it, since awaiting it at once would wait forever. Buttons are looked up in the
 * whole document by label, so dialogs that are open together need different labels.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, isReactive, nextTick, reactive } from 'vue'
import { VTextField } from 'vuetify/components/VTextField'
import DialogHost from './DialogHost.vue'
import './FormDialog.vue'
import './QuestionDialog.vue'
import { ask, confirm, openDialogs, openForm, showMedia } from './dialogs'
import { usePause } from './pause'
import { longestWait } from './stillSaving'
import { clock } from '../clock'
import { events } from '../events'
import { vuetify } from '../theme/vuetify'
import { works } from '../unsavedWork'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())
// Goes through a copy, because `close` splices its dialog out of `openDialogs`: with two open,
// going through the live array would step past the second. Closing also settles the promises that
// a test left open.
afterEach(() => {
  for (const dialog of [...openDialogs]) dialog.close()
})
enableAutoUnmount(afterEach)

beforeEach(() => {
  mount(DialogHost, { attachTo: document.body, global: { plugins: [vuetify] } })
})

const buttons = () => [...document.querySelectorAll<HTMLButtonElement>('.modal-dialog__actions button')]
/**
 * The first match in document order, and undefined as long as there is none, which `shown` retries
 * on.
 */
const button = (label: string) => buttons().find(({ textContent }) => textContent?.trim() === label)
const shown = (label: string) => vi.waitFor(() => expect(button(label)).toBeTruthy())

async function escape(): Promise<void> {
  // The kit learns after a moment which layer is on top.
  await new Promise((resolve) => setTimeout(resolve, 20))
  // Sent from whatever has the focus and bubbling, so the result also depends on where the focus
  // was left.
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  await flushPromises()
}

// Covers both ways of `openDialog` to notice the signal: its listener while the question is open,
// and the check of `aborted` beforehand. An aborted signal fires no second event, so without that
// check the second question would stay open.
test('a question that answers itself is dismissed, also before it is shown', async () => {
  const question = { message: 'Leave?', buttons: [{ label: 'Leave', value: true }] }
  const answering = new AbortController()
  const answer = ask({ ...question, signal: answering.signal })
  await shown('Leave')
  answering.abort()
  expect([await answer, await ask({ ...question, signal: answering.signal })]).toEqual([undefined, undefined])
  expect(openDialogs).toHaveLength(0)
})

test.each([
  ['Delete', true],
  ['Keep', false],
])('a confirmation answers %s with %s', async (label, answer) => {
  const answered = confirm({ message: 'Sure?', confirmLabel: 'Delete', cancelLabel: 'Keep' })
  await shown(label)
  button(label)!.click()
  expect(await answered).toBe(answer)
})

test('Escape closes the top dialog only, and none that must be answered', async () => {
  const lower = ask({ message: 'Lower', buttons: [{ label: 'One', value: 1 }] })
  await shown('One')
  const upper = ask({ message: 'Upper', buttons: [{ label: 'Two', value: 2 }], dismissible: false })
  await shown('Two')
  // Both must remain: the upper one refuses Escape, and the key must not fall through to the lower
  // one.
  await escape()
  expect(openDialogs).toHaveLength(2)
  button('Two')!.click()
  expect(await upper).toBe(2)
  expect(openDialogs).toHaveLength(1)
  await escape()
  expect(await lower).toBeUndefined()
})

test('a dialog goes with the page that it was opened on, unless it must be answered or is saving', async () => {
  const leave = () => events.emit('state-change-start', { state: 'zones', params: {} })
  const buttons = [{ label: 'Fine', value: 1 }]
  const asked = ask({ message: 'Passing', buttons })
  await shown('Fine')
  leave()
  expect(await asked).toBeUndefined()

  void ask({ message: 'Lasting', buttons, dismissible: false })
  let store = (_isSaved: boolean) => {}
  // Hands its resolver to `store`, so the save stays open until the test answers it.
  const onSave = () => new Promise<boolean>((resolve) => (store = resolve))
  const saved = openForm({ title: 'Ask', body: defineComponent(() => () => null), saveLabel: 'Send', onSave })
  await shown('Send')
  await flushPromises()
  document.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  await flushPromises()
  leave()
  // One stays because it must be answered, the other because its save is still open.
  expect(openDialogs).toHaveLength(2)
  store(true)
  expect(await saved).toBe(true)
})

test('an answer that never comes keeps nobody in a dialog, who is told what that means', async () => {
  // Taken before the spy replaces it; calling `clock.after` inside the mock would call the mock
  // again without end.
  const { after } = clock
  let passTime = () => {}
  // Other timers run as usual. Only the callback set for `longestWait` is also kept, so that
  // `passTime` can run it without ten seconds going by.
  const timer = vi.spyOn(clock, 'after').mockImplementation((time, act) => {
    if (time === longestWait) passTime = act
    return after(time, act)
  })
  const body = defineComponent(() => () => null)
  const asked = openForm({ title: 'Ask', body, saveLabel: 'Send', onSave: () => new Promise(() => {}) })
  await shown('Send')
  const close = document.querySelector<HTMLButtonElement>('.modal-dialog__close')!
  await flushPromises()
  document.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  await vi.waitFor(() => expect(close.disabled).toBe(true))
  passTime()
  await vi.waitFor(() => expect(close.disabled).toBe(false))
  close.click()
  // This button belongs to the question of `leavesUnanswered`, which now lies above the form.
  await shown('ACTIONS.LEAVE_ANYWAY')
  button('ACTIONS.LEAVE_ANYWAY')!.click()
  expect(await asked).toBe(false)
  timer.mockRestore()
})

test('a dialog that nobody asked for comes in a pause, above no other, and only as long as it is right', async () => {
  // Each look at the clock is half a second later.
  let time = 0
  // With no other reader of the clock, an undisturbed offer notes 500, sees 1000 - 500 = 500 at
  // its first check and 1500 - 500 = 1000 at the second, which is enough for the pause. A key
  // between two checks moves the noted time up, so the difference is 500 again and the offer goes
  // on waiting.
  const now = vi.spyOn(clock, 'now').mockImplementation(() => (time += 500))
  // Called outside a component, so there is no form that a dialog could contain: any active dialog
  // counts as covering it.
  const pause = { at: usePause(), isRight: true }
  const offer = (label: string) =>
    ask({ message: 'By itself', buttons: [{ label, value: 1 }], when: pause.at(() => pause.isRight) })

  const lower = ask({ message: 'Asked for', buttons: [{ label: 'One', value: 1 }] })
  await shown('One')
  const waiting = offer('Two')
  // Whoever goes on typing isn't disturbed either.
  const typing = setInterval(() => window.dispatchEvent(new KeyboardEvent('keydown')), 1)
  button('One')!.click()
  await lower
  // Long enough for several checks, which come 100 ms apart.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(openDialogs).toHaveLength(0)
  clearInterval(typing)
  await shown('Two')
  // The frame has the focus and not the button, so a key meant for the page presses nothing.
  expect(document.activeElement).toBe(button('Two')!.closest('.v-overlay__content'))
  button('Two')!.click()
  expect(await waiting).toBe(1)

  // `isRight` turns false before the moment is first checked, so the offer ends without waiting
  // and never enters the stack.
  const outdated = offer('Three')
  pause.isRight = false
  expect(await outdated).toBeUndefined()
  now.mockRestore()
})

test('a form is sent only when valid, and stays as typed until a save succeeds', async () => {
  const entry = reactive({ reason: '' })
  const body = defineComponent(
    () => () =>
      h(VTextField, {
        label: 'Reason',
        modelValue: entry.reason,
        rules: [(value: string) => !!value || 'Needed'],
        'onUpdate:modelValue': (value: string) => (entry.reason = value),
      }),
  )
  const refused = Object.assign(new Error('Refused'), { _ignorable: true })
  // The first call rejects, and later ones fall back to answering true.
  const onSave = vi.fn(async () => true).mockRejectedValueOnce(refused)
  const saved = openForm({ title: 'Ask', body, saveLabel: 'Send', onSave })
  await shown('Send')
  const save = button('Send')!
  await flushPromises()
  expect(save.disabled).toBe(true)

  const input = document.querySelector('input')!
  input.focus()
  // Setting the value by script fires no event, so the field hears of it only through the one sent
  // next.
  input.value = 'Entered twice'
  input.dispatchEvent(new Event('input', { bubbles: true }))
  // Something is typed by now, so Escape must leave the form open.
  await escape()
  expect(openDialogs).toHaveLength(1)
  await vi.waitFor(() => expect(save.disabled).toBe(false))
  const form = document.querySelector('form')!
  form.dispatchEvent(new Event('submit', { cancelable: true }))
  await flushPromises()
  expect(onSave).toHaveBeenCalledOnce()
  expect(openDialogs).toHaveLength(1)
  expect(document.querySelector('input')?.value).toBe('Entered twice')

  form.dispatchEvent(new Event('submit', { cancelable: true }))
  expect(await saved).toBe(true)
  expect(openDialogs).toHaveLength(0)
})

test('what was chosen is neither dropped by Escape nor left unasked, unless the dialog only asks', async () => {
  const isUnsaved = () => [...works].some((work) => work.isUnsaved())
  for (const isQuestion of [false, true]) {
    const entry = reactive<{ days: number[] }>({ days: [] })
    void openForm({
      title: 'Ask',
      body: { render: () => null },
      props: { entry },
      isQuestion,
      saveLabel: 'Send',
      onSave() {},
    })
    await shown('Send')
    // The form fills in something by itself.
    entry.days = [1]
    await nextTick()
    expect(isUnsaved()).toBe(false)
    // Marks what changes from here on as the user's doing; the `[1]` before it came without a
    // press and didn't count as unsaved.
    document.querySelector('form')!.dispatchEvent(new Event('pointerdown'))
    entry.days.push(2)
    await escape()
    // Escape closes neither form, but only the one that isn't a question reports unsaved work:
    // `[1, true]` in the first round, `[1, false]` in the second.
    expect([openDialogs.length, isUnsaved()]).toEqual([1, !isQuestion])
    button('ACTIONS.CANCEL')!.click()
    await vi.waitFor(() => expect(openDialogs).toHaveLength(0))
    expect(isUnsaved()).toBe(false)
    // It fades out first.
    await vi.waitFor(() => expect(button('Send')).toBeUndefined())
  }
})

test('long lists to choose from are not watched, and what is entered is', async () => {
  let given: Record<string, object[]> = {}
  const body = defineComponent({
    props: ['offered', 'rows', 'choice'],
    setup(props) {
      // `choice` is wrapped in a list so that each of the three has a first entry to look at.
      given = { offered: props.offered, rows: props.rows, choice: [props.choice] }
      return () => null
    },
  })
  // `openForm` makes plain lists shallow, so the entry of `offered` stays plain. `rows` is
  // reactive already and remains so, and `choice` is no list and becomes reactive within the
  // stack.
  const props = { offered: [{ name: 'Ayla' }], rows: reactive([{ text: '' }]), choice: {} }
  void openForm({ title: 'Ask', body, props, saveLabel: 'Send', onSave() {} })
  await shown('Send')
  const watched = Object.entries(given).filter(([, [entry]]) => isReactive(entry))
  expect(watched.map(([name]) => name)).toEqual(['rows', 'choice'])
})

test('focus comes back to the field whose list has closed', async () => {
  const body = defineComponent(() => () => h('input', { id: 'field' }))
  void openForm({ title: 'Ask', body, saveLabel: 'Send', onSave: () => true })
  await shown('Send')
  const field = document.querySelector<HTMLInputElement>('#field')!
  field.focus()
  // As the kit does it: outside the dialog, and out of reach once closed.
  document.body.insertAdjacentHTML('beforeend', '<div class="v-menu"><button id="choice"></button></div>')
  const choice = document.querySelector<HTMLButtonElement>('#choice')!
  choice.focus()
  // Leaves the focus on the body with no `relatedTarget`, the case in which `recover` returns it
  // to the last element focused in the dialog.
  choice.blur()
  await vi.waitFor(() => expect(document.activeElement).toBe(field))
  // Added by hand, so no unmounting would remove it.
  choice.parentElement!.remove()
})

test.each([
  ['#modalImage', { source: 'scan.tiff' }],
  ['#modalVideo', { source: 'machine.mov', video: true }],
])('what the browser can’t show in %s can be downloaded', async (place, media) => {
  void showMedia(media)
  const shown = await vi.waitFor(() => {
    const element = document.querySelector(place)
    expect(element).toBeTruthy()
    return element!
  })
  // Doesn't bubble, so it has to be sent to the image or video itself.
  shown.dispatchEvent(new Event('error'))
  await nextTick()
  expect(document.querySelector('.media [role=alert]')?.textContent).toBe('READ.FAILED')
  expect(document.querySelector('.media a[download]')?.getAttribute('href')).toBe(media.source)
})
