/*
 * Runs in the browser and times a table's steps by watching for the text that each should bring
 * up. `measure`, put on `window`, imports one table, fetches the records and takes the steps in
 * turn, each ended by `seen`. It returns a time for each step, in their order, followed by the
 * longest freeze.
 */
import type { Incident } from './rows.ts'

/** What a person does with a table. */
export interface MeasuredTable {
  open(rows: Incident[]): void
  sort(order: 'asc' | 'desc'): void
  search(text: string): void
}

export interface Step {
  name: string
  run: [action: 'open'] | [action: 'sort', order: 'asc' | 'desc'] | [action: 'search', text: string]
  /** The text by which the step can be seen to be done. */
  shows: string
}

export const root = document.getElementById('table')!

/**
 * Imported on demand, so a run loads only the table it measures; by then `root`, which both
 * modules take from here, is set.
 */
const tables: Record<string, () => Promise<{ table: MeasuredTable }>> = {
  own: () => import('./own.ts'),
  grid: () => import('./grid.ts'),
}

/** Resolves as soon as the table shows the text. */
function seen(text: string): Promise<void> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error(`"${text}" doesn't appear`)), 60_000)
    const observer = new MutationObserver(check)
    observer.observe(root, { childList: true, characterData: true, subtree: true })
    function check(): void {
      if (!root.textContent.includes(text)) return
      observer.disconnect()
      resolve()
    }
    // The text may have been there before the observer was set up, and then no change need follow.
    check()
  })
}

const rest = () => new Promise((resolve) => setTimeout(resolve, 500))

async function measure(name: string, steps: Step[]): Promise<number[]> {
  const { table } = await tables[name]!()
  const answer = await (await fetch('rows.json')).text()
  const times: number[] = []
  let longestFreeze = 0
  const freezes = new PerformanceObserver((list) => {
    longestFreeze = Math.max(longestFreeze, ...list.getEntries().map(({ duration }) => duration))
  })
  for (const { run, shows } of steps) {
    if (root.textContent.includes(shows)) throw new Error(`"${shows}" was there before`)
    const start = performance.now()
    // Parsing the records counts as part of opening, for either table.
    if (run[0] === 'open') table.open(JSON.parse(answer) as Incident[])
    else if (run[0] === 'sort') table.sort(run[1])
    else table.search(run[1])
    await seen(shows)
    // Layout is part of what a person waits for.
    root.getBoundingClientRect()
    times.push(performance.now() - start)
    await rest()
    // First reached after the opening step and its rest, so freezes while opening don't count.
    freezes.observe({ type: 'longtask' })
  }
  return [...times, longestFreeze]
}

Object.assign(window, { measure })
