/*
 * Follows an employee through the self-service pages: reporting a hazard with a photo, online and
 * offline, then finishing a task and a training. The first test runs with the offline helpers,
 * whose line can be cut and restored, and the second at a desk with a single lost answer. Both
 * send through report and then look in the store for the record and, by photosOf, for its
 * pictures, which are records of their own that point back to their owner. Photos may arrive after
 * their report, so where the order isn't certain they are polled for.
 */
import type { Page } from '@playwright/test'
import type { Reference } from '../../demo-server/context.ts'
import type { Store } from '../../demo-server/records/store.ts'
import { samplePhoto } from '../../demo-server/seed/drawings.ts'
import { playFast } from '../fastVideo.ts'
import { expect, test as atDesk } from '../fixtures.ts'
import { button, reconnect, test, workerIsReady } from '../offline/phone.ts'
import { signIn } from '../session.ts'

const menu = (page: Page, name: string | RegExp) => page.getByRole('navigation').getByRole('link', { name })
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
/**
 * Kept to the main part of the page, so that a menu link of the same name isn't taken for one in
 * the content.
 */
const link = (page: Page, name: string | RegExp) => page.getByRole('main').getByRole('link', { name })

async function report(page: Page, type: string, description: string): Promise<void> {
  await page.getByRole('radio', { name: type }).check()
  const photo = { name: `${description}.png`, mimeType: 'image/png', buffer: samplePhoto(2) }
  await page.locator('input[type=file]').last().setInputFiles(photo)
  // With a type and a photo but no words, sending must still be impossible. The check therefore
  // has to stand before the description is filled in, and the form must come without one.
  await expect(button(page, 'Save and send')).toBeDisabled()
  await page.getByRole('textbox', { name: /^Description/ }).fill(description)
  await button(page, 'Save and send').click()
}

const photosOf = (store: Store, recordId: string) =>
  store
    .all('resource/managed-resource')
    .filter(({ ownerEntityRefs }) => (ownerEntityRefs as Reference[]).some(({ _id }) => _id === recordId))

