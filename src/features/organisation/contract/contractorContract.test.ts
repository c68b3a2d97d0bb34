/*
 * Checks the rule for the length of workplace numbers, the names by which contracts are shown and
 * sorted, and the query that narrows a choice of contracts.
 */
import { expect, test } from 'vitest'
import { byDisplayName, choiceQuery, displayNameOf, isOwnWorkplace } from './contractorContract'

test.each([
  ['1'.repeat(23), true],
  ['1'.repeat(26), false],
  [undefined, false],
])('a contract may name a workplace with the number %s: %s', (sgkNo, expected) =>
  expect(isOwnWorkplace({ sgkNo })).toBe(expected),
)

test('contracts are chosen by code and name', () => {
  const contracts = [{ name: 'Çatı' }, { name: 'Bakım', uniqueName: 'B-1' }, { name: 'Badana' }]
  // By name alone Badana would come before Bakım; the code B-1 in front puts Bakım first.
  expect(byDisplayName(contracts).map(displayNameOf)).toEqual(['B-1 - Bakım', 'Badana', 'Çatı'])
  const record = { ownerId: 't', companyRef: { _id: 'c' } }
  expect(choiceQuery('managingEntityIsPrincipal', record)).toEqual({ ownerIds: ['t'] })
  expect(choiceQuery('notFromEntityCompanyRef', record)).toEqual({ companyIds: ['c'] })
  expect(choiceQuery('notFromEntityCompanyRef', { ownerId: 't' })).toBeUndefined()
  expect(choiceQuery(undefined, record)).toEqual({})
})
