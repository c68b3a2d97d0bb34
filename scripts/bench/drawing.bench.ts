/*
 * Measures how smoothly the drawing editor follows the mouse on a large plan. It builds a small
 * page around the editor, then drags a point, zooms, pans, and drags again from near. The page
 * notes the length of its frames, and framesOf collects those of one action. The steps share one
 * page, so each starts from the view and mode that the last one left.
 */
import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import { isOnce, type Measurement, withGoal } from './measurement.ts'
import { buildOwnPage, openOwnPage } from './ownPage.ts'

const slowestFrame = 33
/**
 * A single trial run makes do with a tenth of the moves.
 */
const moves = isOnce ? 12 : 120

interface Place {
  x: number
  y: number
}

/** Presses at a place and goes round in a circle. */
async function drag(page: Page, { x, y }: Place): Promise<void> {
  await page.mouse.move(x, y)
  await page.mouse.down()
  for (let move = 1; move <= moves; move++) {
    // The angle runs to 4π, two full rounds; with 120 moves each is a step of 6 degrees. At the
    // end the sine is 0 and the cosine 1, so the mouse is back where it pressed.
    const angle = (move / moves) * 4 * Math.PI
    await page.mouse.move(x + 60 * Math.sin(angle), y + 60 * (1 - Math.cos(angle)))
  }
  await page.mouse.up()
}

/** A floor plan of 500 lines and 200 symbols, worked on with the mouse. */
export default (async ({ browser }) => {
  const files = await buildOwnPage(fileURLToPath(new URL('drawing', import.meta.url)))
  const context = await browser.newContext({ viewport: { width: 1200, height: 800 } })
  try {
    const page = await openOwnPage(context, files)
    await page.waitForFunction('engine.isReady')
    await page.waitForTimeout(500)

    async function framesOf(action: () => Promise<void>) {
      // The first call empties the page's list, so that the second returns the frames of this
      // action alone.
      await page.evaluate('takeFrames()')
      await action()
      const frames = ((await page.evaluate('takeFrames()')) as number[]).toSorted((a, b) => a - b)
      // Of 200 sorted frames this takes index 190, so about one in twenty is slower.
      return {
        'frame of 95 %, ms': withGoal(Math.round(frames[Math.floor(frames.length * 0.95)]!), slowestFrame),
        'slowest, ms': Math.round(frames.at(-1)!),
        frames: frames.length,
      }
    }

    const placeOfPoint = (index: number) => page.evaluate(`placeOfPoint(${index})`) as Promise<Place>
    const zoom = async () => {
      // Thirty turns go one way and thirty back, so 120 end at the starting scale; a trial run of
      // 12 goes one way only.
      for (let turn = 0; turn < moves; turn++) await page.mouse.wheel(0, turn % 60 < 30 ? -40 : 40)
    }
    const corner = await placeOfPoint(120)
    const dragging = await framesOf(() => drag(page, corner))
    const moved = await placeOfPoint(120)
    // The circle closes, so a point more than 2 pixels off did not follow the mouse and its
    // timings would mean nothing.
    if (Math.hypot(moved.x - corner.x, moved.y - corner.y) > 2)
      throw new Error('The point did not come back.')
    const zooming = await framesOf(zoom)
    // In this mode the same drag is measured as panning; edit mode must return before the next
    // point is dragged.
    await page.evaluate(`engine.setMode('pan')`)
    const panning = await framesOf(() => drag(page, corner))
    await page.evaluate(`engine.setMode('edit')`)

    await page.evaluate('engine.zoomIn(), engine.zoomIn(), engine.zoomIn(), engine.zoomIn(), engine.zoomIn()')
    await page.waitForTimeout(500)
    // Zooming has moved the point on the screen, so its place is asked for again.
    const near = await placeOfPoint(120)
    const draggingNear = await framesOf(() => drag(page, near))
    return {
      'dragging a point': dragging,
      'dragging a point, seen from near': draggingNear,
      panning,
      zooming,
    }
  } finally {
    await context.close()
  }
}) satisfies Measurement
