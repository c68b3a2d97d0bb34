/*
 * Checks the texts for lengths and file sizes, empty ones included.
 */
import { expect, test } from 'vitest'
import { formatBytes, formatDurationFromMillis } from './videoResourceDurationService'

// 59,600 ms are rounded to 60 s before minutes are split off, hence `1:00` and not `0:60`.
test.each([
  [5000, '0:05'],
  [59_600, '1:00'],
  [3_600_000, '60:00'],
  [0, ''],
  [undefined, ''],
])('%s ms are shown as "%s"', (duration, text) => expect(formatDurationFromMillis(duration)).toBe(text))

test.each([
  [1, '1 B'],
  [1023, '1023 B'],
  [1536, '1,5 KB'],
  [20_480, '20 KB'],
  [1_048_576, '1,0 MB'],
  [2 ** 51, '2048 TB'],
  [-1, ''],
  [undefined, ''],
])('%s bytes are shown as "%s"', (bytes, text) => expect(formatBytes(bytes)).toBe(text))
