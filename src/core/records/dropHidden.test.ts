/*
 * Runs `dropHidden` on a record whose `person` is shown while `isPersonal` is true, then looks at
 * what the edit in place has left of it.
 */
import { expect, test } from 'vitest'
import { dropHidden } from './dropHidden'

interface Measured {
  isPersonal?: boolean
  person?: { _id: string }
}
const [ada, ben] = [{ _id: 'e1' }, { _id: 'e2' }]

// `{ ...ada }` is another object with equal content, so the untouched hidden value must be
// recognised by content.
test.each<[string, before: Measured, edited: Measured, person: object | undefined]>([
  ['is chosen and hidden in one edit', {}, { person: ada }, undefined],
  ['is hidden by this edit', { isPersonal: true, person: ada }, { person: ada }, undefined],
  ['was stored though hidden', { person: ada }, { person: { ...ada } }, ada],
  ['was stored though hidden, and is another now', { person: ada }, { person: ben }, undefined],
  ['is shown', { person: ada }, { isPersonal: true, person: ben }, ben],
])('a value that %s', (_case, before, edited, person) => {
  dropHidden(edited, before, ['person'], ({ isPersonal }) => isPersonal)
  expect(edited.person).toEqual(person)
})
