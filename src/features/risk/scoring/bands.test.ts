/*
 * Checks the path from inputs to score and from score to band, and how lists filter, show and
 * order the result. Tables of cases run over the limits of each method's bands, and later tests
 * cover the advice texts, the computed scores and the table cells. The real English texts are
 * loaded before each test, since the band functions return translated words.
 */
import { beforeEach, expect, test } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { t } from '@/ui/translate'
import { riskDefinition, riskScoringDisplayService as display } from './bands'
import { effectiveScore, type RiskScoring, type Score, type ScoringMethod } from './riskScoring'
import { withScore } from './scales'
import { riskBandCell } from './scoreCells'

beforeEach(() => useRealTexts('en'))

// Each row gives a method, some scores, and the text and style they must all share. Rows that name
// a class expect the text but no style, except for the simplified method. A score that is no
// number has no band, yet Fine-Kinney still gives it the warning style. The PEAR scores are
// rounded first, so 24.5 counts as 25 and 12.4 as 12.
test.each<[string | undefined, (Score | undefined)[], string, string | undefined]>([
  ['FINE_KINNEY', [400], 'Intolerable risk', 'alert-danger'],
  ['FINE_KINNEY', [399, 200], 'High risk', 'alert-m-danger'],
  ['FINE_KINNEY', [199, 70], 'Substantial risk', 'alert-m-danger'],
  ['FINE_KINNEY', [69, 20], 'Possible risk', 'alert-warning'],
  ['FINE_KINNEY', [19, 0.1], 'Negligible risk', 'alert-success'],
  ['FINE_KINNEY', ['many'], '', 'alert-warning'],
  ['.FineKinneyRiskScoring', [400], 'Intolerable risk', undefined],
  ['MATRIX', [25], 'Intolerable', 'alert-danger'],
  ['MATRIX', [24, 15], 'High', 'alert-m-danger'],
  ['MATRIX', [14, 8], 'Medium', 'alert-warning'],
  ['MATRIX', [7, 2], 'Low', 'alert-success'],
  ['MATRIX', [1], 'Negligible', 'alert-d-success'],
  ['MATRIX', ['many', undefined], '', undefined],
  ['PEAR_MATRIX_COMBINED', [25, 24.5], 'Unacceptable', 'alert-danger'],
  ['PEAR_MATRIX_COMBINED', [15, 16, 20], 'Significant', 'alert-m-danger'],
  ['PEAR_MATRIX_COMBINED', [5, 7, 12.4, 26], 'Notable (ALARP)', 'alert-warning'],
  ['PEAR_MATRIX_COMBINED', [2, 4], 'Acceptable', 'alert-success'],
  ['PEAR_MATRIX_COMBINED', [1], 'Negligible', 'alert-primary'],
  ['x.PearMatrixCombinedScoring', [16], 'Significant', undefined],
  ['SIMPLIFIED', [1], 'Minor', 'alert-success'],
  ['.SimpleRiskScoring', [3], 'Critical', 'alert-danger'],
  ['SIMPLIFIED', ['2'], '', 'alert-warning'],
  ['SIMPLIFIED', [0, 4], '', undefined],
  ['KESTRA', ['0F', '1E', '2B'], 'Acceptable', 'alert-success'],
  ['KESTRA', ['1F', '2C', '3C', '4A'], 'Low', 'alert-warning'],
  ['KESTRA', ['2F', '3D', '4E', '5C', '6A'], 'Medium', 'alert-m-danger'],
  ['KESTRA', ['4F', '5D', '6B', '7C'], 'High', 'alert-m-danger'],
  ['KESTRA', ['6F', { score: '7D' }], 'Very high', 'alert-danger'],
  ['KESTRA', ['8A', '3G', {}], '', undefined],
  ['OTHER', [5], '', undefined],
  [undefined, [5], '', undefined],
])('%s calls %j "%s"', (method, scores, text, style) => {
  for (const score of scores)
    expect([riskDefinition(score, method), display.getRiskAlertClass(method, score)]).toEqual([text, style])
})

