import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import type { AdministrationRoute } from '../drug/drug'

declare module '@/core/context' {
  interface PageContext {
    adverseReaction: AdverseReaction
  }
}

/** A lowest level term of MedDRA, which codes a reaction, a finding or an illness; its `_id` is the code. */
export interface LowLevelTerm extends ReferenceItem {
  _class?: string
}

/** A medicine that the patient took. */
export interface TakenDrug {
  name?: string
  /** The active substance. */
  compound?: string
  amount?: number | string
  unit?: string
  route?: AdministrationRoute
}

export interface ReactionPatient {
  initials?: string
  gender?: 'MALE' | 'FEMALE'
  /** In years. */
  age?: number
  /** In kilograms. */
  weight?: number
}

export interface ReactionEffect {
  startDate?: number
  endDate?: number
  /** Of the server's `AdverseSeriousnessState`. */
  seriousness?: string
  /** Of the server's `AdverseReactionResult`. */
  result?: string
  description?: string
}

/** Whether the company passes a reaction on in time. */
export interface DateCheck {
  description: string
  isLate: boolean
}

/** A suspected reaction to a company's drug, as it was reported. */
export interface AdverseReaction extends TulanRecord {
  state?: string
  drugRef?: EntityReference
  patient?: ReactionPatient
  adverseReactionEffect?: ReactionEffect
  reactions?: { meddraItem?: LowLevelTerm }[]
  labResultsMeddraItems?: LowLevelTerm[]
  medicalHistoryMeddraItems?: LowLevelTerm[]
  suspectedDrugs?: TakenDrug[]
  accompanyingDrugs?: TakenDrug[]
  /** Given to treat the reaction. */
  drugsForAdverseEffect?: TakenDrug[]
  /** When the company was told of it. */
  reportingDate?: number
  /** When the company passed it on to the authority. */
  authorityReportDate?: number
  dateCheck?: DateCheck
  /** Of the server's `AdverseReactionSource`. */
  source?: string
  submitter?: { submitterType?: string; name?: string; contact?: string }
  assigneeRef?: EntityReference
}

export const adverseReactionClass = 'com.halvestor.tulan.model.pharma.adverse.AdverseReaction'
export const lowLevelTermClass = 'com.halvestor.tulan.model.meddra.LowLevelTerm'
