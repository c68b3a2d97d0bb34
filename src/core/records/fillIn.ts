import { dayHere } from '@/core/days'
import { isEmpty, mergeRecord } from './mergeRecord'

type Fields = Record<string, unknown>

/**
 * Fills in the fields of a form that follow from a choice made elsewhere in it. Only what is empty, or what the
 * choice before had filled in, is replaced: what the user has typed stays, and in a list what they have added.
 *
 * @example fillIn(decision, textsOf(item), textsOf(itemBefore))
 */
export function fillIn<Kind extends object>(
  record: Kind,
  offered: Partial<Kind>,
  before: Partial<Kind> = {},
): void {
  const [now, then, next] = [record, before, offered] as Fields[]
  const fields = Object.keys({ ...then, ...next })
  const pick = (value: (field: string) => unknown) =>
    Object.fromEntries(fields.map((field) => [field, value(field)]))
  const typed = pick((field) => (isEmpty(now![field]) ? then![field] : now![field]))
  Object.assign(
    record,
    mergeRecord(
      then!,
      typed,
      pick((field) => next![field]),
    ).record,
  )
}

/** A day for `before`. Filled in by somebody in another time zone, it is stored as another moment of the same day. */
export const filledInDay = (stored: number | null | undefined, day: number | undefined): number | undefined =>
  stored && day && dayHere(stored) === dayHere(day) ? stored : day
