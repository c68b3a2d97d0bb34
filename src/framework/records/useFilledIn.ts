import { watch } from 'vue'
import { fillIn } from '@/core/records/fillIn'
import type { TulanRecord } from '@/core/records/types'
import type { EntityDetail } from './entityDetail'

/**
 * Fills in fields that follow from others, each time those change, until the user types something else. What is there
 * when an edit begins counts as filled in.
 *
 * @example
 * const propose = useFilledIn(screen)
 * async function dateChanged() { propose({ nextMandatoryDate: await readNextDate(record.dueDate) }) }
 */
export function useFilledIn<Kind extends TulanRecord>(
  screen: Pick<EntityDetail<Kind>, 'record' | 'beingEdited'>,
): (values: Partial<Kind>) => void {
  const { record } = screen
  let filledIn: Partial<Kind> = { ...record }
  watch(
    () => screen.beingEdited,
    () => (filledIn = { ...record }),
    { flush: 'sync' },
  )
  return (values) => {
    if (!screen.beingEdited) return
    const fields = Object.keys(values) as (keyof Kind)[]
    fillIn(
      record,
      values,
      Object.fromEntries(fields.map((field) => [field, filledIn[field]])) as Partial<Kind>,
    )
    Object.assign(filledIn, values)
  }
}