test('an employee reports with and without a connection, follows it, does a task and takes a training', async ({
  page,
  server: { store },
  line,
}) => {
  const spec = store.get('custom-training-spec', 'TDK')!
  const [video] = spec.relatedVideoResources as Reference[]
  // Leaves the training with one video and no quiz, so that watching this video completes it. Done
  // before signing in, so that the pages meet it in this form.
  store.put('custom-training-spec', { ...spec, relatedVideoResources: [video], quizRequired: false })
  await signIn(page, 'employee')
  await page.goto('/main')
  // Needed before the line is cut further down: without the service worker the pages couldn't be
  // served offline.
  await workerIsReady(page)

  const exit = 'The emergency exit is blocked by pallets.'
  await link(page, 'Report a hazard or an idea').click()
  await report(page, 'New non-conformity', exit)
  await expect(page.getByText('Thank you. Your report has been sent.')).toBeVisible()
  await expect(heading(page, exit)).toBeVisible()
  const [finding] = store.all('non-conformity').filter(({ name }) => name === exit)
  expect(finding).toMatchObject({ channel: 'WEB', state: 'AwaitingApproval', description: exit })
  expect(finding!.findingDate).toBeLessThanOrEqual(Number(finding!.creationDate))
  expect(photosOf(store, finding!._id)).toHaveLength(1)
  // The form is empty by now, so that Back passes it over.
  await page.goBack()
  await expect(link(page, 'Report a hazard or an idea')).toBeVisible()
  await page.goForward()

  await link(page, 'Report another').click()
  await page.getByRole('radio', { name: 'New suggestion' }).check()
  const description = page.getByRole('textbox', { name: /^Description/ })
  await description.fill('Paint the forklift lane.')
  await menu(page, 'My list').click()
  // Cancelling the question keeps both the form and the text in it.
  await button(page.getByRole('dialog', { name: 'Leave without sending?' }), 'Cancel').click()
  await expect(description).toHaveValue('Paint the forklift lane.')
  // report expects a form that can't be sent until it fills in the description, which leftover
  // text would upset.
  await description.clear()
  line.cut()
  const ladder = 'A ladder slipped away, nobody was on it.'
  await report(page, 'New near miss', ladder)
  await expect(link(page, ladder)).toContainText('Not sent yet')
  await expect(link(page, exit)).toBeVisible()
  await menu(page, 'My list').click()
  await expect(heading(page, 'All my reports')).toBeVisible()
  await expect(page.getByText('Not sent yet')).toBeVisible()
  // The employee has a task, completed further down, so a claim that there are none would be wrong
  // even without a connection.
  await expect(page.getByText('You have no tasks.')).toHaveCount(0)
  // Taken before the line is restored. The report must carry an earlier time, that of its writing
  // and not of its sending.
  const back = Date.now()
  await reconnect(page, line)
  await expect(page.getByText('Not sent yet')).toHaveCount(0)
  const kept = () => store.all('near-miss').filter(({ name }) => name === ladder)
  // Counts photos over every report of this name, so a report sent twice with its photo would give
  // two and fail.
  await expect.poll(() => kept().flatMap(({ _id }) => photosOf(store, _id)).length).toBe(1)
  const reported = Number(kept()[0]!.creationDate)
  expect(reported).toBeLessThan(back)
  // The date is cut to the full minute: 125,000 ms becomes 120,000.
  expect(kept()[0]).toMatchObject({ date: reported - (reported % 60_000) })

  await expect(link(page, ladder)).toBeVisible()
  const task = 'Tezgâh önündeki yağı her vardiya sonunda temizle'
  await link(page, task).click()
  await button(page, 'Complete').click()
  await page.getByRole('dialog').getByRole('textbox').fill('Cleaned after every shift.')
  await button(page.getByRole('dialog'), 'Complete').click()
  await button(page.getByRole('dialog'), 'No').click()
  await expect(button(page, 'Reopen')).toBeVisible()

  await menu(page, 'Messages').click()
  await button(page, 'Show all notifications').click()
  await page.getByRole('button', { name: 'Your report was accepted' }).click()
  await expect(heading(page, 'CNC hattının önünde yağ birikiyor.')).toBeVisible()

  // The menu entry ends in the number of trainings still to do, with something other than letters
  // or digits between. It loses the number once the video has been played.
  await menu(page, /^Trainings\W+1$/).click()
  await button(page, 'Watch the training').click()
  // Set up before Play is clicked, so that the video runs fast from its start.
  await playFast(page)
  await button(page, 'Play').click()
  await expect(menu(page, /^Trainings\W+1$/)).toBeHidden()
  await link(page, 'Back to the list').click()
  await expect(heading(page, 'Completed trainings')).toBeVisible()

  await menu(page, 'My card').click()
  await expect(page.getByText('Office clerk')).toBeVisible()
  await expect(page.getByText('Forklift operatör belgesi')).toBeVisible()
})

atDesk(
  'a report whose answer was lost is not sent again, but its photo is',
  async ({ page, server: { store, control }, pageErrors }) => {
    // The browser logs a network error for the answer that is dropped on purpose; announced here,
    // it doesn't count against the test.
    pageErrors.expect(/ERR_/)
    await signIn(page, 'employee')
    await page.goto('/main')
    await link(page, 'Report a hazard or an idea').click()
    control.addRule({ path: 'tulan/near-miss', method: 'POST', done: true, vanish: true, times: 1 })
    const shelf = 'A shelf swayed.'
    await report(page, 'New near miss', shelf)
    await expect(page.getByText("The server didn't answer")).toBeVisible()
    // The server may have it as it was sent.
    await expect(page.getByRole('textbox', { name: /^Description/ })).toBeHidden()
    await expect(page.getByRole('radio', { name: 'New suggestion' })).toBeDisabled()
    // The type and the words are locked by now, so this click can't turn the report into another
    // one. It has to find the stored record and then send the photo.
    await button(page, 'Save and send').click()
    await expect(heading(page, shelf)).toBeVisible()
    // Anything beyond the first match is a duplicate. The photo is polled for, as it follows the
    // report in a request of its own.
    const [stored, ...others] = store.all('near-miss').filter(({ name }) => name === shelf)
    expect(others).toEqual([])
    await expect.poll(() => photosOf(store, stored!._id)).toHaveLength(1)
  },
)
