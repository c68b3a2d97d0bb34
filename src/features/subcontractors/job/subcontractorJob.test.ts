/*
 * Checks `movesFrom` against a table of state, rights and expected target states. `toEqual`
 * compares the order too, so rearranging the moves of a state in `jobMoves` breaks its row.
 */
import { expect, test } from 'vitest'
import { movesFrom, type SubcontractorJobState } from './subcontractorJob'

const manager = { creates: true, decides: false, isSecurity: false }
const approver = { creates: false, decides: true, isSecurity: false }
const both = { creates: true, decides: true, isSecurity: false }
const firm = { creates: false, decides: false, isSecurity: false }

// SUSPENDED tells `manager` from `both`: AWAITING_APPROVAL is open only to those who create
// without deciding, so `both` keeps IN_PROGRESS alone.
test.each<[SubcontractorJobState, typeof firm, SubcontractorJobState[]]>([
  ['AWAITING_FOR_INITIAL_INPUT', firm, ['AWAITING_APPROVAL']],
  ['REJECTED', firm, ['AWAITING_APPROVAL']],
  ['AWAITING_FOR_INITIAL_INPUT', approver, []],
  ['AWAITING_APPROVAL', approver, ['APPROVED', 'REJECTED']],
  ['AWAITING_APPROVAL', manager, []],
  ['APPROVED', approver, []],
  ['SUSPENDED', manager, ['IN_PROGRESS', 'AWAITING_APPROVAL']],
  ['SUSPENDED', both, ['IN_PROGRESS']],
  ['IN_PROGRESS', { ...both, isSecurity: true }, []],
])('a job that is %s may be moved by %o to %j', (state, rights, targets) => {
  expect(movesFrom(state, rights).map(({ toState }) => toState)).toEqual(targets)
})
