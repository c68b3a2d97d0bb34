import { fold } from '@/ui/fold'
import type { LmsAttendanceValidationField } from './lmsItemModel'

type Fields = Record<string, unknown>

/** Which of a trainee's fields may have the value; the first one that is filled in counts. */
const candidates: Record<
  LmsAttendanceValidationField,
  (actor: Fields, account: Fields, more: Fields) => unknown[]
> = {
  BUSINESS_UNIQUE_NAME: (actor, _account, more) => [
    more.tckimlik,
    actor.businessUniqueName,
    actor.uniqueName,
  ],
  UNIQUE_NAME: (actor, account) => [account.uniqueName, actor.uniqueName, actor.internalUniqueName],
  CELLPHONE: (actor, account) => [account.phone, actor.cellPhone, actor.cellphone, actor.phone],
  SURNAME: (actor, account) => [account.surname, actor.surname],
}

/** What a trainee, who may be a user or an employee, has to answer; the empty text when it isn't known. */
export function traineeAttendanceFieldValue(
  actor: object | null | undefined,
  field: LmsAttendanceValidationField,
): string {
  const fields = (actor ?? {}) as Fields
  const values =
    candidates[field]?.(fields, (fields.account ?? {}) as Fields, (fields.properties ?? {}) as Fields) ?? []
  return String(values.find((value) => String(value ?? '').trim()) ?? '')
}

/** Two answers are the same when these are: numbers by their digits, names without regard to letter case. */
export function normalizeAttendanceCompareValue(value: unknown, field: LmsAttendanceValidationField): string {
  const text = String(value ?? '').trim()
  return field === 'BUSINESS_UNIQUE_NAME' || field === 'CELLPHONE' ? text.replace(/\D/g, '') : fold(text)
}
