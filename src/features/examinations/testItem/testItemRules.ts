import type { ExaminationTestItem } from './testItem'

/** The number that a text begins with, with a decimal comma or point: "12,5 mg" is 12.5. */
export function leadingNumber(text: unknown): number | undefined {
  const [digits = ''] = /^\s*[-+]?[\d.,]*\d/.exec(String(text ?? '')) ?? []
  const decimal = Math.max(digits.lastIndexOf(','), digits.lastIndexOf('.'))
  if (decimal < 0) return digits ? Number(digits) : undefined
  const whole = digits.slice(0, decimal).replace(/[.,]/g, '')
  return Number(`${whole}.${digits.slice(decimal + 1)}`)
}

type Measured = Pick<ExaminationTestItem, 'value' | 'minValue' | 'maxValue'>

/** A value at a bound is within the range. Undefined when there is nothing to compare. */
export function isOutOfRange({ value, minValue, maxValue }: Measured): boolean | undefined {
  const [measured, lowest, highest] = [value, minValue, maxValue].map(leadingNumber)
  if (measured === undefined || (lowest === undefined && highest === undefined)) return undefined
  return measured < (lowest ?? -Infinity) || measured > (highest ?? Infinity)
}

const isSameDay = (one: number | null | undefined, other: number | null | undefined) =>
  !!one && !!other && new Date(one).toDateString() === new Date(other).toDateString()

const othersOfTest = (item: ExaminationTestItem, all: readonly ExaminationTestItem[]) =>
  all.filter(({ _id, testCode }) => _id !== item._id && !!testCode && testCode._id === item.testCode?._id)

/** The same test was asked for, or has its result, on the same day already. */
export const isKnownTest = (item: ExaminationTestItem, all: readonly ExaminationTestItem[]): boolean =>
  othersOfTest(item, all).some((other) =>
    item.completed
      ? other.completed && isSameDay(item.completionDate, other.completionDate)
      : !other.completed && isSameDay(item.dueDate, other.dueDate),
  )

/** The test was asked for, and this result may be the answer. */
export const openRequestFor = (
  item: ExaminationTestItem,
  all: readonly ExaminationTestItem[],
): ExaminationTestItem | undefined =>
  item.completed ? othersOfTest(item, all).find(({ completed }) => !completed) : undefined

/** A result dates from the day of its request until the user says otherwise. */
export function switchCompletion(item: ExaminationTestItem): void {
  item.completionDate = item.completed ? (item.dueDate ?? null) : null
  item.anomalyFound = item.completed ? false : null
}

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
