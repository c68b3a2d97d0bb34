/*
 * Checks that deleting a set spares its findings, against a small server that keeps one set and
 * one finding in memory. The deletion itself is mocked with each possible outcome, while the reads
 * and updates around it go to that server. What remains in the two variables afterwards shows
 * whether the findings were taken out or put back.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { entityService } from '@/core/records/entityService'
import type { Ncr } from '../ncr/ncr'
import type { NcrSet } from './ncrSet'
import { deleteWithoutFindings } from './setFindings'

const walk = { _id: 'walk', name: 'Dock walk', type: 'NCRSET' }
let set: NcrSet
let entered: Ncr

beforeEach(() => {
  // The set lists two findings, but only `shaft` names it as an origin. `older` stands for one
  // that was pulled in, so it needs no update of its own.
  set = { _id: 'walk', name: 'Dock walk', ncrRefs: [{ _id: 'shaft' }, { _id: 'older' }] as NcrSet['ncrRefs'] }
  entered = { _id: 'shaft', state: 'Open', stemmingEntityRefs: [walk] }
  testServer(({ method, path, body }) => {
    const isSet = path.includes('non-conformity-set')
    // A stored record replaces the variable, so later reads see what the code under test has
    // written.
    if (method === 'PUT' && isSet) set = body as NcrSet
    if (method === 'PUT' && !isSet) entered = body as Ncr
    if (path.endsWith('/query')) return { body: { list: [entered, { _id: 'older' }] } }
    return { body: isSet ? set : entered }
  })
})

// `listed` counts the set's references and `origins` those of `shaft`. Both are 0 when the
// findings stay out, and 2 and 1 when they are back.
test.each([
  ['is gone', async () => ({ removed: true }), { listed: 0, origins: 0 }],
  ['waits for an approval', async () => ({ removed: false, isRequested: true }), { listed: 0, origins: 0 }],
  ['may not be deleted', async () => ({ removed: false }), { listed: 2, origins: 1 }],
  ['could not be deleted', async () => false as const, { listed: 2, origins: 1 }],
  ['is there after a crash', () => Promise.reject(new Error('x')), { listed: 2, origins: 1 }],
])('an inspection that %s', async (_case, answer, expected) => {
  vi.spyOn(entityService, 'deleteEntity').mockImplementation(answer)
  // The crash case rejects after the findings are put back. Its error is swallowed so that the
  // result can still be compared.
  await deleteWithoutFindings(set).catch(() => {})
  expect({ listed: set.ncrRefs?.length, origins: entered.stemmingEntityRefs?.length }).toEqual(expected)
})

test('what others change of an inspection that stays is kept', async () => {
  vi.spyOn(entityService, 'deleteEntity').mockImplementation(async () => {
    // Happens while the deletion is under way, when the stored references are already emptied, and
    // so plays the part of another user's change.
    set = { ...set, name: 'Night walk', ncrRefs: [{ _id: 'new' }] as NcrSet['ncrRefs'] }
    return { removed: false }
  })
  await deleteWithoutFindings(set)
  // The references taken out come first, followed by the one added meanwhile, and the new name
  // survives because the newest set is read before it is written.
  expect(set).toMatchObject({
    name: 'Night walk',
    ncrRefs: [{ _id: 'shaft' }, { _id: 'older' }, { _id: 'new' }],
  })
})
