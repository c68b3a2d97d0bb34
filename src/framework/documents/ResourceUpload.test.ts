/*
 * Follows chosen files from the upload component through the shared `uploads` queue to requests
 * that are faked and answered by hand. Files for an unsaved record wait until `uploads.send` is
 * called for it, and what happens to them when the form closes depends on whether the record was
 * being saved. Throughout, a file keeps the id it got when it was chosen, however often it is
 * sent.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { referenceService } from '@/core/records/referenceService'
import type { TulanRecord } from '@/core/records/types'
import { fakeUploads, type SentFile } from '@/core/uploads/fakeUploads'
import { largestFile } from '@/core/uploads/myupload'
import { uploads } from '@/core/uploads/uploads'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { provideHostRecord } from '@/framework/records/hostRecord'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import ResourceUpload from './ResourceUpload.vue'

vi.spyOn(referenceService, 'getResourceCategories').mockResolvedValue([{ _id: 'RC10', name: 'Fotoğraf' }])
enableAutoUnmount(afterEach)

let sent: SentFile[]
// A fresh list for every test. Requests land in it in the order they are sent and stay open until
// a test calls `answer`.
beforeEach(() => void (sent = fakeUploads()))

const photo = (name: string) => new File(['x'], name, { type: 'image/png' })
const dataOf = ({ form }: SentFile) => JSON.parse(String(form.get('data'))) as Record<string, unknown>

/**
 * Files are handed straight to the exposed `onDocumentSelect`, without a file input. Later props
 * win over the defaults.
 */
function show(entity: TulanRecord, props: object = {}) {
  const upload = mount(ResourceUpload, {
    props: { entity, multiple: true, mode: 'container', defaultCategoryId: 'RC10', ...props },
    global: { plugins: [vuetify, texts] },
  })
  const { onDocumentSelect } = upload.vm
  return { upload, choose: (...names: string[]) => onDocumentSelect(names.map(photo)) }
}

it('sends what was chosen for a new record once that is saved, and reports it when all is stored', async () => {
  const machine = { _id: 'machine', type: 'MACHINERY', name: 'Pres' }
  const incident = reactive<TulanRecord>({ _class: 'Incident', ownerId: 'tenant' })
  const { upload, choose } = show(incident, { entityRefs: [machine], hideButtons: true })
  choose('a.png', 'b.png')
  // Another record being saved must not set these files off.
  await uploads.send({ _id: 'other' })
  expect(sent).toHaveLength(0)

  // Id, name and company are known only after saving. The request has to carry these values, not
  // those from the moment the files were chosen.
  Object.assign(incident, { _id: 'new', name: 'Kaza', companyRef: { _id: 'company' } })
  const done = uploads.send(incident, { _offlineEnabled: true })
  await flushPromises()
  const [first, second] = sent.map(dataOf)
  expect(first).toMatchObject({
    name: 'a.png',
    ownerId: 'tenant',
    companyRef: { _id: 'company' },
    resourceCategoryRef: { _id: 'RC10', name: 'Fotoğraf' },
    ownerEntityRefs: [machine, { _id: 'new', type: 'Incident', name: 'Kaza' }],
  })
  expect(first!._id).not.toBe(second!._id)
  expect(sent[0]!.headers).toMatchObject({ 'X-Entity-Id': first!._id, 'X-Offline-Enabled': 'true' })

  // One fails and one succeeds, and still there is a single `saved` event, after both have ended,
  // with one file in each list.
  sent[0]!.answer(500)
  sent[1]!.answer(200, { _id: second!._id })
  await done
  const saved = () => upload.emitted<[{ uploaded: TulanRecord[]; failed: File[] }]>('saved') ?? []
  expect(saved().map(([{ uploaded, failed }]) => [uploaded.length, failed.length])).toEqual([[1, 1]])

  // A retry is reported by an event of its own that holds just this file. It goes out under the
  // first id, so the server can recognise it.
  void uploads.retry(uploads.list[0]!)
  await flushPromises()
  expect(dataOf(sent[2]!)._id).toBe(first!._id)
  sent[2]!.answer(200, { _id: first!._id })
  await flushPromises()
  expect(saved().at(-1)).toMatchObject([{ uploaded: [{ _id: first!._id, name: 'a.png' }], failed: [] }])
  expect(upload.findAll('img')).toHaveLength(0)
})

