import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { OperationReference } from '../operation/operation'

export interface ChemicalSubstance {
  /** Its id at the European Chemicals Agency, as "100.003.297". */
  echaSubstanceId?: string
  name?: string
  /** As "200-659-6". */
  ecListNo?: string
  casNumber?: string
  ghsClassificationRefs?: EntityReference[]
  /** Present once its safety data was looked up. */
  substanceInfo?: unknown
}

export interface ChemicalProduct extends TulanRecord {
  manufacturer?: string
  chemicalSubstances?: ChemicalSubstance[]
  /** The employee groups that are exposed to it. */
  requirementStrategy?: { _class?: string; dynamicGroupRefs?: EntityReference[] }
  operationReferences?: OperationReference[]
}

export const chemicalProductClass = 'com.halvestor.tulan.model.chemical.ChemicalProduct'

/** Substance by substance, so one that two of them share comes twice. */
export const ghsRefsOf = (substances: unknown): EntityReference[] =>
  Array.isArray(substances)
    ? substances.flatMap(({ ghsClassificationRefs }: ChemicalSubstance) => ghsClassificationRefs ?? [])
    : []
