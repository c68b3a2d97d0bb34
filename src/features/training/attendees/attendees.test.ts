/*
 * Checks how attendees are ordered, which scopes are offered, and how a chosen scope becomes an
 * employee query. The first two need plain data only; the last runs against a test server, whose
 * answers depend on the path and whose recorded requests show what was asked.
 */
import { expect, test } from 'vitest'
import { testServer } from '@/core/http/testServer'
import type { Employee } from '@/features/employees'
import { byTurkishName, orders } from './choices'
import { findWithin, type Narrowing, scopesFor } from './scopes'

const server = testServer()

test('names are in Turkish order, numbers by their value', () => {
  const named = ['Işık', 'İpek', 'Çağla', 'Ceren', 'Deniz', 'Isa'].map((name) => ({ name }))
  expect(byTurkishName(named).map(({ name }) => name)).toEqual([
    'Ceren',
    'Çağla',
    'Deniz',
    'Isa',
    'Işık',
    'İpek',
  ])
  // `10` follows `9` because numbers are compared as such; a missing number and an empty one both
  // rank last.
  const numbered: Employee[] = ['B1', undefined, '10', 'A2', '9', ''].map((internalUniqueName) => ({
    internalUniqueName,
  }))
  const byNumber = numbered.toSorted(orders[2]!.sortFunction)
  expect(byNumber.map(({ internalUniqueName }) => internalUniqueName || '-')).toEqual([
    '9',
    '10',
    'A2',
    'B1',
    '-',
    '-',
  ])
})

// Only `LOCATION` is available, so the scopes that need another module drop out, while the risk
// group needs none.
test.each([
  [1, 'departmentsWithinRestriction'],
  [2, 'companyEmployeesWithinRestriction'],
])('%i companies offer %s', (count, expected) => {
  const offered = scopesFor(count, (module) => module === 'LOCATION').map(({ _id }) => _id)
  expect(offered).toEqual([
    'allEmployeesWithinRestriction',
    expected,
    'locationWithinRestriction',
    'riskGroupWithinRestriction',
  ])
})

const base = { companyIds: ['c1', 'c2'], ids: ['e1', 'e2', 'e3'] }
test.each<[Narrowing['scope'], object, string[]]>([
  ['companyEmployeesWithinRestriction', { companyIds: ['x'] }, ['e1']],
  ['departmentsWithinRestriction', { departmentIds: ['x'] }, ['e1']],
  ['locationWithinRestriction', { locationIds: ['x'] }, ['e1']],
  ['riskGroupWithinRestriction', { includeOnlyEmployeesInRiskGroupIds: ['x'] }, ['e1']],
  // Its members are e3 and somebody who isn't offered.
  ['employeeGroupWithinRestriction', { ids: ['e3'] }, ['e1']],
  // The set names nobody in particular, but has one employee beside its criteria.
  ['employeeSetWithinRestriction', { gender: 'MALE' }, ['e1', 'e2']],
])('%s asks the server', async (scope, expected, found) => {
  // Teams and sets are looked up before the employees, so those two paths get answers of their
  // own; the employee query finds `e1` alone.
  server.answer = ({ path }) => {
    if (path.includes('membership'))
      return { body: { list: [{ groupableRef: { _id: 'e3' } }, { groupableRef: { _id: 'e9' } }] } }
    if (path.includes('custom-employee-group'))
      return { body: { _id: 'x', query: { ids: [], gender: 'MALE' }, additionalEmployeeIds: ['e2'] } }
    return { body: { list: [{ _id: 'e1' }] } }
  }
  const ids = await findWithin({ scope, chosenId: 'x', companyIds: base.companyIds, employeeIds: base.ids })
  expect(ids).toEqual(found)
  // The last matching request, as a lookup may have come before it.
  const sent = server.seen.findLast(({ path }) => path === 'tulan/employee/query')!
  // What a row expects replaces the same key of `base`: for the team, `e1` to `e3` intersected
  // with `e3` and `e9` leave `e3`.
  expect(sent.body).toEqual({ notPaged: true, fields: expect.any(Array), ...base, ...expected })
})
