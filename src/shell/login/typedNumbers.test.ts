/*
 * Tests how typed phone numbers are cut down and shown, and how a one-time password runs out on a
 * fake clock.
 */
import { expect, it, vi } from 'vitest'
import { cellPhoneDigits, cellPhoneText } from './passwordReset/cellPhone'
import { counterText, useOneTimePassword } from './signIn/oneTimePassword'

// A leading 0 or +90 does not count towards the ten digits, and of 532123456789 the last two are
// dropped.
it.each([
  ['532', '532'],
  ['5321', '532-1'],
  ['532-1234567', '532-1234567'],
  ['0532 123 45 67', '532-1234567'],
  ['+90 532 123 45 67', '532-1234567'],
  ['532123456789', '532-1234567'],
])('shows the phone number %s as %s', (typed, shown) => {
  expect(cellPhoneText(cellPhoneDigits(typed))).toBe(shown)
})

it('counts the seconds of a one-time password down, then drops what was typed', () => {
  vi.useFakeTimers()
  const password = useOneTimePassword()
  password.start(['***07', 125])
  password.otpSmsResult = '1234'
  expect(counterText(password.smsOtpCounter)).toBe('02:05')
  // After 124 of the 125 seconds one is left.
  vi.advanceTimersByTime(124_000)
  expect(password).toMatchObject({ expired: false, otpSmsResult: '1234' })
  vi.advanceTimersByTime(1000)
  expect(password).toMatchObject({ expired: true, otpSmsResult: '' })
  expect(vi.getTimerCount()).toBe(0)
})
