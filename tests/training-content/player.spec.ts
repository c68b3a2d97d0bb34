/*
 * Plays one stored video in the page's own player and then one for each outside platform, and
 * checks the same limits through the position slider: pausing works, skipping ahead does not. The
 * helpers read and click that slider, so the checks don't depend on which player is behind it.
 */
import type { Locator, Page } from '@playwright/test'
import type { StoredRecord } from '../../demo-server/records/store.ts'
import { expect, test } from '../fixtures.ts'
import { signIn } from '../session.ts'
import { answerPlatforms } from './platformFrames.ts'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const position = (page: Page) => page.getByRole('slider', { name: 'Position in the video' })
/**
 * A missing attribute would read as 0, since Number(null) is 0, so wait for the slider first.
 */
const secondsOf = async (bar: Locator) => Number(await bar.getAttribute('aria-valuenow'))

/** Presses the bar at a part of its length. */
async function clickAt(page: Page, part: number): Promise<void> {
  const { width, height } = (await position(page).boundingBox())!
  await position(page).click({ position: { x: width * part, y: height / 2 } })
}

test('a video can be paused and taken up again, but not skipped', async ({ page, server }) => {
  await signIn(page, 'admin')
  const video = server.store
    .all('video-resource')
    .find(({ name }) => name === 'Güvenli çalışmanın beş adımı')!
  await page.goto(`/main#/video-resource/${video._id}`)
  await expect(position(page)).toHaveAttribute('aria-valuetext', /^0:0[3-9] \/ 0:10$/)
  await page.keyboard.press('Space')
  await expect(button(page, 'Play')).toBeVisible()

  // Read after the pause, when the position stands still. The click asks for about 9.5 s and the
  // arrow key for a step ahead; neither may move it.
  const left = await secondsOf(position(page))
  await clickAt(page, 0.95)
  await page.keyboard.press('ArrowRight')
  expect(await secondsOf(position(page))).toBe(left)

  // If both clicks of the double click simply toggled playback, the video would end up paused
  // again.
  await page.locator('video').dblclick({ delay: 50, force: true, position: { x: 20, y: 20 } })
  await expect(button(page, 'Pause')).toBeVisible()

  await page.reload()
  await expect(position(page)).toHaveAttribute('aria-valuetext', / 0:10$/)
  expect(await secondsOf(position(page))).toBeGreaterThanOrEqual(left)
  await button(page, 'Pause').click()
  // Going back is allowed: 1% of ten seconds is 0.1 s, which the slider shows as 0.
  await clickAt(page, 0.01)
  await expect(position(page)).toHaveAttribute('aria-valuenow', '0')
})

test("the platforms' videos play in their frames with the same limits", async ({ page, server }) => {
  await signIn(page, 'admin')
  await answerPlatforms(page)
  const [sample] = server.store.all('video-resource')
  const addresses = { YOUTUBE: 'https://youtu.be/abc', VIMEO: 'https://vimeo.com/123' }
  for (const [videoProvider, url] of Object.entries(addresses)) {
    // The id is told apart by the length of the provider's name: 7 letters give 5f7 and 5 give
    // 5f5, each filled with zeros to 24 characters.
    const video: StoredRecord = {
      ...sample!,
      _id: `5f${videoProvider.length}`.padEnd(24, '0'),
      _class: 'com.halvestor.tulan.model.resource.video.VideoResource',
      bunnyVideoId: undefined,
      videoProvider,
      url,
    }
    server.store.put('video-resource', video)
    await page.goto(`/main#/video-resource/${video._id}`)
    await expect(page.locator('iframe')).toHaveAttribute('src', new RegExp(videoProvider, 'i'))
    await expect(position(page)).toHaveAttribute('aria-valuetext', /^0:0[1-9] \/ 0:10$/)
    await clickAt(page, 0.95)
    await button(page, 'Pause').click()
    await expect(button(page, 'Play')).toBeVisible()
    // A jump that was let through would show 9 or more.
    expect(await secondsOf(position(page))).toBeLessThan(9)
  }
})
