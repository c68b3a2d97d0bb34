import { computed } from 'vue'
import { useHostRecord } from '@/framework/recordScreen'
import { isAtInsurer, type Prescription } from './prescription'

/** The prescription around the calling component, on its own page or in an examination. */
export function useHostPrescription() {
  const screen = useHostRecord<Prescription>()!
  const { record } = screen
  return {
    screen,
    record,
    /** Stays as it is while the insurer has it, although the examination around it is edited. */
    isEdited: computed(() => screen.beingEdited && !isAtInsurer(record)),
  }
}

export type HostPrescription = ReturnType<typeof useHostPrescription>
