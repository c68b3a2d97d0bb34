/*
 * Sets up the drawing editor with the large plan and lets the benchmark reach it through window. A
 * loop of animation frames notes how long frames take while the mouse is at work, and the
 * benchmark fetches these times by takeFrames.
 */
import { DrawingCanvasWrapper } from '@/features/emergency/drawing/DrawingCanvasWrapper'
import { makePlan } from './plan.ts'

const find = <T extends HTMLElement>(id: string) => document.getElementById(id) as T

const engine = new DrawingCanvasWrapper({
  canvasContent: find('content'),
  boundrect: { width: 1200, height: 800 },
  papper: { canvasElement: find<HTMLCanvasElement>('paper'), orientation: 'a4landscape' },
  gridOptions: { canvasElement: find<HTMLCanvasElement>('grid') },
  initialDrawing: JSON.stringify(makePlan()),
})
engine.zoomToFit()

/** How long each frame took in which the mouse did something. */
const frames: number[] = []
let last = performance.now()
let [isBusy, hasMoved] = [false, false]
// Listens in the capture phase, so a handler further down that stops the event cannot hide it.
for (const event of ['mousemove', 'wheel']) addEventListener(event, () => (hasMoved = true), true)
function watch(now: number): void {
  // A move seen by the callback at 100 ms marks the frame that starts there; if the next callback
  // comes at 117, 17 is noted. Idle frames are left out, as they would flatter the result.
  if (isBusy) frames.push(now - last)
  last = now
  isBusy = hasMoved
  hasMoved = false
  requestAnimationFrame(watch)
}
requestAnimationFrame(watch)

Object.assign(window, {
  engine,
  takeFrames: () => frames.splice(0),
  /** Where a corner of the plan is on the screen. */
  placeOfPoint(index: number) {
    const { left, top, width } = engine.canvas!.upperCanvasEl.getBoundingClientRect()
    const point = engine.connectionPoints[index]!
    // Converts canvas units to screen pixels: a canvas 2400 wide shown at 1200 gives 0.5, so a
    // point at 1700 lies 850 from its left edge.
    const scale = width / engine.canvas!.width
    return { x: left + point.left * scale, y: top + point.top * scale }
  },
})
