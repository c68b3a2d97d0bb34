import { declinePermissionPrompt } from '../../tests/session.ts'
import { watchRequests } from '../settled.ts'
import { type Measured, median, repeat, withGoal } from './measurement.ts'

declare global {
  interface Window {
    layoutShift: number
  }
  interface PerformanceEntry {
    /** Of a layout shift: how much of the window has moved, and how far. */
    value: number
    hadRecentInput: boolean
  }
}

const runs = repeat(3)
const goal = 0.05
const windows = { '1440 px': { width: 1440, height: 900 }, '390 px': { width: 390, height: 844 } }

async function shiftOf(session: Measured, address: string, viewport: { width: number; height: number }) {
  const context = await session.browser.newContext({ locale: 'en-GB', viewport })
  await declinePermissionPrompt(context)
  await session.signIn(context, 'admin')
  const page = await context.newPage()
  await page.addInitScript(() => {
    window.layoutShift = 0
    new PerformanceObserver((shifts) => {
      for (const { value, hadRecentInput } of shifts.getEntries())
        if (!hadRecentInput) window.layoutShift += value
    }).observe({ type: 'layout-shift', buffered: true })
  })
  const settled = watchRequests(page)
  await page.goto(session.server.url + address)
  await page.locator('main h1').first().waitFor()
  await settled()
  const shift = await page.evaluate(() => window.layoutShift)
  await context.close()
  return shift
}

/**
 * How much a page moves by itself while it loads, as browsers count it: nobody sees less than 0.1 as restless.
 *
 * @example
 * await layoutShift(session, '/main#/list/incidents')
 */
export async function layoutShift(session: Measured, address: string) {
  // Everything would arrive at once from a server on the same machine.
  session.server.control!.addRule({ path: '*', delay: 150 })
  const figures: Record<string, number | string> = {}
  for (const [name, viewport] of Object.entries(windows).slice(0, repeat(2))) {
    const shifts = []
    for (let run = 0; run < runs; run++) shifts.push(await shiftOf(session, address, viewport))
    figures[`layout shift, ${name}`] = withGoal(Math.round(median(shifts) * 1000) / 1000, goal)
  }
  session.server.control!.clear()
  return figures
}
