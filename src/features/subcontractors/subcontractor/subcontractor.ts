import type { Address } from '@/core/companies/company'
import type { ReferenceItem, TulanRecord } from '@/core/records/types'

export type ProhibitionState = 'NOT_PROHIBITED' | 'PROHIBITED'

/** A firm that works on the tenant's sites. */
export interface Subcontractor extends TulanRecord {
  description?: string
  /** In the commercial register. */
  businessUniqueName?: string
  state?: ProhibitionState
  /** Whether the prohibition ends on `prohibitionDate`. */
  setProhibitionDate?: boolean
  prohibitionDate?: number
  /** 0 to 100; the last completed job sets it too. */
  score?: number
  /** What the firm does; at least one. */
  naceCodes?: ReferenceItem[]
  address?: Address
}

export const subcontractorClass = 'com.halvestor.tulan.model.subcontractor.Subcontractor'
