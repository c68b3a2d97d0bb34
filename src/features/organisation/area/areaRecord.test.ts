import { expect, test } from 'vitest'
import { type AreaRecord, moveToCompany } from './areaRecord'

test('a record that moves to another company leaves the old one and its places behind', () => {
  const [mill, farm] = ['mill', 'farm'].map((_id) => ({ _id, name: _id, type: 'COMPANY' }))
  const record: AreaRecord = { companyRef: mill, companyRefs: [mill!], locationRef: { _id: 'yard' } }
  moveToCompany(record, farm)
  expect(record).toEqual({ companyRef: farm, companyRefs: [farm] })
})
