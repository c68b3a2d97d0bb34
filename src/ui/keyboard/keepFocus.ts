const layerOf = (element: Element) => element.closest('.v-overlay')
const isOpen = (layer: Element | null) => !layer || (layer.isConnected && layer.matches('.v-overlay--active'))
const canTakeFocus = (element: HTMLElement) =>
  element.isConnected && !element.matches(':disabled') && element.getClientRects().length > 0

/** The element and its ancestors, innermost first. */
function pathOf(element: HTMLElement | null): HTMLElement[] {
  return element && element !== document.body ? [element, ...pathOf(element.parentElement)] : []
}

/**
 * Gives the focus to an element that is no control, so that Tab goes on from there.
 *
 * @example focusContainer(section)
 */
export function focusContainer(element: HTMLElement): void {
  if (element.tabIndex < 0 && !element.hasAttribute('tabindex')) {
    element.tabIndex = -1
    element.style.outline = 'none'
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true })
  }
  element.focus({ preventScroll: true })
}

/**
 * When the focused element is removed or disabled, moves the focus to its nearest remaining ancestor; left on
 * the body, Tab would start at the top of the page again. `createPage` calls it.
 */
export function keepFocus(): void {
  /** Where the focus last was in the page and in each menu or dialog above it, the latest first. */
  let paths: { layer: Element | null; path: HTMLElement[] }[] = []
  /** A control that is disabled while its action runs gets the focus back afterwards. */
  let waiting: { control: HTMLElement; container: HTMLElement } | undefined
  let isScheduled = false

  function remember({ target }: FocusEvent): void {
    if (!(target instanceof HTMLElement) || target === waiting?.container) return
    waiting = undefined
    const layer = layerOf(target)
    const others = paths.filter((other) => other.layer !== layer && isOpen(other.layer))
    paths = [{ layer, path: pathOf(target) }, ...others]
  }

  function restore(): void {
    isScheduled = false
    const active = document.activeElement
    if (waiting?.container === active && canTakeFocus(waiting.control))
      return waiting.control.focus({ preventScroll: true })

    const last = paths[0]?.path[0]
    if (!last || (active !== document.body && active !== last)) return
    if (canTakeFocus(last) && isOpen(layerOf(last))) return
    const path = paths.find(({ layer }) => isOpen(layer))?.path ?? []
    const container = path.find(canTakeFocus)
    if (!container) return
    waiting = container === path[0] ? undefined : { control: path[0]!, container }
    focusContainer(container)
  }

  document.addEventListener('focusin', remember)
  // A frame later, so that a screen which knows a better place comes first.
  new MutationObserver(() => {
    if (!isScheduled) requestAnimationFrame(restore)
    isScheduled = true
  }).observe(document.body, { childList: true, subtree: true, attributeFilter: ['disabled'] })
}
