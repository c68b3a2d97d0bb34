/** The width in which a text needs no third line, unless its lines would be longer than `most` letters. */
export function widthInTwoLines(text: string, most = Infinity): string {
  const longerLines = Array.from(text.matchAll(/\s/g), ({ index }) =>
    Math.max(index, text.length - index - 1),
  )
  return `${(Math.min(text.length, most, ...longerLines) * 0.58).toFixed(1)}em`
}
