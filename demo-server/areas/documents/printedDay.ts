/** A date without a time as it was typed in the browsers, wherever the server runs. */
export const printedDay = (date: unknown, locale = 'tr'): string =>
  new Date(Number(date)).toLocaleDateString(locale, { timeZone: 'Europe/Istanbul' })
