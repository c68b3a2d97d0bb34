/** Letters that differ from their plain form by more than an accent. */
const plain: Record<string, string> = {
  ı: 'i',
  ə: 'e',
  đ: 'd',
  ł: 'l',
  ø: 'o',
  æ: 'ae',
  œ: 'oe',
  ß: 'ss',
  // Only says where a word may be broken.
  '\u00AD': '',
}

function foldLetter(letter: string): string {
  const base = letter.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '')
  return plain[base] ?? base
}

/** Texts without special letters, which most are, need no more than the browser's own way. */
const isPlain = /^[\0-\x7f]*$/

const longest = 4096
const output = new Uint16Array(longest * 4)
/** What each UTF-16 unit folds to, learned when it is first met. */
const known = new Uint16Array(0x10000)
/** Stands in `known` for the units that fold to no letter or to several. */
const uneven = 0xffff
const unevenUnits = new Map<number, string>()

function learn(unit: number): number {
  const folded = foldLetter(String.fromCharCode(unit))
  if (folded.length !== 1) unevenUnits.set(unit, folded)
  return (known[unit] = folded.length === 1 ? folded.charCodeAt(0) : uneven)
}

/**
 * The text as searches compare it: without letter case, accents and the dots of "i" and "İ".
 * Works unit by unit because a table folds tens of thousands of rows at its first search.
 */
export function fold(text: string): string {
  if (isPlain.test(text)) return text.toLowerCase()
  if (text.length > longest) return fold(text.slice(0, longest)) + fold(text.slice(longest))
  let end = 0
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index)
    const folded = known[unit] || learn(unit)
    if (folded !== uneven) output[end++] = folded
    else for (const letter of unevenUnits.get(unit) ?? '') output[end++] = letter.charCodeAt(0)
  }
  return String.fromCharCode.apply(null, output.subarray(0, end) as unknown as number[])
}
