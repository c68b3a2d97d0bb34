import type { EntityReference, TulanRecord } from '@/core/records/types'

export const filledFormClass = 'com.halvestor.tulan.model.form.filled.FilledForm'
/** The predefined template of risk assessments. */
export const riskTemplateId = 'RSKDEG'

export type ValueType =
  | 'TEXT'
  | 'INTEGER'
  | 'FLOAT'
  | 'BOOLEAN'
  | 'EXISTS'
  | 'BOOLEAN_NA'
  | 'DATE'
  | 'TIME'
  | 'TIMESTAMP'
  | 'IMAGE'
  | 'FILE'
  | 'ENTITY_REF'

/** A header, row or item as the server sends it. */
export interface FormElement {
  _class?: string
  /** Its key in the stored answers. */
  code?: string
  name?: string
  children?: FormElement[]
  /** The server's other name for `children`. */
  elements?: FormElement[]
  value?: unknown
  valueType?: ValueType
  multipleValues?: boolean
  required?: boolean
  defaultValue?: unknown
  /** "RISK_EVAL" for a row that has a score. */
  structure?: string
  completed?: boolean
  /** Removed from the form. */
  disabled?: boolean
  /** Patterns of the activity codes that a first-level element is meant for. */
  supportedNaceCodes?: string[]
  /** Of a template: "FORM_TEMPLATE", "FORM_TEMPLATE_CUSTOM" or "FORM_TEMPLATE_GENERIC". */
  type?: string
}

export interface TemplateName {
  _id: string
  name?: string
  basedOn?: string
}

export interface FormTemplate extends FormElement, TemplateName {
  scope?: string
  /** The model of a new row. */
  baseElement?: FormElement
  /** What an item offers, by the item's code. */
  selectionLists?: Record<string, string[]>
  /** A form fills in one of the first-level elements, not all of them. */
  firstLevelSelectionMandatory?: boolean
}

/** Read and written by `storedAnswers.ts`. */
export type StoredAnswers = Record<string, unknown>

export interface FilledForm extends TulanRecord {
  templateRef?: EntityReference
  subTemplateName?: string
  subTemplateId?: string
  baseElementOverride?: FormElement
  entityRef?: EntityReference
  taskRef?: TulanRecord
  locationRef?: EntityReference
  zoneRefs?: EntityReference[]
  operationReferences?: unknown[]
  /** The same for all revisions of one form. */
  originalEntityId?: string
  revisionNumber?: number
  initialRevisionCreationDate?: number
  previousRevisionCreationDate?: number
  userSpecifiedCreationDate?: number
  nextMandatoryDate?: number
  lastModificationDate?: number
  data?: StoredAnswers
  properties?: { method?: string; [name: string]: unknown }
}

export const isRiskTemplate = (template?: TemplateName): boolean =>
  template?._id === riskTemplateId || template?.basedOn === riskTemplateId

export const childrenOf = (element?: FormElement): FormElement[] =>
  element?.elements ?? element?.children ?? []
