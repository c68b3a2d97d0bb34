import { isRecord } from '@/core/http/calls'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import {
  addedElement,
  getChildByCode,
  hasValue,
  headerClass,
  inputClass,
  isItem,
  type TreeElement,
} from './elements'
import type { FormElement, StoredAnswers } from './form'

/**
 * A form stores its elements by their codes:
 *
 *     food: { silo: { name: 'Silo', data: [{ code: 't1', completed: true, danger: { name: 'Danger', value: 'Dust' } }] } }
 *
 * A header (`silo`) has its rows as a list, or all that is in it by code, where a row's code is its position. The
 * template's first-level headers (`food`) go without a name. `removed` stands for any element that was taken out.
 */
const removed = '__DISABLED'
const templateTypes = ['FORM_TEMPLATE', 'FORM_TEMPLATE_CUSTOM', 'FORM_TEMPLATE_GENERIC']

const isTemplate = (element?: TreeElement) => templateTypes.includes(element?.type ?? '')
const isRow = ({ kind }: TreeElement) => kind === 'row'
const partsOf = ({ children }: TreeElement) => children.filter(({ isNew }) => !isNew)

function membersOf(element: TreeElement, target: StoredAnswers = {}): StoredAnswers {
  for (const [position, child] of partsOf(element).entries()) {
    if (child.kind === 'container') membersOf(child, target)
    else write(target, isRow(child) ? position : child.code, child)
  }
  return Object.assign(target, copyOf(element.unplaced))
}

function write(target: StoredAnswers, key: string | number | undefined, element: TreeElement): void {
  const stored = storedValueOf(element)
  if (stored !== undefined && hasValue(key)) target[key!] = stored
}

function storedHeader(header: TreeElement): unknown {
  // A list has no place for a header that follows the rows.
  const parts = partsOf(header)
  const isList = parts.every(isRow) && !header.unplaced
  const data = isList ? parts.map(storedValueOf) : membersOf(header)
  if (!Object.keys(data).length) return undefined
  // The template knows the names of its own first-level headers only.
  const isBare = header.isAdded ? header.isBare : isTemplate(header.parent)
  return isBare ? data : { name: (header.kept ?? header).name, data }
}

function storedValueOf(element: TreeElement): unknown {
  const { kind, code, disabled } = element
  const { name, value } = element.kept ?? element
  if (disabled && kind !== 'static') return removed
  if (kind === 'header') return storedHeader(element)
  if (kind === 'row') return membersOf(element, { ...(code && { code }), completed: !!element.completed })
  if (!hasValue(value)) return undefined
  return kind === 'static' ? copyOf(value) : { name, value: copyOf(value) }
}

/** The `data` of a form whose selected element this is. What is typed in an open element is no part of it yet. */
export function collectElementData(element: TreeElement): StoredAnswers {
  if (element.kind === 'container') return membersOf(element)
  const data: StoredAnswers = {}
  write(data, element.code, element)
  return data
}

/** What rows are restored with that the template lacks. */
interface Restoring {
  rowModel?: FormElement
  method?: string
}

const has = (stored: unknown, member: 'data' | 'value'): stored is Record<string, unknown> =>
  isRecord(stored) && 'name' in stored && member in stored && !('completed' in stored)

/** An answer to a field that the row model doesn't have, as imports and earlier row models leave them. */
function itemFor(code: string, value: unknown): FormElement {
  const [first] = [value].flat()
  const byType = typeof first === 'number' ? 'FLOAT' : typeof first === 'boolean' ? 'BOOLEAN' : 'TEXT'
  const valueType = code === 'preventive' || isRecord(first) ? 'ENTITY_REF' : byType
  return { _class: inputClass, code, valueType, multipleValues: Array.isArray(value) }
}

