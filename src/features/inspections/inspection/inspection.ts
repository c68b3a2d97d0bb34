import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { AreaRecord } from '@/features/organisation'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import type { ChecklistSpecItem } from '../checklistSpec/checklistSpec'

export interface Scores {
  score: number
  maxScore: number
  percentageScore: number
}

/** One walk through a checklist template, on one day and in one company. */
export interface Inspection extends AreaRecord, Partial<Scores> {
  specRef?: EntityReference
  inspectedEntityRef?: EntityReference & Pick<TulanRecord, '_class' | 'companyRef'>
  attendeeRefs?: EntityReference[]
  tags?: NamedEntry[]
  completed?: boolean
}

/** The stored answer to one question. */
export interface InspectionChecklistItem extends TulanRecord {
  _id: string
  inspectionRef?: EntityReference
  specItemRef?: ChecklistSpecItem
  tags?: NamedEntry[]
  /** The name of a choice, a text, a number or a date. */
  fieldValue?: { value?: string | number | null }
  comment?: string
  score?: number
  weight?: number
  weightedScore?: number
  excludeFromScoring?: boolean
  isValid?: boolean
  /** As "2.3". */
  displayIndex?: string
}

export const inspectionClass = 'com.halvestor.tulan.model.checklist.inspection.Inspection'
export const inspectionItemClass = 'com.halvestor.tulan.model.checklist.inspection.InspectionChecklistItem'
