import { shallowRef, watch } from 'vue'
import { type Read, useRead } from '@/core/read/useRead'
import { useLeavers } from '@/features/employees'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { clock } from '@/ui/clock'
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
  const removedByHand = new Set<string>()

  const read = useRead(
    () => (isNew ? { companyIds: record.companyRefs?.map(({ _id }) => _id) ?? [] } : { id: record._id! }),
    (source) => ('id' in source ? readAttendees(source.id!) : readCommittee(source.companyIds!)),
  )
  watch(
    () => read.data,
    (found) => {
      if (!found) return
      if (!isNew) return void (before = rows.value = uniquePeople(found))
      const wanted = found.filter(({ entityRef }) => !removedByHand.has(entityRef._id))
      const guests = rows.value.filter(({ entityRef }) => addedByHand.has(entityRef._id))
      before = rows.value = uniquePeople([...wanted, ...guests])
      record.attendeeRefs = rows.value.map(({ entityRef }) => entityRef)
    },
  )

  function drop(ids: readonly string[]): void {
    rows.value = rows.value.filter(({ entityRef }) => !ids.includes(entityRef._id))
    record.attendeeRefs = record.attendeeRefs?.filter(({ _id }) => !ids.includes(_id))
  }
  // The committees of a new meeting are read anew, and whoever has been at a meeting stays.
  const mayLeave = () => !isNew && screen.beingEdited && !(record.dueDate && record.dueDate < clock.now())
  useLeavers(
    () => record.companyRefs,
    () => (mayLeave() && record.attendeeRefs) || [],
    (ids) => screen.beingEdited && drop(ids),
    screen,
  )

  watch(
    () => screen.beingEdited,
    () => (before = rows.value),
  )

  /** Somebody else may have invited or removed people meanwhile. */
  function follow(): void {
    const invited = new Set(record.attendeeRefs?.map(({ _id }) => _id))
    const isShown =
      rows.value.length === invited.size && rows.value.every(({ entityRef }) => invited.has(entityRef._id))
    if (!isNew && !isShown) void read.reload()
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
      removedByHand.delete(row.entityRef._id)
      await change([...rows.value, row], [...(record.attendeeRefs ?? []), row.entityRef])
    },
    async remove(personId) {
      addedByHand.delete(personId)
      removedByHand.add(personId)
      await change(
        rows.value.filter(({ entityRef }) => entityRef._id !== personId),
        record.attendeeRefs?.filter(({ _id }) => _id !== personId),
      )
    },
    restore: () => void (rows.value = before),
    follow,
  }
}
