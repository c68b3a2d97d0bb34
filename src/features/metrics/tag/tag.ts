import type { EntityReference, TulanRecord } from '@/core/records/types'

export interface Tag extends TulanRecord {
  /** The server classes of the records that it is offered for. */
  restrictToClasses?: string[]
  availableOperations?: { operations?: { DELETE?: { status?: string } } }
}

export interface Taggable extends TulanRecord {
  /** Stands for the class where `_class` is missing. */
  type?: string
  tags?: EntityReference[]
}

export const tagClass = 'com.halvestor.tulan.model.tag.Tag'
export const taggableClass = 'com.halvestor.tulan.model.tag.Taggable'
