import type { EntityReference, TulanRecord } from '@/core/records/types'
import { clock } from '@/ui/clock'

/** An employee's protection against one disease. */
export interface Immunity extends TulanRecord {
  employeeRef?: EntityReference
  immunizationRef?: EntityReference
  /** When it was acquired. */
  actualVaccinationDate?: number
  /** When the next immunisation is due. */
  expectedVaccinationDate?: number
  /** The series is complete. */
  lastDosage?: boolean
  description?: string
}

export const isValid = ({ lastDosage, expectedVaccinationDate: due }: Immunity): boolean =>
  lastDosage === true || Number(due ?? 0) > clock.now()
