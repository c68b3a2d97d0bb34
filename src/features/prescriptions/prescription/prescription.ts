import type { EntityReference } from '@/core/records/types'
import type { Diagnosis, HealthRecord } from '@/features/examinations'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { fold } from '@/ui/fold'
import { t } from '@/ui/translate'

export const prescriptionClass = 'com.halvestor.tulan.model.health.prescription.Prescription'

/** An entry of one of the insurer's lists. */
export interface InsuranceItem {
  _id: string
  name?: string
  _class?: string
}

export interface InsuranceDescription {
  description?: string
  descriptionType?: InsuranceItem
}

export type DosageTimeUnit = 'DAILY' | 'WEEKLY' | 'MONTHLY'

/** A drug of the drug list, or one that was typed by hand. */
export interface PrescriptionItem {
  _class: '.PrescriptionItem' | '.ManualPrescriptionItem'
  name?: string
  drugId?: string
  /** Of a hand-typed one, the same as its name. */
  drugName?: string
  /** The stock entry that it is taken from. */
  stockId?: string
  /** So many boxes that entry has, as the numbers to choose from. */
  prescItemAmount?: number[]
  /** Boxes. */
  amount?: number
  dosageTimeUnit?: DosageTimeUnit
  inEveryTimeUnitOfTimeUnit?: number
  timesPerDosageTimeUnit?: number
  dosage?: number
  medulaDosageUnit?: InsuranceItem
  administrationRoute?: InsuranceItem
  descriptions?: InsuranceDescription[]
  /** The package leaflet. */
  procedure?: { usageProcedureLink?: string }
  description?: string
  /** The employee takes the drug all the time, as this record says. */
  isAlreadyRoutineMedication?: boolean
  routineMedicationRecordId?: string
  /** Whether that is to stay so. */
  addToRoutineMedication?: boolean
}

export type MedulaState =
  | 'NOTSENT'
  | 'SENT_SUCCESSFUL'
  | 'SENT_ERROR'
  | 'COULDNOTSEND'
  | 'NOTAPPLICABLE'
  | 'DELETED'
  | 'COULDNOT_DELETE'

export interface MedulaTransaction {
  replyDate?: number
  transactionType?: string
}

/** What the insurer wants to know, and has answered. */
export interface MedulaInfo {
  goingToBeSent?: boolean
  provisionType?: InsuranceItem
  prescriptionType?: InsuranceItem
  prescriptionSubType?: InsuranceItem
  descriptions?: InsuranceDescription[]
  branchCode?: InsuranceItem
  // The server writes the others.
  medulaState?: MedulaState
  medulaPrescriptionId?: string
  lastActionDate?: number
  medulaTransactions?: MedulaTransaction[]
}

export interface Prescription extends HealthRecord {
  /** Protocol number. */
  identifier?: string
  /** The examination that it was written in. */
  examinationRef?: EntityReference
  items?: PrescriptionItem[]
  prescriptionDiagnosis?: Diagnosis[]
  medulaInfo?: MedulaInfo
  /** The drugs are given out by the health unit. */
  stock?: { removeFromStock?: boolean }
}

/** So many drugs the insurer takes on one prescription. */
export const mostDrugs = 9

const otherDescription: InsuranceItem = { _id: '99', name: 'Diğer', _class: '.MedulaDescriptionType' }
const newDescription = (description = ''): InsuranceDescription => ({
  description,
  descriptionType: { ...otherDescription },
})

/** One that waits for its text is enough: a double click adds no other. */
export function addDescription(of: { descriptions?: InsuranceDescription[] }): void {
  const descriptions = of.descriptions ?? []
  if (descriptions.every(({ description }) => description))
    of.descriptions = [...descriptions, newDescription()]
}

const usualDosage = (): Partial<PrescriptionItem> => ({
  amount: 1,
  dosageTimeUnit: 'DAILY',
  inEveryTimeUnitOfTimeUnit: 1,
  timesPerDosageTimeUnit: 2,
  dosage: 1,
  medulaDosageUnit: { _class: '.MedulaDosageUnit', _id: '1', name: 'Adet' },
  administrationRoute: { _class: '.MedulaDrugAdministrationRoute', _id: '1', name: 'Ağızdan(Oral)' },
})

