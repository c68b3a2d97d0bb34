import { computed, ref, watch } from 'vue'
import type { Read } from '@/core/read/useRead'
import { duplicateEntryService } from '@/core/records/duplicateEntryService'
import type { TulanRecord } from '@/core/records/types'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'

export interface Duplicates {
  /** The edited record. */
  entity: TulanRecord
  /** Those that it is compared with. Given as a read, the field tells when the check could not be made. */
  records: readonly object[] | Read<readonly object[]> | null | undefined
  /** The compared field; the one that the field is named after unless given. */
  field?: string
  /** Key of what is said; a general text unless given. */
  message?: string
  /** Upper and lower case differ. */
  exact?: boolean
}

interface CheckedField {
  kind(): string
  name(): string
  /** Nothing while it needs no check. */
  duplicates(): Duplicates | undefined
  value(): unknown
}

export const readOf = ({ records }: Duplicates) => (records && 'reload' in records ? records : undefined)

/** What is typed may be on its way to something else. */
const pause = 150

/** Says whether another record has the value already; it is known as soon as the user stops typing. */
export function useDuplicates({ kind, name, duplicates, value }: CheckedField) {
  const isKnown = ref(false)

  const problem = computed(() => {
    const search = duplicates()
    if (!search) return undefined
    const { entity, records, field = name(), message = 'FORM_FIELD.TAKEN', exact } = search
    const record = { ...entity, [field]: value() }
    const others = records && 'reload' in records ? records.data : records
    const isTaken = kind().startsWith('date')
      ? duplicateEntryService.isDuplicateEntryExistBasedOnSpecifiedDate({
          record,
          others,
          field,
          wholeDays: !kind().startsWith('dateTime'),
        })
      : duplicateEntryService.isDuplicateEntryExist({ record, others, field, exact })
    return isTaken ? t(message) : undefined
  })

  watch(
    problem,
    (found, _before, onCleanup) => {
      isKnown.value = false
      if (found) onCleanup(clock.after(pause, () => (isKnown.value = true)))
    },
    { immediate: true },
  )

  return computed(() => ({ problem: problem.value, isKnown: isKnown.value }))
}
