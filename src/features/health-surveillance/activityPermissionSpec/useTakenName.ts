/*
 * Tells whether the name being typed already belongs to another requirement. The text moves into
 * `asked` after a pause, which sets off the read, and the found records are then compared with the
 * edited one.
 */
import { computed, ref, watch } from 'vue'
import { useRead } from '@/core/read/useRead'
import { duplicateEntryService } from '@/core/records/duplicateEntryService'
import { entityService } from '@/core/records/entityService'
import { clock } from '@/ui/clock'
import type { ActivityPermissionRequirementSpec } from './permitRequirement'

const pause = 750

/** Whether another requirement has the name already; the server is asked when the user stops typing. */
export function useTakenName(record: ActivityPermissionRequirementSpec, isEdited: () => boolean) {
  const name = () => (isEdited() && record.name?.trim()) || ''
  const asked = ref('')
  // The result of `clock.after` goes to `onCleanup`, so each further change calls it before a new
  // wait starts. "ab" asks nothing, "abc" is asked.
  watch(name, (typed, _before, onCleanup) =>
    onCleanup(clock.after(pause, () => (asked.value = typed.length < 3 ? '' : typed))),
  )
  const found = useRead(
    () => asked.value || undefined,
    (nameLike) =>
      entityService.queryList('activity-permission-requirement-spec', { nameLike, exactName: true }),
  )
  // While the typed name differs from the one asked about, the answer is false, so records found
  // for older text don't mark the newer one.
  return computed(
    () =>
      name() === asked.value &&
      duplicateEntryService.isDuplicateEntryExist({
        record: { ...record, name: name() },
        others: found.data,
        field: 'name',
      }),
  )
}
