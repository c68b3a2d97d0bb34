import type { Page } from '@playwright/test'

/** Plays the page's video at four times its speed. The player, which would set that back, doesn't learn of it. */
export async function playFast(page: Page): Promise<void> {
  await page.locator('video').evaluate((media: HTMLVideoElement) => {
    media.addEventListener('ratechange', (event) => event.stopImmediatePropagation(), true)
    media.playbackRate = 4
  })
}
