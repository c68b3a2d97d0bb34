/*
 * Checks which columns the import of actions gains from the scoring method and the modules, and
 * which states it accepts.
 */
import { expect, test } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import type { ScoringMethod } from '../scoring/riskScoring'
import { preventiveImportFields } from './importFields'

function fieldsWith(method: ScoringMethod | undefined, ...modules: string[]) {
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' } })
  // Only the listed modules count as enabled. This must be set before the columns are built, since
  // they ask the current user.
  page.user.isModuleEnabled = (id) => modules.includes(id as string)
  return preventiveImportFields(method)
}

test.each<[ScoringMethod | undefined, string[], string]>([
  [undefined, [], ''],
  ['SIMPLIFIED', ['ZONE'], 'simpleScore zone'],
  ['FINE_KINNEY', [], 'severity probability frequency'],
  ['PEAR_MATRIX_COMBINED', ['ZONE', 'LOCATION'], 'severity probability consequenceTaxonomies location zone'],
])('method %s with the modules %j adds "%s", switched off', (method, modules, added) => {
  // Skips the nine fixed columns, from `name` to `findingDate`; another fixed column changes this
  // number.
  const further = fieldsWith(method, ...modules).slice(9)
  expect(further.map(({ fieldName }) => fieldName).join(' ')).toBe(added)
  expect(further.filter(({ disabled }) => !disabled)).toEqual([])
})

test('only a tenant with approvals imports held and abandoned actions', () => {
  const states = (...modules: string[]) =>
    fieldsWith(undefined, ...modules).find(({ fieldName }) => fieldName === 'state')!.valueMappings
  expect(states()).toMatchObject([{ id: 'Open' }, { id: 'Completed' }])
  // An empty object matches any entry, but the length of the list still has to be four.
  expect(states('PREVENTIVE_APPROVAL')).toMatchObject([
    {},
    {},
    { id: 'Canceled', hidden: true },
    { id: 'Suspended' },
  ])
})
