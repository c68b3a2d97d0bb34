/*
 * Checks how unsaved work survives lost answers and changes by others. The table lays a kept edit
 * over a newer record; the tests after it take a draft through sending, answers and typing on. The
 * record is changed in place, as a form would do it, and the draft reads it through its getter, so
 * each step depends on the state that the steps before it left.
 */
import { expect, test, vi } from 'vitest'
import { RestFailure } from '@/core/http/myrest'
import { draftOf } from './draft'
import { editAgain, isSaved, type KeptEdit } from './keptEdit'

// Each send asks for the work to be kept soon afterwards; here that does nothing.
vi.mock('@/core/leaving', () => ({ keepWork: vi.fn() }))

interface Visit {
  _id?: string
  complaint?: string
  notes?: string
  state?: string
  drugs?: { _id?: string; name: string }[]
}

const begun: Visit = { complaint: 'Dizzy' }
const typedOn: Visit = { ...begun, notes: 'Sent home' }
const corrected: Visit = { _id: 'x', complaint: 'Vertigo', state: 'COMPLETED' }
const open: Visit = { _id: 'x', complaint: 'Dizzy', state: 'OPEN' }
const closed: Visit = { ...open, state: 'CLOSED' }

// Each row has a name, the kept edit, the newest record, the fields expected and whether a change
// by others is replaced. What was sent counts as arrived if more of its changes are there than are
// still as before. With a part undone, complaint and notes are there and state is not: 2 against
// 1, so OPEN stays. With a part made by others, state is there and notes are not: 1 against 1, so
// the edit is made again.
test.each<[string, KeptEdit<Visit>, Visit, Partial<Visit>, boolean]>([
  [
    'a new record that arrived and was corrected',
    { before: {}, edited: begun, sent: [begun], isNew: true },
    corrected,
    corrected,
    false,
  ],
  [
    'typed on after the lost answer',
    { before: {}, edited: typedOn, sent: [begun], isNew: true },
    corrected,
    { ...corrected, notes: 'Sent home' },
    false,
  ],
  [
    'a change that arrived, and was corrected in another field',
    { before: open, edited: closed, sent: [closed] },
    { ...closed, complaint: 'Vertigo' },
    { state: 'CLOSED', complaint: 'Vertigo' },
    false,
  ],
  [
    'a list whose new entry arrived, and got its id',
    {
      before: open,
      edited: { ...open, drugs: [{ name: 'A' }] },
      sent: [{ ...open, drugs: [{ name: 'A' }] }],
    },
    { ...open, drugs: [{ _id: 'a', name: 'A' }] },
    { drugs: [{ _id: 'a', name: 'A' }] },
    false,
  ],
  ['a change that never arrived', { before: open, edited: closed, sent: [closed] }, open, closed, false],
  [
    'a change that never arrived, a part of which somebody else has made',
    { before: open, edited: { ...closed, notes: 'Sent home' }, sent: [{ ...closed, notes: 'Sent home' }] },
    closed,
    { state: 'CLOSED', notes: 'Sent home' },
    false,
  ],
  [
    'a change that arrived, a part of which somebody else has undone',
    {
      before: open,
      edited: { ...closed, ...typedOn, complaint: 'Vertigo' },
      sent: [{ ...closed, ...typedOn, complaint: 'Vertigo' }],
    },
    { ...open, ...typedOn, complaint: 'Vertigo' },
    { state: 'OPEN', notes: 'Sent home' },
    false,
  ],
  [
    'a change of what somebody else has changed',
    { before: open, edited: { ...open, complaint: 'Headache' } },
    { ...open, complaint: 'Vertigo' },
    { complaint: 'Headache' },
    true,
  ],
])('an edit is laid over the newest record: %s', (_case, kept, newest, expected, replacesOthers) => {
  // The edit is written into this copy; `newest` must stay as it was for the comparison below.
  const record = { ...newest }
  expect(editAgain(record, kept)).toBe(replacesOthers)
  expect(record).toMatchObject(expected)
  expect(isSaved(newest, kept)).toBe(JSON.stringify(record) === JSON.stringify(newest))
})

test('what a rule of the server has emptied goes, and what an answer merely lacks stays', () => {
  const record: Visit = { ...closed, notes: 'Sent home' }
  const draft = draftOf(() => record)
  draft.arrive()
  // This lacks complaint and notes, which the record still has, so both are in doubt. The newer
  // copy below has a complaint but no notes: only the notes go.
  const answer = { _id: 'x', state: 'OPEN' }
  Object.assign(record, answer)
  draft.arrive(answer)
  expect(draft.isUnclear()).toBe(true)
  draft.renew(open)
  expect(record).toEqual(open)
  expect(draft.isUnclear()).toBe(false)
})

test('what was sent is kept until an answer comes; a refusal is one', async () => {
  const record: Visit = { ...begun }
  const draft = draftOf(() => record)
  const fail = (status: number) =>
    draft.send(() => Promise.reject(new RestFailure(null, status))).catch(() => {})
  // The server has refused this one, so it is taken out of what was sent. Status 0 means no
  // answer, and that one stays.
  await fail(400)
  expect(draft.edit(true).sent).toBeUndefined()
  await fail(0)
  // Typed after sending: what was sent is a copy, and doesn't get the notes.
  record.notes = 'Sent home'
  expect(draft.edit(true)).toMatchObject({ edited: typedOn, sent: [begun], isNew: true })
  draft.arrive()
  expect(draft.edit(false).sent).toBeUndefined()
})

test('whoever types on in a new row goes on in it, with the id that it has got', async () => {
  const row: { _id?: string; name: string } = { name: 'A' }
  const record: Visit = { _id: 'x', drugs: [row] }
  const draft = draftOf(() => record)
  await draft.send(async () => {})
  row.name = 'AB'
  // A shallow copy, taken before the answer replaces the list: it still holds the row object that
  // the user types in.
  const typed = { ...record }
  Object.assign(record, { drugs: [{ _id: 'a', name: 'A' }] })
  draft.arrive()
  draft.typeOn(typed)
  // The row differs from what was sent, so the merged contents are written into the same object.
  expect(record.drugs![0]).toBe(row)
  expect(row).toEqual({ _id: 'a', name: 'AB' })
})

test('what was chosen from a list stays in that list as it is', async () => {
  const offered = { _id: 'a', name: 'A', dose: '5 mg' }
  const record: Visit = { _id: 'x', drugs: [offered] }
  const draft = draftOf(() => record)
  await draft.send(async () => {})
  const typed = { ...record, notes: 'Twice a day' }
  // The server's row has no dose. Written into the offered one, it would delete the dose there; as
  // that is unchanged since it was sent, the record takes the new row instead.
  Object.assign(record, { drugs: [{ _id: 'a', name: 'A' }] })
  draft.arrive()
  draft.typeOn(typed)
  expect(record).toMatchObject({ notes: 'Twice a day', drugs: [{ name: 'A' }] })
  expect(offered.dose).toBe('5 mg')
})
