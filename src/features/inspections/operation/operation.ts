import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'

export interface OperationStep {
  /** The server gives it when the operation is saved. */
  _id?: string
  name?: string
}

/** A job of the tenant, such as loading a lorry, with its steps in their order. */
export interface Operation extends TulanRecord {
  regularity?: 'ROUTINE' | 'NON_ROUTINE'
  description?: string
  relatedStandardRefs?: EntityReference[]
  tags?: NamedEntry[]
  steps?: OperationStep[]
}

/** An element of another record's `operationReferences`; without a step it means the whole operation. */
export interface OperationReference {
  operationRef?: Operation
  operationStepRef?: OperationStep
}

export const operationClass = 'com.halvestor.tulan.model.operation.Operation'
