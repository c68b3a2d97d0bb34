import type { Incident } from './rows.ts'

/** What a person does with a table. */
export interface MeasuredTable {
  open(root: HTMLElement, rows: Incident[]): void
  sort(order: 'asc' | 'desc'): void
  search(text: string): void
}

/** The texts by which each step can be seen to be done. */
export interface Step {
  name: string
  search?: string
  shows: string
}

const tables: Record<string, () => Promise<{ table: MeasuredTable }>> = {
  own: () => import('./own.ts'),
  grid: () => import('./grid.ts'),
}

const root = document.getElementById('table')!

async function seen(text: string): Promise<void> {
  const { port1, port2 } = new MessageChannel()
  while (!root.textContent.includes(text))
    await new Promise((resolve) => {
      port1.onmessage = resolve
      port2.postMessage(undefined)
    })
}

const rest = () => new Promise((resolve) => setTimeout(resolve, 300))

async function measure(name: string, steps: Step[]): Promise<number[]> {
  const { table } = await tables[name]!()
  const answer = await (await fetch('rows.json')).text()
  const actions: Record<string, (step: Step) => void> = {
    open: () => table.open(root, JSON.parse(answer) as Incident[]),
    sort: () => table.sort('asc'),
    reverse: () => table.sort('desc'),
  }
  const times: number[] = []
  for (const step of steps) {
    if (root.textContent.includes(step.shows)) throw new Error(`"${step.shows}" was there before`)
    const start = performance.now()
    if (step.search) table.search(step.search)
    else actions[step.name]!(step)
    await seen(step.shows)
    // Layout is part of what a person waits for.
    root.getBoundingClientRect()
    times.push(performance.now() - start)
    await rest()
  }
  return times
}

Object.assign(window, { measure })
