import { i18nService } from '@/core/i18n/i18nService'
import { entityService } from '@/core/records/entityService'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** A medicine that an employee takes all the time. */
export interface RoutineMedication extends TulanRecord {
  /** Missing for one whose name was typed. */
  drugRef?: EntityReference
  drugName?: string
  description?: string
  /** How it was prescribed; a new line takes its dosage over. */
  fromPrescriptionItem?: {
    timesPerDosageTimeUnit?: number
    dosage?: number
    [field: string]: unknown
  }
  employeeRef?: EntityReference
}

export interface HealthVital extends TulanRecord {
  startTime?: number
  height?: number
  weight?: number
  bodyMassIndex?: number
  bodyTemperature?: number
  pulseRate?: number
  sistolicPressure?: number
  diastolicPressure?: number
}

/** The store has all kinds of records about the employee's health. */
export async function readRoutineMedications(employeeId: string): Promise<RoutineMedication[]> {
  const query = { employeeIds: [employeeId], includeArchiveds: false }
  const all = await entityService.queryList<RoutineMedication>('employee-health-record', query)
  return all.filter(({ _class }) => _class?.endsWith('.EmployeeRoutineMedication'))
}

/** As in "2 × 1, after meals". */
export function usedAs({ description, fromPrescriptionItem = {} }: RoutineMedication): string {
  const { timesPerDosageTimeUnit: times, dosage } = fromPrescriptionItem
  return [times && dosage && `${times} × ${dosage}`, description].filter(Boolean).join(', ')
}

const measured = 'FORMS.EXAMINATION.OBSERVATIONS.MEASURED'

/** What was measured, as it is read out; the label is a key. */
export function measuredValues(vital: HealthVital): { label: string; value: string }[] {
  const { sistolicPressure, diastolicPressure } = vital
  const inUnit = (value: number | undefined, unit: string) =>
    value && `${value.toLocaleString(i18nService.locale)} ${unit}`.trim()
  const values: [label: string, value: string | number | undefined][] = [
    [
      `${measured}.BLOOD_PRESSURE`,
      sistolicPressure && diastolicPressure && `${sistolicPressure}/${diastolicPressure}`,
    ],
    [`${measured}.PULSE`, inUnit(vital.pulseRate, '')],
    ['HEALTH_SUMMARY.TEMPERATURE', inUnit(vital.bodyTemperature, '°C')],
    [`${measured}.HEIGHT`, inUnit(vital.height, 'cm')],
    [`${measured}.WEIGHT`, inUnit(vital.weight, 'kg')],
    ['HEALTH_SUMMARY.BMI', inUnit(vital.bodyMassIndex, '')],
  ]
  return values.flatMap(([label, value]) => (value ? { label, value: String(value) } : []))
}
