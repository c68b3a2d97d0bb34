import type { TulanRecord } from '@/core/records/types'
import type { MachineryState } from '../machinery/machinery'

export const equipmentMaintenanceClass = 'com.halvestor.tulan.model.machinery.EquipmentMaintenance'

/** One periodic inspection of the machine that is first among its `stemmingEntityRefs`. */
export interface EquipmentMaintenance extends TulanRecord {
  type?: string
  beginDate?: number | null
  endDate?: number | null
  /** Counted by the server. */
  durationInDays?: number
  /** The organisation that performed it. */
  givenOrganization?: string
  assessmentWorkerName?: string
  /** Only in Turkey. */
  ekipnetRegisterNumber?: string
  state?: MachineryState
  external?: boolean
}
