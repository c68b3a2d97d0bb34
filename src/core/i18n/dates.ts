import dayjs, { type Dayjs } from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat'
import localizedFormat from 'dayjs/plugin/localizedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import { clock } from '@/ui/clock'
import { loadFile } from '@/ui/loadFile'

/** American ones; they also serve where a locale lacks one. */
const englishFormats: Record<string, string> = {
  LT: 'HH:mm',
  LTS: 'HH:mm:ss',
  L: 'MM/DD/YYYY',
  LL: 'MMMM D, YYYY',
  LLL: 'MMMM D, YYYY HH:mm',
  LLLL: 'dddd, MMMM D, YYYY HH:mm',
}
/** Everybody else who reads English puts the day first: 5/6 must not be taken for May. */
const dayFirstFormats: Record<string, string> = {
  ...englishFormats,
  L: 'DD/MM/YYYY',
  LL: 'D MMMM YYYY',
  LLL: 'D MMMM YYYY HH:mm',
  LLLL: 'dddd, D MMMM YYYY HH:mm',
}

dayjs.extend(localizedFormat)
dayjs.extend(customParseFormat)
dayjs.extend(relativeTime, {
  thresholds: [
    { l: 's', r: 44, d: 'second' },
    { l: 'm', r: 89 },
    { l: 'mm', r: 44, d: 'minute' },
    { l: 'h', r: 89 },
    { l: 'hh', r: 21, d: 'hour' },
    { l: 'd', r: 35 },
    // Told in days up to the length of this month.
    { l: 'dd', r: dayjs(clock.now()).daysInMonth(), d: 'day' },
    { l: 'M', r: 45 },
    { l: 'MM', r: 10, d: 'month' },
    { l: 'y', r: 17 },
    { l: 'yy', d: 'year' },
  ],
})
const localeData: Record<string, () => Promise<unknown>> = {
  tr: () => import('dayjs/locale/tr'),
  ro: () => import('dayjs/locale/ro'),
  ru: () => import('dayjs/locale/ru'),
  hr: () => import('dayjs/locale/hr'),
  de: () => import('dayjs/locale/de'),
  az: () => import('dayjs/locale/az'),
  nl: () => import('dayjs/locale/nl'),
}

/** Loads what the dates of a language need; false when that fails. */
export async function loadDateLocale(language: string): Promise<boolean> {
  try {
    const load = localeData[language]
    if (load) await loadFile(load)
    return true
  } catch {
    return false
  }
}

/** `locale` tells apart those who share a language, such as "en-GB" and "en-US". */
export function useDateLocale(language: string, locale = 'en-US'): void {
  Object.assign(dayjs.Ls.en!, { formats: locale === 'en-US' ? englishFormats : dayFirstFormats })
  dayjs.locale(language)
}

function longFormat(token: string): string {
  const formats: Record<string, string> = { ...englishFormats, ...dayjs.Ls[dayjs.locale()]?.formats }
  const long = formats[token.toUpperCase()]
  if (!long) return formats.L!
  return token in formats ? long : long.replace(/MMMM|MM|DD|dddd/g, (part) => part.slice(1))
}

/** "L LT" as the current locale writes it. */
export const resolveFormat = (format: string): string => format.trim().split(/\s+/).map(longFormat).join(' ')

/** "28 December 2026", in German "28. Dezember 2026". */
export function longDate(date: number | Date, pattern = 'D MMMM YYYY'): string {
  // In brackets, because the Croatian name of a month depends on what stands before it.
  const point = longFormat('LL').startsWith('D.') ? '[.]' : ''
  return dayjs(date).format(pattern.replace(/D+/, `$&${point}`))
}

export type DateValue = number | string | Date | Dayjs | null | undefined

const numbers = (text: string): number[] => (text.match(/\d+/g) ?? []).map(Number)

/** Reads a typed date; one digit will do where the format has two. */
function parse(text: string, format: string): Dayjs | null {
  const typed = format
    .replace(/\[[^\]]*\]|LTS?|L{1,4}|l{1,4}/g, (token) => (token.startsWith('[') ? token : longFormat(token)))
    .replace(/\[[^\]]*\]|M{3,4}|DD|MM|HH|hh|mm|ss/g, (token) => (/^(\w)\1$/.test(token) ? token[0]! : token))
  const date = dayjs(text, typed)
  if (!date.isValid()) return null
  // The library turns 31 February into a day of March.
  const given = numbers(text)
  return numbers(date.format(typed)).every((number, index) => number === given[index]) ? date : null
}

/** A whole number, also as text, is milliseconds since 1970; other text is read with the format. */
export function readDate(value: DateValue, format: string): Dayjs | null {
  if (value === null || value === undefined) return null
  if (typeof value === 'string' && !/^\s*-?\d+\s*$/.test(value)) return parse(value, format)
  const date = dayjs(typeof value === 'string' ? Number(value) : value)
  // Much quicker than `isValid()`, which makes a text of the date.
  return Number.isNaN(date.valueOf()) ? null : date
}
