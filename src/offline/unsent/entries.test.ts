/*
 * Checks how queued writes are grouped into entries. The writes go through the queue of a test
 * device and are read back for one user. Each entry is then reduced to the first letter of its id,
 * its number of writes, and the method of its own write or else its owner's name.
 */
import { expect, test } from 'vitest'
import { setAside, unsentWrites } from '../device/queue'
import { id, queue, useDevice } from '../device/testDevice'
import { entriesOf } from './entries'

useDevice()

const inspection = {
  type: 'com.halvestor.tulan.model.checklist.inspection.Inspection',
  _id: id('i'),
  name: 'Dock',
}
const answer = (letter: string) =>
  queue('POST', 'inspection-checklist-item', { _id: id(letter), inspectionRef: inspection })
const entries = async () =>
  entriesOf(await unsentWrites('ayse')).map(({ id, writes, own, owner }) => [
    id[0],
    writes.length,
    own?.method ?? owner?.name,
  ])

test('an inspection is one entry, with its answers and their photos', async () => {
  await answer('a')
  await queue('POST', 'zone', { _id: id('z') })
  await answer('b')
  // The photo names only answer a. That answer is an item of the inspection, so the photo becomes
  // the third write of i.
  await queue('POST', 'resource/managed-resource', { _id: id('f'), ownerEntityRefs: [{ _id: id('a') }] })
  expect(await entries()).toEqual([
    ['i', 3, 'Dock'],
    ['z', 1, 'POST'],
  ])
  await queue('PUT', 'inspection', { _id: id('i') })
  expect(await entries()).toEqual([
    ['i', 4, 'PUT'],
    ['z', 1, 'POST'],
  ])
})

test('what was said about a change goes with it', async () => {
  await queue('PUT', 'zone', { _id: id('z') })
  await queue('POST', 'entity-history', { _id: id('n'), entityRef: { _id: id('z'), name: 'Dock' } })
  expect(await entries()).toEqual([['z', 2, 'PUT']])
})

test('a change that was set aside can be decided on without a newer one', async () => {
  await queue('PUT', 'zone', { _id: id('z'), name: 'Older' })
  const [older] = await unsentWrites('ayse')
  // This write now has a problem, so the two later ones can't join it and share a second entry.
  await setAside(older!, { reason: 'refused', status: 409 })
  await queue('PUT', 'zone', { _id: id('z'), name: 'Newer' })
  await queue('PUT', 'zone', { _id: id('z'), name: 'Newest' })
  expect(await entries()).toEqual([
    ['z', 1, 'PUT'],
    ['z', 2, 'PUT'],
  ])
})
