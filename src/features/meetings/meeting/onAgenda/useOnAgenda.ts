import { computed, type ComputedRef, onScopeDispose, ref } from 'vue'
import { offline } from '@/core/http/hooks'
import { useRead } from '@/core/read/useRead'
import type { TulanRecord } from '@/core/records/types'
import { events } from '@/ui/events'
import { meetingContentService } from '../content/meetingContentService'

declare module '@/ui/events' {
  interface AppEvents {
    /** The record with this id is on the agenda of a coming meeting now. */
    PutOnAgenda: string
  }
}

/** Whether a meeting is to deal with the record; undefined until that is known. */
export function useOnAgenda(record: () => TulanRecord): ComputedRef<boolean | undefined> {
  const added = ref<string>()
  onScopeDispose(events.on('PutOnAgenda', (id) => (added.value = id)))
  const found = useRead(
    () => !offline.isOffline() && record()._id,
    (_id) => meetingContentService.isAddedAsMeetingAgenda({ _id }),
  )
  return computed(() => (added.value && added.value === record()._id) || found.data)
}
