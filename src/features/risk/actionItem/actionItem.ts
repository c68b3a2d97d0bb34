import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'

declare module '@/ui/events' {
  interface AppEvents {
    ActionItemSaved: undefined
  }
}

export const actionItemClass = 'com.halvestor.tulan.model.action.ActionItem'

/** One step of an action that is carried out as a process. */
export interface ActionItem extends TulanRecord {
  description?: string
  /** The action; chosen once. */
  parentRef?: EntityReference
  /** Not after the action's. */
  dueDate?: number | null
  assigneeRefs?: EntityReference[]
  state?: string
  completionDate?: number
  departmentRef?: EntityReference
  tags?: NamedEntry[]
}
