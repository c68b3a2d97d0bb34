/*
 * Checks which places a record keeps when its companies change, through moveToCompany for a single
 * company and shareWith for several.
 */
import { expect, test } from 'vitest'
import { type AreaRecord, moveToCompany, shareWith } from './areaRecord'

test('a record that moves to another company leaves the old one and its places behind', () => {
  const [mill, farm] = ['mill', 'farm'].map((_id) => ({ _id, name: _id, type: 'COMPANY' }))
  const record: AreaRecord = { companyRef: mill, companyRefs: [mill!], locationRef: { _id: 'yard' } }
  moveToCompany(record, farm)
  // toEqual treats a member that is undefined as absent, so the cleared locationRef needs no
  // mention.
  expect(record).toEqual({ companyRef: farm, companyRefs: [farm] })
})

test.each([
  ['mill farm', 'zone yard'],
  ['farm mill', 'zone yard'],
  ['farm', undefined],
  ['', undefined],
])('of a record of the mill that is shared with "%s" the places are: %s', (names, places) => {
  // The record starts with the mill alone. As long as the mill is among the chosen companies, in
  // whatever position, zone and location stay; with the farm alone or nobody, both go.
  const [mill, ...chosen] = ['mill', ...names.split(' ').filter(Boolean)].map((_id) => ({ _id }))
  const record: AreaRecord = {
    companyRefs: [mill!],
    zoneRefs: [{ _id: 'zone' }],
    locationRef: { _id: 'yard' },
  }
  shareWith(record, chosen)
  const { companyRefs, zoneRefs, locationRef } = record
  expect(companyRefs).toEqual(chosen)
  expect(zoneRefs && `${zoneRefs[0]!._id} ${locationRef?._id}`).toBe(places)
})
