/*
 * Measures the employee lists of all companies and of the largest one: opening, turning a page and
 * searching. The steps run in order on one page, each starting from what the last one left, and
 * each yields a duration and its longest freeze. Every run has a fresh browser context, and the
 * medians over the runs are reported. The pager's text tells when a step is done.
 */
import type { Page } from '@playwright/test'
import { allCompanies, companyId } from '../../demo-server/seed/companies.ts'
import { openSession } from '../session.ts'
import { isOnce, type Measurement, median, repeat, withGoal } from './measurement.ts'

const employees = 50_000
const runs = repeat(3)
const longestFreeze = 200

type Steps = Record<string, (page: Page) => Promise<unknown>>

/**
 * The browser reports a task as long from 50 ms on, so a step without entries had shorter ones
 * only.
 */
const watchFreezes = `
  window.freezes = []
  new PerformanceObserver((tasks) => freezes.push(...tasks.getEntries().map((task) => task.duration)))
    .observe({ type: 'longtask' })`

/** All of them are read. */
const whole = isOnce ? /of \d/ : /\d,\d{3}$/

const pager = (page: Page) => page.locator('.data-table__pager [role=status]')
const shows = (page: Page, text: RegExp) => pager(page).filter({ hasText: text }).waitFor({ timeout: 60_000 })

async function search(page: Page, text: string): Promise<void> {
  // The search counts as done when the pager no longer shows this text, so the text searched for
  // must change the count.
  const before = (await pager(page).textContent()) ?? ''
  await page.locator('main input[type=search]').pressSequentially(text)
  await pager(page).filter({ hasNotText: before }).waitFor()
}

async function turnPage(page: Page): Promise<void> {
  await page.locator('.data-table__pages button').nth(2).click()
  // The first number must be 11: "11–20 of 75" fits, "1–10 of 75" does not.
  await shows(page, /^\D*11\D/)
}

function stepsAt(url: string): Steps {
  const largest = allCompanies.toSorted((a, b) => b.employees - a.employees)[0]!
  // Returns a step to be run later. Between these addresses only the hash changes, so the page is
  // not loaded anew and the freeze watcher lives on.
  const open = (address: string, count: RegExp) => async (page: Page) => {
    await page.goto(`${url}/main#${address}`)
    await shows(page, count)
  }
  // Names are the labels of the results, and their order matters: the company's list first shows
  // 75 people, and a later step waits until its count reaches the thousands.
  return {
    'all: open': open('/list/employees', whole),
    'all: next page': turnPage,
    'all: search': (page) => search(page, 'zeynep uysal'),
    'company: open': open(`/company/${companyId(largest.key)}/list/employee`, isOnce ? whole : /of 75$/),
    'company: next page': turnPage,
    'company: whole list': (page) => shows(page, whole),
    'company: search': (page) => search(page, 'zeynep uysal'),
  }
}

/** The employee lists of a tenant with 50,000 people; a freeze is the longest task of the page's thread. */
export default (async (session) => {
  // A single trial run uses the session it was given; otherwise a session with 50,000 people is
  // opened, and closed again at the end.
  const own = isOnce ? undefined : await openSession(process.env.RUN_FOLDER!, { employees })
  const { server, browser, signIn } = own ?? session
  const steps = Object.entries(stepsAt(server.url))
  const results = steps.map(() => ({ times: [] as number[], freezes: [] as number[] }))
  try {
    for (let run = 0; run < runs; run++) {
      const context = await browser.newContext({ locale: 'en-GB', viewport: { width: 1440, height: 900 } })
      await signIn(context, 'admin')
      const page = await context.newPage()
      await page.addInitScript(watchFreezes)
      await page.goto(`${server.url}/main#/list/zones`)
      await shows(page, /of/)
      const takeFreezes = () => page.evaluate('window.freezes.splice(0)') as Promise<number[]>
      for (const [index, [, step]] of steps.entries()) {
        // Throws away the freezes from before the step, such as those of loading the page.
        await takeFreezes()
        const start = performance.now()
        await step(page)
        results[index]!.times.push(performance.now() - start)
        // What a step sets off, such as the charts, counts too.
        await page.waitForTimeout(isOnce ? 0 : 1500)
        // The 0 stands in when there was no long task; Math.max of nothing would be -Infinity.
        results[index]!.freezes.push(Math.max(0, ...(await takeFreezes())))
      }
      await context.close()
    }
  } finally {
    await own?.close()
  }
  return Object.fromEntries(
    steps.map(([name], index) => [
      name,
      {
        'done after ms': Math.round(median(results[index]!.times)),
        'longest freeze, ms (0: under 50)': withGoal(
          Math.round(median(results[index]!.freezes)),
          longestFreeze,
        ),
      },
    ]),
  )
}) satisfies Measurement
