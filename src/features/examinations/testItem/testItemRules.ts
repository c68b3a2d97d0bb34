import { dayHere } from '@/core/days'
import { showNumber } from '@/core/i18n/numberFormat'
import { page } from '@/core/page'
import { dropHidden } from '@/core/records/dropHidden'
import { healthDataStateService } from '../healthRecord/healthDataStateService'
import type { ExaminationTestItem } from './testItem'

/** "1.250" may be a thousand and more, or not much more than one; "0.850" is never a thousand. */
const ambiguous = /^[^\d.,]*[1-9]\d{0,2}[.,]\d{3}(?![\d.,])/

/** The number that a text begins with, with a decimal comma or point: "12,5 mg" is 12.5. */
export function leadingNumber(text: unknown, hasThousands = false): number | undefined {
  const [digits = ''] = /^\s*[-+]?[\d.,]*\d/.exec(String(text ?? '')) ?? []
  if (!digits) return undefined
  const last = Math.max(digits.lastIndexOf(','), digits.lastIndexOf('.'))
  // What stands there twice parts thousands.
  const isWhole = last < 0 || digits.indexOf(digits[last]!) < last || (hasThousands && ambiguous.test(digits))
  const end = isWhole ? digits.length : last
  return Number(`${digits.slice(0, end).replace(/[.,]/g, '')}.${digits.slice(end + 1)}`)
}

/** Results are texts. "5.4 mmol/l" gets the decimal mark of the reader's language; "1.250" may be a thousand. */
export const shownResult = (text?: string | null): string =>
  text && !ambiguous.test(text)
    ? text.replace(/^([^\d.,]*\d+)[.,](\d+)(?![\d.,])/, `$1${showNumber(0.5)[1]}$2`)
    : (text ?? '')

type Measured = Pick<ExaminationTestItem, 'value' | 'minValue' | 'maxValue'>

/** A value at a bound is within the range. Undefined when there is nothing to compare. */
export function isOutOfRange({ value, minValue, maxValue }: Measured): boolean | undefined {
  const texts = [value, minValue, maxValue]
  // Beside "150000" the text "250.000" is a thousand too, and so is the end of "700" to "1.600".
  const hasThousands =
    texts.some((text) => leadingNumber(text)! >= 1000) || leadingNumber(minValue)! > leadingNumber(maxValue)!
  const [measured, lowest, highest] = texts.map((text) => leadingNumber(text, hasThousands))
  if (measured === undefined || (lowest === undefined && highest === undefined)) return undefined
  return measured < (lowest ?? -Infinity) || measured > (highest ?? Infinity)
}

const ofSameTest = ({ testCode }: ExaminationTestItem, all: readonly ExaminationTestItem[]) =>
  all.filter((one) => !!testCode && one.testCode?._id === testCode._id)

const dayOf = ({ completed, completionDate, dueDate }: ExaminationTestItem) => {
  const date = completed ? completionDate : dueDate
  return date ? dayHere(date) : undefined
}

/**
 * The same test was asked for, or has its result, on the same day already. One that is stored like that can
 * still be edited.
 */
export function isKnownTest(item: ExaminationTestItem, all: readonly ExaminationTestItem[]): boolean {
  const day = dayOf(item)
  const twins = ofSameTest(item, all).filter(
    (one) => !!day && !one.completed === !item.completed && dayOf(one) === day,
  )
  return !!twins.length && !twins.some(({ _id }) => _id === item._id)
}

/** The test was asked for, and this result may be the answer. */
export const openRequestFor = (
  item: ExaminationTestItem,
  all: readonly ExaminationTestItem[],
): ExaminationTestItem | undefined =>
  item.completed
    ? ofSameTest(item, all).find(({ _id, completed }) => _id !== item._id && !completed)
    : undefined

/** Before a save: a request has nothing of the result that its list would show. */
export const dropResult = (item: ExaminationTestItem, before: Readonly<ExaminationTestItem> = {}): void =>
  dropHidden(item, before, ['completionDate', 'value', 'anomalyFound'], ({ completed }) => completed)

/**
 * Marks results that are out of range; call what it gives after each change of the value or a bound. Where there
 * is nothing to compare, the mark is the user's own.
 */
export function rangeMarker(item: ExaminationTestItem): () => void {
  let isByRange = isOutOfRange(item) !== undefined
  return () => {
    const found = isOutOfRange(item)
    if (found !== undefined || isByRange) item.anomalyFound = !!found
    isByRange = found !== undefined
  }
}

export const hasEntry = ({ value, description, anomalyFound }: ExaminationTestItem): boolean =>
  !!(value?.trim() || description?.trim() || anomalyFound)

/** A result that was added without any entry is still asked for. */
export function asEntered(item: ExaminationTestItem): ExaminationTestItem {
  if (hasEntry(item)) return item
  const { completed: _completed, completionDate: _date, anomalyFound: _mark, ...request } = item
  return request
}

/** A result always says whether it is out of range. */
export const withRangeMark = (item: ExaminationTestItem): ExaminationTestItem =>
  item.completed ? { ...item, anomalyFound: item.anomalyFound === true } : item

/** A test as it is stored with another record. */
export const sentTest = (item: ExaminationTestItem): ExaminationTestItem =>
  healthDataStateService.handlePreSave(
    { ...withRangeMark(item) },
    page.user,
    'MANDATORY_EXAMINATION_COMPLETE',
  )
