import type { EntityReference, TulanRecord } from '@/core/records/types'

export type ProhibitionState = 'NOT_PROHIBITED' | 'PROHIBITED'

export interface ProhibitionInfo {
  prohibitionReasonDescription?: string
  /** From when on the ban holds. */
  prohibitionStartDate?: number | null
  prohibitedByRef?: EntityReference
}

/** A person or a machine that can be banned from the sites, whatever holds for their firm. */
export interface Prohibitable extends TulanRecord {
  state?: ProhibitionState
  /** Stays after the ban was lifted; it counts only while the state says so. */
  prohibitionInfo?: ProhibitionInfo
}

export const isProhibited = ({ state }: { state?: string }): boolean => state === 'PROHIBITED'
