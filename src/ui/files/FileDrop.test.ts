import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import FileDrop from './FileDrop.vue'

enableAutoUnmount(afterEach)

const picture = new File(['x'], 'image.png', { type: 'image/png' })

test.each([
  ['a picture, wherever the focus is', 'textarea', ['Files'], 1],
  ['cells of a spreadsheet, into a text', 'textarea', ['text/plain', 'Files'], 0],
  ['cells of a spreadsheet, beside all fields', 'p', ['text/plain', 'Files'], 1],
  ['a picture, in a dialog above the page', '.v-overlay__content', ['Files'], 0],
])('pasted: %s', (_what, place, types, taken) => {
  document.body.innerHTML = '<textarea></textarea><p></p><div class="v-overlay__content"></div>'
  const drop = mount(FileDrop, { attachTo: document.body })
  const event = Object.assign(new Event('paste', { bubbles: true, cancelable: true }), {
    clipboardData: { types, files: [picture] },
  })
  document.querySelector(place)!.dispatchEvent(event)
  expect([drop.emitted('files')?.length ?? 0, event.defaultPrevented]).toEqual([taken, !!taken])
})
