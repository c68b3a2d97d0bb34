/*
 * Checks that the one shared builder gathers criteria without changing its callers' lists, and how
 * merged criteria treat ids that are already listed. Each test starts with `createQuery`, since
 * the builder would otherwise go on with the query of the test before.
 */
import { expect, it } from 'vitest'
import type { EmployeeQuery } from './employeeQuery'
import { employeeQueryBuilderService as builder } from './employeeQueryBuilderService'

it('collects criteria, and leaves a finished query alone', () => {
  const companies = ['c1']
  const query = builder.createQuery().setNotPaged().setCompanyIds(companies).addCompanyIds('c2').getQuery()
  // `query` is the live object, so `fields` still reaches it after `getQuery`, while an undefined
  // location doesn't even add a key.
  builder.setFields(['name']).addLocation(undefined)
  expect(query).toEqual({ notPaged: true, companyIds: ['c1', 'c2'], fields: ['name'] })
  // `setCompanyIds` stores the caller's own array, so adding has to build a new list instead of
  // pushing.
  expect(companies).toEqual(['c1'])

  expect(builder.createQuery().addEmployeeIds(['e1']).addEmployeeIds('e2').getQuery()).toEqual({
    ids: ['e1', 'e2'],
  })
  expect(query).not.toHaveProperty('ids')
})

it.each<[string, EmployeeQuery, EmployeeQuery, EmployeeQuery]>([
  [
    'keeps common ids in the new order',
    { ids: ['e1', 'e2', 'e3'] },
    { ids: ['e3', 'e9', 'e1'] },
    { ids: ['e3', 'e1'] },
  ],
  ['finds nobody without a common id', { ids: ['e1'] }, { ids: ['e9'] }, { ids: ['notexistantdummyid'] }],
  ['adds no ids of its own', {}, { ids: ['e9'] }, {}],
  [
    'replaces everything else',
    { companyIds: ['c1'] },
    { companyIds: ['c9'], gender: 'MALE' },
    { companyIds: ['c9'], gender: 'MALE' },
  ],
])('merging criteria %s', (_rule, present, criteria, expected) => {
  builder.createQuery().addEmployeeIds(present.ids).addCompanyIds(present.companyIds)
  expect(builder.intersectQuery(criteria).getQuery()).toEqual(expected)
})
