import { reactive, watch } from 'vue'
import { fillIn } from '@/core/records/fillIn'
import type { TulanRecord } from '@/core/records/types'
import { attempt } from '@/ui/attempt'
import type { EntityDetail } from './entityDetail'

type Read<Kind> = () => Promise<Partial<Kind> | null | undefined>

/**
 * Fills in fields that follow from others, each time those change, until the user types something else. What is there
 * when an edit begins counts as filled in. A function reads the values: a save waits for them, and of two answers
 * only the newer counts.
 *
 * @example
 * const propose = useFilledIn(screen)
 * // <html-form-element v-model="record.dueDate" kind="date" @change="propose(() => readNextDate(record))" />
 */
export function useFilledIn<Kind extends TulanRecord>(
  screen: Pick<EntityDetail<Kind>, 'record' | 'beingEdited' | 'needs'>,
): (values: Partial<Kind> | Read<Kind>) => void {
  const { record } = screen
  let filledIn: Partial<Kind> = { ...record }
  let newest = 0
  // A proposal that can't be read keeps nothing from being saved.
  const reading = reactive({ isLoading: false, hasFailed: false, isRefused: false, reload: async () => {} })
  screen.needs(reading)

  function drop(): void {
    newest++
    reading.isLoading = false
  }
  watch(
    () => screen.beingEdited,
    () => {
      drop()
      filledIn = { ...record }
    },
    { flush: 'sync' },
  )

  function fill(values: Partial<Kind>): void {
    const fields = Object.keys(values) as (keyof Kind)[]
    fillIn(
      record,
      values,
      Object.fromEntries(fields.map((field) => [field, filledIn[field]])) as Partial<Kind>,
    )
    Object.assign(filledIn, values)
  }
  async function fillWhenRead(read: Read<Kind>): Promise<void> {
    const call = newest
    reading.isLoading = true
    await attempt(async () => {
      const values = await read()
      if (values && call === newest) fill(values)
    })
    if (call === newest) reading.isLoading = false
  }

  return (values) => {
    if (!screen.beingEdited) return
    drop()
    if (typeof values === 'function') void fillWhenRead(values)
    else fill(values)
  }
}
