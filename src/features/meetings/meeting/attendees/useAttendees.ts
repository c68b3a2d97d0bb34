import { shallowRef, watch } from 'vue'
import { type Read, useRead } from '@/core/read/useRead'
import type { EntityDetail } from '@/framework/records/entityDetail'
import type { Meeting } from '../meeting'
import { type MeetingAttendeeRow, readAttendees, readCommittee, uniquePeople } from './attendees'

export interface MeetingAttendees {
  readonly read: Read<MeetingAttendeeRow[]>
  /** In the order in which they sign. */
  rows: MeetingAttendeeRow[]
  /** Stores the meeting at once, unless it is being edited. */
  add(row: MeetingAttendeeRow): Promise<void>
  remove(personId: string): Promise<void>
  /** Takes back what was changed since the edit began. */
  restore(): void
  /** Shows whom the meeting has after it was saved. */
  follow(): void
}

/**
 * Who is invited to a meeting: of a new one the members of its companies' committees, until the user changes
 * that, and of a stored one those that the server names.
 */
export function useAttendees(screen: EntityDetail<Meeting>, isNew: boolean): MeetingAttendees {
  const { record } = screen
  const rows = shallowRef<MeetingAttendeeRow[]>([])
  let before = rows.value
  const addedByHand = new Set<string>()

  const read = useRead(
    () => (isNew ? { companyIds: record.companyRefs?.map(({ _id }) => _id) ?? [] } : { id: record._id! }),
    (source) => ('id' in source ? readAttendees(source.id!) : readCommittee(source.companyIds!)),
  )
  watch(
    () => read.data,
    (found) => {
      if (!found) return
      const kept = isNew ? rows.value.filter(({ entityRef }) => addedByHand.has(entityRef._id)) : []
      before = rows.value = uniquePeople([...found, ...kept])
      if (isNew) record.attendeeRefs = rows.value.map(({ entityRef }) => entityRef)
    },
  )

  watch(
    () => screen.beingEdited,
    () => (before = rows.value),
  )

  /** The saved meeting may have people whom somebody else has invited meanwhile. */
  function follow(): void {
    const invited = record.attendeeRefs ?? []
    const isShown = ({ _id }: { _id: string }) => rows.value.some(({ entityRef }) => entityRef._id === _id)
    if (!isNew && !invited.every(isShown)) void read.reload()
  }

  async function change(next: MeetingAttendeeRow[], references: Meeting['attendeeRefs']): Promise<void> {
    const [lastRows, lastReferences] = [rows.value, record.attendeeRefs]
    rows.value = next
    record.attendeeRefs = references
    if (screen.beingEdited) return
    try {
      await screen.save()
    } catch (failure) {
      rows.value = lastRows
      record.attendeeRefs = lastReferences
      throw failure
    }
  }

  return {
    read,
    get rows() {
      return rows.value
    },
    set rows(ordered) {
      rows.value = ordered
    },
    async add(row) {
      addedByHand.add(row.entityRef._id)
      await change([...rows.value, row], [...(record.attendeeRefs ?? []), row.entityRef])
    },
    async remove(personId) {
      await change(
        rows.value.filter(({ entityRef }) => entityRef._id !== personId),
        record.attendeeRefs?.filter(({ _id }) => _id !== personId),
      )
    },
    restore: () => void (rows.value = before),
    follow,
  }
}
