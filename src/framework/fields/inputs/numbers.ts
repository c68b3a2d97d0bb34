import { numberFormat, plainNumber } from '@/core/i18n/numberFormat'
import { parseNumber } from '@/core/i18n/numberParser'

const toNumber = (plain: string): number | undefined =>
  /^[-+]?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : undefined

const half = numberFormat()

/**
 * What a person typed: "1.250" is a little over one in English, and more than a thousand in Turkish.
 * Undefined for a text that is no number.
 */
export function readNumber(text: string, decimalMark = half(0.5).charAt(1)): number | undefined {
  const typed = text.replace(/\s/g, '')
  const [separator, another] = typed.match(/[.,]/g) ?? []
  const isDecimalMark = !another && separator === decimalMark
  return toNumber(isDecimalMark ? typed.replace(',', '.') : parseNumber(typed))
}

/** What stands in a file or comes from another program, in whatever language that was. */
export const guessNumber = (text: string): number | undefined =>
  toNumber(parseNumber(text.replace(/\s/g, '')))

/** As it stands in an input: reading it again gives the same number. */
export const typedNumber = plainNumber

export const decimalsOf = (value: number): number => String(value).split('.')[1]?.length ?? 0
