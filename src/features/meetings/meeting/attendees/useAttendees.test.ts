import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { Meeting } from '../meeting'
import { attendeeFor } from './attendees'
import { useAttendees } from './useAttendees'

const person = (_id: string) => ({ _id, name: _id, type: 'EMPLOYEE' })
const [mill, farm] = ['mill', 'farm'].map((_id) => ({ _id, type: 'COMPANY' }))
/**
 * Can sits in both committees, which shows whether a person is invited twice.
 */
const committees: Record<string, string[]> = { mill: ['Ada', 'Can'], farm: ['Can', 'Ela'] }

/**
 * What the server answers as the attendees of a stored meeting. Tests replace it to change the
 * list.
 */
let invited: Record<string, object> | null
/**
 * Requests for attendees get `invited`; others are taken as a query for committees and get a seat
 * for each member of the companies asked for.
 */
const server = testServer(({ path, body }) =>
  path.includes('meeting-attendees')
    ? { body: invited }
    : {
        body: {
          list: (body as { companyIds: string[] }).companyIds.flatMap((company) =>
            committees[company]!.map((name) => ({
              _id: name,
              groupableRef: person(name),
              companyRefs: [{ _id: company }],
            })),
          ),
        },
      },
)
// The cache is emptied so that no test sees the answers of an earlier one. The second row has no
// person, as after a deletion, and must not show up.
beforeEach(() => {
  clearCache()
  invited = { 1: { entityRef: person('Ada'), role: 'CHAIR' }, 2: { entityRef: null } }
})

/**
 * Sets up the screen and waits for the first read. The scope holds the composable's effects
 * outside a component, and the record is returned through the reactive screen, so that assigning
 * to it triggers them.
 */
async function attendeesOf(record: Meeting, isNew: boolean, save = vi.fn(async () => record)) {
  const screen = reactive({
    record,
    beingEdited: isNew,
    save,
    needs() {},
  }) as unknown as EntityDetail<Meeting>
  const attendees = effectScope().run(() => useAttendees(screen, isNew))!
  await flushPromises()
  return { attendees, record: screen.record, screen, save }
}
const namesOf = (references: Meeting['attendeeRefs']) => references?.map(({ _id }) => _id)

test('the committees of all companies are invited once each; guests stay, and whoever was removed is not back', async () => {
  const { attendees, record, save } = await attendeesOf({ companyRefs: [mill!] }, true)
  expect(namesOf(record.attendeeRefs)).toEqual(['Ada', 'Can'])
  await attendees.add({ entityRef: person('Guest') })
  record.companyRefs = [mill!, farm!]
  await flushPromises()
  // Ela comes with the second committee and stands before the guest, who was added earlier. Can is
  // there once although both committees have him.
  expect(namesOf(record.attendeeRefs)).toEqual(['Ada', 'Can', 'Ela', 'Guest'])
  expect(attendees.rows.map(({ entityRef }) => entityRef._id)).toEqual(namesOf(record.attendeeRefs))
  // Removed by hand while still in the farm's committee, so the change of companies below must not
  // bring him back. Ada goes because only the mill has her.
  await attendees.remove('Can')
  record.companyRefs = [farm!]
  await flushPromises()
  expect(namesOf(record.attendeeRefs)).toEqual(['Ela', 'Guest'])
  expect(save).not.toHaveBeenCalled()
})

test('a cancelled edit takes back its changes, and not a list that arrived meanwhile', async () => {
  const record: Meeting = { _id: 'm1', attendeeRefs: [person('Ada')] }
  const screen = reactive({ record, beingEdited: false, needs() {} }) as unknown as EntityDetail<Meeting>
  const attendees = effectScope().run(() => useAttendees(screen, false))!
  // The edit begins before the first list has arrived, as nothing has been flushed yet. Ada's row
  // therefore comes during the edit, and restore must drop only Can, not her.
  Object.assign(screen, { beingEdited: true })
  await flushPromises()
  await attendees.add({ entityRef: person('Can') })
  attendees.restore()
  expect(attendees.rows.map(({ entityRef }) => entityRef._id)).toEqual(['Ada'])
})

// One day ahead or one day back decides the case. Ela belongs only to the farm's committee, so she
// leaves a coming meeting with it; the guest is in no committee and stays in both.
test.each([
  ['leaves a coming meeting with the company', 1, ['Ada', 'Guest']],
  ['stays in the list of one that was held', -1, ['Ada', 'Ela', 'Guest']],
])('somebody of a company that is taken out %s', async (_, daysAhead, names) => {
  const guest = { ...person('Guest'), type: 'THIRD_PARTY_PERSON' }
  const attendeeRefs = [person('Ada'), person('Ela'), guest]
  invited = Object.fromEntries(attendeeRefs.map((entityRef) => [entityRef._id, { entityRef }]))
  // 86,400,000 milliseconds are one day.
  const dueDate = Date.now() + daysAhead * 86_400_000
  const meeting: Meeting = { _id: 'm1', dueDate, companyRefs: [mill!, farm!], attendeeRefs }
  const { attendees, record, screen } = await attendeesOf(meeting, false)
  // The edit starts only after the stored list has been read, so the change of companies works on
  // known rows.
  Object.assign(screen, { beingEdited: true })
  await flushPromises()
  record.companyRefs = [mill!]
  await flushPromises()
  expect(namesOf(record.attendeeRefs)).toEqual(names)
  expect(attendees.rows.map(({ entityRef }) => entityRef._id)).toEqual(names)
})

test('outside an edit a change is stored at once, or taken back', async () => {
  const save = vi.fn(async () => ({}))
  const { attendees, record } = await attendeesOf({ _id: 'm1', attendeeRefs: [person('Ada')] }, false, save)
  await attendees.add({ entityRef: person('Can') })
  expect(save).toHaveBeenCalledOnce()
  expect(namesOf(record.attendeeRefs)).toEqual(['Ada', 'Can'])
  // Refuses only the next save. The removal must then reject, and Ada has to be back in both the
  // record and the rows.
  save.mockRejectedValueOnce(new Error('Refused'))
  await expect(attendees.remove('Ada')).rejects.toThrow('Refused')
  expect(namesOf(record.attendeeRefs)).toEqual(['Ada', 'Can'])
  expect(attendees.rows).toHaveLength(2)
})

// The server sends null when nobody is left, which must give an empty list and not keep the old
// rows.
test.each([
  ['invited somebody', { 1: { entityRef: person('Ada') }, 2: { entityRef: person('Can') } }, ['Ada', 'Can']],
  ['removed everybody', null, []],
])('a saved meeting shows that a colleague has %s', async (_, now, names) => {
  const { attendees, record } = await attendeesOf({ _id: 'm1', attendeeRefs: [person('Ada')] }, false)
  expect(attendees.rows).toHaveLength(1)
  // The server's answer changes before `follow` is called, so the new rows can come only from
  // reading again.
  invited = now
  record.attendeeRefs = names.map(person)
  attendees.follow()
  await flushPromises()
  expect(attendees.rows.map(({ entityRef }) => entityRef._id)).toEqual(names)
})

// The refused read leaves company and occupation empty, but the person is still returned as a row.
test('whoever may not read employees can invite one all the same', async () => {
  server.answer = () => ({ status: 403 })
  expect(await attendeeFor(person('Ada'))).toMatchObject({ entityRef: { _id: 'Ada' } })
})
