/*
 * Reads the nested answers of a filled form and can turn them back into template elements. The
 * answers are a tree of plain objects, told apart by their keys alone: 'completed' marks a row,
 * 'name' and 'data' a heading, and anything else is a container to look through. Both walks over
 * answers depend on this, so a change to the stored shape affects reports and saved templates
 * alike.
 */
import { newRecordId } from '../../records/recordIds.ts'
import type { Element } from './assessmentSamplesTemplate.ts'

type Fields = Record<string, unknown>

/**
 * Besides code and completed, the keys are field codes, each holding an object whose `value` is
 * the answer.
 */
export interface StoredRow {
  code?: string
  completed?: boolean
  [item: string]: unknown
}

const isObject = (value: unknown): value is Fields => !!value && typeof value === 'object'
/**
 * The presence of the key counts, not its value, so a row with completed: false is still a row.
 */
const isRow = (value: Fields): value is StoredRow => 'completed' in value

/**
 * Object() turns null or undefined into an empty object, so an unanswered field gives undefined
 * instead of throwing.
 */
export const answerOf = (row: StoredRow, code: string): unknown => Object(row[code]).value
/**
 * Saved templates keep their parts in `elements`, the predefined one in `children`; `elements`
 * wins if both are set.
 */
export const childrenOf = (element: Element): Element[] =>
  (element.elements as Element[]) ?? element.children ?? []

/** The rows of stored answers that were not removed, each with the name of the nearest heading. */
export function storedRows(content: unknown, groupName = ''): { row: StoredRow; groupName: string }[] {
  if (!isObject(content)) return []
  if (isRow(content)) return [{ row: content, groupName }]
  // The heading's own name replaces the one handed down, so with nested headings the innermost
  // counts.
  if ('name' in content) return storedRows(content.data, String(content.name))
  return Object.values(content).flatMap((member) => storedRows(member, groupName))
}

/**
 * Does not descend into a row, so the fields inside it are never taken for headings.
 */
export const templateRows = (element: Element, groupName = ''): { row: Element; groupName: string }[] =>
  childrenOf(element).flatMap((child) =>
    child._class === '.StructuredFormElement' ? { row: child, groupName } : templateRows(child, child.name),
  )

/** What happened at one workplace: its actions, files and results. */
const isOwnToForm = ({ code = '', valueType }: Element) =>
  code.endsWith('OnActionTaken') || ['ENTITY_REF', 'IMAGE', 'FILE'].includes(String(valueType))

/** The headings and rows of stored answers, as the elements of a template. */
export function elementsOf(content: unknown, rowModel: Element): Element[] {
  return Object.values(isObject(content) ? content : {})
    .filter(isObject)
    .flatMap((member): Element[] => {
      if (isRow(member)) {
        // The row model decides which fields exist and in what order. An answer to a field the
        // model lacks is dropped, and what belongs to one workplace is emptied.
        const children = childrenOf(rowModel).map((item) => ({
          ...item,
          value: isOwnToForm(item) ? undefined : answerOf(member, item.code!),
        }))
        // The new code cuts the tie to the original row, so the same hazard saved twice gives two
        // distinct rows.
        return [{ ...rowModel, code: newRecordId(), children }]
      }
      // A member with a name but no data is a heading without content and is left out. One with
      // neither is only a container, so its rows move up a level.
      if (!('data' in member)) return 'name' in member ? [] : elementsOf(member, rowModel)
      const children = elementsOf(member.data, rowModel)
      return [{ _class: '.NamedFormElement', code: newRecordId(), name: String(member.name), children }]
    })
}
