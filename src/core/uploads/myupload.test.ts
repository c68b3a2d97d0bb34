/*
 * Checks how a single upload ends, from the size limit to a lost connection. A fake
 * `XMLHttpRequest` records each request in `sent`, where the test plays the server by answering
 * it, so an upload that was sent is awaited only after its answer. What the user is told is read
 * from the shared `toasts`, which is emptied before each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { offline } from '@/core/http/hooks'
import type { ServiceDef } from '@/core/http/types'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { toasts } from '@/ui/messages/myalert'
import { addTexts } from '@/ui/translate'
import { waitingData } from '@/ui/waiting/waiting'
import { fakeUploads, type SentFile } from './fakeUploads'
import { largestFile, myupload, type UploadCall } from './myupload'

const row: ServiceDef = {
  name: 'uploadList',
  pattern: /^POST:\/tulan\/company\/_\/list$/,
  pop: true,
  dataWaiting: true,
}
vi.mock('@/ui/dialogs/QuestionDialog.vue', () => ({ default: {} }))
// `vi.mock` is hoisted above the imports, so `row` has no value yet when the factory runs; it may
// be read only inside the function, which is called later.
vi.mock('@/core/patterns/serviceDefs', () => ({
  getServiceDef: (key: string) => (row.pattern.test(key) ? row : null),
}))
addTexts('tr', {
  POPUP: { FILE_SIZE_EXCEED: 'Çok büyük' },
  UPLOAD: { CHANGED: 'Değişti' },
  SERVICE_MESSAGES: { uploadList: { success: 'Yüklendi' }, MAY_BE_DONE: { TRY_AGAIN: 'Belli değil' } },
})

let sent: SentFile[]
beforeEach(() => {
  sent = fakeUploads()
  toasts.splice(0)
})
// Otherwise a spy on the shared `offline` object would carry its recorded calls and its answers
// into the next test.
afterEach(() => vi.restoreAllMocks())

const upload = (more: Partial<UploadCall> = {}) =>
  myupload({
    segments: ['resource', 'binary-resource'],
    file: new File(['x'], 'a.png'),
    fieldName: 'resource',
    ...more,
  })
const shown = () => toasts.map(({ type, message }) => `${type}: ${message}`)

it('refuses a file that is too large by one byte', async () => {
  // Overriding the size avoids building a file of 15,728,640 bytes; exactly that many still pass,
  // one more doesn't.
  const file = (size: number) => Object.defineProperty(new File([], 'a.png'), 'size', { value: size })
  expect(await upload({ file: file(largestFile + 1) })).toEqual({ ok: false, data: null, status: -1 })
  expect([shown(), sent]).toEqual([['error: Çok büyük'], []])
  // This upload is never answered, so awaiting it would hang; its request is there at once because
  // nothing is awaited before sending.
  void upload({ file: file(largestFile) })
  expect(sent).toHaveLength(1)
})

it('sends the file beside its data, without the flag that only the client reads', async () => {
  const data = { data: { _class: '.BinaryResource', name: 'a', _offlineEnabled: true } }
  void upload({ data, segments: ['employee', 'a/b', ''] })
  expect(sent[0]!.address).toMatch(/\/rest\/tulan\/employee\/a%2Fb\/_$/)
  expect(JSON.parse(String(sent[0]!.form.get('data')))).toEqual({ _class: '.BinaryResource', name: 'a' })
  expect((sent[0]!.form.get('resource') as File).name).toBe('a.png')
  expect(sent[0]!.headers).toEqual({ 'X-Offline-Enabled': 'true' })
  // The flag is removed from a copy, so the caller's own object keeps it.
  expect(data.data._offlineEnabled).toBe(true)
})

// The nested `data` is asked before the record around it, so the last row reaches `outer` only
// because `{ name: 'x' }` yields no id. For a file `ownerId` beats a related record, for others it
// is the reverse.
it.each([
  [{ data: { _class: '.BinaryResource', _id: 'file', ownerId: 'tenant' } }, 'file'],
  [{ data: { _class: '.BinaryResource', ownerId: 'tenant', ownerEntityRefs: [{ _id: 'near' }] } }, 'tenant'],
  [{ data: { _class: '.BinaryResource', ownerEntityRefs: [{ _id: 'near' }] } }, 'near'],
  [{ _id: 'own', ownerId: 'tenant', ownerEntityRefs: [{ _id: 'near' }] }, 'near'],
  [{ _id: 'own', parentRef: { _id: 'parent' } }, 'parent'],
  [{ _id: 'own' }, 'own'],
  [{ _id: 'outer', data: { name: 'x' } }, 'outer'],
])('files %j under %s', (data, id) => {
  void upload({ data })
  expect(sent[0]!.headers['X-Entity-Id']).toBe(id)
})

it('tells how far it got, and reports success once the server has it', async () => {
  const steps: number[] = []
  // The undefined segment becomes `_`, which makes the address match `row`; otherwise there would
  // be neither a waiting state nor a success message.
  const running = upload({ segments: ['company', undefined, 'list'], onProgress: (step) => steps.push(step) })
  sent[0]!.progress(512, 2048)
  // Without a total no share can be worked out, so this step counts as 0, whereas 512 of 2048
  // gives 25.
  sent[0]!.progress(512)
  expect([steps, waitingData('uploadList'), shown()]).toEqual([[25, 0], true, []])
  sent[0]!.answer(200, { _id: 'new' })
  expect(await running).toEqual({ ok: true, data: { _id: 'new' }, status: 200 })
  expect([waitingData('uploadList'), shown()]).toEqual([false, ['success: Yüklendi']])
})

it('a file that becomes a record is sent again only after a question', async () => {
  const drop = () => {
    window.dispatchEvent(new Event('drop'))
    return upload({ makesRecord: true, segments: ['form-templates', 'import'] })
  }
  const first = drop()
  // The question about repeats is awaited before sending, so the request isn't there yet when
  // `drop` returns.
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  sent[0]!.answer(504)
  await first
  const again = drop()
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  openDialogs[0]!.close(false)
  expect(await again).toMatchObject({ ok: false, status: -1 })
  expect(sent).toHaveLength(1)
})

describe('without a connection', () => {
  it('a file is kept by the device with all that belongs to it, or its failure is told', async () => {
    const keep = vi.spyOn(offline, 'handleOfflineUploadFallback')
    keep.mockResolvedValueOnce({ status: 202, data: { _id: 'later' } })
    const file = new File(['x'], 'b.png')
    const kept = upload({ file, data: { data: { name: 'b' } } })
    sent[0]!.answer(0)
    expect(await kept).toEqual({ ok: true, data: { _id: 'later' }, status: 202 })
    expect(keep.mock.calls[0]![0]).toMatchObject({ data: { data: { name: 'b' } }, file })

    // The mocked answer served one call only; here the device keeps nothing, so the error is
    // shown.
    const lost = upload()
    sent[1]!.answer(0)
    expect(await lost).toMatchObject({ ok: false, status: 0 })
    expect(shown()).toEqual(['error: Belli değil'])
  })

  it('a file that was changed since it was chosen is told of as such', async () => {
    const keep = vi.spyOn(offline, 'handleOfflineUploadFallback')
    const file = new File(['x'], 'c.png')
    // A changed file and a lost connection both end with status 0. Reading the first byte tells
    // them apart, and a rejected read ends the upload before the device is asked to keep it.
    file.slice = () => Object.assign(new Blob(), { arrayBuffer: () => Promise.reject(new Error('Changed')) })
    const changed = upload({ file })
    sent[0]!.answer(0)
    expect(await changed).toMatchObject({ ok: false })
    expect([toasts[0], keep.mock.calls]).toMatchObject([{ title: 'c.png', message: 'Değişti' }, []])
  })

  it('the trial run of a spreadsheet is never put off', async () => {
    vi.spyOn(offline, 'isOffline').mockReturnValue(true)
    const keep = vi.spyOn(offline, 'handleOfflineUploadFallback')
    // `conf` marks the data as a spreadsheet, which rules out both the offline header and the
    // fallback.
    const trial = upload({ data: { conf: {} }, fieldName: 'users' })
    sent[0]!.answer(0)
    expect(await trial).toMatchObject({ ok: false, status: 0 })
    expect([sent[0]!.headers, keep.mock.calls]).toEqual([{}, []])
  })
})
