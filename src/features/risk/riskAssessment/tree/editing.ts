import { newRecordId } from '@/core/recordId'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { hasValue, isValid, type TreeElement } from './elements'

/** What is typed into while an element is open. */
export const partsOf = (element: TreeElement): TreeElement[] =>
  element.kind === 'row' ? [element, ...element.children] : [element]
export const unsentFileOf = (element: TreeElement): File | undefined =>
  partsOf(element).find(({ unsent }) => unsent)?.unsent?.file
const typedIn = ({ name, value }: TreeElement) => ({ name, value: copyOf(value) })

let lastTime = 0

export function startEditing(element: TreeElement): void {
  element.editing = ++lastTime
  for (const part of partsOf(element)) part.kept = typedIn(part)
}

/** For a value that stands for something done on the server, which Cancel doesn't undo. */
export function setForGood(item: TreeElement, value: unknown): void {
  item.value = value
  // What was taken of it before is out of date.
  if (item.kept) item.kept = { ...item.kept, value }
  if (item.parent) item.parent.isNew = false
}

/** What is typed in an open element by a certain moment. */
export interface Typed {
  /** Makes it a part of the form, and answers with the way back. Does nothing once the element is closed. */
  keep(): () => void
  /** Others' answers come below it: what nobody has typed since is taken anew. */
  renew(change: () => void): void
  /** Nothing was typed since. */
  isAll(): boolean
}

/** Saves that wait for their turn know an open part by its `kept`. */
function fill(part: TreeElement, { kept, ...state }: Pick<TreeElement, 'isNew' | 'disabled' | 'kept'>): void {
  Object.assign(part, state)
  Object.assign(part.kept!, kept)
}

export function takeTyped(element?: TreeElement): Typed {
  const parts = element?.editing ? partsOf(element) : []
  const taken = parts.map((part) => ({ part, before: part.kept, kept: typedIn(part) }))
  return {
    keep() {
      const open = taken.filter(({ part, before }) => part.kept === before)
      const states = open.map(({ part: { isNew, disabled, kept } }) => ({
        isNew,
        disabled,
        kept: { ...kept },
      }))
      for (const { part, kept } of open) fill(part, { isNew: false, kept })
      // Somebody else may have removed it.
      if (element && open.length && !element.isLeaving) element.disabled = false
      return () => open.forEach(({ part }, place) => fill(part, states[place]!))
    },
    renew(change) {
      const upToDate = taken.filter(({ part, kept }) => contentOf(part) === contentOf(kept))
      change()
      for (const one of upToDate) one.kept = typedIn(one.part)
    },
    isAll: () =>
      taken.every(({ part, before, kept }) => part.kept === before && contentOf(part) === contentOf(kept)),
  }
}

/** Reads the form as if what is typed in an open element were a part of it. */
export function asTyped<Result>(typed: Typed, read: () => Result): Result {
  const putBack = typed.keep()
  const result = read()
  putBack()
  return result
}

/** An emptied value counts like one that was never there. */
const contentOf = ({ name, value }: Pick<TreeElement, 'name' | 'value'>) =>
  JSON.stringify([name, hasValue(value) ? value : null])

export const isChanged = (element: TreeElement): boolean =>
  partsOf(element).some((part) => part.kept && contentOf(part.kept) !== contentOf(part))

export function endEditing(element: TreeElement): void {
  Object.assign(element, { editing: undefined, isNew: false })
  for (const part of partsOf(element)) Object.assign(part, { hasError: false, kept: undefined })
}

export function cancelEditing(element: TreeElement): void {
  const { isNew, parent } = element
  for (const part of partsOf(element)) Object.assign(part, part.kept)
  endEditing(element)
  if (isNew && parent) parent.children = parent.children.filter(({ key }) => key !== element.key)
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
  return !element.hasError
}
