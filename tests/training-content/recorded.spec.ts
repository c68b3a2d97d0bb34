/*
 * Records a training video inside its own form, with a made-up camera, and follows it until the
 * server holds the record. On the way it tries to leave the page during the recording and lets the
 * first upload fail, since either could cost the author the recording.
 */
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM || undefined,
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

test('a training video is recorded in its form and uploaded as soon as it stops', async ({
  page,
  server,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/list/video-resources')
  await page
    .getByRole('button', { name: 'New training video' })
    .or(page.getByRole('link', { name: 'New training video' }))
    .click()
  await page.getByRole('textbox', { name: /^Name/ }).fill('Merdivende güvenlik')
  await page.getByRole('textbox', { name: /^Description/ }).fill('Üç nokta kuralı ve kontrol listesi.')
  await page.getByRole('radio', { name: 'Record' }).check({ force: true })
  await page.getByRole('button', { name: 'Record a video', exact: true }).click()

  const dialog = page.getByRole('dialog', { name: 'Record camera and screen' })
  await dialog.getByRole('button', { name: 'Turn on camera' }).click()
  await dialog.getByRole('button', { name: 'Start recording' }).click()
  await expect(dialog.getByRole('timer')).not.toHaveText('00:00')

  // It would be lost with the page.
  await page.goBack()
  // The recorder's dialog is open as well, so the question about leaving is the last one. Cancel
  // keeps the recording running.
  await page.getByRole('dialog').last().getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog.getByRole('button', { name: 'Close' })).toBeHidden()
  // The refused upload must leave the recording in the page, to be downloaded or sent again
  // without a new take.
  server.control.addRule({ path: 'tulan/video-resource/bunny/upload-session', status: 503, times: 1 })
  await dialog.getByRole('button', { name: 'Stop recording' }).first().click()
  await expect(page.getByRole('button', { name: 'Download the recording' })).toBeVisible()
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByText('The training video has been saved.')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Merdivende güvenlik', level: 1 })).toBeVisible()
  await expect(dialog).toBeHidden()
  expect(server.store.all('video-resource').at(-1)).toMatchObject({
    name: 'Merdivende güvenlik',
    videoProvider: 'BUNNY',
    durationInMilliseconds: expect.any(Number),
  })
})
