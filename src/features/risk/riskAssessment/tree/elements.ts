import { newRecordId } from '@/core/recordId'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { t } from '@/ui/translate'
import { childrenOf, type FormElement } from './form'

export const headerClass = '.NamedFormElement'
export const inputClass = '.FormInputItem'

type Kind = 'header' | 'row' | 'input' | 'static' | 'container'

const kinds: Record<string, Kind> = {
  [headerClass]: 'header',
  '.StructuredFormElement': 'row',
  [inputClass]: 'input',
  '.FormStaticItem': 'static',
}

/** An element in the tree that is shown and edited. */
export interface TreeElement extends Omit<FormElement, 'children' | 'elements'> {
  /** Tells elements apart on the page; codes may be missing or repeat. */
  key: number
  kind: Kind
  parent?: TreeElement
  children: TreeElement[]
  /** The template's name for an item whose own name was stored, maybe in another language. */
  label?: string
  /** It came without a list of children. */
  isLeaf?: boolean
  /** It belongs to this form, not to the template. */
  isAdded?: boolean
  /** A header that is stored without its name. */
  isBare?: boolean
  /** Stored members that no element stands for; they are written back as they came. */
  unplaced?: Record<string, unknown>
  /** Its removal is not stored yet. */
  isLeaving?: boolean
  /** Set while it is open for editing, to another number each time. */
  editing?: number
  /** Open, and not yet part of the form. */
  isNew?: boolean
  hasError?: boolean
  /** Of an open element and its items: what the form holds while something else is typed. Cancel goes back to it. */
  kept?: Pick<FormElement, 'name' | 'value'>
  /** Could not be uploaded as the value. The server may have it under this id. */
  unsent?: { file: File; _id: string }
  expanded?: boolean
  autoFocus?: boolean
}

export interface Arrangement {
  /** Items start from their defaults. */
  withDefaults?: boolean
  method?: string
}

export const labelOf = ({ label, name }: TreeElement): string | undefined => label || name
export const isItem = ({ kind }: TreeElement): boolean => kind === 'input' || kind === 'static'
export const isRiskRow = ({ kind, structure }: TreeElement): boolean =>
  kind === 'row' && structure === 'RISK_EVAL'
export const isVisible = (element: TreeElement, showDisabled?: boolean): boolean =>
  !!showDisabled || !element.disabled || !!element.isLeaving || !!element.editing

export const hasValue = (value: unknown): boolean =>
  Array.isArray(value) ? value.length > 0 : (value ?? '') !== ''

/** Also reads a decimal comma. */
export function asNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value.replace(',', '.')) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

function defaultOf({ defaultValue, valueType, multipleValues }: FormElement): unknown {
  const value =
    valueType === 'INTEGER' || valueType === 'FLOAT' ? asNumber(defaultValue) : copyOf(defaultValue)
  return multipleValues && value !== undefined ? [value].flat() : value
}

let lastKey = 0

/** Makes the editable tree of an element, which itself stays untouched. */
export function arrange(source: FormElement, how: Arrangement = {}, parent?: TreeElement): TreeElement {
  const { children, elements, ...fields } = source
  const kind = kinds[source._class ?? ''] ?? 'container'
  const element: TreeElement = { ...fields, key: ++lastKey, kind, parent, children: [] }
  element.isLeaf = !children && !elements
  element.expanded = kind === 'header' || kind === 'container'
  element.value =
    how.withDefaults && kind === 'input' && hasValue(source.defaultValue)
      ? defaultOf(source)
      : copyOf(source.value)
  element.children = childrenOf(source).map((child) => arrange(child, how, element))
  if (how.method === 'PEAR_MATRIX_COMBINED') addConsequenceTaxonomyItems(element)
  return element
}

/** An element of the form's own, not yet among its parent's children. */
export const addedElement = (source: FormElement, parent: TreeElement, how?: Arrangement): TreeElement =>
  Object.assign(arrange(source, how, parent), { isAdded: true })

export const getChildByCode = (element: TreeElement, code: string): TreeElement | undefined =>
  element.children.find((child) => child.code === code)

