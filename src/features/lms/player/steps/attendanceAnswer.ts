import { normalizeAttendanceCompareValue, traineeAttendanceFieldValue } from '../../course/attendance'
import type { LmsAttendanceValidationField } from '../../course/lmsItemModel'

type Trainee = object | null | undefined

/** Where the trainee's record doesn't say it, no answer is right. */
export function isRightAnswer(typed: string, trainee: Trainee, field: LmsAttendanceValidationField): boolean {
  const expected = normalizeAttendanceCompareValue(traineeAttendanceFieldValue(trainee, field), field)
  return !!expected && normalizeAttendanceCompareValue(typed, field) === expected
}

/** Enough of the right answer to know which number or name is meant; empty when it isn't known. */
export function maskedAnswer(trainee: Trainee, field: LmsAttendanceValidationField): string {
  const isNumber = field === 'BUSINESS_UNIQUE_NAME' || field === 'CELLPHONE'
  const value = traineeAttendanceFieldValue(trainee, field).trim()
  const characters = [...(isNumber ? value.replace(/\D/g, '') : value)]
  const shown = isNumber ? 2 : 1
  return characters.length <= 2 * shown
    ? characters.join('')
    : `${characters.slice(0, shown).join('')}…${characters.slice(-shown).join('')}`
}
