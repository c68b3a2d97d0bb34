import { clock } from './clock'

/** So long a gap stays while the user rests. */
export const restTime = 1500
/** Where it closes by itself, nobody has seen yet what a press would hit. */
const surpriseTime = 300

/** The kit wraps the lines of its long lists. */
const isRow = (one: EventTarget): one is Element =>
  one instanceof Element && one.matches('[data-row], .v-virtual-scroll__item')
const layerOf = (element: Element) => element.closest('.v-overlay')

/** What is left of a row is as large as it was, with the widths of its columns. */
function empty(row: HTMLElement): void {
  const cells = row.matches('tr, tbody') ? [...row.querySelectorAll<HTMLElement>('td, th')] : []
  const sizes = [row, ...cells].map((part) => [part.style, part.getBoundingClientRect()] as const)
  for (const [style, { width, height }] of sizes)
    style.cssText = `box-sizing: border-box; min-width: ${width}px; height: ${height}px; opacity: 0`
  for (const part of cells.length ? cells : [row]) part.replaceChildren()
  row.setAttribute('aria-hidden', 'true')
  row.dataset.gap = ''
}

/** A long list or a dialog scrolls by itself, all else with the page. */
function scrollerOf(element: Element): Element {
  const { parentElement, scrollHeight, clientHeight } = element
  const scrolls = scrollHeight > clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
  return scrolls || !parentElement ? element : scrollerOf(parentElement)
}

/**
 * An element with `data-row` that goes after a press on it leaves a gap: whoever works down a list finds the others
 * where they were seen. `createPage` calls it.
 */
export function leaveGaps(): void {
  /** Rows of the lists in which the user works. */
  let pressed: Element[] = []
  let gaps: HTMLElement[] = []
  /** What came up when others went: it would push away what stands below the list. */
  let waiting: HTMLElement[] = []
  let stopClock = () => {}

  const observer = new MutationObserver((changes) => {
    const isPressed = (node: Node) => pressed.includes(node as Element)
    const lists = changes
      .filter((change) => [...change.removedNodes].some(isPressed))
      .map(({ target }) => target)
    for (const list of new Set(lists))
      fill(
        list,
        changes.filter(({ target }) => target === list),
      )
    observer.takeRecords()
  })
  observer.observe(document, { childList: true, subtree: true })

  function fill(list: Node, changes: readonly MutationRecord[]): void {
    const elementsIn = (of: 'addedNodes' | 'removedNodes') =>
      changes.flatMap((change) => [...change[of]]).filter((node) => node instanceof HTMLElement)
    const [removed, added] = [elementsIn('removedNodes'), elementsIn('addedNodes')]
    // Another order shows at once.
    if (removed.some((row) => added.includes(row))) return close()

    // With what belongs to it, such as sub-rows and Vue's marks between them. The last one comes first: before its
    // neighbour each has its place.
    for (const { removedNodes, nextSibling } of changes.toReversed())
      for (const node of removedNodes) list.insertBefore(node, nextSibling)
    const neighbours = removed.flatMap((row) => [row.previousElementSibling, row.nextElementSibling])
    // Where something new stands beside it, the row was only drawn anew. One with an id would have stayed.
    const isGap = removed.some(({ dataset }) => dataset.row) || !added.some((row) => neighbours.includes(row))
    for (const node of changes.flatMap(({ removedNodes }) => [...removedNodes] as ChildNode[]))
      if (isGap && node instanceof HTMLElement) empty(node)
      else node.remove()
    if (!isGap) return

    for (const row of added) row.style.setProperty('display', 'none', 'important')
    gaps.push(...removed)
    waiting.push(...added)
    rest()
  }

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
    const isHidden = (row: Element | null) => [...gaps, ...waiting].includes(row as HTMLElement)
    const below = gaps.map((gap) => gap.nextElementSibling).find((row) => row && !isHidden(row))
    const top = below?.getBoundingClientRect().top ?? Infinity
    close()
    // What is read stays where it is, as far as there is something above it.
    if (below && top < innerHeight) scrollerOf(below).scrollTop += below.getBoundingClientRect().top - top
    for (const list of lists) list?.animate({ pointerEvents: ['none', 'none'] }, surpriseTime)
  }

  function rest(): void {
    stopClock()
    if (gaps.length) stopClock = clock.after(restTime, closeByItself)
  }

  /** Gaps are for whoever presses on in the same list: at anything else all others close. */
  function keep(isNear: (row: Element) => boolean): void {
    if (!gaps.every(isNear)) close()
    // Rows of a closed dialog have gone with it.
    pressed = pressed.filter((row) => row.isConnected && isNear(row))
  }

  function goOn({ target }: Event, rows: readonly Element[] = []): void {
    const lists = rows.map((row) => row.parentElement)
    // A question about a row is answered in a layer above it.
    const layer = layerOf(target as Element)
    keep((row) => layerOf(row) !== layer || lists.includes(row.parentElement))
    pressed.push(...rows)
  }

  /** Long lists to choose from draw only the rows in sight. */
  function scroll({ target }: Event): void {
    if (target instanceof Element && target.matches('[role=listbox]')) keep((row) => !target.contains(row))
  }

  /** What hits a gap was meant for the row that has gone. A key on a button clicks too, but without a `detail`. */
  function press(event: MouseEvent): void {
    if ((event.target as Element).closest('[data-gap]')) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (event.type === 'click' && event.detail) goOn(event, event.composedPath().filter(isRow))
  }

  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, press, true)
  // Lists whose entries are dragged say "start". Had the entry moved before, the browser would drag nothing.
  for (const type of ['keydown', 'start']) window.addEventListener(type, (event) => goOn(event), true)
  for (const type of ['pointermove', 'pointerdown', 'scroll']) window.addEventListener(type, rest, true)
  window.addEventListener('scroll', scroll, true)
}
