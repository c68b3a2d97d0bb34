/** The same day so many months later, or the last one of a month that is too short for it. */
export function monthsLater(time: number, months: number): number {
  const date = new Date(time)
  const day = date.getDate()
  date.setMonth(date.getMonth() + months)
  return date.getDate() === day ? date.getTime() : date.setDate(0)
}
