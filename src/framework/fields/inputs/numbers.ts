import { i18nService } from '@/core/i18n/i18nService'
import { parseNumber } from '@/core/i18n/numberParser'

const formats = new Map<string, Intl.NumberFormat>()

function formatted(value: number, useGrouping: false | 'min2'): string {
  const { locale } = i18nService
  const key = `${locale} ${useGrouping}`
  const format = formats.get(key) ?? new Intl.NumberFormat(locale, { useGrouping, maximumFractionDigits: 20 })
  formats.set(key, format)
  return format.format(value)
}

/** With the decimal mark of the user's language; a year stays in one piece. */
export const showNumber = (value: number): string => formatted(value, 'min2')

/** Undefined for a text that is no number. */
export function readNumber(text: string): number | undefined {
  const plain = parseNumber(text.replace(/\s/g, ''))
  return /^[-+]?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : undefined
}

/** As it stands in an input: reading it again gives the same number. */
export function typedNumber(value: number): string {
  const text = formatted(value, false)
  // "1,250" would be read as a thousand and more.
  return readNumber(text) === value ? text : `${text}0`
}

export const decimalsOf = (value: number): number => String(value).split('.')[1]?.length ?? 0
