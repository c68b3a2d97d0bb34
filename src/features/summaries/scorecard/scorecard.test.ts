/*
 * Checks the bands of scores, the text and sort value of group cells, and the choice and order of
 * groups.
 */
import { beforeAll, expect, it } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import type { AlertSummary } from '../summary'
import { includedGroups, scoreTone } from './scorecard'
import { groupCell } from './scorecardColumns'

// The cells are compared with English words, so the real texts have to be loaded first.
beforeAll(() => useRealTexts('en'))

it('colours a score by its band', () => {
  expect([80, 79, 50, 49].map(scoreTone)).toEqual(['success', 'info', 'info', 'error'])
})

// With 1 of 3 missing the cell shows 67% but sorts by 66.67. A count without a total gives 0, and
// no count gives 100.
it.each<[Partial<AlertSummary> | undefined, string, number]>([
  [undefined, 'Complete', 100],
  [{ _class: '.CompaniesSummary', count: 0 }, 'Complete', 100],
  [{ _class: '.CompaniesSummary', count: 1, totalItems: 4 }, 'Missing', 0],
  [{ count: 3, totalItems: 12 }, '75% 3 missing', 75],
  [{ count: 1, totalItems: 3 }, '67% 1 missing', 66.67],
  [{ count: 3 }, '0% 3 missing', 0],
  [{ totalItems: 5 }, '100% 0 missing', 100],
])('the cell of %j says "%s"', (summary, text, rank) => {
  expect(String(groupCell(summary as AlertSummary, 'display')).replace(/<[^>]*>/g, '')).toBe(text)
  expect(groupCell(summary as AlertSummary, 'sort')).toBe(rank)
})

it('puts the chosen groups of one category side by side', () => {
  const groups = ['A1', 'B1', 'C1', 'A2'].map((_id) => ({ _id, name: _id, category: _id[0]! }))
  // `GONE` matches no group and drops out. The order comes from `groups`, not from this list.
  const scoreCardItems = ['B1', 'A2', 'GONE', 'A1'].map((_id) => ({ summaryGroupRef: { _id } }))
  expect(includedGroups(groups, { scoreCardItems }).map(({ _id }) => _id)).toEqual(['A1', 'A2', 'B1'])
  expect(includedGroups(groups)).toEqual([])
})
