import type { EntityReference, TulanRecord } from '@/core/records/types'

export const companyVehicleClass = 'com.halvestor.tulan.model.employee.commuting.CompanyVehicle'

export const vehicleTypes = ['BUS', 'MINIBUS', 'CAR'] as const

/** Carries employees to work, and may do so for several companies. */
export interface CompanyVehicle extends TulanRecord {
  vehicleType?: (typeof vehicleTypes)[number]
  licensePlate?: string
  /** Seats for passengers. */
  capacity?: number
  /** Where it goes, and when. */
  description?: string
  companyRefs?: EntityReference[]
}