test('every score of a matrix has its advice', () => {
  // Only the last part of the key is compared. Both 1 and 'x' end in NEGLIGABLE: the first is in
  // the fifth step, which has no word of its own, and the second is in no step.
  const words = [25, 15, 8, 2, 1, 'x'].map((score) =>
    display.getMatrixRiskDescriptionKey(score).split('.').pop(),
  )
  expect(words).toEqual(['NOT_TOLERABLE', 'SERIOUS', 'IMPORTANT', 'PROBABLE', 'NEGLIGABLE', 'NEGLIGABLE'])
  // A key that `t` returns unchanged counts as a missing text.
  for (let score = 1; score <= 25; score++)
    for (const key of [display.getMatrixRiskDescriptionKey(score), display.getPearRiskDescriptionKey(score)])
      expect(t(key)).not.toBe(key)
})

/**
 * Gives the six Kestra factors one value, so their sum is 6, 12 or 18 and the letter A, C or F.
 */
const factors = (value: number) => ({
  probability: value,
  technicalPrecautions: value,
  pastIncidents: value,
  training: value,
  ppe: value,
  legislationConformity: value,
})

// A missing input means no score, even if an old one is stored: 21 disappears because `frequency`
// is absent. Inputs foreign to the method are ignored, so the matrix gives 3 × 4 = 12 despite a
// frequency of 6. For '4C', the sum 12 gives (12 − 6) × 6 / 13 ≈ 2.8, floored to index 2, and 3 +
// 1 makes the digit.
test.each<[ScoringMethod, RiskScoring, Score | undefined]>([
  ['FINE_KINNEY', { probability: 0.2, frequency: 3, severity: 7 }, 4.2],
  ['FINE_KINNEY', { probability: 3, severity: 7, riskScore: 21 }, undefined],
  ['MATRIX', { probability: 3, severity: 4, frequency: 6 }, 12],
  ['KESTRA', { ...factors(1), severity: 0, effect: 0 }, '0A'],
  ['KESTRA', { ...factors(2), severity: 3, effect: 1 }, '4C'],
  ['KESTRA', { ...factors(3), severity: 5, effect: 2 }, '7F'],
  ['KESTRA', { ...factors(3), severity: 5 }, undefined],
  ['KESTRA', { probability: 3, severity: 5, effect: 2 }, undefined],
])('%s scores %j as %s', (method, inputs, score) => {
  expect(withScore(method, inputs).riskScore).toBe(score)
})

test('lists show the score that counts, and order mixed methods by gravity', () => {
  // Listed in the expected sort order. The first has a final score but a `riskScore` of 0, so it
  // counts as not scored and gets no band.
  const scorings = [
    { _class: '.FineKinneyRiskScoring', riskScore: 0, finalScore: 450 },
    { _class: '.FineKinneyRiskScoring', riskScore: 42 },
    { _class: '.KestraRiskScoring', riskScore: { score: '5D' } },
    { _class: '.MatrixRiskScoring', riskScore: 25 },
    { _class: '.FineKinneyRiskScoring', riskScore: 120, finalScore: 450 },
  ]
  const cells = (type: 'filter' | 'sort') => scorings.map((one) => riskBandCell(one, type, {}, { kind: '' }))
  expect(cells('filter')).toEqual(['', 'Possible risk', 'High', 'Intolerable', 'Intolerable risk'])
  expect(scorings.map(effectiveScore)).toEqual([450, 42, '5D', 25, 450])
  // Sorting the distinct keys must give back the same list, which holds only if they rise
  // strictly; two equal keys would shorten the expected side.
  expect(cells('sort')).toEqual(
    [...new Set(cells('sort'))].toSorted((one, other) => Number(one) - Number(other)),
  )
})
