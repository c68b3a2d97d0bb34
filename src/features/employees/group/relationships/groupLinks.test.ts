/*
 * Checks how links between records and a group are worked out: which records must be sent, in what
 * order and shape, and which records can be linked at all.
 */
import { expect, test } from 'vitest'
import { byGroups } from '../../coverage/strategy'
import { appliesToGroups, changedRecords, listsGroup, type StrategyOwner } from './groupLinks'

const group = { _id: 'g', name: 'Welders' }
const strategy = (...ids: string[]) => ({
  requirementStrategy: {
    _class: byGroups,
    dynamicGroupRefs: ids.map((_id) => ({ _id, type: 'x', name: _id })),
  },
})

test('sends additions before removals, and nothing that is as it was', () => {
  const records: StrategyOwner[] = [
    { _id: 'leaves', _class: '.Policy', ...strategy('other', 'g') },
    { _id: 'stays', ...strategy('g') },
    { _id: 'risk', riskAffected: strategy('other') },
  ]
  // 'leaves' goes from listed to not listed, 'risk' the other way, and 'stays' is already as
  // wanted, so two records are expected out of three.
  const wanted = new Map(Object.entries({ leaves: false, stays: true, risk: true }))
  const [added, removed, ...others] = changedRecords(records, wanted, group)
  expect(others).toEqual([])
  expect(added).toEqual({
    _id: 'risk',
    riskAffected: {
      requirementStrategy: expect.objectContaining({
        dynamicGroupRefs: [expect.anything(), expect.objectContaining(group)],
      }),
    },
  })
  // A removal also carries actualType, taken here from _class; the addition above has none.
  expect(removed).toEqual({ _id: 'leaves', _class: '.Policy', actualType: '.Policy', ...strategy('other') })
  // The records passed in still have their former links, because the changes are made on copies.
  expect(records.map((record) => listsGroup(record, group))).toEqual([true, true, false])
})

test.each<[StrategyOwner, boolean]>([
  [{}, false],
  [{ requirementStrategy: { _class: '.CompanyBasedRequirementStrategy' } }, false],
  [{ requirementStrategy: { _class: byGroups } }, true],
])('%j can be linked: %s', (record, expected) => expect(appliesToGroups(record)).toBe(expected))
