import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { reopenAs, signIn } from '../session.ts'

// The fake device supplies a camera picture without hardware, and the fake UI grants the camera
// permission without a prompt. An empty CHROMIUM variable counts as unset because of "||", which
// leaves Playwright's own browser in use.
test.use({
  viewport: { width: 360, height: 740 },
  launchOptions: {
    executablePath: process.env.CHROMIUM || undefined,
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

/**
 * Types the one property that the injected reader and the tests share on window.
 */
interface GateWindow {
  /** What the camera sees. */
  code?: string
}

/** The fake camera shows no codes, so that the browser's reader gets them from the test. */
const giveReader = (page: Page) =>
  page.addInitScript(() => {
    // The class has to be declared inside the callback, because the function is sent to the
    // browser as text and cannot reach anything in this module. It runs on each page load before
    // the page's own scripts.
    class BarcodeDetector {
      static getSupportedFormats = () => Promise.resolve(['qr_code'])
      detect = () => {
        // Read at every call, so a test can change what is in view without a reload. No code gives
        // an empty list, as when nothing is recognised.
        const { code } = window as GateWindow
        return Promise.resolve(code ? [{ rawValue: code }] : [])
      }
    }
    Object.assign(window, { BarcodeDetector })
  })

test('the guard sees who may enter and why somebody may not, and scans the code that was sent', async ({
  page,
  server,
  browser,
}) => {
  await giveReader(page)
  await signIn(page, 'security')
  await page.goto('/main')
  const people = page.getByRole('region', { name: 'People of current jobs' })
  const personNamed = (name: string) => people.getByRole('listitem').filter({ hasText: name })
  await expect(personNamed('Marek Zielonka')).toContainText('May enter')
  const refused = personNamed('Tomasz Wilk')
  await expect(refused).toContainText('No entry')
  // Start waiting before the click and await the result after it, or a quick download could be
  // missed.
  const print = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Report: ongoing jobs' }).click()
  expect((await print).suggestedFilename()).toMatch(/\.pdf$/)

  await refused.getByRole('button', { name: 'Detail' }).click()
  const detail = page.getByRole('dialog', { name: 'Tomasz Wilk' })
  await expect(detail).toContainText('Sağlık raporunda yüksekte çalışma onayı yok.')
  await detail.getByRole('button', { name: 'Close' }).last().click()
  await expect(detail).toBeHidden()

  // A number that the server refuses stays to be corrected.
  await personNamed('Marek Zielonka').getByRole('button', { name: 'QR SMS' }).click()
  const message = page.getByRole('dialog', { name: 'Send an SMS' })
  await message.getByRole('textbox').fill('123')
  await message.getByRole('button', { name: 'Send' }).click()
  await expect(page.getByText('The text message could not be sent')).toBeVisible()
  await message.getByRole('textbox').fill('532 111 22 33')
  await message.getByRole('button', { name: 'Send' }).click()
  await expect(message).toBeHidden()
  const sent = server.outbox.at(-1)!
  // Spaces are dropped before sending: "532 111 22 33" goes out as "5321112233". Waiting for the
  // dialog to close first makes sure that the last message in the outbox is this one.
  expect(sent.to).toBe('5321112233')
  // A page from browser.newPage has its own context and shares no cookies with the guard, so the
  // worker's link must work without signing in.
  const worker = await browser.newPage()
  await worker.goto(sent.secret)
  const shown = worker.getByRole('figure', { name: 'Show this code at the gate.' }).getByRole('img')
  await expect(shown).toHaveAttribute('src', /^data:image/)
  // The image's alternative text holds the code, so the test need not decode the picture.
  const code = (await shown.getAttribute('alt'))!
  await worker.close()

  await page.evaluate(() => void ((window as GateWindow).code = 'a parcel'))
  // An unknown code does not end the scanning: the next one is read without a click in between.
  await expect(page.getByText('This code is not known here.')).toBeVisible()
  // The code is passed as an argument because the function runs in the browser and cannot see the
  // test's variables.
  await page.evaluate((code) => void ((window as GateWindow).code = code), code)
  await expect(page).toHaveURL(/subcontractor-employee\/[0-9a-f]{24}$/)
  await expect(page.getByRole('status').filter({ hasText: 'May enter' })).toBeVisible()
  // Well before its own ten seconds are over.
  await expect(page.getByText('This code is not known here.')).toBeHidden({ timeout: 4000 })
  await expect(page.getByRole('heading', { name: 'Marek Zielonka' })).toBeVisible()

  // Take the code out of view before scanning again. Otherwise the reader would report the same
  // worker at once and the page would leave the list that the next step needs.
  await page.evaluate(() => void ((window as GateWindow).code = undefined))
  await page.getByRole('button', { name: 'Scan the next code' }).click()
  await personNamed('Tomasz Wilk').getByRole('link', { name: 'Tomasz Wilk' }).click()
  const answer = page.getByRole('status').filter({ hasText: 'No entry' })
  await answer.getByRole('button', { name: 'Detail' }).click()
  await expect(detail).toContainText('Sağlık raporunda yüksekte çalışma onayı yok.')
  await detail.getByRole('button', { name: 'Close' }).last().click()

  // A phone shows one step of the trail: to where the guard came from.
  await page.locator('.breadcrumb-bar').getByRole('link').click()
  await expect(people).toBeVisible()
})

test('a scan without a connection says so, and the lists are read again once it is back', async ({
  page,
  context,
}) => {
  await giveReader(page)
  await signIn(page, 'security')
  await page.goto('/main')
  const jobs = page.locator('.stat-tile', { hasText: 'Subcontractor jobs' })
  await expect(jobs).toContainText('1')
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Refresh' }).click()
  // The failed refresh replaces the count by a dash instead of leaving the old number standing.
  await expect(jobs).toContainText('–')
  await page.evaluate(() => void ((window as GateWindow).code = 'a code'))
  await expect(page.getByText('This needs a connection.')).toBeVisible()
  // Cleared while still offline, so that the code is not looked up once the connection is back.
  await page.evaluate(() => void ((window as GateWindow).code = undefined))
  await context.setOffline(false)
  // Nobody presses Refresh here; the return of the connection alone has to bring the count back.
  await expect(jobs).toContainText('1')
})

test('who works until today may enter today', async ({ page, server }) => {
  const job = server.store.all('subcontractor-job').find(({ jobState }) => jobState === 'IN_PROGRESS')!
  // Months count from zero, so 11 is December: the job ends at 00:00 on 24/12/2026, four days
  // before the date entered below.
  server.store.put('subcontractor-job', { ...job, dueDate: new Date(2026, 11, 24).getTime() })
  await signIn(page, 'admin')
  await page.goto(`/main#/subcontractor-job/${job._id}`)
  await page.getByRole('button', { name: 'Edit', exact: true }).first().click()
  const end = page.getByRole('textbox', { name: 'End date' })
  await end.fill('28/12/2026')
  await end.press('Tab')
  // A date typed without a time becomes the end of that day. With 00:00 instead, the job would be
  // over for the whole of its last day and the guard would turn its people away.
  await expect(end).toHaveValue('28/12/2026 23:59')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  const note = page.getByRole('dialog')
  await note.getByRole('textbox').fill('As agreed')
  await note.getByRole('button', { name: 'Save' }).click()
  await expect(note).toBeHidden()
  await reopenAs(page, 'security', '/main')
  await expect(page.getByRole('listitem').filter({ hasText: 'Marek Zielonka' })).toContainText('May enter')
})
