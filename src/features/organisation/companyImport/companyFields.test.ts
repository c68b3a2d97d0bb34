/*
 * Checks which contracts are offered for an import of companies and which columns the sheet gets
 * from them. The helpers at the top build small contracts, scopes and references, and each test
 * reduces the result to the property it is about: ids, field names, letters or the disabled flag.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { applicableContracts, companyFields } from './companyFields'

// The last check compares English wording, so the real texts have to be there before the tests
// run.
beforeAll(() => useRealTexts('en'))

const contract = (_id: string, fields: object = {}) => ({
  _id,
  name: _id,
  contractScopeRef: { _id: 'SAFETY' },
  ...fields,
})
const scopes = [{ _id: 'SAFETY', name: 'Safety', supportedManagingRoles: ['SAFETY_SPECIALIST'] }]
const refs = (...ids: string[]) => ids.map((_id) => ({ _id, name: _id, type: 'Job' }))

test('contracts come in the order of the tenant, without old ones and those of an unknown scope', () => {
  const contracts = [
    contract('A'),
    contract('B', { obsolete: true }),
    contract('C', { contractScopeRef: { _id: 'GONE' } }),
    contract('D', { primary: true }),
  ]
  const found = (applicableEventContractRefs: object) =>
    applicableContracts({ contracts, scopes }, { applicableEventContractRefs } as never).map(({ _id }) => _id)
  // The references run from D to A, and the result keeps that order. C falls out because its scope
  // GONE isn't among the scopes, B because it is obsolete, and X because no contract has that id.
  expect(found({ Job: refs('D', 'C', 'B', 'A', 'X') })).toEqual(['D', 'A'])
  expect(found({ JOB: refs('A') })).toEqual(['A'])
  expect(found({})).toEqual([])
})

/**
 * The contract with the id P is the primary one, and SAFETY is the enabled module unless a case
 * names others.
 */
const fieldsOf = (place: { isTurkish: boolean; osgb: boolean }, ids: string[] = [], modules = ['SAFETY']) =>
  companyFields(
    { isTurkey: () => place.isTurkish, osgb: place.osgb },
    { isModuleEnabled: (module) => modules.includes(String(module)) },
    ids.map((_id) => ({ ...contract(_id, { primary: _id === 'P' }), scope: scopes[0]! })),
  )

test('the columns follow the country, the modules and the contracts, with letters in the order of a sheet', () => {
  const names = (...given: Parameters<typeof fieldsOf>) =>
    fieldsOf(...given).map(({ fieldName }) => fieldName)
  // SAFETY is enabled here, yet `sgkNo` and `naceCode` stay out, as they need a Turkish tenant
  // too.
  expect(names({ isTurkish: false, osgb: true })).toEqual(['name', 'address', 'totalNumberOfEmployees'])
  expect(names({ isTurkish: true, osgb: false }, ['A'], ['INTEGRATION_HR'])).toEqual([
    'name',
    'uniqueName',
    'provinceId',
    'districtId',
    'address',
    'totalNumberOfEmployees',
    'A_uniqueId',
  ])

  // Seven columns of the company and three for each of the seven contracts make 28, so positions
  // 24 to 27 cover the step from Z to AA.
  const all = fieldsOf({ isTurkish: true, osgb: true }, ['P', ...'ABCDEF'])
  expect(all.slice(24).map(({ usualIndex }) => usualIndex)).toEqual(['Y', 'Z', 'AA', 'AB'])
  const isOff = Object.fromEntries(all.map(({ fieldName, disabled }) => [fieldName, disabled]))
  expect(isOff).toMatchObject({
    name: undefined,
    P_uniqueId: false,
    P_contractStartDate: true,
    P_contractEndDate: false,
    A_contractEndDate: true,
  })
  const last = all.find(({ fieldName }) => fieldName === 'P_contractEndDate')!
  expect(last.name).toContain(' end of contract (P assignment)')
})
