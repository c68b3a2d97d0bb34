/*
 * Registers the module `M` anew for each row and reads it back: a registration replaces the one
 * before, so a primary without classes leaves no primary from earlier rows.
 */
import { expect, it } from 'vitest'
import { moduleEntityClasses } from './moduleEntityClasses'

it.each([
  ['X', undefined, ['X'], 'X'],
  [['X', 'Y'], undefined, ['X', 'Y'], 'X'],
  [['X'], 'Z', ['X'], 'Z'],
  [undefined, 'Z', [], null],
])('a module with the classes %j and the primary %j', (classes, primary, owned, main) => {
  moduleEntityClasses.register('M', classes, primary)
  expect(moduleEntityClasses.getEntityClasses('M')).toEqual(owned)
  expect(moduleEntityClasses.getPrimaryEntity('M')).toBe(main)
  expect(moduleEntityClasses.hasEntities('M')).toBe(owned.length > 0)
})
