import type { EntityReference, TulanRecord } from '@/core/records/types'

/** One handover of equipment to one employee. */
export interface PersonalProtectiveEquipmentItem extends TulanRecord {
  employeeRef?: EntityReference
  /** Missing where something was handed out that has no definition. */
  personalProtectiveEquipmentSpecRef?: EntityReference
  notes?: string
  givenAt?: number
  documentSigned?: boolean
}

export const ppeItemClass = 'com.halvestor.tulan.model.ppe.PersonalProtectiveEquipmentItem'
export const ppeItemAlias = '.PersonalProtectiveEquipmentItem'