/** The model of an element that the template lacks. */
function modelFor(parent: TreeElement, code: string, stored: unknown): FormElement | undefined {
  if (has(stored, 'value')) return itemFor(code, stored.value)
  const isHeader = has(stored, 'data') || (isTemplate(parent) && !!stored && typeof stored === 'object')
  return isHeader && !isRow(parent) ? { _class: headerClass, code, name: code, children: [] } : undefined
}

function memberOf(parent: TreeElement, code: string): TreeElement | undefined {
  const child = getChildByCode(parent, code)
  return child && !isRow(child) ? child : undefined
}

/** An element that the template lacks is made, and put into `added`. */
function setMember(parent: TreeElement, code: string, stored: unknown, how: Restoring, added: TreeElement[]) {
  const member = memberOf(parent, code)
  if (member) return setData(member, stored, how)
  const model = modelFor(parent, code, stored)
  if (!model) return void ((parent.unplaced ??= {})[code] = copyOf(stored))
  const restored = Object.assign(addedElement(model, parent), { isBare: !has(stored, 'data') })
  setData(restored, stored, how)
  added.push(restored)
}

/** The last entries are the template's rows. Gives those before them, which have to be added. */
function setRows(parent: TreeElement, entries: unknown[], how: Restoring): TreeElement[] {
  const own = parent.children.filter(isRow)
  const extra = Math.max(entries.length - own.length, 0)
  for (const [place, stored] of entries.slice(extra).entries()) if (stored) setData(own[place]!, stored, how)
  const model = { _class: '.StructuredFormElement', ...how.rowModel, code: undefined }
  const added = entries.slice(0, extra).filter(Boolean)
  return added.map((stored) => {
    const row = addedElement(model, parent, { method: how.method })
    setData(row, stored, how)
    return row
  })
}

function setRow(row: TreeElement, members: StoredAnswers, how: Restoring): void {
  for (const [key, stored] of Object.entries(members)) {
    if (key === 'completed') row.completed = !!stored
    else if (key === 'code') row.code = String(stored)
    else setMember(row, key, stored, how, row.children)
  }
}

function setMembers(header: TreeElement, members: StoredAnswers, how: Restoring): void {
  const added: TreeElement[] = []
  const rows = new Map<number, unknown>()
  for (const [key, stored] of Object.entries(members)) {
    const looksLikeRow = stored === removed || (isRecord(stored) && 'completed' in stored)
    const isPosition = /^\d{1,6}$/.test(key) && !memberOf(header, key)
    if (isPosition && looksLikeRow) rows.set(Number(key), stored)
    else setMember(header, key, stored, how, added)
  }
  header.children.unshift(...added)
  if (!rows.size) return

  const allRows = [...setRows(header, [...rows.values()], how), ...header.children.filter(isRow)]
  const positions = [...rows.keys()]
  header.children = header.children.filter((child) => !isRow(child))
  for (const [index, row] of allRows.entries()) header.children.splice(positions[index] ?? Infinity, 0, row)
}

/** What the stored answers leave out was emptied. Rows that they don't know keep the template's texts. */
export function clearAnswers(element: TreeElement): void {
  for (const child of element.children) {
    if (child.kind === 'input') child.value = undefined
    else if (!isRow(child)) clearAnswers(child)
  }
}

/** Puts stored answers into a freshly arranged element. */
export function setData(element: TreeElement, stored: unknown, how: Restoring): void {
  element.disabled = stored === removed
  if (element.disabled) return
  if (isItem(element)) {
    const isNamed = element.kind === 'input' && has(stored, 'value')
    if (isNamed) Object.assign(element, { label: element.name, name: stored.name })
    element.value = copyOf(isNamed ? stored.value : stored)
    return
  }
  const isNamed = element.kind === 'header' && has(stored, 'data')
  if (isNamed) element.name = stored.name as string
  const content = isNamed ? stored.data : stored
  if (isRow(element)) clearAnswers(element)
  if (Array.isArray(content)) element.children.unshift(...setRows(element, content, how))
  else if (isRecord(content)) (isRow(element) ? setRow : setMembers)(element, content, how)
}
