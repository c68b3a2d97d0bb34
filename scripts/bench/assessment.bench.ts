/*
 * Times a long list, a long risk assessment and the keys typed into that assessment, in one
 * browser page. The store is first filled up until one company has 500 preventive actions. The two
 * openings then take turns, so that a slow spell of the machine touches both, and the median of
 * the list sets the goal for the assessment. Typing comes last, in the assessment that the final
 * run left open.
 */
import type { Page } from '@playwright/test'
import { largeAssessmentId } from '../../demo-server/areas/risk/assessmentSamples.ts'
import { namedRecordId } from '../../demo-server/records/recordIds.ts'
import { type Measurement, median, repeat, withGoal } from './measurement.ts'

const rows = 500
const runs = repeat(7)
const slowestAnswer = 50

// Both are timed in the page, up to the end of the frame that shows the change.
const stopwatches = `
  const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  window.timeOpening = async (address, selector, count) => {
    const start = performance.now()
    location.hash = address
    do {
      if (performance.now() - start > 60_000) throw new Error(address + ' shows too few ' + selector)
      await painted()
    } while (document.querySelectorAll(selector).length < count)
    return performance.now() - start
  }
  window.answers = []
  addEventListener('keydown', ({ timeStamp }) => answers.push(painted().then(() => performance.now() - timeStamp)), true)`

/**
 * Goes to the password page first, so that each timing starts from the same small view and nothing
 * of the target is left to satisfy the count at once. The half second lets that page settle before
 * the clock starts.
 */
async function timeOpening(page: Page, ...target: [address: string, selector: string, count: number]) {
  await page.evaluate(`location.hash = '/password-change'`)
  await page.locator('input[type=password]').first().waitFor()
  await page.waitForTimeout(500)
  // The target is written into the expression as a JSON array; the timeOpening called here is the
  // one that the stopwatches put on window.
  return page.evaluate(`timeOpening(...${JSON.stringify(target)})`) as Promise<number>
}

async function timeKeys(page: Page, keys: string) {
  // Drops the answers of earlier keys and clicks, so the median covers these keys alone.
  await page.evaluate('answers.length = 0')
  await page.keyboard.type(keys, { delay: 120 })
  const times = (await page.evaluate('Promise.all(answers)')) as number[]
  return {
    ms: withGoal(Math.round(median(times)), slowestAnswer),
    'slowest, ms': Math.round(Math.max(...times)),
  }
}

/** A risk assessment of 500 rows, all unfolded, beside a list of as many records. */
export default (async ({ server, browser, signIn }) => {
  const { store } = server
  const [companyRef] = store.get('form', largeAssessmentId)!.companyRefs as { _id: string }[]
  // Object() turns a missing companyRef into an empty object, so such a record is passed over
  // instead of throwing.
  const own = store.all('preventive').filter((action) => Object(action.companyRef)._id === companyRef!._id)
  // With 40 records of its own the company gets 460 copies, and copy 41 repeats record 1. Each
  // needs an _id of its own, or it would share one with its model.
  const copies = Array.from({ length: rows - own.length }, (_, number) => ({
    ...own[number % own.length],
    _id: namedRecordId(`measured action ${number}`),
    stemmingEntityRefs: [],
  }))
  store.putAll('preventive', copies)
  const context = await browser.newContext({ locale: 'en-GB', viewport: { width: 1440, height: 900 } })
  try {
    await signIn(context, 'admin')
    const page = await context.newPage()
    // Must come before goto, since it runs when a document loads. The later openings change only
    // the hash, so the functions and the answers stay in place.
    await page.addInitScript(stopwatches)
    await page.goto(`${server.url}/main#/list/zones`)
    await page.locator('tbody tr').first().waitFor()

    const [list, assessment]: [number[], number[]] = [[], []]
    for (let run = 0; run < runs; run++) {
      // Ten rows are enough for the list, while the assessment must show all 500.
      list.push(await timeOpening(page, `/company/${companyRef!._id}/list/preventives`, 'tbody tr', 10))
      assessment.push(await timeOpening(page, `/form/RSKDEG/${largeAssessmentId}`, '.form-row', rows))
    }

    await page.locator('.form-row__line').nth(260).click()
    await page.getByRole('textbox', { name: 'Hazard' }).click()
    const letter = await timeKeys(page, ' koruyucusu sokulmus durumda')
    await page.getByRole('radiogroup', { name: 'Severity' }).first().getByRole('radio').first().focus()
    // No digit follows itself, so no key merely repeats the score just chosen.
    const score = await timeKeys(page, '3741374137413741')

    const listTime = Math.round(median(list))
    // The goal is relative: a list median of 200 ms allows the assessment 600 ms.
    return {
      [`open a list of ${rows} records`]: { ms: listTime, 'slowest, ms': Math.round(Math.max(...list)) },
      [`open an assessment of ${rows} rows`]: {
        ms: withGoal(Math.round(median(assessment)), 3 * listTime),
        'slowest, ms': Math.round(Math.max(...assessment)),
      },
      'a typed letter': letter,
      'a changed score': score,
    }
  } finally {
    await context.close()
    // The store came with the session, so the copies are taken out even when a step has failed.
    for (const { _id } of copies) store.remove('preventive', _id)
  }
}) satisfies Measurement
