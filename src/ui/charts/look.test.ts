/*
 * Checks colours at chosen shares, from building the stops to mixing them.
 */
import { expect, it } from 'vitest'
import { colourAt, createColorAxisConfig } from './look'

// Darkening by 0.135 takes 34 from each channel: #123456 becomes #001234, with red held at zero.
it.each([
  ['standard', 0.5, '#123456', '#00a0dd'],
  ['standard', 1, '#123456', '#001234'],
  ['monochrome', 0, '#1234f0', '#84a6ff'],
  ['vibrant', 0.3, '#123456', '#ffffff'],
  ['plain', 0.5, '#000000', '#808080'],
] as const)('the scale "%s" is at %d of %s %s', (scheme, share, colour, shown) => {
  const stops = createColorAxisConfig([colour, '#00c2ff', '#ffffff'], scheme)
  expect(colourAt(stops, share)).toBe(shown)
})
