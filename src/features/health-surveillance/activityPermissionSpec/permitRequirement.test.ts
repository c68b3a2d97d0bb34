/*
 * Checks how missing permits are found and counted, and how an incomplete requirement is filled in
 * before editing. The first test feeds the same four employees to the list of lacking codes and to
 * the tiles, so both have to agree about them.
 */
import { expect, test } from 'vitest'
import type { ActivityPermission, ApprovalStatus } from '../activityPermission/activityPermission'
import { lackingCodes, permitTiles } from './permitCoverage'
import { completeStrategy } from './permitRequirement'

const [crane, height] = [
  { _id: 'CRANE', name: 'Operating a crane' },
  { _id: 'HEIGHT', name: 'Work at height' },
]
const permit = (
  dutyId: string,
  approvalStatus?: ApprovalStatus,
  creationDate?: number,
): ActivityPermission => ({ dutyId, approvalStatus, creationDate })
const rowOf = (_id: string, records: ActivityPermission[]) => ({ _id, employee: { _id }, records })

// Without creation dates the later one in the list holds; with dates the higher one does, even
// when it is listed first.
test('a permit that was refused is missing; of two for one kind of work the later one holds', () => {
  const rows = [
    rowOf('all', [permit('CRANE', 'APPROVED'), permit('CRANE', 'APPROVED'), permit('HEIGHT', 'APPROVED')]),
    rowOf('refused later', [
      permit('CRANE', 'APPROVED'),
      permit('CRANE', 'DENIED'),
      permit('HEIGHT', 'APPROVED'),
    ]),
    rowOf('refused later, listed first', [
      permit('CRANE', 'DENIED', 2),
      permit('CRANE', 'APPROVED', 1),
      permit('HEIGHT', 'APPROVED'),
    ]),
    rowOf('undecided', [permit('CRANE')]),
  ]
  const codes = [crane!, height!]
  expect(rows.map((row) => lackingCodes(row, codes).map(({ _id }) => _id))).toEqual([
    [],
    ['CRANE'],
    ['CRANE'],
    ['CRANE', 'HEIGHT'],
  ])
  // `employees` and `records` are empty, so the figures can only come from the rows.
  const tiles = permitTiles({ employees: [], records: [], rows }, codes)
  // Four employees, one lacking nothing and three lacking something; 3 + 2 + 2 + 0 = 7 approved
  // permits; 4 × 2 = 8 required; 0 + 1 + 1 + 2 = 4 missing. Given and missing don't add up to 8,
  // as outdated and double approvals count as given.
  expect(tiles.map(({ count }) => count)).toEqual([4, 1, 3, 7, 8, 4])
})

test('a requirement that has lost part of its strategy can be edited', () => {
  const groups = [{ type: 'GROUP', _id: 'g', name: 'Crane drivers' }]
  const requirement = { requirementStrategy: { dynamicGroupRefs: groups } }
  completeStrategy(requirement)
  expect(requirement.requirementStrategy).toEqual({
    _class: '.CustomEmployeeGroupBasedRequirementStrategy',
    dynamicGroupRefs: groups,
  })
})
