import { newRecordId } from '@/core/recordId'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { hasValue, isValid, type TreeElement } from './elements'

const valuesOf = (element: TreeElement) => element.children.map(({ value }) => copyOf(value))

/** What `cancelEditing` goes back to. */
export function snapshotOf(element: TreeElement): NonNullable<TreeElement['elementEditInfo']> {
  const { isNew, name, value } = element
  return { isNew, name, value: copyOf(value), originalElementValues: valuesOf(element) }
}

export function startEditing(element: TreeElement): void {
  element.editing = true
  element.elementEditInfo = snapshotOf(element)
}

/** What an item held when its editing, or that of its row, began. */
export function valueBeforeEditing(item: TreeElement): unknown {
  const ofRow = item.parent?.elementEditInfo?.originalElementValues
  return item.elementEditInfo ? item.elementEditInfo.value : ofRow?.[item.parent!.children.indexOf(item)]
}

/** For a value that stands for something done on the server, which Cancel doesn't undo. */
export function setForGood(item: TreeElement, value: unknown): void {
  item.value = value
  if (item.elementEditInfo) item.elementEditInfo.value = value
  const ofRow = item.parent?.elementEditInfo
  if (!ofRow) return
  ofRow.originalElementValues[item.parent!.children.indexOf(item)] = value
  ofRow.isNew = false
}

/** An emptied value counts like one that was never there. */
const contentOf = (values: unknown[]) => JSON.stringify(values.map((one) => (hasValue(one) ? one : null)))

export function isChanged(element: TreeElement): boolean {
  const kept = element.elementEditInfo
  return (
    !!kept &&
    contentOf([kept.name, kept.value, ...kept.originalElementValues]) !==
      contentOf([element.name, element.value, ...valuesOf(element)])
  )
}

export function endEditing(element: TreeElement): void {
  Object.assign(element, { editing: false, hasError: false, isNew: false, elementEditInfo: undefined })
}

export function cancelEditing(element: TreeElement): void {
  const { elementEditInfo: kept, parent } = element
  endEditing(element)
  if (!kept) return
  if (kept.isNew && parent) parent.children = parent.children.filter(({ key }) => key !== element.key)
  Object.assign(element, { name: kept.name, value: kept.value })
  for (const [place, value] of kept.originalElementValues.entries())
    Object.assign(element.children[place]!, { value, hasError: false })
}

function passes(element: TreeElement): boolean {
  if (element.disabled) return true
  if (element.kind === 'row') return element.children.map(checkEditing).every(Boolean)
  if (element.kind === 'static') return hasValue(element.value)
  if (element.kind !== 'input' && !element.name?.trim()) return false
  element.code ||= newRecordId()
  return element.kind !== 'input' || isValid(element)
}

/** Whether what was entered may be submitted; marks what may not, and gives new elements their codes. */
export function checkEditing(element: TreeElement): boolean {
  element.hasError = !passes(element)
  if (!element.hasError) element.userCustom = true
  return !element.hasError
}
