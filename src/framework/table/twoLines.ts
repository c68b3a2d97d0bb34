/** In em, and rather too much than too little: with a few pixels less the last word would be cut off. */
function widthOf(letter: string): number {
  if (/[ıijlfrtIİ\s.,:;()/]/.test(letter)) return 0.34
  if (/[mwMWNOÖжшщюыфЖШЩЮМ]/.test(letter)) return 0.9
  return /[\p{Lu}\d-]/u.test(letter) ? 0.7 : 0.61
}

const em = (width: number) => `${width.toFixed(1)}em`
const average = 0.58
/** So many more letters a line may have if that makes the text whole. */
const reserve = 6

/** The width in which a text needs no third line, unless its lines would be longer than `most` letters. */
export function widthInTwoLines(text: string, most = Infinity): string {
  if (text.length > 4 * most) return em(most * average)
  const widths = text.split('').map(widthOf)
  const whole = widths.reduce((sum, width) => sum + width, 0)
  let [narrowest, first] = [whole, 0]
  for (const [index, width] of widths.entries()) {
    if (/\s/.test(text[index]!)) narrowest = Math.min(narrowest, Math.max(first, whole - first - width))
    first += width
  }
  return em(narrowest > (most + reserve) * average ? most * average : narrowest)
}
