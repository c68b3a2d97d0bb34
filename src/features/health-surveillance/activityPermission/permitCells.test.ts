/*
 * Checks which name the two renderers show: the one in the shared `lookups` map comes first, and
 * the one a record kept serves for ids that the map lacks.
 */
import { expect, test } from 'vitest'
import { lookups } from '@/framework/renderers/lookups'
import { textOf } from '@/ui/html'
import { activityCodes, permitName } from './permitCells'

const binding = { kind: 'ANY' }

test('a kind of work has its current name, also where a record kept an earlier one', () => {
  lookups.activityPermissionsMap = { CRANE: { _id: 'CRANE', name: 'Operating a crane' } }
  const nameOf = (row: object) => permitName('p', 'filter', row, binding)
  expect(nameOf({ dutyId: 'CRANE', name: 'Crane' })).toBe('Operating a crane')
  expect(nameOf({ dutyId: 'GONE', name: 'Diving' })).toBe('Diving')

  const codesOf = (value: object | undefined, row = {}) => activityCodes(value, 'sort', row, binding)
  const diving = { _id: 'GONE', name: 'Diving' }
  expect(codesOf([{ _id: 'CRANE', name: 'Crane' }, diving])).toBe('Operating a crane, Diving')
  expect(codesOf({ _id: 'GONE' }, { name: 'Diving' })).toBe('Diving')
  // Without an id the value is passed over for the whole row, so the name comes from `diving`.
  expect(codesOf({ name: 'Crane' }, diving)).toBe('Diving')
  expect([codesOf([]), codesOf(undefined, diving)]).toEqual(['UNDEFINED', 'UNDEFINED'])
  // For display the names go into markup, where this one must stay text.
  expect(textOf(activityCodes([{ _id: 'X', name: '<b>' }], 'display', {}, binding) as never)).toBe('<b>')
})
