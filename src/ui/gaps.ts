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
  // A link leads to another page, and isn't among the buttons of other rows.
  const control = target.closest('a, button')
  const isRow = (element: Element) =>
    [...element.parentElement!.children].some(
      (other) =>
        isAlike(element, other) &&
        (control
          ? [...other.querySelectorAll('button')].some((one) => one.textContent === control.textContent)
          : element.matches('li, tr, .v-virtual-scroll__item')),
    )
  const rows: Element[] = []
  // Of dialogs that lie over each other each has a "Cancel", and none is a row.
  const layer = layerOf(target)
  for (let at = control?.parentElement ?? target; at.parentElement && at !== layer; at = at.parentElement)
    if (isRow(at)) rows.push(at)
  return rows
}

function ignore(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** What is left of the row is as large as it was, with the widths of its columns. */
function empty(row: HTMLElement): void {
  const cells = row instanceof HTMLTableRowElement ? [...row.cells] : []
  const sizes = [row, ...cells].map((part) => [part.style, part.getBoundingClientRect()] as const)
  for (const [style, { width, height }] of sizes)
    style.cssText = `box-sizing: border-box; min-width: ${width}px; height: ${height}px; opacity: 0`
  for (const part of cells.length ? cells : [row]) part.replaceChildren()
  row.setAttribute('aria-hidden', 'true')
  row.dataset.gap = ''
  for (const type of ['mousedown', 'click']) row.addEventListener(type, ignore, true)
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
    // Another order, other filters and another page show at once.
    if (!removed.every(isGone)) return close()

    // The last one first: before its neighbour each has its place.
    for (const { removedNodes, nextSibling } of changes.toReversed()) {
      const [row] = removedNodes
      if (!(row instanceof HTMLElement) || (nextSibling && nextSibling.parentNode !== list)) continue
      list.insertBefore(row, nextSibling)
      if (added.some((one) => one === row.previousSibling || one === row.nextSibling)) row.remove()
      else {
        empty(row)
        gaps.push(row)
      }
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
      row.contains(target) ||
      layerOf(row) !== layerOf(target) ||
      rows.some((one) => one.parentElement === row.parentElement)
    if (!gaps.every(isNear)) close()
    pressed = [...pressed.filter(isNear), ...rows]
  }

  window.addEventListener('click', press, true)
  // Lists whose entries are dragged say "choose" as that begins.
  for (const type of ['keydown', 'choose']) window.addEventListener(type, close, true)
  window.addEventListener(
    'scroll',
    ({ target }) => {
      if (!pressed.some((row) => (target as Node).contains(row))) return
      close()
      // Long lists draw only the rows in sight. The page itself also scrolls when a dialog closes.
      if (target !== document) pressed = []
    },
    true,
  )
  for (const type of ['pointermove', 'pointerdown']) window.addEventListener(type, rest, true)
}
