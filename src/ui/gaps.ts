import { clock } from './clock'

/** So long a gap stays while the pointer rests. */
export const restTime = 1500
/** Where it closes by itself, nobody has seen yet what a press would hit. */
const surpriseTime = 300

const layerOf = (element: Element | null) => element?.closest('.v-overlay')
const isAlike = (one: Element, other: Element) =>
  one !== other && one.tagName === other.tagName && one.classList[0] === other.classList[0]
const isNoGap = (node: Node): node is HTMLElement => node instanceof HTMLElement && !('gap' in node.dataset)

/** Rows of a list have the same buttons, other than the steps or sections of a page. */
function isRow(element: Element, button: Element | null): boolean {
  const isSame = (one: Element) =>
    one.className === button!.className && one.textContent === button!.textContent
  return (
    element !== button &&
    isNoGap(element) &&
    [...(element.parentElement?.children ?? [])].some(
      (other) =>
        isAlike(element, other) &&
        (button ? [...other.querySelectorAll('button')].some(isSame) : element.matches('li, tr')),
    )
  )
}

/** As large as the row was, with the widths of its columns. */
function gapFor(row: HTMLElement): HTMLElement {
  const gap = document.createElement(row.tagName)
  const { width, height } = row.getBoundingClientRect()
  gap.className = row.className
  gap.setAttribute('aria-hidden', 'true')
  gap.dataset.gap = ''
  gap.style.cssText = `box-sizing: border-box; width: ${width}px; height: ${height}px; opacity: 0`
  if (row instanceof HTMLTableRowElement) gap.append(...[...row.cells].map(gapFor))
  return gap
}

/**
 * A row that goes after a press on it leaves a gap: whoever works down a list finds the others where they were seen.
 * It closes when the pointer leaves the list or rests, and with whatever else the user does. `createPage` calls it.
 */
export function leaveGaps(): void {
  let pressed: Element[] = []
  let gaps: HTMLElement[] = []
  /** What came up when others went. */
  let waiting: HTMLElement[] = []
  let stopClock = () => {}

  function close(): void {
    stopClock()
    for (const gap of gaps) gap.remove()
    for (const row of waiting) row.style.removeProperty('display')
    gaps = []
    waiting = []
  }

  function closeByItself(): void {
    const lists = new Set(gaps.map(({ parentElement }) => parentElement))
    close()
    for (const list of lists) {
      list?.style.setProperty('pointer-events', 'none')
      clock.after(surpriseTime, () => list?.style.removeProperty('pointer-events'))
    }
  }

  function rest(): void {
    stopClock()
    if (gaps.length) stopClock = clock.after(restTime, closeByItself)
  }

  /** What stands below the list would move up while the pointer is on its way there. */
  function leave({ currentTarget, relatedTarget, clientY }: MouseEvent): void {
    const list = currentTarget as Element
    const isBelow = clientY >= list.getBoundingClientRect().bottom
    if (!isBelow && layerOf(list) === layerOf(relatedTarget as Element | null)) close()
  }

  function leaveGap(row: HTMLElement, list: HTMLElement): void {
    const gap = gapFor(row)
    for (const type of ['mousedown', 'click'])
      gap.addEventListener(type, (event) => {
        event.preventDefault()
        event.stopPropagation()
      })
    row.replaceWith(gap)
    gaps.push(gap)
    list.addEventListener('mouseleave', leave)
  }

  const isGone = (node: Node) => !node.isConnected && pressed.includes(node as Element)
  const hasGap = (list: Node) => gaps.some((gap) => gap.parentElement === list)

  function follow(list: HTMLElement, changes: readonly MutationRecord[]): void {
    const removed = changes.flatMap(({ removedNodes }) => [...removedNodes]).filter(isNoGap)
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes]).filter(isNoGap)
    if (!removed.length) return
    const isLeft = [...list.children].some(
      (one) => isNoGap(one) && !added.includes(one) && isAlike(one, removed[0]!),
    )
    // Another order, other filters and another page show at once.
    if (!isLeft || !removed.every(isGone)) return hasGap(list) ? close() : undefined

    // Back for a moment, the last one first: before its neighbour each has its place, and its size there.
    for (const { removedNodes, nextSibling } of changes.toReversed())
      if (!nextSibling || nextSibling.parentNode === list)
        for (const row of removedNodes) if (isNoGap(row)) list.insertBefore(row, nextSibling)
    for (const row of removed) {
      const neighbours = [row.previousElementSibling, row.nextElementSibling]
      const isReplaced = added.some((one) => neighbours.includes(one))
      const isInFlow = !['absolute', 'fixed'].includes(getComputedStyle(row).position)
      if (row.isConnected && isInFlow && !isReplaced) leaveGap(row, list)
      else row.remove()
    }
    if (!hasGap(list)) return
    for (const row of added.filter((one) => isAlike(one, removed[0]!))) {
      row.style.setProperty('display', 'none', 'important')
      waiting.push(row)
    }
    rest()
  }

  const observer = new MutationObserver((changes) => {
    const lists = changes
      .filter(({ target, removedNodes }) => hasGap(target) || [...removedNodes].some(isGone))
      .map(({ target }) => target as HTMLElement)
    for (const list of new Set(lists))
      follow(
        list,
        changes.filter(({ target }) => target === list),
      )
    observer.takeRecords()
  })
  observer.observe(document, { childList: true, subtree: true })

  function press(event: MouseEvent): void {
    if (!event.detail) return
    const target = event.target as Element
    // A question about a row is answered above the page.
    const isNear = (row: Element) =>
      row.isConnected && (layerOf(row) !== layerOf(target) || row.parentElement!.contains(target))
    if (!gaps.every(isNear)) close()
    const button = target.closest('button')
    const rows = event.composedPath().filter((one) => one instanceof Element && isRow(one, button))
    pressed = [...new Set([...pressed.filter(isNear), ...(rows as Element[])])]
  }

  function forget(): void {
    pressed = []
    close()
  }

  window.addEventListener('click', press, true)
  window.addEventListener('keydown', forget, true)
  window.addEventListener('scroll', ({ target }) => (target === document ? close() : forget()), true)
  for (const type of ['pointermove', 'pointerdown']) window.addEventListener(type, rest, true)
}
