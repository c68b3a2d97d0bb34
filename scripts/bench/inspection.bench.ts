import { companyId } from '../../demo-server/seed/companies.ts'
import { type Measurement, median, repeat, withGoal } from './measurement.ts'

const goal = 100
const taps = repeat(20)

/** From the moment of the tap until the frame after it is painted, in which the option must look chosen. */
const timeTaps = `
  window.tapTimes = []
  addEventListener('pointerdown', (event) => (window.tappedAt = event.timeStamp), true)
  addEventListener('click', ({ target }) => {
    requestAnimationFrame(() => setTimeout(() => {
      const time = performance.now() - tappedAt
      const isMarked = target.checked && getComputedStyle(target).backgroundColor !== 'rgba(0, 0, 0, 0)'
      tapTimes.push(isMarked ? time : Infinity)
    }))
  }, true)`

/** An inspection of 300 questions on a phone, with the processor slowed fourfold. */
export default (async ({ server, browser, signIn }) => {
  const { _id, name } = server.store.all('checklist-spec').find(({ questionCount }) => questionCount === 300)!
  const context = await browser.newContext({
    locale: 'en-GB',
    viewport: { width: 360, height: 740 },
    hasTouch: true,
    isMobile: true,
  })
  await signIn(context, 'admin')
  const page = await context.newPage()
  await page.addInitScript(timeTaps)
  await page.goto(`${server.url}/main#/list/inspections`)
  await page.locator('.data-table__pager').waitFor()
  // The list's own charts are no part of this.
  await page.waitForTimeout(3000)
  await (await context.newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })

  const template = encodeURIComponent(JSON.stringify({ specRef: { _id, name } }))
  const start = performance.now()
  await page.goto(
    `${server.url}/main#/company/${companyId('shipyard')}/inspection-new?inspectionTemplate=${template}`,
  )
  const progress = page.locator('.checklist-progress')
  await progress.waitFor({ timeout: 60_000 })
  const opened = performance.now() - start

  for (let tap = 0; tap < taps; tap++) {
    const row = page.locator('.answer').nth(tap * 15)
    const choice = row.locator('.answer__choices > :first-child > input')
    await row.evaluate((element) => element.scrollIntoView({ block: 'center' }))
    // The page comes to rest, as it does while the question is read.
    await page.waitForTimeout(400)
    // A bare touch: Playwright's `tap()` also checks in the page what it hits, within the measured time.
    const { x, y, width, height } = (await choice.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await progress.getByText(`${tap + 1} of 300`).waitFor()
    await page.waitForFunction(`tapTimes.length > ${tap}`)
  }
  const times = (await page.evaluate('tapTimes')) as number[]
  await context.close()
  return {
    '300 questions': {
      'open after ms': Math.round(opened),
      'answer on screen, median ms': withGoal(Math.round(median(times)), goal),
      'slowest ms': withGoal(Math.round(Math.max(...times)), goal),
    },
  }
}) satisfies Measurement
