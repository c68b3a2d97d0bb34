import { expect, it } from 'vitest'
import { widthInTwoLines } from './twoLines'

it.each([
  ['Taşdelen', 8],
  ['Emre Taşdelen', 8],
  ['Yıldırak Metal Gebze Fabrikası', 15],
  ['Dedektörlerin kalibrasyonu ve kaçış maskesi dolapları', 18],
])('%s needs %i letters a line', (text, letters) =>
  expect(widthInTwoLines(text, 18)).toBe(`${(letters * 0.58).toFixed(1)}em`),
)
