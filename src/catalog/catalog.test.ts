/*
 * Checks the catalog's tables against each other where types can't. Most checks collect the
 * offending names and expect an empty list, so a failure shows which ones are wrong.
 */
import { expect, test } from 'vitest'
import { otherAddresses } from './addresses'
import { moduleIds } from './modules'
import { recordTypes } from './recordTypes'
import { entityRegistry } from './recordTypes/entityRegistry'
import { rightIds } from './rights'

/**
 * Skips null, undefined and empty ids, so a type without an owner or a module passes.
 */
const outside = (known: readonly string[], ids: (string | null | undefined)[]) =>
  ids.filter((id) => id && !known.includes(id))

test.each(Object.entries({ rightIds, moduleIds, otherAddresses }))('%s are sorted and unique', (_, ids) => {
  expect(ids).toEqual([...new Set(ids)].toSorted())
})

test('every class stands once, and so does the one that it belongs to', () => {
  const classes = recordTypes.map((type) => type.class)
  // Keeps second and later occurrences: ["a", "b", "a"] gives ["a"].
  expect(classes.filter((name, index) => classes.indexOf(name) !== index)).toEqual([])
  const owners = recordTypes.map((type) => type.itemOf)
  expect(outside(classes, owners)).toEqual([])
})

// They are put together from names and prefixes, which the type check can't follow.
test('the rights and modules of the record types exist', () => {
  const blocks = [...entityRegistry.values()].map(({ registry }) => registry)
  // A value may be one right or a list of them, and flat() evens that out.
  const rights = blocks.flatMap((block) => Object.values(block.authorizationRights).flat())
  const modules = blocks.map((block) => block.requiredModuleId)
  expect(outside(rightIds, rights)).toEqual([])
  expect(outside(moduleIds, modules)).toEqual([])
})
