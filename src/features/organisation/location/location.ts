import type { Address } from '@/core/companies/company'
import type { TulanRecord } from '@/core/records/types'

/** A site that several companies may share. */
export interface Location extends TulanRecord {
  /** As lists call it, where the server gives one. */
  displayName?: string
  address?: Address & {
    /** The map is shown; not while the address is being written. */
    mapReady?: boolean
  }
}

export const locationClass = 'com.halvestor.tulan.model.company.Location'
