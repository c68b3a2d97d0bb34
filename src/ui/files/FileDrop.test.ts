/*
 * Sends made-up paste and drop events to a mounted `FileDrop` and compares the files it emits, and
 * the toasts it leaves, with a table of cases. Pastes are sent elsewhere in the page, drops to the
 * component's own element.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { toasts } from '../messages/myalert'
import { addTexts } from '../translate'
import FileDrop from './FileDrop.vue'

addTexts('tr', { UPLOAD: { OTHER_KIND: 'Other kind', ONLY_ONE: 'Only one' } })

enableAutoUnmount(afterEach)

const picture = new File(['x'], 'image.png', { type: 'image/png' })

// The columns after the name are where it is pasted, what the clipboard offers, and how often
// files are emitted.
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
  // The default is prevented exactly when the files are taken, so text still reaches the textarea
  // otherwise.
  expect([drop.emitted('files')?.length ?? 0, event.defaultPrevented]).toEqual([taken, !!taken])
})

const pictures = { accept: 'image/*', multiple: true }
/**
 * Only a png gets a type, so the sheets can be recognised by nothing but their ending.
 */
const named = (name: string) => new File(['x'], name, { type: name.endsWith('png') ? 'image/png' : '' })

// A refused file doesn't use up the single place: after `list.csv`, `a.xlsx` is still taken. Of
// seven refused names five are told, the rest as `+2`.
test.each([
  ['a.png b.png', pictures, 'a.png b.png', []],
  ['a.png plan.pdf b.png list.pdf', pictures, 'a.png b.png', ['plan.pdf, list.pdf: Other kind']],
  [
    '1.pdf 2.pdf 3.pdf 4.pdf 5.pdf 6.pdf 7.pdf',
    pictures,
    '',
    ['1.pdf, 2.pdf, 3.pdf, 4.pdf, 5.pdf, +2: Other kind'],
  ],
  ['a.png b.png', { accept: 'image/*' }, 'a.png', ['b.png: Only one']],
  [
    'list.csv a.xlsx b.xlsx',
    { accept: '.xlsx', otherKind: 'No sheet' },
    'a.xlsx',
    ['list.csv: No sheet', 'b.xlsx: Only one'],
  ],
])('dropped: %s', (dropped, props, taken, told) => {
  // The list is shared between cases, so it is emptied in place.
  toasts.splice(0)
  const drop = mount(FileDrop, { props })
  const dataTransfer = { types: ['Files'], files: dropped.split(' ').map(named) }
  drop.element.dispatchEvent(Object.assign(new Event('drop'), { dataTransfer }))
  const files = drop.emitted<[File[]]>('files')?.[0]?.[0] ?? []
  expect(files.map(({ name }) => name).join(' ')).toBe(taken)
  expect(toasts.map(({ title, message }) => `${title}: ${message}`)).toEqual(told)
})
