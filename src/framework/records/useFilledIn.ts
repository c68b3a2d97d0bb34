import { reactive, watch } from 'vue'
import { fillIn, filledInDay } from '@/core/records/fillIn'
import type { TulanRecord } from '@/core/records/types'
import { attempt } from '@/ui/attempt'
import type { EntityDetail } from './entityDetail'

type Values<Kind> = Partial<Kind> | null | undefined
/** What follows from the other fields of a record. */
type Proposal<Kind> = (record: Readonly<Kind>) => Values<Kind> | Promise<Values<Kind>>

/**
 * Fills in fields that follow from others, each time those change, until the user types something else. What a stored
 * record has counts as typed, unless it is what would have been proposed for it. A save waits for the values, and of
 * two answers only the newer counts.
 *
 * @example
 * const propose = useFilledIn(screen)
 * // <html-form-element v-model="record.dueDate" kind="date" @change="propose(readNextDate)" />
 */
export function useFilledIn<Kind extends TulanRecord>(
  screen: Pick<EntityDetail<Kind>, 'record' | 'stored' | 'isNew' | 'beingEdited' | 'needs'>,
): (proposal: Proposal<Kind>) => Promise<void> {
  const { record } = screen
  /** Missing while an edit has proposed nothing yet. */
  let filledIn: Partial<Kind> | undefined
  let newest = 0
  // A proposal that can't be read keeps nothing from being saved.
  const reading = reactive({ isLoading: false, hasFailed: false, isRefused: false, reload: async () => {} })
  screen.needs(reading)

  function begin(): void {
    newest++
    reading.isLoading = false
    filledIn = screen.isNew ? { ...record } : undefined
  }
  begin()
  watch(() => screen.beingEdited, begin, { flush: 'sync' })

  /** A stored day that is the proposed one may be another moment of it. */
  function filledInBefore(proposed: Values<Kind>): Partial<Kind> {
    const { stored } = screen
    const days = Object.entries(proposed ?? {}).map(([field, value]) => [
      field,
      typeof value === 'number' ? filledInDay(stored[field as keyof Kind] as number, value) : value,
    ])
    return Object.fromEntries(days) as Partial<Kind>
  }

  async function fill(proposal: Proposal<Kind>): Promise<void> {
    const call = ++newest
    reading.isLoading = true
    await attempt(async () => {
      const [values, before]: [Values<Kind>, Partial<Kind>] = await Promise.all([
        proposal(record),
        filledIn ?? Promise.resolve(proposal(screen.stored)).then(filledInBefore),
      ])
      if (!values || call !== newest) return
      const former: Partial<Kind> = {}
      for (const field of Object.keys(values) as (keyof Kind)[]) former[field] = before[field]
      fillIn(record, values, former)
      filledIn = { ...before, ...values }
    })
    if (call === newest) reading.isLoading = false
  }

  return async (proposal) => {
    if (screen.beingEdited) await fill(proposal)
  }
}
