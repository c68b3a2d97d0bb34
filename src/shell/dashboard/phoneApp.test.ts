/*
 * Checks who is pointed to the phone app and which store links an edition gets.
 */
import { expect, it } from 'vitest'
import { type Profile, SessionUser } from '@/core/session/sessionUser'
import { storeAddresses, wouldUseApp } from './phoneApp'

// The plain user is the base case; each later row changes one thing that rules the app out: a
// firebaseId, the kind of user, the edition.
it.each([
  [{}, 'Tasmolinde', true],
  [{ properties: { firebaseId: 'token' } }, 'Tasmolinde', false],
  [{ _class: '.SubcontractorUser' }, 'Tasmolinde', false],
  [{}, 'My Brisko', false],
])('suggests the app to %j of %s: %s', (fields, edition, isSuggested) => {
  const user = new SessionUser({ _id: 'u', account: { _id: 'u' }, ...fields } as Profile)
  expect(wouldUseApp(user, edition)).toBe(isSuggested)
})

it('leads an edition with an app of its own to that one', () => {
  expect(storeAddresses('MORVANEL Test').Android).toContain('morvanel')
  expect(storeAddresses('Quillmar').Android).toContain('tasmolinde')
})