export const listedDrug = ({ _id, name }: { _id: string; name: string }): PrescriptionItem => ({
  _class: '.PrescriptionItem',
  drugId: _id,
  name,
  ...usualDosage(),
})

export const typedDrug = (name: string): PrescriptionItem => ({
  _class: '.ManualPrescriptionItem',
  drugName: name,
  name,
  ...usualDosage(),
})

export const newMedulaInfo = (companyName = ''): MedulaInfo => ({
  medulaState: 'NOTSENT',
  goingToBeSent: true,
  provisionType: { _id: '1', name: 'Normal', _class: '.MedulaProvisionType' },
  prescriptionType: { _id: '1', name: 'Normal', _class: '.MedulaPrescriptionType' },
  prescriptionSubType: { _id: '1', name: 'Ayaktan Reçetesi', _class: '.MedulaPrescriptionSubType' },
  descriptions: [newDescription(t('MEDULA.WORKS_FOR_COMPANY') + companyName)],
})

/** The insurer has it: nothing may be changed before it is deleted there. */
export const isAtInsurer = ({ medulaInfo }: Prescription): boolean =>
  !!medulaInfo?.medulaPrescriptionId && medulaInfo.medulaState !== 'DELETED'

export const canBeSent = (prescription: Prescription): boolean =>
  !!prescription.medulaInfo?.goingToBeSent &&
  prescription.medulaInfo.medulaState !== 'SENT_SUCCESSFUL' &&
  !isAtInsurer(prescription)

/** The record may go only after the insurer has deleted it. */
export const mustBeDeletedThere = ({ medulaInfo }: Prescription): boolean =>
  ['SENT_SUCCESSFUL', 'COULDNOT_DELETE'].includes(medulaInfo?.medulaState ?? '')

/** The insurer takes no prescription without a diagnosis. */
export const hasDiagnoses = ({ prescriptionDiagnosis }: Prescription): boolean =>
  !!prescriptionDiagnosis?.length && prescriptionDiagnosis.every(({ diagnosisRef }) => !!diagnosisRef)

export const diagnosisIds = (diagnoses: readonly Diagnosis[] = []): string[] =>
  diagnoses.flatMap(({ diagnosisRef }) => diagnosisRef?._id ?? [])

/** Some drugs stand in a prescription by their ids only. */
export const drugNames = (
  items?: readonly PrescriptionItem[] | null,
  drugs: readonly { _id: string; name: string }[] = [],
): string[] =>
  (items ?? []).map(
    ({ name, drugName, drugId }) => name ?? drugName ?? drugs.find(({ _id }) => _id === drugId)?.name ?? '',
  )

/** The same for all lines of one drug. */
export const drugKey = ({ drugId, drugName, name = drugName }: PrescriptionItem): string =>
  drugId ?? `typed ${fold((name ?? '').trim())}`

/** What a line says of the boxes that were given out, and of what the person takes all the time. */
const ofOnePrescription = [
  'stockId',
  'prescItemAmount',
  'description',
  'addToRoutineMedication',
  'isAlreadyRoutineMedication',
  'routineMedicationRecordId',
] as const satisfies (keyof PrescriptionItem)[]

function copyLines(lines: readonly PrescriptionItem[]): PrescriptionItem[] {
  const copies = copyOf([...lines])
  for (const line of copies) for (const field of ofOnePrescription) delete line[field]
  return copies
}

/** The lines with copies of those others whose drug isn't among them; an empty prescription takes all. */
export function withDrugs(
  lines: readonly PrescriptionItem[],
  others: readonly PrescriptionItem[],
): PrescriptionItem[] {
  if (!lines.length) return copyLines(others)
  const known = new Set(lines.map(drugKey))
  const added = others.filter((line) => !known.has(drugKey(line)) && known.add(drugKey(line)))
  return [...lines, ...copyLines(added)]
}

/** The diagnoses with copies of those others that aren't among them. */
export function withDiagnoses(
  diagnoses: readonly Diagnosis[] | null | undefined,
  others: readonly Diagnosis[] | null | undefined,
): Diagnosis[] {
  const own = diagnoses ?? []
  const known = new Set(diagnosisIds(own))
  const added = (others ?? []).filter(({ diagnosisRef }) => diagnosisRef && !known.has(diagnosisRef._id))
  return [...own, ...copyOf(added)]
}
