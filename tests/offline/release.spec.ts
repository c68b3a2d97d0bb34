/*
 * Checks that a client which is already open survives the replacement of its scripts on the
 * server. Each test works on its own copy of the built client, because `release` rewrites and
 * renames files in the folder that the running server hands out. The first test goes through the
 * service worker, with an entry in the queue and the line cut after the release. The second blocks
 * the worker and watches two open pages load anew, one with unsaved input and one without.
 */
import { cpSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { startServer } from '../../demo-server/server.ts'
import { openLine } from '../../demo-server/testing/line.ts'
import { clockScript } from '../clock.ts'
import { expect } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { chooseWorkbook } from '../workbooks.ts'
import { button, company, openForm, saveFinding, test as base, workerIsReady } from './phone.ts'

/** A server with its own copy of the client. */
const test = base.extend<{ dist: string }>({
  // eslint-disable-next-line no-empty-pattern
  dist: async ({}, use, { outputDir }) => {
    const dist = join(outputDir, 'dist')
    cpSync(process.env.DIST_FOLDER ?? 'dist', dist, { recursive: true })
    await use(dist)
  },
  // Takes the place of the inherited `line`, so `baseURL` leads to this test's own server.
  // Depending on `dist` makes sure that the copy is there before the server starts.
  line: async ({ dist }, use) => {
    const server = await startServer({
      port: 0,
      dataFolder: `${dist}-data`,
      distFolder: dist,
      workerPrelude: clockScript,
      quiet: true,
    })
    const line = await openLine(server.url)
    await use(line)
    await line.close()
    await server.close()
  },
})

/** As after a build in which every script has changed: all get new names, and the old ones are gone. */
function release(dist: string): void {
  // The same replacement serves for texts and file names, which keeps references and files in
  // step: `main-Ab3_x9Zk.js` becomes `main-Ab3_x9Zk.next.js`. Names without a dash and eight
  // characters before `.js`, such as `sw.js`, stay as they are.
  const renamed = (text: string) => text.replaceAll(/(-[\w-]{8})\.js\b/g, '$1.next.js')
  const scripts = readdirSync(join(dist, 'assets')).filter((name) => name.endsWith('.js'))
  for (const name of [...scripts.map((name) => `assets/${name}`), 'main.html', 'login.html', 'sw.js']) {
    const text = renamed(readFileSync(join(dist, name), 'utf8'))
    writeFileSync(
      join(dist, name),
      name === 'sw.js' ? text.replaceAll(/([`"])[0-9a-f]{12}\1/g, '"next"') : text,
    )
    renameSync(join(dist, name), join(dist, renamed(name)))
  }
}

test('a new release takes over without breaking the open page or losing the queue', async ({
  page,
  line,
  dist,
}) => {
  await signIn(page, 'admin')
  await openForm(page)
  await workerIsReady(page)
  const files = () =>
    page.evaluate(async () => {
      // Cache names come in the order in which the caches were made, so the last one belongs to
      // the newest release.
      const names = (await caches.keys()).filter((name) => name.startsWith('tulan-release-'))
      return (await (await caches.open(names.at(-1)!)).keys()).map(({ url }) => url).join()
    })
  expect(await files()).not.toMatch(/pdf\.worker|leafletMap|Roboto|library-|UserPage/)
  // Just the address of findings is disturbed, so the save ends in the queue while other requests
  // still work.
  line.disturb = ({ path }) => (path === '/rest/tulan/non-conformity' ? 'lost' : undefined)
  await saveFinding(page, 'Before the release')

  release(dist)
  await page.evaluate(async () => {
    // The listener is set before `update()`, as the new worker might otherwise take control
    // unheard and the wait would never end.
    const changed = new Promise((resolve) =>
      navigator.serviceWorker.addEventListener('controllerchange', resolve),
    )
    await (await navigator.serviceWorker.ready).update()
    await changed
  })
  await workerIsReady(page)
  // With the browser's own cache emptied and the line cut, scripts can come only from what the
  // worker has stored.
  await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache')
  line.cut()
  // This address differs from the open one only after the `#`, so the page isn't loaded anew. The
  // old scripts go on running and need the form's parts under names that the server no longer has.
  await page.goto(`${company}/ncr-set/new`)
  await expect(button(page, 'Save inspection')).toBeVisible()

  // Now the page does start afresh, still without a connection: it has to get the new scripts and
  // still show the entry from before the release.
  await page.reload()
  await expect(page.locator('script[type=module]')).toHaveAttribute('src', /\.next\.js$/)
  await expect(page.getByText('Waiting to be sent: 1')).toBeVisible()
})

test.describe('without the worker', () => {
  test.use({ serviceWorkers: 'block', viewport: { width: 1440, height: 900 } })

  test('an open page whose scripts were replaced is loaded anew, after a question where something is unsaved', async ({
    page,
    dist,
    pageErrors,
  }) => {
    // Asking for the old script names fails after the release, so these page errors are part of
    // the test.
    pageErrors.expect(/404|dynamically imported|preload/)
    const newScript = 'script[type=module][src$=".next.js"]'
    const isNew = page.locator(newScript)
    await signIn(page, 'admin')
    const other = await page.context().newPage()
    await other.goto(`${company}/employee-bulk`)
    await expect(other.locator('input[type=file]')).toBeAttached()
    await page.goto(`${company}/location-new`)
    await page.getByRole('textbox', { name: 'Location' }).fill('Depo')
    release(dist)
    // Its script reads the workbook beside the page.
    await chooseWorkbook(other, [['Name'], ['Ece']])
    // Nothing is unsaved in this page, so it gets the new scripts without a question.
    await expect(other.locator(newScript)).toBeAttached()
    // The browser asks nothing for a page that is behind another.
    await page.bringToFront()

    // The handler has to be there before the address changes, because an open dialog holds up the
    // page until it is answered.
    page.once('dialog', (question) => question.dismiss())
    await page.evaluate(() => (location.hash = '#/companies'))
    await expect(page.getByText('The program has been updated')).toBeVisible()
    await expect(page.getByRole('textbox', { name: 'Location' })).toHaveValue('Depo')
    // After a refusal the page keeps its old scripts along with the typed text.
    await expect(isNew).toHaveCount(0)

    page.once('dialog', (question) => question.accept())
    await page.evaluate(() => (location.hash = '#/companies'))
    await expect(isNew).toBeAttached()
    await expect(page.getByRole('heading', { name: 'Companies', level: 1 })).toBeVisible()
    await expect(page).toHaveURL(/\/main#\/companies$/)
  })
})
