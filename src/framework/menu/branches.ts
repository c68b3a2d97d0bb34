import { reactive } from 'vue'
import { isCurrent } from './destination'
import type { ShownItem } from './menuItem'

/** Branches opened or closed since the start, by their keys. */
const toggled = reactive(new Map<string, boolean>())

export const isOpen = ({ key, open, resolved }: ShownItem): boolean =>
  toggled.get(key) ?? (open || resolved.isActive)

export function toggleBranchItem(item: ShownItem): void {
  toggled.set(item.key, !isOpen(item))
}

/** Opens the branches around the page that is shown; true when it is among the items. */
export function openAroundPage(items: ShownItem[] = []): boolean {
  const around = items.filter((item) => {
    const isInside = openAroundPage(item.subItems)
    if (isInside) toggled.set(item.key, true)
    return isInside || (item.sref && isCurrent(item.sref))
  })
  return around.length > 0
}

/** Without the branches that have nothing for this user. */
export const filledItems = (items: ShownItem[] = []): ShownItem[] =>
  items.filter(
    ({ sref, href, event, customOnClick, subItems }) =>
      sref || href || event || customOnClick || filledItems(subItems).length,
  )

export const isAroundPage = ({ resolved, subItems = [] }: ShownItem): boolean =>
  resolved.isActive || subItems.some(isAroundPage)
