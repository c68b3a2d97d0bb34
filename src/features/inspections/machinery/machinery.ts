import type { EntityReference } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { NamedEntry } from '@/framework/fields/picker/entries'

export const machineryClass = 'com.halvestor.tulan.model.machinery.Machinery'

/** The condition of a machine, and the result of its periodic inspection. */
export const machineryStates = ['GOOD', 'MINOR_DEFECT', 'SEVERE_DEFECT'] as const
export type MachineryState = (typeof machineryStates)[number]

/** An entry of the reference list "machinery-types". */
export interface MachineryType {
  _id: string
  name: string
  group?: string
  periodicCheckTimeUnit?: string
  /** Missing or 0 where the type prescribes no interval. */
  periodicCheckUnitSize?: number
}

export interface Machinery extends AreaRecord {
  type?: string
  /** The tenant's own number for it. */
  internalUniqueName?: string
  machineryTypeRef?: MachineryType | null
  /** Always the same entry as `machineryTypeRef`. */
  machineryType?: MachineryType | null
  zoneRef?: EntityReference
  /** Older records carry this copy of `departmentRef`. */
  department?: NamedEntry
  tags?: NamedEntry[]
  dateOfManufacture?: number | null
  /** When it was first used. */
  dateOfPurchase?: number | null
  operable?: boolean
  make?: string
  model?: string
  capacity?: string
  description?: string
  /** Its operators. */
  employeeRefs?: EntityReference[]
  state?: MachineryState
  /** Months between two checks. */
  periodicCheckUnitSize?: number | null
  checkedAt?: number | null
  toBeCheckedAt?: number | null
  /** Days until the next check, counted by the server. */
  durationInDays?: number
  reportedBy?: EntityReference
}
