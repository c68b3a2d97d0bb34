/*
 * Checks that editing rich content in the `editorJs` field loses nothing of its document. Some
 * tests start from stored blocks, change the editor's elements directly, fire the event that makes
 * it read them back, and compare the field's value. The others start from null and look at which
 * blocks clicks begin.
 */
import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { testField } from '../testField'

// A busy machine takes longer to load it than the first field is waited for.
beforeAll(async () => void (await import('./EditorJs.vue')), 60_000)
enableAutoUnmount(afterEach)

test('keeps what it does not know, and the record of its class', async () => {
  const chart = { id: '2', type: 'chart', data: { kind: 'bar' } }
  const list = { id: '1', type: 'list', data: { items: ['Stop', 'Lock'] } }
  const field = testField('editorJs', { _class: 'Content', blocks: [list, chart] })
  // `get` throws until the editor is there, and `waitFor` tries again until it no longer does.
  const element = await vi.waitFor(() => field.view.get('ul'))
  element.element.innerHTML = '<li>Stop</li><li>Lock out</li>'
  // Setting `innerHTML` fires no event, so without this one the new text would not reach the
  // value.
  await element.trigger('input')
  // Moves the list behind the chart; the text just typed has to move with it.
  await field.view.findAll('.block-editor__actions')[0]!.findAll('button')[1]!.trigger('click')
  expect(field.value).toEqual({
    _class: 'Content',
    blocks: [chart, { ...list, data: { items: ['Stop', 'Lock out'] } }],
  })
})

test('points below others stay below them, with what else is known of each', async () => {
  const below = { content: 'Call 112', items: [], meta: { checked: true } }
  const items = [{ content: 'Fire', items: [below] }, { content: 'Flood' }]
  const field = testField('editorJs', { blocks: [{ id: '1', type: 'list', data: { items } }] })
  const element = await vi.waitFor(() => field.view.get('ul'))
  // Changes the text node alone: what else is known of a point hangs on its `li`, and a new
  // element would have lost `meta`.
  element.element.querySelector('li')!.firstChild!.textContent = 'Fires'
  await element.trigger('input')
  expect(field.value).toMatchObject({
    blocks: [
      {
        data: {
          items: [
            { content: 'Fires', items: [below] },
            { content: 'Flood', items: [] },
          ],
        },
      },
    ],
  })
})

test('points below others stay apart when Enter has moved them behind their point', async () => {
  const items = [{ content: 'Fire', items: [{ content: 'Call 112' }, { content: 'Leave' }] }]
  const field = testField('editorJs', { blocks: [{ id: '1', type: 'list', data: { items } }] })
  const element = await vi.waitFor(() => field.view.get('ul'))
  // The inner `ul` follows its `li` instead of standing in it, so its points go to the last point
  // before it, "Fire".
  element.element.innerHTML = '<li>Fire</li><ul><li>Call 112</li><li>Leave</li></ul><li>Storm</li>'
  await element.trigger('input')
  const below = ['Call 112', 'Leave'].map((content) => ({ content, items: [] }))
  expect(field.value).toMatchObject({
    blocks: [
      {
        data: {
          items: [
            { content: 'Fire', items: below },
            { content: 'Storm', items: [] },
          ],
        },
      },
    ],
  })
})

test('lines that are pasted into a paragraph stay apart', async () => {
  const field = testField('editorJs', { blocks: [{ id: '1', type: 'paragraph', data: { text: 'Stop' } }] })
  const element = await vi.waitFor(() => field.view.get('.block-editor__blocks p'))
  element.element.innerHTML = 'Stop.<div>Look.</div><div><br></div><div>Go.</div>'
  await element.trigger('input')
  // The empty line's own `br` goes with its `div`, leaving two breaks before "Go."; the lookbehind
  // refuses a second one before "Look.".
  expect(field.value).toMatchObject({
    blocks: [{ data: { text: expect.stringMatching(/(?<!<br>)<br>Look\.<br><br>Go\.$/) } }],
  })
})

test('a click into the empty field begins a paragraph, and later ones go on with it', async () => {
  const field = testField('editorJs', null)
  const area = await vi.waitFor(() => field.view.get('.block-editor__blocks'))
  await area.trigger('click')
  await area.trigger('click')
  // Arrays must match in length here, so a second paragraph would fail.
  expect(field.value).toMatchObject({ blocks: [{ type: 'paragraph' }] })
})

test('a double click on a tool begins one block', async () => {
  const field = testField('editorJs', null)
  const tools = await vi.waitFor(() => field.view.get('.block-editor__tools'))
  const [text, heading] = tools.findAll('button')
  // Only a repeated click adds nothing: the last one begins a paragraph again, since a heading now
  // stands between.
  for (const tool of [text!, text!, heading!, heading!, text!]) await tool.trigger('click')
  expect(field.value).toMatchObject({
    blocks: [{ type: 'paragraph' }, { type: 'header' }, { type: 'paragraph' }],
  })
})
