/*
 * Checks that unsaved input of a drill form outlives the form and comes back only where it
 * belongs. `visit` plays one opening of the form, from filling it to leaving it, and the tests
 * chain visits to see what one hands to the next. Between visits only the stored drafts and the
 * signed-in user carry over, and both are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { setKeyStore } from '@/core/crypto/deviceSeal'
import { findCreated } from '@/core/records/findCreated'
import { page, type SessionUserLike } from '@/core/page'
import { draftOf } from '@/framework/records/lifeCycle/draft'
import type { KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { drafts } from '@/offline/drafts'
import type { Drill } from './drill'
import { useDrillCopy } from './drillCopy'

// A bare mock answers undefined, so a kept new drill counts as never stored until a test says
// otherwise.
vi.mock('@/core/records/findCreated', () => ({
  findCreated: vi.fn(),
  noteCreated: vi.fn(),
  outcomeOf: vi.fn(),
}))

const signIn = (_id: string) => (page.user = { _id } as SessionUserLike)
const [a, b] = [
  { _id: 'a', type: 'COMPANY' },
  { _id: 'b', type: 'COMPANY' },
]

/** Opens the form, does something in it and leaves; answers with what the form was filled with. */
async function visit(
  drill: Drill,
  work: (drill: Drill, save: (stored?: Drill) => void) => void = () => {},
  beingEdited = true,
) {
  // Stands for the life of the page: stopping it is leaving the form.
  const scope = effectScope()
  // A copy, because the tests pass the same drill to several visits and `work` changes it.
  const record = reactive(structuredClone(drill)) as Drill
  const onRestored = vi.fn()
  const edit = draftOf(() => record)
  const isNew = !drill._id
  const screen = {
    record,
    beingEdited,
    keptEdit: () => edit.edit(isNew),
    continueEdit(kept: KeptEdit<Drill>) {
      edit.touch(isNew)
      return edit.editAgain(kept, isNew)
    },
  }
  const onSaved = scope.run(() => useDrillCopy(screen, onRestored))!
  // The draft is read asynchronously, and nothing is kept before that is done; `work` must not
  // start earlier.
  await settled()
  // A snapshot from before `work`, which goes on changing the record.
  const filled = JSON.parse(JSON.stringify(record)) as Drill
  work(record, (stored) => {
    Object.assign(record, stored)
    edit.arrive()
    // Comes after the stored values are on the record, because the key for further typing is made
    // from the new `_id`.
    onSaved()
  })
  scope.stop()
  await settled()
  // Empty when nothing was filled in; otherwise the one flag tells whether somebody else's change
  // was replaced.
  return { filled, restored: onRestored.mock.calls.flat() as boolean[] }
}
/** Sealing and opening take their turns. */
async function settled(): Promise<void> {
  // Waiting for a write and a read of an unrelated entry lets those begun before finish first.
  await drafts.write({ other: Math.random() })
  await drafts.read('other')
}
const kept = () => drafts.keys('drillFormData')

beforeEach(() => {
  let key: CryptoKey | undefined
  // The key lives in memory for one test, and the first one made wins.
  setKeyStore({ load: async () => key, keep: async (made) => (key ??= made) })
  localStorage.clear()
  signIn('ayse')
})

test('only what was changed comes back, to the same drill and user', async () => {
  const drill = { _id: 'd1', name: 'Fire', location: 'Yard', companyRefs: [a] }
  await visit(drill, (one) => (one.name = 'Flood'))
  // Another drill, a new drill of the same company, and the same drill merely looked at must all
  // stay untouched.
  expect((await visit({ ...drill, _id: 'd2' })).restored).toEqual([])
  expect((await visit({ companyRefs: [a] })).restored).toEqual([])
  expect((await visit(drill, undefined, false)).restored).toEqual([])
  signIn('can')
  expect((await visit(drill)).restored).toEqual([])
  signIn('ayse')
  const { filled, restored } = await visit({ ...drill, location: 'Hall' })
  // The location was never typed, so the newly stored "Hall" stands beside the typed name.
  expect(filled).toMatchObject({ name: 'Flood', location: 'Hall' })
  expect(restored).toEqual([false])
  // Somebody else has given the drill another name since.
  expect((await visit({ ...drill, name: 'Earthquake' })).restored).toEqual([true])
})

test("a new drill's own company stays the first", async () => {
  const drill = { companyRefs: [a] }
  await visit(drill, (one) => (one.companyRefs = [b, a]))
  expect((await visit({ companyRefs: [b] })).restored).toEqual([])
  // The draft holds b before a, but the form's own company is moved to the front.
  expect((await visit(drill)).filled.companyRefs).toEqual([a, b])
})

test('nothing is kept of an untouched form, or of one that was saved or given up', async () => {
  await visit({ companyRefs: [a] })
  expect(kept()).toEqual([])
  await visit({ _id: 'd1' }, (drill) => (drill.name = 'Fire'))
  await visit({ _id: 'd2' }, (drill) => (drill.name = 'Fire'))
  // This visit saves d1 and so forgets its draft; that of d2 stays.
  await visit({ _id: 'd1' }, (_, save) => save())
  expect(kept()).toEqual(['drillFormData-d2'])
})

test('what is typed while a new drill is stored is kept for that drill', async () => {
  await visit({ companyRefs: [a] }, (drill, save) => {
    drill.name = 'Fire'
    // From here the draft belongs to d1 and no longer to the company, so the location typed next
    // is kept under the new key.
    save({ _id: 'd1' })
    drill.location = 'Yard'
  })
  expect(kept()).toEqual(['drillFormData-d1'])
  const { filled } = await visit({ _id: 'd1', name: 'Flood', companyRefs: [a] })
  // The name was saved before, so the stored "Flood" wins; only the location was still unsaved.
  expect(filled).toMatchObject({ name: 'Flood', location: 'Yard' })
})

test('a drill whose answer was lost is not begun anew: what was typed after that waits in its own form', async () => {
  const sent = { name: 'Fire', companyRefs: [a] }
  // Writes a draft as a new drill leaves it after two attempts at saving, both without an answer.
  const keep = (edited: Drill) =>
    drafts.write({
      'drillFormData-a': {
        before: { companyRefs: [a] },
        edited,
        sent: [sent, edited],
        isNew: true,
        keptAt: 1,
      },
    })
  // Only the first attempt has arrived.
  vi.mocked(findCreated).mockImplementation(async (_address, { location }: Drill) =>
    location ? undefined : { ...sent, _id: 'd1' },
  )
  // The stored drill already holds all that was typed, so the draft is dropped and not moved.
  await keep(sent)
  expect((await visit({ companyRefs: [a] })).restored).toEqual([])
  expect(kept()).toEqual([])
  // The attempt with the location is looked up first and not found, then the older one is found as
  // d1. The draft moves there, because the location is still unsaved.
  await keep({ ...sent, location: 'Yard' })
  expect((await visit({ companyRefs: [a] })).restored).toEqual([])
  const { filled } = await visit({ ...sent, _id: 'd1', name: 'Flood' })
  expect(filled).toMatchObject({ name: 'Flood', location: 'Yard' })

  // No attempt has arrived, so the new form gets everything back.
  vi.mocked(findCreated).mockResolvedValue(undefined)
  await keep(sent)
  expect((await visit({ companyRefs: [a] })).filled).toEqual(sent)
})
