import { i18nService } from './i18nService'

/**
 * Writes numbers in the language of the page, also after it has changed.
 *
 * @example const twoDecimals = numberFormat({ minimumFractionDigits: 2, maximumFractionDigits: 2 })
 */
export function numberFormat(options?: Intl.NumberFormatOptions): (value: number) => string {
  let locale: string | undefined
  let format: Intl.NumberFormat
  return (value) => {
    if (locale !== i18nService.locale) format = new Intl.NumberFormat((locale = i18nService.locale), options)
    return format.format(value)
  }
}

/** With the decimal mark of the user's language; a year stays in one piece. */
export const showNumber = numberFormat({ useGrouping: 'min2', maximumFractionDigits: 20 })

/** For what may be somebody's number: its digits stand in no groups. */
export const plainNumber = numberFormat({ useGrouping: false, maximumFractionDigits: 20 })
