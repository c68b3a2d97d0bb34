/*
 * Times the same five steps on the same records in two tables, and adds the longest freeze and the
 * memory held. The page is built once, and the records join its files as JSON. Each run opens it
 * in a fresh context, where `measure` from `table/page.ts` carries out the steps. The best figures
 * go into the result, with the ratio between the tables.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import vuetify from 'vite-plugin-vuetify'
import { pageHead } from '../page-head.ts'
import { textsPlugin } from '../vite-texts.ts'
import { type Measured, repeat } from './measurement.ts'
import type { Step } from './table/page.ts'
import { buildOwnPage, openOwnPage } from './ownPage.ts'
import { type Incident, makeIncidents } from './table/rows.ts'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
const count = 50_000
const runs = repeat(7)

/**
 * The line breaks keep a search from matching across the end of one field and the start of the
 * next.
 */
const textOf = ({ uniqueName, name, place, companyRef, state, createdByRef }: Incident) =>
  [uniqueName, name, place, companyRef.name, state, createdByRef.name].join('\n').toLowerCase()

/**
 * Each text must be absent until its step is done, or `measure` throws. With 50,000 records the
 * first has number 20001, and the sorts bring up 00001 and then 50000.
 */
function stepsFor(incidents: Incident[]): Step[] {
  const found = (text: string) =>
    incidents.filter((incident) => textOf(incident).includes(text)).length.toLocaleString('en')
  const numbers = incidents.map(({ uniqueName }) => uniqueName).toSorted()
  return [
    { name: 'open', run: ['open'], shows: incidents[0]!.uniqueName },
    { name: 'first sort', run: ['sort', 'asc'], shows: numbers[0]! },
    { name: 'reversed sort', run: ['sort', 'desc'], shows: numbers.at(-1)! },
    { name: 'first search', run: ['search', 'f'], shows: found('f') },
    { name: 'next letter', run: ['search', 'fo'], shows: found('fo') },
  ]
}

/** What makes a run slower than another comes from outside. */
const best = (values: number[]) => Math.min(...values)

/** One list of 50,000 records in the project's own table and in a well-known grid. */
export default async function measureTable({ browser }: Measured) {
  const files = await buildOwnPage(path('table'), [
    vue(),
    vuetify({ autoImport: true }),
    textsPlugin(path('../../src')),
    pageHead('', false),
  ])
  const incidents = makeIncidents(count)
  files.set('rows.json', JSON.stringify(incidents))
  const steps = stepsFor(incidents)

  async function run(table: string): Promise<number[]> {
    const context = await browser.newContext({ locale: 'en-GB', viewport: { width: 1440, height: 900 } })
    const page = await openOwnPage(context, files)
    const session = await context.newCDPSession(page)
    const held = async () => {
      await session.send('HeapProfiler.collectGarbage')
      return (await session.send('Runtime.getHeapUsage')).usedSize / 1e6
    }
    // The table's code is imported only within `measure`, so the difference includes it along with
    // the records.
    const before = await held()
    const times = await page.evaluate(
      ([table, steps]) => (window as unknown as MeasuringWindow).measure(table, steps),
      [table, steps] as const,
    )
    const memory = (await held()) - before
    await context.close()
    return [...times, memory]
  }

  const results: Record<string, number[][]> = { own: [], grid: [] }
  // The tables take turns, so a slow spell of the machine is likelier to fall on both.
  for (let turn = 0; turn < runs; turn++)
    for (const table of Object.keys(results)) results[table]!.push(await run(table))

  const names = [...steps.map(({ name }) => `${name}, ms`), 'longest freeze, ms', 'memory held, MB']
  return Object.fromEntries(
    names.map((name, index) => {
      // The smallest value of each figure is kept, so a column can mix several runs. `names` must
      // follow the order in which `run` returns its figures: five times, the freeze, the memory.
      // 120 ms against 80 ms gives a ratio of 1.5.
      const [own = 0, grid = 0] = Object.values(results).map((all) => best(all.map((one) => one[index]!)))
      return [
        name,
        { own: Math.round(own), 'AG Grid': Math.round(grid), ratio: Number((own / grid).toFixed(2)) },
      ]
    }),
  )
}

interface MeasuringWindow {
  measure(table: string, steps: readonly Step[]): Promise<number[]>
}
