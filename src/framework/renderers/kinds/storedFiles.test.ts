/*
 * Checks the file renderers through `rendererService`, by the kind names that columns use. Most
 * tests draw a cell into a detached element with `show` and compare its link or data attributes;
 * those about plain text call the renderer directly. What is expected depends on the file's
 * extension, type and data, and on whether a phone bridge exists.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { textOf } from '@/ui/html'
import { rendererService } from '../rendererService'

// The stubbed `deviceBridge` must go again, or later tests would take the path of the phone app.
afterEach(() => vi.unstubAllGlobals())

const files = `${clientConfig.restBaseUrl}/tulan/resource/binary-resource`

/**
 * The value is only an id, so the rest of the record comes from the row. Its slash shows whether
 * addresses encode it, as `f%2F1`.
 */
function show(file: object, kind = 'RESOURCE') {
  const holder = document.createElement('div')
  holder.innerHTML = String(rendererService.Renderer(kind)('f/1', 'display', file))
  // There has to be an element, so this doesn't suit short notes, which are drawn as bare text.
  const element = holder.firstElementChild!
  return {
    text: holder.textContent.trim(),
    href: element.getAttribute('href'),
    target: element.getAttribute('target'),
    data: { ...(element as HTMLElement).dataset },
    image: holder.querySelector('img'),
  }
}

it('leaves most files to the browser and hands them to the phone app', () => {
  expect(show({ name: 'Plan.DOCX' })).toMatchObject({
    text: 'Plan.DOCX',
    href: `${files}/f%2F1`,
    target: '_blank',
    data: {},
  })
  expect(show({ name: 'Plan.2026', tokenId: 't1' }).href).toMatch(
    /\/tokened-content\/t1\/managed-resource\/data\/f%2F1$/,
  )
  // An empty object is enough, as only the presence of the property is tested.
  vi.stubGlobal('deviceBridge', {})
  expect(show({ name: '"Plan".docx', tokenId: 't1', mimeType: 'text/x' })).toMatchObject({
    href: null,
    data: {
      action: 'view-document',
      docData: 'f/1',
      tokenId: 't1',
      fileName: '"Plan".docx',
      extension: 'docx',
      mimeType: 'text/x',
    },
  })
})

/**
 * The extension is in lower case though the name isn't, and the MIME type is the default for a
 * file that gives none.
 */
const pdf = { action: 'view-document', fileName: 'Plan.PDF', extension: 'pdf', mimeType: 'application/pdf' }

// Where the record brings its data, these replace the id. The image has no MIME type, so its data
// address falls back to `image/png`.
it.each([
  ['a PDF', { name: 'Plan.PDF' }, { ...pdf, docData: 'f/1' }],
  ['a PDF that it has', { name: 'Plan.PDF', data: 'JVB' }, { ...pdf, docData: 'JVB', isExternal: 'true' }],
  [
    'a video',
    { name: 'Walk', mimeType: 'video/ogg', tokenId: 't1' },
    { action: 'show-document-modal', param: 'f/1', tokenId: 't1', isVideo: 'true', mimeType: 'video/ogg' },
  ],
  [
    'an image that it has',
    { name: 'Hall', image: true, data: 'iVB' },
    { action: 'show-document-modal', param: 'data:image/png;base64,iVB' },
  ],
])('shows %s above the page', (_, file, data) => {
  // The whole set is compared, so an additional attribute fails too.
  expect(show(file).data).toEqual(data)
})

it('shows small pictures of images', () => {
  const hall = { name: 'Hall', image: true }
  const source = (kind: string, more?: object) => show({ ...hall, ...more }, kind).image?.getAttribute('src')
  expect(source('RESOURCE')).toBe(`${files}/thumbnail/f%2F1`)
  expect(source('RESOURCE', { thumbnail: 'iVB' })).toBe('data:image/png;base64,iVB')
  expect(show(hall, 'RESOURCE_LAZY').image?.getAttribute('loading')).toBe('lazy')
  expect(show(hall, 'RESOURCE_WITH_VIEW_ONLY').data.action).toBe('show-document-modal')
  // A file that isn't an image is only named in this kind, without an action.
  expect(show({ name: 'Plan.pdf' }, 'RESOURCE_WITH_VIEW_ONLY').data).toEqual({})
})

// The limit is 50 characters: 50 stay whole, and the 51st is replaced by dots.
it.each([
  ['x'.repeat(50), 'x'.repeat(50)],
  ['x'.repeat(51), `${'x'.repeat(50)}...`],
  [undefined, 'FORMS.UNKNOWN'],
])('shows what a note says: %s', (content, shown) => {
  expect(textOf(rendererService.Renderer('RESOURCE')('f1', 'display', { content }))).toBe(shown)
})

it('names a referenced file, not the record that refers to it', () => {
  const render = rendererService.Renderer('RESOURCE')
  expect(render([{ _id: 'f2', name: 'Logo.png' }], 'sort', { _id: 'c1', name: 'Northgate' })).toBe('Logo.png')
  // A bare id brings no name, so here the row's name is right.
  expect(render('f2', 'sort', { name: 'Logo.png' })).toBe('Logo.png')
})
