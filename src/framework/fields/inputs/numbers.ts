import { plainNumber } from '@/core/i18n/numberFormat'
import { parseNumber } from '@/core/i18n/numberParser'

/** Undefined for a text that is no number. */
export function readNumber(text: string): number | undefined {
  const plain = parseNumber(text.replace(/\s/g, ''))
  return /^[-+]?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : undefined
}

/** As it stands in an input: reading it again gives the same number. */
export function typedNumber(value: number): string {
  const text = plainNumber(value)
  // "1,250" would be read as a thousand and more.
  return readNumber(text) === value ? text : `${text}0`
}

export const decimalsOf = (value: number): number => String(value).split('.')[1]?.length ?? 0
