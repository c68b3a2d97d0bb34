import { dayHere } from '@/core/days'
import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { MachineryType } from '@/features/inspections'
import type { Prohibitable } from '../prohibition/prohibition'

export const subcontractorMachineryClass = 'com.halvestor.tulan.model.machinery.SubcontractorMachinery'

/** A machine that a firm brings to the sites. */
export interface SubcontractorMachinery extends Prohibitable {
  subcontractorRef?: EntityReference
  machineryTypeRef?: MachineryType | null
  /** Always the same entry as `machineryTypeRef`. */
  machineryType?: MachineryType | null
  /** Its brand and model. */
  model?: string
  dateOfManufacture?: number | null
  capacity?: string
  /** Its operators, employees of the firm. */
  employeeRefs?: EntityReference[]
  checkedAt?: number | null
  toBeCheckedAt?: number | null
}

/** What a new machine of the firm begins with, on its page and in a dialog. */
export const machineryOf = (firm: TulanRecord): SubcontractorMachinery => ({
  _class: subcontractorMachineryClass,
  ownerId: firm.ownerId,
  subcontractorRef: createReference(firm, 'com.halvestor.tulan.model.subcontractor.Subcontractor'),
})

/** Nothing was checked before it was made: the last check follows a later date of manufacture. */
export const lastCheckAfterManufacture = ({
  dateOfManufacture,
  checkedAt,
}: SubcontractorMachinery): number | null | undefined =>
  dateOfManufacture && (!checkedAt || dayHere(checkedAt) < dayHere(dateOfManufacture))
    ? dateOfManufacture
    : checkedAt
