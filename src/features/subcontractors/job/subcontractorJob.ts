import type { EntityReference } from '@/core/records/types'

/** The whole job just after it was chosen; a stored record has only its reference. */
export interface ChosenJob extends Partial<EntityReference> {
  _class?: string
  subcontractorRef?: EntityReference
}
