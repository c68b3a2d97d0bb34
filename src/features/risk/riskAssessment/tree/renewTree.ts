import { isSameContent, mergeRecord } from '@/core/records/mergeRecord'
import { isChanged, setForGood } from './editing'
import { isItem, type TreeElement } from './elements'

const itemsOf = (element: TreeElement) =>
  element.kind === 'row' ? element.children : [element].filter(isItem)

/** Lays what is typed in an open element over what `renew` brings. */
function keepTyped(element: TreeElement, renew: () => void): void {
  const { name, kept } = element
  const isRenamed = name !== kept?.name
  // The code tells which items make up a score, and the key tells all of them apart.
  const idOf = ({ code, key }: TreeElement) => `${code} ${key}`
  const answers = (valueOf = ({ value }: TreeElement) => value) => ({
    data: [Object.fromEntries(itemsOf(element).map((item) => [idOf(item), valueOf(item)]))],
  })
  const [before, typed] = [answers((item) => item.kept?.value), answers()]
  renew()
  const [merged] = mergeRecord(before, typed, answers()).record.data
  for (const item of itemsOf(element)) {
    // It may have come just now.
    item.kept ??= { name: item.name, value: item.value }
    item.value = merged![idOf(item)]
  }
  if (isRenamed) element.name = name
}

/**
 * Gives a form's element the answers of `newest`, in which the form's own are put together with what others have
 * saved. Whatever is open or unfolded stays so, with what is typed there.
 *
 * @example renewTree(form.selectedElement, decorate(template, { filledForm: merged }).selectedElement)
 */
export function renewTree(element: TreeElement, newest: TreeElement): void {
  if (element.editing) keepTyped(element, () => renewElement(element, newest))
  else renewElement(element, newest)
}

function renewElement(element: TreeElement, newest: TreeElement): void {
  element.disabled = newest.disabled
  // A removed element keeps its answers here, in case it is restored.
  if (newest.disabled) return
  const { name, label, completed } = newest
  Object.assign(element, { name, label, completed, isNew: false })
  if (element.kept) element.kept.name = name
  if (!isItem(element)) renewChildren(element, newest)
  // A save that waits with what is typed here goes on knowing it by its `kept`, and that of the others is out of date.
  else if (isChanged(element)) element.value = element.kept!.value = newest.value
  else if (element.kept || !isSameContent(element.value, newest.value)) setForGood(element, newest.value)
}

/** Counted from the end: new rows come in front, and codes may be missing or repeat. */
function renewChildren(element: TreeElement, newest: TreeElement): void {
  const left = [...element.children]
  const known = new Map<TreeElement, TreeElement>()
  function pair(child: TreeElement, isSame: (other: TreeElement) => boolean): void {
    const index = known.has(child)
      ? -1
      : left.findLastIndex((other) => other.kind === child.kind && isSame(other))
    if (index >= 0) known.set(child, left.splice(index, 1)[0]!)
  }
  const children = newest.children.toReversed()
  for (const child of children) pair(child, ({ code }) => code === child.code)
  // A removed row comes back without its code.
  for (const child of children) if (child.kind === 'row' && child.disabled) pair(child, ({ isNew }) => !isNew)

  for (const [child, own] of known) renewTree(own, child)
  const adopt = (child: TreeElement) => Object.assign(child, { parent: element })
  const unplaced = Object.entries(newest.unplaced ?? {}).filter(([code]) => {
    const removed = left.find((other) => other.code === code)
    if (removed) removed.disabled = true
    return !removed
  })
  element.unplaced = unplaced.length ? Object.fromEntries(unplaced) : undefined
  element.children =
    element.kind === 'row'
      ? [...element.children, ...newest.children.filter((child) => !known.has(child)).map(adopt)]
      : [...left, ...newest.children.map((child) => known.get(child) ?? adopt(child))]
}
