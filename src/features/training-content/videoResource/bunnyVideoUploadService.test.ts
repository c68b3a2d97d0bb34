/*
 * Feeds a progress meter byte counts at one-second steps of a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { progressMeter } from './bunnyVideoUploadService'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the speed is that of the last piece, the time left follows the average', () => {
  const measure = progressMeter()
  expect(measure(0, 1000)).toMatchObject({ percent: 0, speedBytesPerSec: 0, etaSeconds: undefined })
  vi.advanceTimersByTime(1000)
  expect(measure(400, 1000)).toMatchObject({ percent: 40, speedBytesPerSec: 400, etaSeconds: 2 })
  vi.advanceTimersByTime(1000)
  // 500 bytes in two seconds average 250, so the remaining 500 take 2 s.
  expect(measure(500, 1000)).toMatchObject({ speedBytesPerSec: 100, etaSeconds: 2 })
  // What was cut off begins again a little earlier.
  vi.advanceTimersByTime(1000)
  // 300 - 500 is negative, so the speed falls back to the average, 300 / 3.
  expect(measure(300, 1000)).toMatchObject({ speedBytesPerSec: 100, etaSeconds: 7 })
})
