/*
 * Checks the pure helpers of a set with tables of cases: its name, the display of its maturity,
 * the figures of a score and whether an action answers another record. No server is involved.
 */
import { beforeAll, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { maturityCell } from './maturity'
import { answersAnother, nameFor, scoreFigures } from './ncrSet'

// The expected names contain the translated ending "site inspection", so the English texts have to
// be loaded first.
beforeAll(() => useRealTexts('en'))

// A name with the standard ending is taken for a generated one and gets the new date, while "Night
// shift walk" is the user's own and stays.
test.each([
  [undefined, '05-03-2025 site inspection'],
  ['04-03-2025 site inspection', '05-03-2025 site inspection'],
  ['Night shift walk', 'Night shift walk'],
])('after a change of the date the name %s becomes %s', (name, expected) => {
  // Months count from 0, so 2 is March. The date is built in local time.
  expect(nameFor({ name, dateOfAudit: new Date(2025, 2, 5).getTime() })).toBe(expected)
})

test.each([
  [undefined, 'error', '0%'],
  [30, 'error', '30%'],
  [31, 'warning', '31%'],
  [99, 'warning', '99%'],
  [100, 'success', '100%'],
])('a maturity of %s is shown as %s', (percent, tone, text) => {
  expect(String(maturityCell(percent, 'display'))).toMatch(new RegExp(`text-${tone}.*>${text}$`))
  expect(maturityCell(percent, 'sort')).toBe(percent ?? 0)
})

// The Kestra scoring has a letter among its inputs, so its figures show no product. With an input
// missing, as in 4 without a probability, the product is 0 and the text stays empty.
test.each([
  [{ _class: '.FineKinneyRiskScoring', severity: 15, probability: 6, frequency: 3 }, '15 x 6 x 3 = 270'],
  [{ _class: '.MatrixRiskScoring', severity: 4, probability: 3 }, '4 x 3 = 12'],
  [{ _class: '.PearMatrixCombinedRiskScoring', severity: 2, probability: 5 }, '2 x 5 = 10'],
  [{ _class: '.KestraRiskScoring', probabilityLetter: 'B', effect: 2, severity: 3 }, 'B x 2 x 3'],
  [{ _class: '.MatrixRiskScoring', severity: 4 }, ''],
  [{ _class: '.SimpleRiskScoring', riskScore: 2 }, ''],
  [undefined, ''],
])('the figures of %o', (scoring, figures) => {
  expect(scoreFigures(scoring)).toBe(figures)
})

// The types are matched as part of a name and regardless of case. A missing type matches none of
// them, so it counts as another record.
test.each([
  ['com.halvestor.tulan.model.ncr.NonConformitySet', false],
  ['MACHINERY', false],
  ['NCR', true],
  ['.Incident', true],
  [undefined, true],
])('an action that also stems from %s answers another record: %s', (type, expected) => {
  // The first origin is the finding itself and is passed over by its id, which leaves the second
  // to decide.
  const stemmingEntityRefs = [
    { _id: 'finding', type: 'NCR' },
    { _id: 'other', type },
  ]
  expect(answersAnother({ stemmingEntityRefs }, { _id: 'finding' })).toBe(expected)
})
