/*
 * Takes a full-page picture of each given address in a wide and a narrow window, and prints the
 * file with what went wrong on the page. All pictures share one server and browser, but each has
 * its own browser context, so sign-ins don't mix. Sample ids are filled in after the sign-in,
 * because they depend on what the account may read. A problem doesn't stop the remaining pictures;
 * it only makes the exit code 1.
 */
import { join, resolve } from 'node:path'
import type { Page } from '@playwright/test'
import { declinePermissionPrompt } from '../tests/session.ts'
import { openSession } from './session.ts'
import { watchRequests } from './settled.ts'
import { readCommandLine, refuse } from './setup.mjs'

const usage = `npm run shots -- [--as doctor] [--out folder] [--click 'Edit' ...] '#/list/zones' '#/zone/<id>' /login
  <id> is a sample record of the type that the segment before it names; <zone> names the type itself.
  The dialog of unread notifications is closed, except on '#/landing'.
  --click presses the button, link or tab of that name before the picture is taken.`

const { values, positionals: addresses } = readCommandLine({
  allowPositionals: true,
  options: {
    as: { type: 'string', default: 'admin' },
    out: { type: 'string', default: '.cache/shots' },
    click: { type: 'string', multiple: true, default: [] },
  },
})
if (!addresses.length) refuse(usage)

/**
 * File names tell sizes apart by width alone, so two sizes of one width would overwrite each
 * other.
 */
const viewports = [
  { width: 1440, height: 900 },
  { width: 360, height: 740 },
]
const session = await openSession(process.env.RUN_FOLDER!)
const { server, browser } = session

/** The first sample record of a type that the account may read. */
async function sampleId(page: Page, type: string): Promise<string> {
  // The store knows all records, so the server is asked with the page's cookies which of them this
  // account gets.
  for (const { _id } of server.store.all(type))
    if ((await page.request.get(`/rest/tulan/${type}/${_id}`)).ok()) return _id
  throw new Error(`There is no sample record "${type}" that ${values.as} may read.`)
}

async function withSampleIds(page: Page, address: string): Promise<string> {
  const segments = address.split('/')
  for (const [index, segment] of segments.entries()) {
    // In `#/zone/<id>` the type comes from the segment before, `zone`; in `#/list/<zone>` it is
    // the placeholder's own name.
    const [placeholder, name] = /<([\w-]+)>/.exec(segment) ?? []
    if (!placeholder) continue
    segments[index] = segment.replace(
      placeholder,
      await sampleId(page, name === 'id' ? segments[index - 1]! : name!),
    )
  }
  return segments.join('/')
}

/** Collects what goes wrong on a page; `settled` waits until its requests have paused for half a second. */
function watch(page: Page) {
  // A set, so a problem that repeats is told once.
  const problems = new Set<string>()
  const answered = new Set<unknown>()
  const isSettled = watchRequests(page)
  const short = (url: string) => url.replace(server.url, '')
  page.on('requestfailed', (request) => {
    // Chromium may call a request aborted whose answer the page has read as a stream.
    if (answered.has(request) && request.failure()?.errorText === 'net::ERR_ABORTED') return
    problems.add(`failed: ${request.method()} ${short(request.url())} ${request.failure()?.errorText}`)
  })
  page.on('response', (answer) => {
    answered.add(answer.request())
    if (answer.status() >= 400)
      problems.add(`${answer.status()}: ${answer.request().method()} ${short(answer.url())}`)
  })
  page.on('pageerror', (error) => problems.add(`page error: ${error.message}`))
  page.on('console', (message) => {
    // The response handler already reports failed resources with their address, and the context
    // blocks service workers on purpose.
    const isExpected = /^(Failed to load resource|Service Worker registration blocked)/.test(message.text())
    if (/error|warning/.test(message.type()) && !isExpected) problems.add(`console: ${message.text()}`)
  })

  async function settled(): Promise<void> {
    if (!(await isSettled())) problems.add('still loading after 30 s')
  }
  return { problems, settled }
}

