/*
 * Checks when a referral counts as a repeat of another: same clinic and same minute, both in one
 * record, and never the record itself.
 */
import { expect, test } from 'vitest'
import { type ExaminationReferral, isReferredAlready } from './examinationReferral'

/**
 * Months count from 0, so 4 is May. The referral has second 20 and the others second 0, which must
 * not matter.
 */
const at = (hour: number, second = 0) => new Date(2026, 4, 4, hour, 30, second).getTime()
const [eye, skin] = ['EYE', 'SKIN'].map((_id) => ({ _id, name: _id }))
const referral: ExaminationReferral = { policlinic: eye, referralDate: at(9, 20) }

test.each<[string, ExaminationReferral[], boolean]>([
  ['the same clinic at the same time', [{ _id: 'a', policlinic: eye, referralDate: at(9) }], true],
  [
    'one with the clinic and another with the time',
    [
      { _id: 'a', policlinic: eye, referralDate: at(10) },
      { _id: 'b', policlinic: skin, referralDate: at(9) },
    ],
    false,
  ],
  ['itself', [{ ...referral, _id: 'me' }], false],
])('a referral is made twice: %s', (_, others, isTwice) => {
  expect(isReferredAlready({ ...referral, _id: 'me' }, others)).toBe(isTwice)
})
