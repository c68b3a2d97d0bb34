import type { EntityReference } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { NamedEntry } from '@/framework/fields/picker/entries'

/** One measured factor of the working environment, such as the noise in a hall. */
export interface Measurement extends AreaRecord {
  qualitativeSubjectRef?: NamedEntry | null
  completionDate?: number
  tags?: NamedEntry[]
  /** The measuring point, in words. */
  location?: string
  measurementScope?: 'AREA' | 'INDIVIDUAL'
  employeeRef?: EntityReference
  lowerLimit?: number | null
  upperLimit?: number | null
  measuredValue?: number | null
  measurementUnit?: string
  /** Follows from the value and its limits. */
  exceeded?: boolean
  /** The user's own judgement. */
  risky?: boolean
}

export interface MeasurementParameter {
  _id: string
  name: string
  limits?: { lowerLimit?: number; upperLimit?: number; unit?: string }[]
}

export interface MeasurementParameterGroup {
  subjectType?: string
  name: string
  children?: MeasurementParameter[]
}

export const measurementClass = 'com.halvestor.tulan.model.measurement.Measurement'
