/** Turns a number as people type it ("1.234,5", "12,5") into plain text with a decimal point. */
export function parseNumber(text?: string): string {
  if (!text) return ''
  const comma = text.indexOf(',')
  const point = text.indexOf('.')
  const digits = text.replace(/[.,]/g, '')
  const oneKind = comma < 0 || point < 0
  const first = Math.max(comma, point)

  // "1.250" is a thousand and more; "0.125" and ".125" can only be decimals.
  const belowOne = /^\s*[-+]?[0.,]/.test(text)
  if (oneKind && first === text.length - 4 && !belowOne) return digits
  if (text.length - digits.length === 1) return text.replace(',', '.')
  if (oneKind && first <= 0) return text
  if (comma <= 0 || point <= 0) return digits

  const last = text.lastIndexOf(',')
  if (last < text.lastIndexOf('.')) return text.replaceAll(',', '')
  return `${text.slice(0, last).replaceAll('.', '')}.${text.slice(last + 1)}`
}
