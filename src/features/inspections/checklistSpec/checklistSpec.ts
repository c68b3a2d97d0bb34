import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'

export type ScaleId =
  | 'ONE_THREE'
  | 'ONE_FIVE'
  | 'YESNO'
  | 'EXISTING_NONEXISTING'
  | 'SUFFICIENT_INSUFFICIENT'
  | 'FAIL_PASS'

export type ChoiceEffect = 'POSITIVE' | 'NEUTRAL' | 'NEGATIVE'

export interface ChoiceWithValue {
  /** What an answer stores: a key for the standard scales, otherwise the text that was typed. */
  choiceName: string
  score?: number
  choiceEffect?: ChoiceEffect
  excludeFromScoring?: boolean
  requiresComment?: boolean
  requiresPhoto?: boolean
  requiresFinding?: boolean
}

export type QuestionType =
  | '.ChoiceFieldDataType'
  | '.DateFieldDataType'
  | '.NumberFieldDataType'
  | '.TextFieldDataType'

/** Fields of an earlier type stay behind when the type changes, so `_class` says which ones count. */
export interface FieldDataType {
  _class?: QuestionType
  /** Missing where the choices are the template's own. */
  standardListId?: ScaleId
  choicesWithValues?: ChoiceWithValue[]
  minValue?: number
  maxValue?: number
  minLength?: number
  maxLength?: number
}

/** A question. */
export interface ChecklistSpecItem extends TulanRecord {
  _id: string
  hint?: string
  /** Counts as 1 when it is missing or 0. */
  itemWeight?: number
  fieldDataType?: FieldDataType
}

export interface ChecklistSpecSection {
  sectionName?: string
  sectionDescription?: string
  itemRefs?: EntityReference[]
}

/** A checklist template. */
export interface ChecklistSpec extends TulanRecord {
  description?: string
  /** Classes of the records that it may inspect; any when empty. */
  restrictToClasses?: string[]
  /** Answers are scored. */
  calculationNeeded?: boolean
  tags?: NamedEntry[]
  archivementInfo?: { reason?: string }
  revisionNumber?: number
  /** Id of the first revision, which has none itself. */
  originalEntityId?: string
  /** Counted by the server. */
  questionCount?: number
  sections?: ChecklistSpecSection[]
}

export const checklistSpecClass = 'com.halvestor.tulan.model.checklist.spec.ChecklistSpec'
export const checklistSpecItemClass = 'com.halvestor.tulan.model.checklist.spec.ChecklistSpecItem'
export const choiceType = '.ChoiceFieldDataType'
