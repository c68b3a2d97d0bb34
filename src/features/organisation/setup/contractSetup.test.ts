/*
 * Checks the rules of the contract wizard's data without a server: which scopes are offered, how
 * weights are shared, and what replaces a removed assignment. The fixtures are shared, while
 * setupWithAll gives a fresh setup each time, so that changes in one test don't reach another.
 */
import { expect, test } from 'vitest'
import {
  assignmentsOf,
  isMonetaryAmountInputted,
  newContractSetup,
  offeredScopes,
  removeAssignment,
  switchScope,
} from './contractSetup'
import { capacityWindow } from './scopeReads'

const scopes = ['A', 'B', 'C', 'D'].map((_id) => ({ _id, name: _id, supportedManagingRoles: ['ONE', 'TWO'] }))
/**
 * B1 comes first, so scope B leads the offers although A leads the scopes.
 */
const contracts = ['B1', 'D1', 'A1', 'B2', 'C1', 'A2', 'D2'].map((_id) => ({
  _id,
  contractScopeRef: { _id: _id[0]! },
  obsolete: _id === 'D1',
}))
/**
 * A2 and D2 are left out and D1 is obsolete, so scope D has no usable contract and disappears.
 */
const Job = ['A1', 'B1', 'B2', 'C1', 'D1'].map((_id) => ({ _id }))
const offers = offeredScopes({ contracts, scopes }, { applicableEventContractRefs: { Job } })

function setupWithAll() {
  const setup = newContractSetup()
  for (const offer of offers) switchScope(setup, offer, true)
  return setup
}

test('a tenant is offered the scopes of its contracts that are still in use', () => {
  expect(offers.map((offer) => offer.contracts.map(({ _id }) => _id))).toEqual([['B1', 'B2'], ['A1'], ['C1']])
  // B has two contracts, so none is chosen beforehand.
  expect(setupWithAll().scopes.map(({ contractId }) => contractId)).toEqual([undefined, 'A1', 'C1'])
})

test('switching a scope divides the weights anew', () => {
  // An amount of zero counts as entered, since only the type is checked.
  const setup = Object.assign(setupWithAll(), { amount: 0 })
  expect(isMonetaryAmountInputted(setup)).toBe(true)
  // The sum is now about 146.7, beyond the accepted range of 99 to below 101.
  setup.scopes[0]!.weight = 80
  expect(isMonetaryAmountInputted(setup)).toBe(false)
  switchScope(setup, offers[1]!, false)
  expect(setup.scopes.map(({ weight }) => weight)).toEqual([50, 50])
})

test('a job that loses its only assignment gets a place for each role', () => {
  const draft = setupWithAll().scopes[1]!
  removeAssignment(draft, assignmentsOf(draft)[0]!)
  expect(assignmentsOf(draft)).toMatchObject([
    { managingRole: 'ONE', defaultAssignment: true },
    { managingRole: 'TWO', defaultAssignment: false },
  ])
})

// Months count from 0 here: the window runs from 1 November 2024 to the last millisecond of
// February 2025.
test('capacity is asked for four whole months around the start', () => {
  expect(capacityWindow(new Date(2024, 11, 31).getTime())).toEqual({
    beginDate: new Date(2024, 10, 1).getTime(),
    endDate: new Date(2025, 2, 1).getTime() - 1,
  })
})
