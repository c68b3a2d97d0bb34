/*
 * Draws plain values: texts, numbers, web addresses, yes or no answers and periods of time. Most
 * renderers format for display only and otherwise hand on something that can be sorted or
 * searched. They differ in what counts as missing, so one can't simply replace another: `isTrue`
 * leaves a missing value empty, while `isNotNull` answers no.
 */
import { dayHere } from '@/core/days'
import { i18nService } from '@/core/i18n/i18nService'
import { numberFormat, showNumber } from '@/core/i18n/numberFormat'
import { dayFormat, timePassed } from '@/framework/formats'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import { isMissing } from '../factories'
import { emptyCell, status, type Tone } from '../markup'
import type { RendererKind } from '../rendererKind'

type Text = string | number | null | undefined

export const text: RendererKind<Text> = (value, type) => (type === 'display' ? value || '' : value)

export const textWithLines: RendererKind<Text> = (value, type) => {
  if (type !== 'display') return value
  return value ? html`<span class="text-pre-wrap">${value}</span>` : emptyCell(type)
}

/** A missing number is ordered as 0. */
export const integer =
  (missing: string): RendererKind<Text> =>
  (value, type) => {
    // Only real numbers are formatted; a number that arrives as text is shown as it came.
    if (!isMissing(value)) return type === 'display' && typeof value === 'number' ? showNumber(value) : value
    return type === 'display' ? missing : 0
  }

export const percentage: RendererKind<number | null | undefined> = (value, type) => {
  if (type !== 'display') return value || 0
  return value ? `${showNumber(value)}%` : '0 %'
}

const grouped = numberFormat()

/** The whole part, with its digits in groups. */
export const wholeAmount = (amount: number): string => grouped(Math.trunc(amount))

/**
 * An address without one of these schemes, such as `example.org`, stays plain text.
 */
const linked = /^(https?|ftp|mailto|tel):/i

export const webAddress: RendererKind<string | null | undefined> = (value, type) => {
  if (type !== 'display') return value
  if (!value) return emptyCell(type)
  return linked.test(value) ? html`<a href="${value}" target="_blank" rel="noopener">${value}</a>` : value
}

const answers: Record<string, [Tone, key: string]> = {
  TRUE: ['success', 'FORMS.YES'],
  YES: ['success', 'FORMS.YES'],
  UNKNOWN: ['warning', 'FORMS.UNKNOWN'],
}

export const answerStatus: RendererKind = (value, type) => {
  if (isMissing(value)) return emptyCell(type)
  // Case doesn't matter, and `true` matches like `'TRUE'`. Whatever isn't listed, `false`
  // included, is a red no.
  const [tone, key] = answers[String(value).toUpperCase()] ?? ['error', 'FORMS.NO']
  return status(tone, t(key))
}

const yesOrNo = (flag: unknown) => t(flag ? 'FORMS.YES' : 'FORMS.NO')

/**
 * Only `true` and the text `'true'` are a yes; `1` or `'TRUE'` are a no.
 */
export const isTrue: RendererKind = (value, type) =>
  isMissing(value) ? emptyCell(type) : yesOrNo(String(value) === 'true')

const isEmptyList = (value: unknown) => Array.isArray(value) && !value.length

/**
 * An empty list counts as null, but an empty object doesn't.
 */
export const isNotNull: RendererKind = (value) => yesOrNo(value && !isEmptyList(value))

/** A list or an object exists when there is something in it. */
export const exists: RendererKind = (value, type) => {
  if (!value) return emptyCell(type)
  return typeof value === 'object' && !Object.keys(value).length ? 'Yok' : 'Var'
}

/**
 * A missing value counts as not confidential.
 */
export const confidentiality: RendererKind = (value) =>
  value ? status('error', t('FORMS.CONFIDENTIAL')) : status('success', t('FORMS.NOT_CONFIDENTIAL'))

interface Timed {
  startTime?: number
  endTime?: number
}

/**
 * Whole minutes, cut and not rounded: 150,000 milliseconds give 2. Both times are needed.
 */
export const minutesBetween: RendererKind<unknown, Timed> = (_value, _type, { startTime, endTime }) =>
  startTime && endTime ? Math.trunc((endTime - startTime) / 60_000) : ''

const yearsOfCertificate = 2

export const certificateExpiry: RendererKind<unknown, { certificationDate?: number }> = (
  _value,
  type,
  { certificationDate },
) => {
  // The certification date orders rows as their expiry would, since the same period is added to
  // each.
  if (type === 'sort') return certificationDate
  // Stays empty without a date. Otherwise a certificate of 15 March 2024 ends on 15 March 2026.
  const end =
    certificationDate && i18nService.getMoment(dayHere(certificationDate))?.add(yearsOfCertificate, 'year')
  return end ? html`${timePassed(end)} <small>(${dayFormat(end)})</small>` : emptyCell(type)
}
