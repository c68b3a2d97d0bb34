const steps: Record<string, number> = { ArrowDown: 1, ArrowUp: -1, Home: -Infinity, End: Infinity }

const entriesIn = (element?: Element | null): HTMLElement[] => [
  ...(element?.querySelectorAll<HTMLElement>('.sidebar-entry') ?? []),
]

function targetOf({ key, currentTarget }: KeyboardEvent, item: Element): HTMLElement | undefined {
  if (key === 'ArrowLeft') return entriesIn(item.parentElement?.closest('li'))[0]
  const step = steps[key]
  if (!step) return undefined
  const list = currentTarget as Element
  const entries = entriesIn(list.closest('nav') ?? list)
  const position = entries.indexOf(entriesIn(item)[0]!) + step
  return entries[Math.min(Math.max(position, 0), entries.length - 1)]
}

/** Moves to the next visible entry or to the branch around it; the trees in one `nav` count as one. */
export function moveFocus(event: KeyboardEvent): void {
  const item = (event.target as Element).closest('li')
  const target = item && targetOf(event, item)
  if (!target) return
  event.preventDefault()
  event.stopPropagation()
  target.focus()
}
