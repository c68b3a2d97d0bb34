/** Clients keep the first moment of a month by their own clock, which is three hours ahead in Türkiye. */
const ahead = 3 * 3_600_000

/** As in "03.2025". */
export function monthOf(date: number): string {
  const [year, month] = new Date(date + ahead).toISOString().split('-')
  return `${month}.${year}`
}
