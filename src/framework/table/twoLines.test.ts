/*
 * Compares the estimated widths with measured ones, both in em: never less than drawn, or the last
 * word would be cut off, and less than 15% more.
 */
import { expect, it } from 'vitest'
import { widthInTwoLines } from './twoLines'

/** The longer line of each as the browser draws it. */
it.each([
  ['Emre Taşdelen', 4.21],
  ['TES-003 Mavikum Tersanecilik', 9],
  ['TES-001 Yıldırak Metal Gebze Fabrikası', 10.5],
  ['TES-007 VANDERMOLEN SOĞUK ZİNCİR', 12.43],
  ['Машинист крана Иванов Пётр', 8.88],
])('%s has room in two lines', (text, drawn) => {
  const width = Number.parseFloat(widthInTwoLines(text, 18))
  expect(width).toBeGreaterThanOrEqual(drawn)
  expect(width).toBeLessThan(drawn * 1.15)
})

it('a text that needs much longer lines is cut', () => {
  // At 65 letters it is still measured, but needs more than the 24 letters a line may have, so the
  // width is 18 * 0.58. Repeated, it exceeds 72 letters and isn't measured at all.
  const text = 'Dedektörlerin kalibrasyonu ve kaçış maskesi dolaplarının kontrolü'
  expect(widthInTwoLines(text, 18)).toBe('10.4em')
  expect(widthInTwoLines(text.repeat(9), 18)).toBe('10.4em')
})