/** The headers and rows below an element in reading order, and the items that stand outside rows. */
export const descendantsOf = (element: TreeElement, showDisabled = true): TreeElement[] =>
  element.children
    .filter((child) => isVisible(child, showDisabled))
    .flatMap((child) => (child.kind === 'row' ? child : [child, ...descendantsOf(child, showDisabled)]))

export const rowsOf = (element: TreeElement, showDisabled = true): TreeElement[] =>
  descendantsOf(element, showDisabled).filter(({ kind }) => kind === 'row')

/** What takes one line in the editor: a row, or an item outside rows. */
export const isLine = (element: TreeElement): boolean => element.kind === 'row' || isItem(element)
export const linesOf = (element: TreeElement): TreeElement[] => descendantsOf(element, false).filter(isLine)

export const ancestorsOf = ({ parent }: TreeElement): TreeElement[] =>
  parent ? [parent, ...ancestorsOf(parent)] : []

/** How many levels of headers stand below an element. */
export const headerDepthOf = ({ children }: TreeElement): number =>
  Math.max(0, ...children.filter(({ kind }) => kind === 'header').map((child) => headerDepthOf(child) + 1))

export function addConsequenceTaxonomyItems(row: TreeElement): void {
  if (!isRiskRow(row) || !row.children.length) return
  for (const suffix of ['', 'OnActionTaken']) {
    const code = `consequenceTaxonomy${suffix}`
    if (getChildByCode(row, code)) continue
    const name = t(`RISK_ASSESSMENT.CONSEQUENCE_TAXONOMY${suffix ? '_AFTER_ACTION' : ''}`)
    const item = { _class: inputClass, code, name, multipleValues: true, required: false, children: [] }
    const place = row.children.findIndex((child) => child.code === `probability${suffix}`) + 1
    row.children.splice(place || row.children.length, 0, arrange({ ...item, valueType: 'TEXT' }, {}, row))
  }
}

/** Beside headers only another header is added. */
export const holdsHeaders = ({ children: [first] }: TreeElement): boolean =>
  !!first && first.kind !== 'row' && first.kind !== 'input'

interface Addition extends Pick<Arrangement, 'method'> {
  rowModel?: FormElement
  asHeader?: boolean
}

/** Puts a new row or header in front of an element's children. */
export function addNewElement(
  parent: TreeElement,
  { rowModel, asHeader, method }: Addition,
): TreeElement | undefined {
  if (!rowModel || parent.kind === 'row' || isItem(parent)) return undefined
  const source = asHeader || holdsHeaders(parent) ? { _class: headerClass, name: '', children: [] } : rowModel
  parent.children.unshift(
    addedElement({ ...source, code: newRecordId() }, parent, { withDefaults: true, method }),
  )
  return parent.children[0]
}

function isAnswered({ value, valueType, multipleValues }: TreeElement): boolean {
  if (Array.isArray(value) ? value.length : typeof value === 'string' ? value.trim() : value) return true
  if (multipleValues) return false
  if (valueType === 'IMAGE' || valueType === 'FILE') return true
  if (valueType === 'DATE' || valueType === 'TIME' || valueType === 'TIMESTAMP') return false
  return value === 0 || (value === false && valueType !== 'INTEGER' && valueType !== 'FLOAT')
}

export function isValid(element: TreeElement): boolean {
  if (element.disabled) return true
  if (isItem(element)) return !element.required || isAnswered(element)
  return element.children.length ? element.children.every(isValid) : !!element.isLeaf
}

export const arrayToString = (value: unknown): string =>
  [value ?? []]
    .flat()
    .map((entry) => String(Object(entry).name ?? entry))
    .join(', ')

export function getLiteralValue({ value, valueType }: TreeElement): string {
  if (!hasValue(value)) return t('UNDEFINED')
  if (Array.isArray(value)) return arrayToString(value)
  if (valueType === 'BOOLEAN_NA' && value === 'na') return t('FORM_TREE.NOT_APPLICABLE')
  const isTrue = !!value && value !== 'false'
  if (valueType === 'EXISTS') return t(isTrue ? 'FORM_TREE.PRESENT' : 'FORM_TREE.ABSENT')
  if (valueType === 'BOOLEAN' || valueType === 'BOOLEAN_NA') return t(isTrue ? 'FORMS.YES' : 'FORMS.NO')
  return arrayToString(value)
}
