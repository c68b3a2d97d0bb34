/*
 * Compares routine medications with prescription lines and turns one back into a line. The new
 * line starts as a fresh listed or typed drug, and the dosage of the earlier line is then laid
 * over it.
 */
import type { RoutineMedication } from '@/features/health-surveillance'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { fold } from '@/ui/fold'
import { drugKey, listedDrug, type PrescriptionItem, typedDrug } from '../prescription'

const dosageFields = [
  'amount',
  'timesPerDosageTimeUnit',
  'dosage',
  'inEveryTimeUnitOfTimeUnit',
  'dosageTimeUnit',
  'medulaDosageUnit',
  'administrationRoute',
] as const satisfies (keyof PrescriptionItem)[]

/** Equals the key of a line with the same drug. */
export const medicationKey = ({ drugRef, drugName }: RoutineMedication): string =>
  drugKey({ _class: '.PrescriptionItem', drugId: drugRef?._id, name: drugName })

/**
 * Either match is enough. The guards keep a medication without a name from matching a line that
 * has none, as both would fold to the same empty text.
 */
export const isPrescribed = (
  lines: readonly PrescriptionItem[],
  { drugRef, drugName }: RoutineMedication,
): boolean =>
  lines.some(
    (line) =>
      (!!drugRef && line.drugId === drugRef._id) ||
      (!!drugName && fold(line.name ?? line.drugName ?? '') === fold(drugName)),
  )

/** Prescribes what the employee takes all the time, as it was prescribed before. */
export function prescribeAgain({ _id, drugRef, drugName = '', ...medication }: RoutineMedication) {
  const before: Partial<PrescriptionItem> = medication.fromPrescriptionItem ?? {}
  // Fields that are empty or 0 are passed over, so the defaults of the fresh line stand. A stockId
  // is not among the fields and stays behind.
  const known = dosageFields.filter((field) => before[field])
  return {
    ...(drugRef ? listedDrug({ _id: drugRef._id, name: drugRef.name ?? drugName }) : typedDrug(drugName)),
    ...copyOf(Object.fromEntries(known.map((field) => [field, before[field]]))),
    description: before.description ?? '',
    isAlreadyRoutineMedication: true,
    routineMedicationRecordId: _id,
    addToRoutineMedication: true,
  } satisfies PrescriptionItem
}
