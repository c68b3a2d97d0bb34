/*
 * Checks what happens when the server has done a write but its answer is lost, which the page
 * can't tell from a write that never happened. The rules combine done with vanish or with status
 * 504 to make that loss. Some writes then warn and ask before a second press sends anything, while
 * others look the record up and show it as stored. Each test ends by counting requests, rows or
 * records, because a doubled write is the damage to be caught.
 */
import type { Page } from '@playwright/test'
import { sectorAssessmentId } from '../demo-server/areas/risk/sectorAssessments.ts'
import type { Store } from '../demo-server/records/store.ts'
import { companyId } from '../demo-server/seed/companies.ts'
import { expect, test } from './fixtures.ts'
import { signIn } from './session.ts'
import { chooseWorkbook } from './workbooks.ts'

const metal = companyId('metal')
/**
 * Takes the last match in document order, so two buttons of the same name, for instance one on the
 * page and one in a dialog, don't make the locator ambiguous.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last()
const field = (page: Page, name: string) => page.getByRole('textbox', { name })

interface Write {
  what: string
  /**
   * Method and path, parted by one space. The path may hold one star for a changing part: only the
   * first is turned into a pattern when the requests are counted.
   */
  request: string
  /** What comes before the button that is pressed twice. */
  open(page: Page, store: Store): Promise<unknown>
  press: string
}

/**
 * The order matters a little: entries at even positions lose their answer altogether, those at odd
 * positions get a 504.
 */
const writes: Write[] = [
  {
    what: 'the call to a drill',
    request: 'GET tulan/drill/send-drill-call/*',
    async open(page, store) {
      // A drill without attendees would have nobody to call, and emptying the list of those
      // already called makes the first press a real one.
      const drill = store.all('drill').find(({ attendeeRefs }) => (attendeeRefs as [])?.length)!
      store.put('drill', { ...drill, drillCallSentAttendeeRefs: [] })
      await page.goto(`/main#/drill/${drill._id}`)
    },
    press: 'Send the call',
  },
  {
    what: 'the links of a live session',
    request: 'POST tulan/training/create-sync-training',
    async open(page, store) {
      const session = store
        .all('training')
        .find((one) => (one.remoteTrainingInfo as { synchronous?: boolean } | undefined)?.synchronous)!
      await page.goto(`/main#/training/${session._id}`)
      await button(page, 'Send the invitations').click()
    },
    press: 'Send',
  },
  {
    what: 'the risks of an assessment',
    request: 'POST tulan/risk/import/convert',
    async open(page) {
      // The form is opened by the id of a seeded assessment, and two buttons lead to the step
      // where Create writes the risks.
      await page.goto(`/main#/form/RSKDEG/${sectorAssessmentId('metal', 3)}`)
      await button(page, 'Convert into risks').click()
      await button(page, 'Convert').click()
    },
    press: 'Create',
  },
]

for (const [index, { what, request, open, press }] of writes.entries())
  test(`${what}: when only the answer is lost, a second press asks first`, async ({ page, server }) => {
    // The default only satisfies the type checker, since every entry has both parts.
    const [method, path = ''] = request.split(' ')
    await signIn(page, 'admin')
    await open(page, server.store)
    // Position 0 and 2 give vanish, position 1 gives 504, so both kinds of loss are covered
    // without running each write twice.
    const loss = index % 2 ? { status: 504 } : { vanish: true }
    // Added after open, so the rule is waiting for the button under test and nothing before it.
    server.control.addRule({ path, method, done: true, times: 1, ...loss })
    await button(page, press).click()
    await expect(page.getByText('this may have been done')).toBeVisible()
    // The second press must stop at the question. Cancelling it leaves the single request that is
    // counted below.
    await button(page, press).click()
    const question = page.getByRole('dialog', { name: 'Do it again?' })
    await question.getByRole('button', { name: 'Cancel' }).click()
    await expect(question).toBeHidden()
    // For the drill this gives a pattern that ends in send-drill-call/.* and is anchored at both
    // ends, so longer or shorter paths aren't counted.
    const sent = new RegExp(`^${path.replace('*', '.*')}$`)
    expect(
      server.control.requests.filter((one) => one.method === method && sent.test(one.path)),
    ).toHaveLength(1)
  })

