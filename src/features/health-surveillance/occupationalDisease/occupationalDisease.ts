/*
 * Describes the record of an occupational disease, with a label for choice lists and a check for
 * duplicates that compares ids, not names.
 */
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { t } from '@/ui/translate'

export const occupationalDiseaseClass = 'com.halvestor.tulan.model.health.disease.OccupationalDisease'

export interface OccupationalDisease extends TulanRecord {
  _type?: string
  employeeRef?: EntityReference
  occupationalDiagnosis?: Partial<EntityReference> | null
  finalDiagnosisDate?: number | null
}

/** What lists to choose from call a disease. */
export const occupationalDiseaseDiagnosis = ({
  uniqueName,
  occupationalDiagnosis,
}: OccupationalDisease): string =>
  occupationalDiagnosis?.name ? `${uniqueName} - ${occupationalDiagnosis.name}` : t('UNDEFINED')

/** Another record of the same employee has the diagnosis already. */
export function isRecorded(
  { _id, occupationalDiagnosis }: OccupationalDisease,
  diseases: readonly OccupationalDisease[] = [],
): boolean {
  // A diagnosis that is null, missing or {} ends as undefined and gives false. A stored record
  // skips itself by its _id, while a new one has none and so is compared with all stored ones.
  const diagnosisId = occupationalDiagnosis?._id
  return (
    !!diagnosisId &&
    diseases.some((other) => other._id !== _id && other.occupationalDiagnosis?._id === diagnosisId)
  )
}
