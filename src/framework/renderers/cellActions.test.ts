/*
 * Checks what a click on cell markup does, by dispatching real events on an `<i>` inside the link
 * or button, so that the search for the enclosing element is covered too. The listener and the
 * `view-document` action are registered once and stay for all tests; only the recorded calls and
 * stubbed globals are reset.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { listenForClicks, onCellAction } from './cellActions'

const view = vi.fn()
const animate = vi.fn()
beforeAll(() => {
  listenForClicks()
  onCellAction('view-document', view)
  Element.prototype.animate = animate
})
beforeEach(() => vi.clearAllMocks())
afterEach(() => vi.unstubAllGlobals())

/** True when the browser is left to follow the click. */
function click(markup: string): boolean {
  document.body.innerHTML = markup
  // `dispatchEvent` returns false once a handler has called `preventDefault`, which takes a
  // cancelable event.
  return document
    .querySelector('i')!
    .dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
}

it('hands the data of a clicked element to its action', () => {
  // The empty token id must be dropped, not handed on as an empty text.
  const data = 'data-doc-data="d1" data-token-id="" data-is-external="true"'
  expect(click(`<button data-action="view-document" ${data}><i></i></button>`)).toBe(false)
  expect(view).toHaveBeenCalledWith({ docData: 'd1', isExternal: 'true' })
})

it('leaves links to the browser, and moves names that lead nowhere', () => {
  expect(click('<a data-action="link-click" href="#/incident/1"><i></i></a>')).toBe(true)
  expect(animate).not.toHaveBeenCalled()
  click('<span data-action="link-click"><i></i></span>')
  expect(animate).toHaveBeenCalledOnce()
})

it('opens stored files itself in the phone app only', () => {
  // The slash in the query would make `x` the last part of the path if the query weren't cut off
  // first.
  const file = '<a href="/rest/tulan/resource/binary-resource/f1?a=/x#b"> Plan.pdf <i></i></a>'
  expect(click(file)).toBe(true)
  vi.stubGlobal('deviceBridge', {})
  expect(click(file)).toBe(false)
  expect(view).toHaveBeenLastCalledWith({ docData: 'f1', fileName: 'Plan.pdf' })
  const path = '/rest/tulan/tokened-content/t1/managed-resource/data/f2'
  click(`<a href="${path}" data-file-name="A.pdf"><i></i></a>`)
  expect(view).toHaveBeenLastCalledWith({ docData: 'f2', tokenId: 't1', fileName: 'A.pdf' })
  // A path that ends in a slash has no file id, so the browser keeps the click.
  expect(click('<a href="/rest/tulan/resource/binary-resource/"><i></i></a>')).toBe(true)
  expect(click('<a href="/elsewhere/f1"><i></i></a>')).toBe(true)
})
