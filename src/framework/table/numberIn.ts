import { parseNumber } from '@/core/i18n/numberParser'

/** The first number of a text such as "12 days" or "1.234,5 TL". */
export function numberIn(text: string): number | undefined {
  const [found] = text.match(/[-+]?\d[\d.,]*/) ?? []
  return found === undefined ? undefined : Number(parseNumber(found.replace(/[.,]$/, '')))
}
