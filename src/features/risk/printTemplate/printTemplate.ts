import type { TulanRecord } from '@/core/records/types'
import { copyOf } from '@/framework/records/lifeCycle/draft'

export const printTemplateAddress = 'risk-assessment-print-template'
export const longestName = 400

export interface PrintColumn {
  /** The code of a row's field. */
  field: string
  name?: string
  /** The heading is printed vertically. */
  rotate?: boolean
  width?: number
  /** Counted from 1. */
  order?: number
}

/** The columns of a printed assessment or risk list. One without `ownerId` comes with the product. */
export interface RiskAssessmentPrintTemplate extends TulanRecord {
  orderedRiskEvaluationFields?: PrintColumn[]
  publicConfig?: boolean
  defaultityBehaviour?: 'DEFAULT' | 'REGULAR' | 'GENERIC_DEFAULT'
  /** Of a "GENERIC_DEFAULT" template. */
  languageId?: string
}

/** A field that can become a column. */
export interface PrintableElement {
  code?: string
  name?: string
}

/** The tenant's default, or else the last one that is the default of the user's language. */
export const defaultTemplateOf = (
  templates: readonly RiskAssessmentPrintTemplate[],
  userLanguage?: string,
): RiskAssessmentPrintTemplate | undefined =>
  templates.find(({ defaultityBehaviour }) => defaultityBehaviour === 'DEFAULT') ??
  templates.findLast(
    ({ defaultityBehaviour, languageId }) =>
      defaultityBehaviour === 'GENERIC_DEFAULT' &&
      !!languageId &&
      languageId.toLowerCase() === userLanguage?.toLowerCase(),
  )

/** A new, private and nameless template with the same columns; one of the product's own gets this owner. */
export function preparePrintTemplateForEditing(
  template: RiskAssessmentPrintTemplate,
  ownerId?: string,
): RiskAssessmentPrintTemplate {
  const { _id, createdByRef: _creator, creationDate: _created, name: _name, ...copy } = copyOf(template)
  return { ...copy, ownerId: copy.ownerId ?? ownerId, publicConfig: false, defaultityBehaviour: 'REGULAR' }
}

export const availableColumns = (
  elements: readonly PrintableElement[],
  columns: readonly PrintColumn[],
): PrintColumn[] =>
  elements.flatMap(({ code, name }) =>
    code && code !== 'district' && !columns.some(({ field }) => field === code)
      ? { field: code, name, rotate: false }
      : [],
  )

export const inOrder = (columns: readonly PrintColumn[] = []): PrintColumn[] =>
  columns.toSorted((one, other) => (one.order ?? 0) - (other.order ?? 0))

/** Gives the columns the orders 1 to n as they stand. */
export const numbered = (columns: readonly PrintColumn[]): PrintColumn[] =>
  columns.map((column, index) => ({ ...column, order: index + 1 }))

export const moved = (columns: readonly PrintColumn[], from: number, to: number): PrintColumn[] =>
  numbered(columns.toSpliced(from, 1).toSpliced(to, 0, columns[from]!))

export const isNamed = ({ name }: { name?: string }): boolean => !!name?.trim() && name.length <= longestName

export const isComplete = (template: RiskAssessmentPrintTemplate): boolean =>
  isNamed(template) &&
  (template.orderedRiskEvaluationFields ?? []).every((column) => isNamed(column) && Number(column.width) > 0)