/** How much taller the window must be to show all: dialogs scroll inside, some sections load only in sight. */
function heightOutOfSight(): number {
  // This runs inside the page, so it can't use anything declared outside its own body.
  const scrolling = [...document.querySelectorAll('body *')].filter(
    (element) =>
      (element.querySelector('main') || element.closest('main, [role=dialog]')) &&
      /auto|scroll/.test(getComputedStyle(element).overflowY),
  )
  const all = [document.documentElement, ...scrolling]
  // The largest overflow counts, not the sum: a dialog 1500 high in a 700 frame asks for 800 more.
  return Math.max(0, ...all.map(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight))
}

async function shoot(address: string, viewport: (typeof viewports)[number]): Promise<boolean> {
  // Fixed language and time zone keep the pictures independent of the machine.
  const settings = { viewport, baseURL: server.url, locale: 'en-GB', timezoneId: 'Europe/Istanbul' }
  const context = await browser.newContext({ ...settings, serviceWorkers: 'block' })
  await declinePermissionPrompt(context)
  const page = await context.newPage()
  const { problems, settled } = watch(page)
  // `#/zone/<id>` becomes `zone-id-1440.png`, and an address without letters or digits
  // `main-1440.png`.
  const name = `${address.replace(/\W+/g, '-').replace(/^-|-$/g, '') || 'main'}-${viewport.width}.png`
  // npm sets INIT_CWD to the folder it was called from, so a relative `--out` starts there.
  const file = join(resolve(process.env.INIT_CWD ?? '.', values.out), name)
  const lines: string[] = []
  try {
    const isMainPage = address.startsWith('#')
    // Other addresses, such as `/login`, are opened without a session.
    if (isMainPage) await session.signIn(context, values.as)
    const target = (isMainPage ? '/main' : '') + (await withSampleIds(page, address))
    await page.goto(target)
    await page.locator('#app *').first().waitFor({ state: 'attached' })
    await settled()
    const greeting = page.getByRole('dialog').filter({ has: page.locator('.notification-modal') })
    if (!address.startsWith('#/landing') && (await greeting.count())) {
      await greeting.getByRole('button').last().click()
      await settled()
    }
    // The clicks build on each other: each name is looked for on the page that the one before
    // left.
    for (const name of values.click) {
      const named = (role: 'button' | 'link' | 'tab') => page.getByRole(role, { name, exact: true })
      await named('button').or(named('link')).or(named('tab')).first().click({ timeout: 15_000 })
      await settled()
    }
    const hidden = await page.evaluate(heightOutOfSight)
    if (hidden) {
      // At 900 high with 800 hidden, the window grows to 1700, but never beyond 8000. What comes
      // into sight may load then, hence the second wait.
      await page.setViewportSize({ ...viewport, height: Math.min(viewport.height + hidden, 8000) })
      await settled()
    }
    await page.screenshot({ path: file, fullPage: true, animations: 'disabled' })
    lines.push(file)
    // Shows that the page has moved on, through a redirect or a click.
    if (page.url() !== server.url + target) lines.push(`  now at ${page.url().replace(server.url, '')}`)
    const width = await page.evaluate(() => document.documentElement.scrollWidth)
    if (width > viewport.width) problems.add(`scrolls sideways: ${width} pixels wide`)
  } catch (error) {
    lines.push(`${address} at ${viewport.width} pixels: no picture`)
    problems.add((error as Error).message)
  }
  // Printed in one go, because both sizes run at once and their lines would mix.
  console.log([...lines, ...[...problems].map((problem) => `  ${problem}`)].join('\n'))
  await context.close()
  return !problems.size
}

try {
  for (const address of addresses) {
    const clean = await Promise.all(viewports.map((viewport) => shoot(address, viewport)))
    // Sets the code without exiting, so the other addresses still get their pictures and the
    // session is closed.
    if (clean.includes(false)) process.exitCode = 1
  }
} finally {
  await session.close()
}
