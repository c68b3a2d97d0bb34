/*
 * Pins down three rules of print templates: which one is the default, who owns a copy prepared for
 * editing, and which fields are still offered as columns.
 */
import { expect, test } from 'vitest'
import {
  availableColumns,
  defaultTemplateOf,
  preparePrintTemplateForEditing,
  type RiskAssessmentPrintTemplate,
} from './printTemplate'

const generic = (name: string, languageId?: string) =>
  ({ name, languageId, defaultityBehaviour: 'GENERIC_DEFAULT' }) as const

// In the first case the `DEFAULT` template wins over two generic ones that match the language. In
// the second `b` wins over `a` as the last match, and `TR` equals `tr`. In the last both languages
// are missing, which doesn't count as a match.
test.each<[RiskAssessmentPrintTemplate[], string | undefined, string | undefined]>([
  [[generic('a', 'TR'), { name: 'own', defaultityBehaviour: 'DEFAULT' }, generic('b', 'TR')], 'tr', 'own'],
  [[generic('a', 'tr'), generic('b', 'TR'), generic('c', 'EN')], 'tr', 'b'],
  [[{ name: 'a', languageId: 'tr', defaultityBehaviour: 'REGULAR' }], 'tr', undefined],
  [[generic('a')], undefined, undefined],
])('the default of %j in %s is %s', (templates, language, name) => {
  expect(defaultTemplateOf(templates, language)?.name).toBe(name)
})

test.each([
  [undefined, 'plant'],
  ['depot', 'depot'],
])('the copy of a template that belongs to %s belongs to %s', (ownerId, owner) => {
  expect(preparePrintTemplateForEditing({ ownerId }, 'plant').ownerId).toBe(owner)
})

test('fields without a code, the district and those in use are not offered', () => {
  // Only `photo` and `risks` may remain: the empty code and `district` are dropped by rule,
  // `dangers` because a column has it.
  const elements = ['photo', '', 'district', 'dangers', 'risks'].map((code) => ({ code, name: code }))
  expect(availableColumns(elements, [{ field: 'dangers' }]).map(({ field }) => field)).toEqual([
    'photo',
    'risks',
  ])
})
