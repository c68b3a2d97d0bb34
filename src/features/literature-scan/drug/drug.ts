import type { Company } from '@/core/companies/company'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

declare module '@/core/context' {
  interface PageContext {
    drug: Drug
  }
}

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Of the pages below `drug`. */
    drug: Drug
  }
}

declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** Buttons on the page of a stored drug. */
    'drug.actions': { drug: Drug }
    /** Below the fields of a stored drug. */
    'drug.sections': { drug: Drug; company: Company }
  }
}

export type DrugType = 'GENERIC' | 'ORIGINAL'

/** How a drug is given to the patient; one that is still to be chosen is empty. */
export interface AdministrationRoute extends Partial<ReferenceItem> {
  _class?: string
}

export interface Ingredient {
  name?: string
  /** Whether it came with an ATC code, which `atcCode` then names. */
  fromAtcCodes: boolean
  atcCode: string
}

/** A strength in which the drug is sold. */
export interface DrugForm {
  /** The barcode and the name on the package. */
  drugRelationRef?: Partial<ReferenceItem>
  amount?: number | string
  unit?: string
  routes?: AdministrationRoute[]
  localLicensePresent?: boolean
  globalLicensePresent?: boolean
  countryLicenseDate?: number
  globalLicenseDate?: number
  licenseCycleDate?: number
  licenseRenewalDate?: number
  marketingDate?: number
  affectMechanisms?: string
  approvedIndications?: string
  pharmaseuticFormulations?: string
  targetPopulationDescription?: string
}

/** A medicinal product of a pharma company. */
export interface Drug extends TulanRecord {
  /** For literature scans, with commas between them. */
  keywords?: string
  scanFromDate?: number
  scanToDate?: number
  /** False: the ingredients were typed in. */
  atcCodePresent?: boolean
  atcCodeRef?: EntityReference
  ingredients?: Ingredient[]
  drugType?: DrugType
  drugForms?: DrugForm[]
  therapeuticClass?: string
}

export interface AtcNode extends ReferenceItem {
  /** Of the active substance: what scans look for beside its name. */
  keywords?: string
  /** Of the whole code: whether scans look for its name. */
  includeNameInKeywordSearch?: boolean
}

export const atcLevels = [
  'Anatomic',
  'Therapeutic',
  'Pharmacological',
  'Chemical',
  'Compound',
  'Complete',
] as const

/** The levels of one ATC code. */
export type AtcTree = Partial<Record<(typeof atcLevels)[number], AtcNode>>

export const drugClass = 'com.halvestor.tulan.model.pharma.drug.Drug'

/** As other records name a drug. */
export const drugRefOf = ({ _id, name }: Pick<Drug, '_id' | 'name'>): EntityReference => ({
  _id: _id!,
  name,
  type: 'PHARMADRUG',
})
