import type { EntityReference, TulanRecord } from '@/core/records/types'

export interface BodyPart {
  _id?: string
  name: string
  area?: string
  nameToDisplay?: string
}

/** A category, a group within it, or a danger within that. */
export interface Danger {
  _id?: string
  name: string
  children?: Danger[]
}

export interface PpeStrategy {
  _class?: string
  dynamicGroupRefs?: EntityReference[]
  companyIds?: string[]
  departmentIds?: string[]
  /** What the form edits in place of the ids; the server gets them too. */
  companies?: EntityReference[]
  department?: TulanRecord | null
}

export interface PersonalProtectiveEquipmentSpec extends TulanRecord {
  standard?: string
  relatedParts?: BodyPart[]
  relatedDangers?: Danger[]
  required?: boolean
  /** Who must get it; everybody when there is none. */
  requirementStrategy?: PpeStrategy
  chemicalProductRefs?: EntityReference[]
}

export const ppeSpecClass = 'com.halvestor.tulan.model.ppe.PersonalProtectiveEquipmentSpec'
export const ppeSpecAlias = '.PersonalProtectiveEquipmentSpec'
