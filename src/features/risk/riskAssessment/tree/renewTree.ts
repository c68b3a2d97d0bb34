import { isSameContent } from '@/core/records/mergeRecord'
import { setForGood } from './editing'
import { isItem, type TreeElement } from './elements'

/**
 * Gives an open element the answers of `newest`, in which those entered here are put together with what others
 * have saved. Whatever is open or unfolded stays so.
 *
 * @example renewTree(form.selectedElement, decorate(template, { filledForm: merged }).selectedElement)
 */
export function renewTree(element: TreeElement, newest: TreeElement): void {
  element.disabled = newest.disabled
  // A removed element keeps its answers here, in case it is restored.
  if (newest.disabled) return
  Object.assign(element, { name: newest.name, label: newest.label, completed: newest.completed })
  if (!isItem(element)) renewChildren(element, newest)
  else if (!isSameContent(element.value, newest.value)) setForGood(element, newest.value)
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
  for (const child of children) if (child.kind === 'row' && child.disabled) pair(child, () => true)

  for (const [child, own] of known) renewTree(own, child)
  const adopt = (child: TreeElement) => Object.assign(child, { parent: element })
  const unplaced = Object.entries(newest.unplaced ?? {}).filter(([code]) => {
    const removed = left.find((other) => other.code === code)
    if (removed) removed.disabled = true
    return !removed
  })
  element.unplaced = unplaced.length ? Object.fromEntries(unplaced) : undefined
  // The fields of a row keep their places, which its editing goes by.
  element.children =
    element.kind === 'row'
      ? [...element.children, ...newest.children.filter((child) => !known.has(child)).map(adopt)]
      : [...left, ...newest.children.map((child) => known.get(child) ?? adopt(child))]
}
