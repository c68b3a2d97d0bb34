const withoutSeparators = (text: string) => text.replace(/[\s()/.+-]/g, '')
const roomIn = (mask: string) => mask.replace(/[^9]/g, '').length

export function fillsMask(text: string, mask: string): boolean {
  const digits = withoutSeparators(text)
  return /^\d+$/.test(digits) && digits.length === roomIn(mask)
}

/** "99-9" and "123" make "12-3"; a number of another form stays as it is. */
export function masked(text: string, mask: string): string {
  if (!fillsMask(text, mask)) return text
  const digits = withoutSeparators(text)
  let next = 0
  return mask.replaceAll('9', () => digits[next++]!)
}

/** The digits alone where they fill the mask, a phone number's without the 0 or +90 before them. */
export function unmasked(text: string, mask: string, isPhone?: boolean): string {
  const digits = withoutSeparators(text)
  const national = isPhone && digits.length > roomIn(mask) ? digits.replace(/^(00)?(90)?0?/, '') : digits
  return fillsMask(national, mask) ? national : text.trim()
}
