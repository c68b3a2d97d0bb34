import dayjs from 'dayjs'
import { i18nService } from '@/core/i18n/i18nService'
import type { DateValue } from '@/core/i18n/dates'
import { dayHere } from '@/core/days'
import { typeInfo } from '@/framework/typeInfo/typeInfo'
import { clock } from '@/ui/clock'
import { fold } from '@/ui/fold'
import { html, type Html } from '@/ui/html'
import { codeText, t } from '@/ui/translate'
import { getByDotNotation } from './objectPath'

export { tenantWord as managingEntityTypeRelated } from '@/core/tenants/tenantWords'

/** 0 stands for no moment, like nothing. */
const momentOf = (value: DateValue) => (value ? i18nService.getMoment(value) : null)
/** Somebody may be born on 1 January 1970, which is 0. */
const dayIn = (value: DateValue) => {
  const moment = value === '' ? null : i18nService.getMoment(value)
  return moment && dayjs(dayHere(moment.valueOf()))
}

/** The day on which something happened, such as the creation of a record. */
export const dateFormat = (value: DateValue): string =>
  momentOf(value)?.format(i18nService.defaultDateFormat) ?? ''
export const dateWithTime = (value: DateValue): string =>
  momentOf(value)?.format(i18nService.defaultDateTimeFormat) ?? ''

/** A date that was entered without a time: everybody reads the same day. */
export const dayFormat = (value: DateValue): string =>
  dayIn(value)?.format(i18nService.defaultDateFormat) ?? ''

const lastRealYear = 2050

/** For ends that may never come, which records keep as a date in the far future. */
export const dateFormatWithIndefinite = (value: DateValue): string =>
  Number(dayIn(value)?.year()) > lastRealYear ? t('CERTIFICATE.INDEFINITE') : dayFormat(value)

/** "3 days ago", "in 2 months". */
export const timePassed = (value: DateValue): string => momentOf(value)?.from(clock.now()) ?? ''

/** A number of milliseconds as "3 hours". */
export const dateDiff = (duration: number): string => i18nService.getMoment(duration)?.from(0, true) ?? ''

export const milliToMinute = (duration: number): number => duration / 60_000

/** Whole years since a birth. */
export function age(birth: DateValue): number | undefined {
  const years = dayIn(birth)?.diff(clock.now(), 'year')
  return years === undefined ? undefined : Math.abs(years)
}

type Flag = boolean | null | undefined

export const yesNo = (flag: Flag): string => t(flag ? 'FORMS.YES' : 'FORMS.NO')
export const yesNoUnknown = (flag: Flag): string => (flag == null ? t('FORMS.UNKNOWN') : yesNo(flag))
export const yesNoUnspecified = (flag: Flag): string => (flag == null ? t('UNDEFINED') : yesNo(flag))

/** What users call the records of a server class, also of one that has no pages here. */
export const classToDisplayName = (serverClass: string): string =>
  typeInfo.getTypeInfo(serverClass)?.name ?? codeText(serverClass)

/** The text with every occurrence of what was searched marked. */
export function highlight(text: string, searched = ''): Html {
  const wanted = fold(searched.trim())
  if (!wanted) return html`${text}`
  const letters = [...text]
  const folded = letters.map(fold)
  /** The letter behind each character that is compared. */
  const places = folded.flatMap((letter, index) => Array.from(letter, () => index))
  const comparable = folded.join('')
  const pieces: Html[] = []
  let end = 0
  for (let at = comparable.indexOf(wanted); at >= 0; at = comparable.indexOf(wanted, at + wanted.length)) {
    const from = Math.max(places[at]!, end)
    const to = places[at + wanted.length - 1]! + 1
    // A "ß" has two of the letter "s".
    if (to === end) continue
    const found = letters.slice(from, to).join('')
    pieces.push(html`${letters.slice(end, from).join('')}<mark>${found}</mark>`)
    end = to
  }
  return html`${pieces}${letters.slice(end).join('')}`
}

/** The items in which one of the properties ("operation.name") contains the text that is searched in it. */
export function propsFilter<Item>(
  items: readonly Item[],
  searched: Readonly<Record<string, string | undefined>>,
): Item[] {
  const wanted = Object.entries(searched).map(([path, text]) => [path, fold(text ?? '')] as const)
  const contains = (item: Item) => (property: readonly [string, string]) =>
    fold(String(getByDotNotation(item, property[0]) ?? '')).includes(property[1])
  return items.filter((item) => wanted.some(contains(item)))
}
