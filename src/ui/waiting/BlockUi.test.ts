/*
 * Checks that BlockUi holds back clicks and typing while a call of its names runs or `active` is
 * set, and that its announcement comes later than the block. `beginWaiting` counts the calls by
 * name and returns the function that ends one.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import BlockUi from './BlockUi.vue'
import { vuetify } from '../theme/vuetify'
import { beginWaiting } from './waiting'

test('blocks at once, shows itself only for slow answers, and ends with the last call', async () => {
  vi.useFakeTimers()
  const pressed = vi.fn()
  const block = mount(BlockUi, {
    props: { names: ['login'] },
    slots: { default: '<button type="button">Send</button>' },
    attrs: { onClick: pressed },
    global: { plugins: [vuetify] },
  })
  const press = () => block.get('button').trigger('click')
  const announced = () => block.get('[role=status]').text() !== ''

  // A call under another name must not matter: it isn't ended here, and the block still lifts.
  beginWaiting('other')
  const first = beginWaiting('login')
  await block.vm.$nextTick()
  await press()
  expect(pressed).not.toHaveBeenCalled()
  expect(announced()).toBe(false)

  const second = beginWaiting('login')
  first()
  // Ending the same call twice counts once: two calls ran, so one is left and the block stays.
  first()
  await vi.advanceTimersByTimeAsync(300)
  expect(announced()).toBe(true)

  second()
  await block.vm.$nextTick()
  await press()
  expect(pressed).toHaveBeenCalledOnce()
  expect(announced()).toBe(false)
})

test.each([
  ['closes with the answer', true, [true, true, false, false]],
  ['stays open', false, [false, false, false, false]],
])('a form that %s takes typing accordingly', (_what, closes, held) => {
  const block = mount(BlockUi, {
    props: { active: true, closes },
    slots: { default: '<input>' },
    global: { plugins: [vuetify] },
  })
  const options = { bubbles: true, cancelable: true }
  const events = [
    new InputEvent('beforeinput', options),
    new KeyboardEvent('keydown', { key: 'Enter', ...options }),
    new KeyboardEvent('keydown', { key: 'Tab', ...options }),
    new KeyboardEvent('keydown', { key: 'Escape', ...options }),
  ]
  // dispatchEvent returns false for a cancelled event, so true here means held back. While a
  // closing form waits, input and Enter are held, but Tab and Escape get through.
  expect(events.map((event) => !block.get('input').element.dispatchEvent(event))).toEqual(held)
})

test("a form that closes takes nothing from a phone's keyboard either", async () => {
  const block = mount(BlockUi, {
    props: { active: true, closes: true },
    slots: { default: '<input>' },
    global: { plugins: [vuetify] },
  })
  const { element } = block.get('input')
  // This event can't be cancelled, so preventing it would do nothing: the field has to be
  // read-only until the wait is over.
  element.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, cancelable: false }))
  expect(element.readOnly).toBe(true)
  await block.setProps({ active: false })
  expect(element.readOnly).toBe(false)
})