it('the place of a single file goes only to one that can be uploaded', async () => {
  const { upload, choose } = show({ _id: 'incident', _class: 'Incident' }, { multiple: false })
  const names = async () => {
    await flushPromises()
    return upload.findAll('img').map((image) => image.attributes('alt'))
  }
  choose('a.png')
  // `size` can't be assigned on a file, so a property of its own hides the real one and no large
  // content is needed. The file is turned down before it could push out `a.png`.
  upload.vm.onDocumentSelect([Object.defineProperty(photo('b.png'), 'size', { value: largestFile + 1 })])
  expect(await names()).toEqual(['a.png'])
  choose('c.png')
  expect(await names()).toEqual(['c.png'])
})

it('a photo whose upload was stopped or has failed is sent again under its id', async () => {
  const { upload, choose } = show({ _id: 'incident', _class: 'Incident' })
  choose('a.png')
  // Presses the last button on show. The first wait lets the button appear, the second lets the
  // request go out.
  const send = async () => {
    await flushPromises()
    await upload.findAll('button').at(-1)!.trigger('click')
    await flushPromises()
  }
  await send()
  // The first request is stopped while it is unanswered, the second after it failed with 500. Each
  // time the photo can be sent again, which makes three requests with one id between them.
  uploads.cancel(uploads.list[0]!)
  await send()
  sent[1]!.answer(500)
  await flushPromises()
  uploads.cancel(uploads.list[0]!)
  await send()
  expect(sent).toHaveLength(3)
  expect(new Set(sent.map((file) => dataOf(file)._id)).size).toBe(1)
})

it.each([
  [true, 2],
  [false, 0],
])(
  'two files of a form that goes while its record is being saved (%s) take %i requests, also when one is stopped',
  async (busy, times) => {
    const record = reactive<TulanRecord>({ _class: 'Incident' })
    const Form = defineComponent({
      setup() {
        // Three members are all that the form's record has to offer here; the cast covers the
        // rest.
        provideHostRecord({ record, busy, beingEdited: true } as EntityDetail)
        return () => h(ResourceUpload, { hideButtons: true, multiple: true })
      },
    })
    const form = mount(Form, { global: { plugins: [vuetify, texts] } })
    form.findComponent(ResourceUpload).vm.onDocumentSelect([photo('a.png'), photo('b.png')])
    record._id = 'new'
    // The form goes before the files are sent. With `busy` they stay in the queue for the record;
    // without it they are dropped, and the calls below find nothing to send.
    form.unmount()
    void uploads.send(record)
    await flushPromises()
    // Stops the last upload, if there is one. The second `send` must not start it again, so the
    // count stays at 2.
    uploads.list.slice(-1).forEach(uploads.cancel)
    void uploads.send(record)
    await flushPromises()
    expect(sent).toHaveLength(times)
  },
)

it('files that were chosen in an edit go when that is cancelled, and stay while it is saved', async () => {
  const screen = reactive({ record: { _id: 'incident' }, busy: false, beingEdited: true })
  const Form = defineComponent({
    setup() {
      provideHostRecord(screen as unknown as EntityDetail)
      return () => h(ResourceUpload, { hideButtons: true })
    },
  })
  const form = mount(Form, { global: { plugins: [vuetify, texts] } })
  // `sent` isn't emptied between the rounds, so the counts add up: a cancelled edit sends nothing,
  // and the 1 after the second round is the file of that round alone.
  for (const [busy, times] of [
    [false, 0],
    [true, 1],
  ] as const) {
    Object.assign(screen, { busy, beingEdited: true })
    form.findComponent(ResourceUpload).vm.onDocumentSelect([photo('a.png')])
    // The edit ends in both rounds; only `busy` tells saving from cancelling.
    screen.beingEdited = false
    void uploads.send(screen.record)
    await flushPromises()
    expect(sent).toHaveLength(times)
  }
})
