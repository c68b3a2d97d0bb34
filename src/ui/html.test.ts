/*
 * Checks that text put into an `html` template stays text, in content and in attributes, and that
 * textOf gives it back unchanged.
 */
import { expect, it } from 'vitest'
import { type Content, html, textOf } from './html'

const hostile = `<img src=x onerror="alert('R&D')">`

it.each<[string, Content, string]>([
  ['text', hostile, '&lt;img src=x onerror=&quot;alert(&#39;R&amp;D&#39;)&quot;&gt;'],
  ['markup', html`<b>${'a<b'}</b>`, '<b>a&lt;b</b>'],
  ['a list', [html`<i>1</i>`, 2, '<'], '<i>1</i>2&lt;'],
  ['zero', 0, '0'],
  ['nothing', [undefined, null, false, ''], ''],
])('shows %s within a template', (_, content, shown) => {
  expect(String(html`<p>${content}</p>`)).toBe(`<p>${shown}</p>`)
})

it('keeps a text within the attribute that it was put into, and reads it back', () => {
  const holder = document.createElement('div')
  holder.innerHTML = String(html`<a data-name="${hostile}">${hostile}</a>`)
  expect(holder.children).toHaveLength(1)
  expect(holder.querySelector('a')!.dataset.name).toBe(hostile)
  // The text "&lt;" is escaped to "&amp;lt;". Entities are replaced in one pass, so it comes back
  // as "&lt;" and not as "<".
  expect(textOf(html`<a data-name="${hostile}">${hostile}</a><br /><b>${'&lt;'}</b>`)).toBe(
    `${hostile}\n&lt;`,
  )
})
