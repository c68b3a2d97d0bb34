/*
 * Checks how summaries are grouped by category, with three known groups of which two share the
 * category EXAMINATION.
 */
import { expect, it } from 'vitest'
import { type AlertSummary, summariesByCategory } from './summary'

const groups = [
  { _id: 'EXAMINATION', name: '', category: 'EXAMINATION' },
  { _id: 'INCOMPLETE', name: 'Incomplete', category: 'EXAMINATION' },
  { _id: 'TRAINING_SPEC', name: '', category: 'TRAINING_SPEC' },
]
const summary = (group: string, count?: number): AlertSummary => ({
  summaryType: 'DAILY',
  summaryGroupRef: { _id: group },
  count,
})

it('adds up what belongs together, without what has pages of its own or no known group', () => {
  const all = [
    summary('INCOMPLETE', 2),
    summary('TRAINING_SPEC', 9),
    summary('EXAMINATION', 3),
    summary('X', 5),
    summary('EXAMINATION'),
  ]
  // INCOMPLETE comes first, so its group gives the name. The count is 2 + 3 + 0, as the summary
  // without a count is listed but adds nothing.
  expect(summariesByCategory(all, groups)).toEqual([
    { category: 'EXAMINATION', name: 'Incomplete', count: 5, summaries: [all[0], all[2], all[4]] },
  ])
})
