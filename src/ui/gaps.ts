import { clock } from './clock'

/** So long a gap stays while the pointer rests. */
export const restTime = 1500
/** Where it closes by itself, nobody has seen yet what a press would hit. */
const surpriseTime = 300

const layerOf = (element: Element | null) => element?.closest('.v-overlay')
const isAlike = (one: Element, other: Element) =>
  one !== other && one.tagName === other.tagName && one.classList[0] === other.classList[0]

/** The rows around what was pressed. Others of their list have the same buttons, unlike the sections of a page. */
function rowsAround(target: Element): Element[] {
  const control = target.closest('a, button')
  // It leads to another page.
  if (control?.matches('a')) return []
  const isSame = (one: Element) =>
    one.className === control!.className && one.textContent === control!.textContent
  const isRow = (element: Element) =>
    [...element.parentElement!.children].some(
      (other) =>
        isAlike(element, other) &&
        (control
          ? [...other.querySelectorAll('button')].some(isSame)
          : element.matches('li, tr, .v-virtual-scroll__item')),
    )
  const rows: Element[] = []
  for (let at = control?.parentElement ?? target; at.parentElement; at = at.parentElement)
    if (isRow(at)) rows.push(at)
  return rows
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

/** As large as the row was, with the widths of its columns. */
function gapFor(row: HTMLElement): HTMLElement {
  const gap = document.createElement(row.tagName)
  const { width, height } = row.getBoundingClientRect()
  gap.className = row.className
  gap.setAttribute('aria-hidden', 'true')
  gap.dataset.gap = ''
  gap.style.cssText = `box-sizing: border-box; width: ${width}px; height: ${height}px; opacity: 0`
  for (const type of ['mousedown', 'click']) gap.addEventListener(type, ignore)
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

  const observer = new MutationObserver((changes) => {
    const isMeant = ({ target, removedNodes }: MutationRecord) =>
      hasGap(target) || [...removedNodes].some(isGone)
    for (const list of new Set(changes.filter(isMeant).map(({ target }) => target as HTMLElement)))
      follow(
        list,
        changes.filter(({ target }) => target === list),
      )
    observer.takeRecords()
  })
  observer.observe(document, { childList: true, subtree: true })

  function close(): void {
    stopClock()
    for (const gap of gaps) gap.remove()
    for (const row of waiting) row.style.removeProperty('display')
    gaps = []
    waiting = []
    observer.takeRecords()
  }

  function closeByItself(): void {
    const lists = gaps.map((gap) => gap.parentElement)
    close()
    for (const list of lists) list?.style.setProperty('pointer-events', 'none')
    clock.after(surpriseTime, () => {
      for (const list of lists) list?.style.removeProperty('pointer-events')
    })
  }

  function rest(): void {
    stopClock()
    if (gaps.length) stopClock = clock.after(restTime, closeByItself)
  }

  /** What stands below the list would move up while the pointer is on its way there. */
  function leave({ pointerType, currentTarget, relatedTarget, clientY }: PointerEvent): void {
    // A lifted finger leaves nothing.
    if (pointerType !== 'mouse') return
    const list = currentTarget as Element
    const isBelow = clientY >= list.getBoundingClientRect().bottom
    if (!isBelow && layerOf(list) === layerOf(relatedTarget as Element | null)) close()
  }

  const hasGap = (list: Node) => gaps.some((gap) => gap.parentElement === list)
  const isGone = (node: Node) => !node.isConnected && pressed.includes(node as Element)

  function follow(list: HTMLElement, changes: readonly MutationRecord[]): void {
    const elementsIn = (of: 'addedNodes' | 'removedNodes') =>
      changes.flatMap((change) => [...change[of]]).filter((node) => node instanceof HTMLElement)
    const [removed, added] = [elementsIn('removedNodes'), elementsIn('addedNodes')]
    if (!removed.length) return
    const isNew = (one: Element) => [...added, ...gaps].includes(one as HTMLElement)
    const isLeft = [...list.children].some((one) => isAlike(one, removed[0]!) && !isNew(one))
    // Another order, other filters and another page show at once.
    if (!isLeft || !removed.every(isGone)) return close()

    // Back for a moment, the last one first: before its neighbour each has its place, and its size there.
    for (const { removedNodes, nextSibling } of changes.toReversed())
      if (!nextSibling || nextSibling.parentNode === list)
        for (const row of removedNodes) if (row instanceof HTMLElement) list.insertBefore(row, nextSibling)
    for (const row of removed) {
      const isReplaced = added.some((one) => [row.previousSibling, row.nextSibling].includes(one))
      const isInFlow = !['absolute', 'fixed'].includes(getComputedStyle(row).position)
      if (row.isConnected && isInFlow && !isReplaced) {
        const gap = gapFor(row)
        row.replaceWith(gap)
        gaps.push(gap)
      } else row.remove()
    }
    if (!hasGap(list)) return
    list.addEventListener('pointerleave', leave)
    for (const row of added.filter((one) => isAlike(one, removed[0]!))) {
      row.style.setProperty('display', 'none', 'important')
      waiting.push(row)
    }
    rest()
  }

  function press(event: MouseEvent): void {
    const target = event.target as Element
    if (!event.detail || target.closest('[data-gap]')) return
    const rows = rowsAround(target)
    // A question about a row is answered above the page.
    const isNear = (row: Element) =>
      row.isConnected &&
      (row.contains(target) ||
        layerOf(row) !== layerOf(target) ||
        rows.some((one) => one.parentElement === row.parentElement))
    if (!gaps.every(isNear)) close()
    pressed = [...pressed.filter(isNear), ...rows]
  }

  window.addEventListener('click', press, true)
  window.addEventListener('keydown', close, true)
  window.addEventListener(
    'scroll',
    ({ target }) => {
      if (![...pressed, ...gaps].some((row) => (target as Node).contains(row))) return
      close()
      // Long lists draw only the rows in sight. The page itself also scrolls when a dialog closes.
      if (target !== document) pressed = []
    },
    true,
  )
  for (const type of ['pointermove', 'pointerdown']) window.addEventListener(type, rest, true)
}