test('an agenda item is found though its form was given up, and the next one is no repetition', async ({
  page,
  server,
}) => {
  const path = 'tulan/meeting-content-item'
  const dialog = page.getByRole('dialog')
  // Both items get the same description and differ in name only, which is what makes the second
  // one a fair test for a false alarm.
  async function enter(name: string): Promise<void> {
    await button(page, 'New agenda item').click()
    await field(page, 'Name').fill(name)
    await field(page, 'Description').fill('It has a hole')
    await button(page, 'Save').click()
  }
  await signIn(page, 'admin')
  await page.goto(`/main#/meeting/${server.store.all('meeting')[0]!._id}`)
  await expect(button(page, 'New agenda item')).toBeVisible()
  // The page's own queries have to be finished first, or one of them could use up the rule for the
  // query below.
  await page.waitForLoadState('networkidle')
  // The first rule stores the item and loses the answer. The second makes the next query fail as
  // well, so the form can't find out by itself that the item is there and has to say that it may
  // be.
  server.control.addRule(
    { path, method: 'POST', done: true, vanish: true, times: 1 },
    { path: `${path}/query`, status: 504, times: 1 },
  )
  await enter('Fence')
  await expect(dialog.getByText('this record may have been stored')).toBeVisible()
  await button(page, 'Cancel').click()
  // Giving up the form must still bring the list up to date, and the item stands there once.
  await expect(page.getByRole('row', { name: /Fence/ })).toHaveCount(1)
  await enter('Roof')
  await expect(page.getByRole('row', { name: /Roof/ })).toHaveCount(1)
  // An open dialog here would mean that the page took the new item for a repetition of the lost
  // one.
  await expect(dialog).toHaveCount(0)
})

test('an import whose answer was lost is shown as stored, and stored once', async ({ page, server }) => {
  // Counts by name in the store, so a second import of the same row would show as 2.
  const stored = () => server.store.all('machinery').filter(({ name }) => name === 'İstif 1').length
  await signIn(page, 'admin')
  await page.goto(`/main#/company/${metal}/machinery-import`)
  await chooseWorkbook(page, [
    [
      ...['Equipment name', 'Reference no.', 'Equipment type', 'Operators', 'Fit for use'],
      ...['Last inspection date', 'Next inspection date', 'Inspection cycle (months)'],
      'Result of the last inspection',
    ],
    ['İstif 1', 'IST-1', 202, null, 'Yes', '14.03.2024', '14.03.2025', 12, 'Minor defect'],
  ])
  await button(page, 'Check the file').click()
  // No query is made to fail this time, so the page can look the import up and report success
  // without a word of doubt.
  server.control.addRule({ path: 'tulan/machinery/import/bulk', done: true, vanish: true, times: 1 })
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'The work equipment has been imported' })).toBeVisible()
  await expect(page.getByText('this may have been done')).toHaveCount(0)
  expect(stored()).toBe(1)
})

test('a template that was imported although no answer came is found at the next try', async ({
  page,
  server,
}) => {
  const stored = () => server.store.all('checklist-spec').filter(({ name }) => name === 'Gate round')
  await signIn(page, 'admin')
  await page.goto('/main#/managing-entity//checklist-spec-import')
  await chooseWorkbook(page, [
    ['Section', 'Question'],
    ['Gate', 'Is the barrier intact?'],
  ])
  await field(page, 'Name of the template').fill('Gate round')
  await page.getByRole('radio').first().check()
  await button(page, 'Check the file').click()
  await expect(page.getByText('Is the barrier intact?')).toBeVisible()
  const bulk = 'tulan/checklist-spec/import/bulk'
  // The delay holds the lost answer back for 500 ms, which leaves time to add the next rule while
  // the import is under way.
  server.control.addRule({ path: bulk, done: true, delay: 500, vanish: true, times: 1 })
  await button(page, 'Save').click()
  // Only once the import has reached the server is the query made to fail. Added earlier, that
  // rule could be spent on a query from before the import, and the look-up after the loss would
  // succeed.
  await expect.poll(() => server.control.requests.filter(({ path }) => path === bulk).length).toBe(1)
  server.control.addRule({ path: 'tulan/checklist-spec/query', status: 504, times: 1 })
  await expect(page.getByText('this may have been done')).toBeVisible()
  // The query rule is used up by now, so this press finds the stored template and links to it
  // instead of importing it again.
  await button(page, 'Save').click()
  await page.getByRole('link', { name: 'Go to List' }).click()
  await expect(page).toHaveURL(new RegExp(`checklist-spec/${stored()[0]!._id}`))
  expect(stored()).toHaveLength(1)
})

test('a revision whose answer was lost opens', async ({ page, server }) => {
  const [template] = server.store.all('checklist-spec')
  const count = () => server.store.all('checklist-spec').length
  const before = count()
  await signIn(page, 'admin')
  await page.goto(`/main#/checklist-spec/${template!._id}`)
  // The revision is made, but the page gets a 504 and never hears the new id from this answer.
  server.control.addRule({ path: 'tulan/checklist-spec/revision', done: true, status: 504, times: 1 })
  await button(page, 'Edit').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Create' }).click()
  await expect(field(page, 'Name').first()).toBeVisible()
  // The form must belong to the new revision. Staying on the old id would mean editing the record
  // in use.
  await expect(page).not.toHaveURL(new RegExp(template!._id))
  // One more than before: the revision was found, not made a second time.
  expect(count()).toBe(before + 1)
})
