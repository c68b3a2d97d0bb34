/*
 * Checks the pure calculations for recordings at their edges: rounding, long times, and pictures
 * that are wider, taller or far larger than their frame.
 */
import { expect, test } from 'vitest'
import { coveringPart, fileSize, fittingSize, minutesAndSeconds } from './capture'

// One byte below a megabyte still counts in KB, and rounds up to 1024.
test.each([
  [0, ''],
  [1024 * 1024 - 1, '1024 KB'],
  [1024 * 1024, '1,0 MB'],
  [1.5 * 1024 * 1024, '1,5 MB'],
])('a file of %i bytes is told as "%s"', (bytes, text) => expect(fileSize(bytes)).toBe(text))

// Part seconds are cut off, and minutes run past 59 instead of becoming hours.
test.each([
  [999, '00:00'],
  [65_000, '01:05'],
  [6_000_000, '100:00'],
])('%i ms are told as "%s"', (time, text) => expect(minutesAndSeconds(time)).toBe(text))

test('a picture fills a frame of another shape, cut evenly at the sides that lie outside', () => {
  const square = { width: 240, height: 240 }
  // The scale is 240 / 720, so the frame covers 720 by 720 of the picture; of the 1280 in width,
  // 560 are left over, 280 on each side.
  expect(coveringPart({ width: 1280, height: 720 }, square)).toEqual({
    x: 280,
    y: 0,
    width: 720,
    height: 720,
  })
  expect(coveringPart({ width: 720, height: 1280 }, square)).toEqual({
    x: 0,
    y: 280,
    width: 720,
    height: 720,
  })
})

test('a picture fits into a frame whole, and never vanishes', () => {
  expect(fittingSize({ width: 16, height: 9 }, { width: 320, height: 200 })).toEqual({
    width: 320,
    height: 180,
  })
  // At a scale of 1/16 the height would be cut down to 0, and is raised to 1.
  expect(fittingSize({ width: 16, height: 9 }, { width: 1, height: 1 })).toEqual({ width: 1, height: 1 })
})
