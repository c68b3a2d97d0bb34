/*
 * Pins down two decisions about repeating requests: whether a request does no harm when sent
 * twice, and whether a failure leaves open what the server did. Both are tables of plain cases,
 * with no server involved.
 */
import { expect, it } from 'vitest'
import { recordTypes } from '@/catalog/recordTypes'
import { unexpectedPage } from './htmlPage'
import { isRepeatable, isUnanswered } from './repeatable'

const id = '65a1b2c3d4e5f60718293a4b'

// A second POST without an id could create a second record. In a list, one record without an id is
// enough to refuse.
it.each<[string, string, unknown, boolean]>([
  ['POST', 'zone', { name: 'Depot' }, false],
  ['POST', 'zone', { _id: id }, true],
  ['POST', 'zone', [{ _id: id }, { name: 'Depot' }], false],
  ['POST', 'resource/binary-resource/base-64', { resource: {} }, false],
  ['POST', 'resource/managed-resource/update-dates', [{}], true],
  ['POST', 'video-resource/bunny/upload-session', { title: 'Ladders' }, true],
  ['POST', 'employee/contact', { employeeId: 'e1', email: 'ada@example.com' }, true],
  ['POST', 'tokened-content/a1b2/save-quiz', { _id: id }, true],
  ['POST', 'tokened-content/a1b2/create-quiz', { quizSpecRef: {} }, false],
  ['PUT', 'form', { _id: id }, true],
  ['PUT', 'checklist-spec/revision/rollback', { _id: id }, false],
  ['PUT', `simple-task/${id}/setDueDate`, 1, true],
  ['PUT', `company/${id}/osha`, { year: 2026 }, true],
  ['DELETE', `zone/${id}`, undefined, true],
  ['GET', `simple-task/${id}/complete`, undefined, true],
])('%s %s with %j may be sent twice: %s', (method, path, data, expected) => {
  expect(isRepeatable({ method, url: `https://server/rest/tulan/${path}?a=1`, data })).toBe(expected)
})

it('a new record of any type may be sent twice if it has its own id', () => {
  const refused = recordTypes.filter(
    ({ path }) => !isRepeatable({ method: 'POST', url: `/rest/tulan/${path}`, data: { _id: id } }),
  )
  // Comparing the list itself makes a failing run name the record types concerned.
  expect(refused).toEqual([])
})

// The body can settle what the status leaves open: a bare 503 is in doubt, one with
// `STARTUP_NOT_FINISHED` is not.
it.each([
  [0, null, true],
  [502, '<html>', true],
  [503, null, true],
  [503, { Def: 'STARTUP_NOT_FINISHED' }, false],
  [504, null, true],
  [500, null, false],
  [502, unexpectedPage, false],
  [-1, null, false],
])('status %i with %j leaves open what was done: %s', (status, data, expected) => {
  expect(isUnanswered({ status, data })).toBe(expected)
})
