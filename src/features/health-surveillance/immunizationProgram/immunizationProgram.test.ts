/*
 * Checks which kinds of coverage a programme may have, depending on its stored strategy, the
 * module and the permission, and what a new strategy starts with.
 */
import { expect, test } from 'vitest'
import { byCompanyScale, byDepartment, byGroups } from '@/features/employees'
import { newStrategy, strategyKinds } from './immunizationProgram'

/**
 * The _id matters: strategyKinds looks at the strategy of a programme only when it has one.
 */
const ofGroups = { _id: 'p', requirementStrategy: { _class: byGroups } }
/**
 * Has a prefix before the kind, while the expected list holds the bare kind.
 */
const ofDepartment = { _id: 'p', requirementStrategy: { _class: `com.example${byDepartment}` } }

test.each([
  ['a new programme', {}, true, true, [byGroups, byCompanyScale]],
  ['a new one, of somebody who may not see groups', {}, true, false, []],
  ['one without the module', {}, false, true, [byCompanyScale]],
  ['a stored one for groups', ofGroups, true, true, [byGroups]],
  ['the same, of somebody who may not see groups', ofGroups, true, false, [byGroups]],
  ['an older one for a department', ofDepartment, true, true, [byGroups, byCompanyScale, byDepartment]],
])('%s can cover', (_, program, hasModule, maySeeGroups, kinds) =>
  expect(strategyKinds(program, { hasModule, maySeeGroups })).toEqual(kinds),
)

test('a programme of a company covers the employees of that company', () => {
  expect(newStrategy(byCompanyScale, { companyRef: { _id: 'c' } })).toMatchObject({ companyIds: ['c'] })
  // Without a company the list is empty and does not hold an undefined id.
  expect(newStrategy(byCompanyScale, {})).toMatchObject({ companyIds: [] })
})
