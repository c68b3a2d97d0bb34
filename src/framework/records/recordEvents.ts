/*
 * Announces the record on show to the rest of the app, and calls `onDeleted` when an approved
 * request has deleted that record.
 */
import { onScopeDispose, watch } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import { events } from '@/ui/events'

declare module '@/ui/events' {
  interface AppEvents {
    /** Another record is shown. */
    EntitySelected: { entity: TulanRecord; entityAddress: string }
    /** A request for approval was decided. */
    'command-performed': {
      approveOrReject: 'approve' | 'reject'
      request: { _class?: string; contextEntityRef?: { _id?: string } }
    }
  }
}

/** Tells which record is shown, and learns when somebody has approved its deletion. */
export function useRecordEvents(address: string, record: () => TulanRecord, onDeleted: () => unknown): void {
  watch(
    () => {
      // A record without an id goes by its company's, so a new one is announced too, and again
      // once it has its own id. Changes to other fields emit nothing.
      const { _id, companyRef, companyRefs } = record()
      return _id ?? companyRef?._id ?? companyRefs?.[0]?._id
    },
    (id) => id && events.emit('EntitySelected', { entity: record(), entityAddress: address }),
    { immediate: true },
  )
  // `events.on` returns the function that ends the subscription, which thus lasts as long as the
  // calling scope.
  onScopeDispose(
    events.on('command-performed', ({ approveOrReject, request: { _class = '', contextEntityRef } }) => {
      const isDeletion = approveOrReject === 'approve' && _class.includes('DeleteUnownedEntityApproval')
      if (isDeletion && contextEntityRef?._id === record()._id) void onDeleted()
    }),
  )
}
