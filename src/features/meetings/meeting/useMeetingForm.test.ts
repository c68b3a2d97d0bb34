/*
 * Runs useMeetingForm inside a bare mounted component, with a test server answering its calls. The
 * cases cover the companies whose agenda is asked for, the replacing of a decision, the end that
 * moves with the start, and the name given on saving. Each case opens a form of its own through
 * open.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { testServer } from '@/core/http/testServer'
import { registerRecordModule } from '@/framework/records/recordModules'
import meetingModule from './module'
import { type MeetingPageProps, useMeetingForm } from './useMeetingForm'

// Vitest hoists this above the imports, so the modules under test already load with the empty
// asset.
vi.mock('@/core/assetFile', () => ({ readAssetFile: async () => ({}) }))

registerRecordModule(meetingModule, { address: 'meeting', listTitle: 'Meetings', states: {} })

const decision = { _id: 'd1', name: 'Fence', agendaRef: { _id: 'a1' }, responsible: 'Ada' }
/**
 * Only a query that mentions MeetingDecision gets the decision; other calls get an empty list, so
 * the agenda starts empty.
 */
const server = testServer(({ body }) => ({
  body: { list: JSON.stringify(body).includes('MeetingDecision') ? [decision] : [] },
}))
const [mill, farm] = ['mill', 'farm'].map((_id) => ({ _id, name: _id, type: 'COMPANY' }))

async function open(props: MeetingPageProps) {
  // Setup runs synchronously within mount, so this is assigned before it is returned.
  let opened!: ReturnType<typeof useMeetingForm>
  mount(
    defineComponent(() => {
      opened = useMeetingForm(props)
      return () => h('p')
    }),
  )
  // Lets the first reads finish, so that callers find the decisions loaded.
  await flushPromises()
  return opened
}

test('a new meeting deals with what the chosen companies have, or else its own', async () => {
  const opened = await open({ isNew: true, meeting: { _id: 'm1', companyRefs: [mill!] } })
  // Each choice sends another query, so only the latest one counts.
  const askedFor = () =>
    server.seen.findLast(({ path }) => path === 'tulan/meeting-content-item/query')!.body as object
  // Mill is the home company: it keeps attending when only farm is chosen, and its agenda is read
  // when nothing is chosen.
  for (const [chosen, companyIds, attending] of [
    [[farm!], ['farm'], [mill, farm]],
    [[], ['mill'], [mill]],
  ] as const) {
    opened.selectedCompanies.value = [...chosen]
    await flushPromises()
    expect(askedFor()).toMatchObject({ companyIds })
    expect(opened.form.companyRefs).toEqual(attending)
  }
})

test('what was taken out of a decision is gone from the list too', async () => {
  const { form } = await open({ meeting: { _id: 'm1', companyRefs: [mill!] } })
  expect(form.decisions).toEqual([decision])
  // The saved row replaces the old one whole; merging would keep agendaRef and responsible.
  form.putDecision({ _id: 'd1', name: 'Fence' })
  expect(form.decisions).toEqual([{ _id: 'd1', name: 'Fence' }])
})

test('a meeting that is put off keeps its length', async () => {
  const opened = await open({ isNew: true, meeting: { _id: 'm1', companyRefs: [mill!] } })
  const { meeting } = opened.form
  const startAt = (start: number) => {
    meeting.dueDate = start
    opened.startChanged(start)
  }
  // The first start only sets the point to measure from. Going from 1000 to 5000 then adds 4000 to
  // the end, 1600 becoming 5600.
  startAt(1000)
  meeting.endDate = 1600
  startAt(5000)
  expect(meeting.endDate).toBe(5600)
  // startChanged also reads the next mandatory date, which should settle before the test ends.
  await flushPromises()
})

test('a meeting that a colleague has moved is named after its new date', async () => {
  // Noon UTC keeps the day of the month the same in nearly all time zones.
  const stored = { _id: 'm1', name: 'Toplantı', companyRefs: [mill!], dueDate: Date.UTC(2026, 4, 4, 12) }
  const { form } = await open({ meeting: { ...stored } })
  await form.screen.edit()
  form.meeting.location = 'Hall 3'
  const { answer } = server
  // From here on, reading the meeting gives a date three days later, and a PUT echoes its body.
  server.answer = async (call) => {
    if (call.path !== 'tulan/meeting/m1' && call.method !== 'PUT') return answer(call)
    return { body: call.method === 'PUT' ? call.body : { ...stored, dueDate: Date.UTC(2026, 4, 7, 12) } }
  }
  await form.screen.save()
  expect(server.seen.find(({ method }) => method === 'PUT')?.body).toMatchObject({
    name: expect.stringMatching(/^07-05-2026 /),
    location: 'Hall 3',
  })
})
