/*
 * Checks when a call can be sent and what its request holds, on people built by one helper; both
 * functions are pure, so nothing is posted.
 */
import { expect, test } from 'vitest'
import { type CallPerson, callRequest, isSendable } from './syncCall'

const person = (personType: CallPerson['personType'], _id: string, defaultType?: string): CallPerson => ({
  personType,
  personRef: { _id },
  defaultType,
})
const trainer = person('Trainer', 't', 'EMAIL')

// The trainer listed twice makes 2 trainers among 2 people, and 2 > 2 is false.
test.each([
  ['a trainer and an attendee', [trainer, person('Attendee', 'a', 'SMS')], true],
  ['a trainer alone', [trainer, trainer], false],
  ['nobody who trains', [person('Trainee', 'a', 'SMS'), person('Trainee', 'b', 'SMS')], false],
])('%s: can be called %s', (_, perPerson, expected) => {
  expect(isSendable({ perPerson })).toBe(expected)
})

test('a call names attendees by how they are reached, and no trainer', () => {
  // The last attendee has no default type and so drops out of the request.
  const perPerson = [
    trainer,
    person('Trainee', 'a', 'SMS'),
    person('Attendee', 'b', 'EMAIL'),
    person('Attendee', 'c', 'SMS'),
    person('Attendee', 'd'),
  ]
  expect(callRequest('s', { perPerson })).toEqual({
    trainingSessionId: 's',
    callTypes: { SMS: ['a', 'c'], EMAIL: ['b'] },
  })
})
