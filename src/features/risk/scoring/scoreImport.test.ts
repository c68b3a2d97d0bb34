/*
 * Checks which score columns an import offers for each method and how the import's method is
 * settled. The method tests mock the allowed methods, then wait for the choices and one more tick
 * before they look at the outcome.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { managingEntityService } from '@/core/tenants/managingEntityService'
import type { ScoringMethod } from './riskScoring'
import { scoreAfterActionImportFields, scoreImportFields, useImportMethod } from './scoreImport'

test.each<[ScoringMethod | undefined, string, string]>([
  ['FINE_KINNEY', 'severity probability frequency', 'frequency severity probability'],
  ['MATRIX', 'severity probability', 'severity probability'],
  [
    'PEAR_MATRIX_COMBINED',
    'severity probability consequenceTaxonomies',
    'severity probability consequenceTaxonomies',
  ],
  ['SIMPLIFIED', 'simpleScore', 'simpleScore'],
  [undefined, '', ''],
])('the columns of %s', (method, before, after) => {
  const names = (fields: { fieldName: string }[]) => fields.map(({ fieldName }) => fieldName).join(' ')
  expect(names(scoreImportFields(method))).toBe(before)
  // Every expected name gets the suffix, while the empty list of no method stays empty.
  // Fine-Kinney's columns come in another order after the action.
  expect(names(scoreAfterActionImportFields(method))).toBe(after.replace(/\w+/g, '$&OnActionTaken'))
})

// Kestra is allowed for the record but never offered for imports. A given method that is not on
// offer gives way to the first choice, or to null when nothing is chosen automatically.
test.each([
  ['MATRIX', true, 'MATRIX'],
  ['FINE_KINNEY', true, 'SIMPLIFIED'],
  ['FINE_KINNEY', false, null],
  ['KESTRA', false, null],
])('an import set to %s that chooses by itself (%s) ends with %s', async (given, choosesFirst, expected) => {
  const allowed = ['KESTRA', 'SIMPLIFIED', 'MATRIX']
  vi.spyOn(managingEntityService, 'getApplicableRiskScoringMethods').mockResolvedValue(allowed)
  const settings = reactive({ riskScoringMethod: given })
  const scoring = useImportMethod('Risk', settings, { choosesFirst })
  await vi.waitFor(() => expect(scoring.choices.map(({ value }) => value)).toEqual(['SIMPLIFIED', 'MATRIX']))
  await nextTick()
  // No method is null in the settings but undefined on the returned object.
  expect([settings.riskScoringMethod, scoring.method]).toEqual([expected, expected ?? undefined])
})

// The last import's method replaces an empty or automatic choice, but not one that the user made.
test.each([
  ['nobody has chosen yet', {}, undefined, 'MATRIX'],
  ['the first one on offer stands there', { choosesFirst: true }, undefined, 'MATRIX'],
  ['the user was quicker', {}, 'SIMPLIFIED', 'SIMPLIFIED'],
])('the method of the last import, when %s', async (_case, options, chosen, expected) => {
  vi.spyOn(managingEntityService, 'getApplicableRiskScoringMethods').mockResolvedValue([
    'SIMPLIFIED',
    'MATRIX',
  ])
  const settings = reactive<{ riskScoringMethod?: string | null }>({ riskScoringMethod: null })
  const scoring = useImportMethod('Risk', settings, options)
  await vi.waitFor(() => expect(scoring.choices).toHaveLength(2))
  await nextTick()
  // Must come before `takeStored`, since the case is about a user who chose before the stored
  // settings arrived.
  if (chosen) scoring.chosen = chosen
  scoring.takeStored({ record: { riskScoringMethod: 'MATRIX', fields: [] }, places: {} } as never)
  await nextTick()
  expect(scoring.method).toBe(expected)
})
