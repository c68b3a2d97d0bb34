import type { Page } from '@playwright/test'

type Point = readonly [x: number, y: number]

/** A finger rests where it touches the page, for as long as is said, and then moves on. */
export async function swipe(
  page: Page,
  [x, y]: Point,
  [endX, endY]: Point,
  rest = 0,
  beforeEnd?: () => Promise<unknown>,
): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x, y })
  await page.waitForTimeout(rest)
  for (const part of [0.25, 0.5, 0.75, 1])
    await touch('touchMove', { x: x + (endX - x) * part, y: y + (endY - y) * part })
  await beforeEnd?.()
  await touch('touchEnd')
  await session.detach()
}
