/*
 * Takes the recorder through a whole session: choosing sources, recording, steering from a second
 * window and downloading the file. The dialog and the small window control the same recording,
 * which goes on while the dialog is minimised or the main page shows another view. Stopping it in
 * the small window yields the download and the preview, and closes that window.
 */
import { statSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'

test.use({
  launchOptions: {
    executablePath: process.env.CHROMIUM || undefined,
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

/** Pretends that another tab is in front. */
const hide = (page: Page, isHidden: boolean) =>
  page.evaluate((hidden) => {
    // An own property hides the browser's value, and `configurable` lets the second call define it
    // again. The browser sends no event for this, so it is dispatched by hand.
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)

test('screen and camera are recorded together, steered from a small window, and downloaded', async ({
  page,
  context,
}) => {
  await signIn(page, 'admin')
  await page.goto('/main#/help')
  const opener = page.getByRole('button', { name: 'Record a video for the team' })
  await opener.click()
  const dialog = page.getByRole('dialog', { name: 'Record camera and screen' })
  const button = (name: string) => dialog.getByRole('button', { name, exact: true }).first()
  // Each source opens up a choice: nothing can be recorded without one, the combined picture needs
  // the screen too, and sharing the screen selects it.
  await expect(button('Start recording')).toBeDisabled()
  await button('Turn on camera').click()
  await expect(button('Camera')).toHaveAttribute('aria-pressed', 'true')
  await expect(button('Screen with camera')).toBeDisabled()
  await button('Share screen').click()
  await expect(button('Screen with camera')).toHaveAttribute('aria-pressed', 'true')
  await expect(dialog.getByText('Shared Entire screen')).toBeVisible()

  // Waiting starts before the click, or the new window could open unnoticed.
  const opened = context.waitForEvent('page')
  await button('Start recording').click()
  const controls = await opened
  await expect(dialog).toBeHidden()
  await controls.getByRole('button', { name: 'Open' }).click()
  await expect(dialog.getByRole('timer')).not.toHaveText('00:00')

  const warning = dialog.getByText('The recording is paused because this tab is hidden.')
  // Only the warning is checked here, on hiding and on coming back.
  await hide(page, true)
  await expect(warning).toBeVisible()
  await hide(page, false)
  await expect(warning).toBeHidden()
  await button('Minimise').click()
  await expect(dialog).toBeHidden()

  // Another page doesn't end it, and its button brings the dialog back.
  await page.getByRole('link', { name: 'Cockpit' }).first().click()
  await expect(page.getByRole('heading', { name: 'Cockpit', level: 1 })).toBeVisible()
  await opener.click()
  await expect(button('Stop recording')).toBeVisible()

  // Set up before the stop, because the download starts without a further click.
  const download = page.waitForEvent('download')
  await controls.getByRole('button', { name: 'Stop recording' }).click()
  const file = await download
  expect(file.suggestedFilename()).toMatch(/^recording-\d+\.webm$/)
  // The size rules out a file that is empty or nearly so.
  expect(statSync(await file.path()).size).toBeGreaterThan(10_000)
  await expect(dialog.getByText(/^The recording is ready · \d+(\.\d)? [KM]B · \d\d:\d\d$/)).toBeVisible()
  const preview = dialog.getByLabel('The recording is ready')
  // The width is 0 until the preview's metadata has loaded, so this check retries until it has.
  await expect(preview).toHaveJSProperty('videoWidth', 1280)
  await expect.poll(() => controls.isClosed()).toBe(true)

  await button('Close').click()
  await expect(dialog).toBeHidden()
  // Opening the dialog again after Close starts afresh, without the earlier preview.
  await opener.click()
  await expect(button('Turn on camera')).toBeEnabled()
  await expect(preview).toBeHidden()
})
