import { i18nService } from '@/core/i18n/i18nService'
import { get, otherwise } from '@/core/records/requests'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import type { StockItem } from '@/features/prescriptions'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import { codeText, t } from '@/ui/translate'

/** What is asked before a vaccination, with the last part of each label's key. */
export const questions = {
  patient: 'IS_PATIENT',
  hasDrugOrFoodAllergy: 'HAS_DRUG_OR_FOOD_ALLERGY',
  hasReactionAfterVaccination: 'HAS_REACTION_AFTER_ANOTHER_VACCINATION',
  hasChronicDisease: 'HAS_CHRONIC_DISEASE',
  hasCancerOrAids: 'HAS_CANCER_OR_AIDS',
  hasCancerDrug: 'HAS_CANCER_DRUG',
  hasEpilepticSeizure: 'HAS_EPILEPTIC_SEIZURE',
  hasBloodTransfusion: 'HAS_BLOOD_TRANSFUSION',
  pregnant: 'PREGNANT',
  hasLastFourWeeksvaccine: 'HAS_LAST_FOUR_WEEKS_VACCINE',
} as const

const otherQuestions = [
  'hasEggAllergy',
  'hasAntibioticAllergy',
  'hasGelAllergy',
  'hasLatexAllergy',
  'hasHeartDisease',
  'hasImmunDisease',
] as const

type Question = keyof typeof questions | (typeof otherQuestions)[number]

export const vaccinationMethods = ['IM', 'SC', 'ID', 'NAS', 'PO'] as const
export const bodyAreas = ['RA', 'LA', 'RT', 'LT'] as const

export const refusalReasons = [
  'PATIENT_REFUSES',
  'NOT_AVAILABLE_IN_STOCK',
  'ALLREADY_HAS_IMMUNITE',
  'CONTRAINDICATION_POSSIBLE',
  'ANAPHYLAXIS_REACTION',
  'OTHER',
] as const

/** A vaccination that was given to an employee, or refused. */
export interface Vaccination extends TulanRecord, Partial<Record<Question, boolean>> {
  employeeRef?: EntityReference
  vaccineRef?: EntityReference | null
  /** The stock entry that the dose was taken from. */
  stockId?: string | null
  stock?: { removeFromStock?: boolean }
  barcodeNumber?: string
  dosage?: number
  lotNumber?: string
  vaccinationMethod?: (typeof vaccinationMethods)[number]
  vaccinationBodyArea?: (typeof bodyAreas)[number]
  /** The employee consents. */
  approve?: boolean
  approveText?: string
  vaccinationDate?: number
  /** When the next dose is due. */
  dueDate?: number
  reasonForVaccinationRefuse?: (typeof refusalReasons)[number]
  refuseText?: string
  refuseDate?: number
}

/** An entry of the vaccine list. */
export interface Vaccine extends ReferenceItem {
  atcCodeRef?: Pick<EntityReference, '_id'>
  vaccineKind?: string
  vaccineType?: string
  infoLink?: string
}

/** Drops and sprays aren't injected anywhere. */
export const isInjected = ({ vaccinationMethod: method }: Vaccination): boolean =>
  method !== 'PO' && method !== 'NAS'

export const refusalText = (reason: string): string => codeText(`FORMS.VACCINATION.${reason}_DETAIL`)
export const consentText = (): string => t('FORMS.VACCINATION.APPROVE_TEXT')

/** What the server has prepared; without its answer the form opens all the same. */
export async function newVaccination({ employee }: PendingValues): Promise<Partial<Vaccination>> {
  const { _id } = await employee
  const prepared = await get<Partial<Vaccination> | null>(['vaccination/dummy', _id]).catch(otherwise(null))
  const asked = [...Object.keys(questions), ...otherQuestions]
  return {
    ...prepared,
    ...Object.fromEntries(asked.map((name) => [name, false])),
    approve: true,
    approveText: prepared?.approveText || consentText(),
    refuseText: prepared?.refuseText || refusalText('PATIENT_REFUSES'),
    dueDate: i18nService.getMoment(clock.now())!.add(12, 'month').valueOf(),
  }
}

type Drug = ReferenceItem & { atcCodeRef?: Pick<EntityReference, '_id'> }

/** ATC groups of immune sera and vaccines. */
const vaccineCode = /^J0[67]/i

/** The stock that can be given as a vaccination. */
export function vaccinesIn(stock: readonly StockItem[], drugs: readonly Drug[]): StockItem[] {
  const codes = new Map(drugs.map(({ _id, atcCodeRef }) => [_id, atcCodeRef?._id ?? '']))
  return stock.filter(
    ({ stockableRef: product }) =>
      product?.type?.includes('Vaccine') || vaccineCode.test(codes.get(product?._id ?? '') ?? ''),
  )
}

const dosesOf = ({ approve, stock, stockId, dosage }: Vaccination): [id: string, doses: number][] =>
  approve && stock?.removeFromStock && stockId ? [[stockId, dosage || 1]] : []

/**
 * The doses that leave the stock when the vaccination is stored, by stock entry: those that were given, less what
 * left it when `before` was stored.
 */
export function dosesToRemove(saved: Vaccination, before: Vaccination = {}): Record<string, number> {
  const gone = new Map(dosesOf(before))
  return Object.fromEntries(
    dosesOf(saved)
      .map(([id, doses]) => [id, doses - (gone.get(id) ?? 0)] as const)
      .filter(([, doses]) => doses > 0),
  )
}

/** Pages that records name are framed only over a safe connection. */
export const safeAddress = (address: string | undefined): string | undefined =>
  address && URL.canParse(address) && new URL(address).protocol === 'https:' ? address : undefined
