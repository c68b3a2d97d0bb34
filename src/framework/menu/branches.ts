import { reactive, shallowRef } from 'vue'
import { isChooser, isCurrent, isOtherUser } from './destination'
import type { ShownItem } from './menuItem'

/** Branches that the user has opened or closed since the start, by their keys. */
const toggled = reactive(new Map<string, boolean>())
/** Keys of the branches that were opened for a page. */
const opened = reactive(new Set<string>())

export const isOpen = ({ key, open, resolved }: ShownItem): boolean =>
  opened.has(key) || (toggled.get(key) ?? (open || resolved.isActive))

export function toggleBranchItem(item: ShownItem): void {
  toggled.set(item.key, !isOpen(item))
  opened.delete(item.key)
}

/** Some pages have two entries: where one is in sight, as after a click on it, the branch of the other stays closed. */
export const showsPage = (items: ShownItem[] = []): boolean =>
  items.some((item) => isCurrent(item) || (isOpen(item) && showsPage(item.subItems)))

/** Opens the branches that contain the page that is shown; true when it is among the items. */
export function openBranchesOfPage(items: ShownItem[] = []): boolean {
  const containing = items.filter((item) => {
    const isInside = openBranchesOfPage(item.subItems)
    if (isInside) opened.add(item.key)
    return isInside || isCurrent(item)
  })
  return containing.length > 0
}

/** Without the branches that have nothing for this user. */
export const filledItems = (items: ShownItem[] = []): ShownItem[] =>
  items.filter(
    ({ sref, href, event, customOnClick, subItems }) =>
      sref || href || event || customOnClick || filledItems(subItems).length,
  )

/** Keys of the entries that are marked for a page which no entry is active for. */
const nearest = shallowRef(new Set<string>())

export const standsForPage = ({ key, resolved }: ShownItem): boolean =>
  resolved.isActive || nearest.value.has(key)

export const containsPage = (item: ShownItem): boolean =>
  standsForPage(item) || !!item.subItems?.some(containsPage)

/** Each entry that stands for a page, followed by the branches above it. */
const linksOf = (items: ShownItem[], above: ShownItem[] = []): [ShownItem, ...ShownItem[]][] =>
  items.flatMap((item) => {
    if (item.subItems?.length) return linksOf(item.subItems, [item, ...above])
    return item.sref && !item.action && !item.isPartOfPage ? [[item, ...above]] : []
  })

/** Unless an entry is active, marks and reveals those of the first of these states that has any. */
export function markNearestEntry(items: ShownItem[], states: (string | undefined)[]): void {
  const links = linksOf(items)
  const active = links.filter(([link]) => link.resolved.isActive)
  const found = active.length
    ? active
    : (states
        .filter((state) => state && !isChooser(state))
        .map((state) => links.filter(([link]) => link.sref === state && !isOtherUser(link.params)))
        .find(({ length }) => length) ?? [])
  nearest.value = new Set(active.length ? [] : found.map(([link]) => link.key))
  // The first entry stands above all branches, so nothing moves under the pointer when they close.
  if (active.some(([link]) => link.key === items.at(0)?.key)) opened.clear()
  if (found.some(([, ...branches]) => branches.every(isOpen))) return
  for (const [, ...branches] of found) for (const { key } of branches) opened.add(key)
}
