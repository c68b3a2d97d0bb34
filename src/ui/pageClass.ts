import { onScopeDispose } from 'vue'

const users = new Map<string, number>()

function count(element: Element, name: string, change: 1 | -1): void {
  const now = (users.get(name) ?? 0) + change
  users.set(name, now)
  element.classList.toggle(name, now > 0)
}

/**
 * The page's root element has the class while the component is there. With `html:has(…)` instead, the browser
 * would search the whole page after every change to it.
 *
 * @example usePageClass('has-record-page')
 */
export function usePageClass(name: string, element: Element = document.documentElement): void {
  count(element, name, 1)
  onScopeDispose(() => count(element, name, -1))
}
