import { dateFormat, dateWithTime } from '../formats'
import { readDate, readTime } from '../fields/dates/typedDates'
import { guessNumber, typedNumber } from '../fields/inputs/numbers'
import type { CellValue } from './workbook/cells'

const isTimeOfDay = (date: Date) => date.getFullYear() < 1900

/** "1,250" would be read as a thousand and more. */
function textOfNumber(value: number): string {
  const text = typedNumber(value)
  return guessNumber(text) === value ? text : `${text}0`
}

/** As it is shown and typed. */
export function textOfCell(value: CellValue): string {
  if (typeof value === 'number') return textOfNumber(value)
  if (!(value instanceof Date)) return value === undefined ? '' : String(value).trim()
  if (isTimeOfDay(value)) return value.toTimeString().slice(0, 5)
  const isDay = !value.getHours() && !value.getMinutes()
  return isDay ? dateFormat(value.getTime()) : dateWithTime(value.getTime())
}

/** What was typed, as a value of the kind that the other cells of its column hold. */
export function typedCell(text: string, others: CellValue): Exclude<CellValue, undefined> {
  if (others instanceof Date) {
    const time = isTimeOfDay(others) && readTime(text)
    if (time) return new Date(1899, 11, 30, time.hours, time.minutes)
    const moment = readDate(text, { withTime: true })
    return moment === undefined ? text : new Date(moment)
  }
  // "0012" is the name of something.
  const number = typeof others === 'number' && !/^0\d/.test(text.trim()) ? guessNumber(text) : undefined
  return number ?? text
}
