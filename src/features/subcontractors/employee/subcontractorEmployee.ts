import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Prohibitable } from '../prohibition/prohibition'

export const subcontractorEmployeeClass = 'com.halvestor.tulan.model.employee.SubcontractorEmployee'

/** Somebody who works for a subcontractor and may come to the sites for its jobs. */
export interface SubcontractorEmployee extends Prohibitable {
  /** Their firm. */
  subcontractorRef?: EntityReference
  citizenshipRef?: EntityReference
  /** Of people with another citizenship, who have no national identity number. */
  internalOrPassportNumber?: string
  givenName?: string
  surname?: string
  occupation?: string
  address?: string
  email?: string
  cellPhone?: string
  photoExists?: boolean
}

/** The fields that a new employee of a firm begins with. */
export const employeeOf = (firm: TulanRecord): Partial<SubcontractorEmployee> => ({
  _class: subcontractorEmployeeClass,
  ownerId: firm.ownerId,
  subcontractorRef: {
    _id: firm._id!,
    name: firm.name,
    type: 'com.halvestor.tulan.model.subcontractor.Subcontractor',
  },
})
