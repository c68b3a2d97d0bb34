/*
 * Drives the engine as a user would, with mouse and key events sent to the DOM, and then reads its
 * points, lines, shapes and view. A fresh engine stands before each test, and the helpers act on
 * whichever engine the shared variable holds at that moment. Positions are paper coordinates,
 * because the helpers give the canvas a rectangle of its own size.
 */
import { FabricImage, Group, IText, Point, Rect } from 'fabric'
import { beforeEach, expect, test, vi } from 'vitest'
import { DrawingCanvasWrapper } from './DrawingCanvasWrapper'
import { stubCanvas } from './testCanvas'

let engine: DrawingCanvasWrapper
/**
 * Shared by all engines here and not reset, so a test may look at the last call but not count
 * calls.
 */
const onZoomChange = vi.fn()
const frame = { width: 1000, height: 900 }

/**
 * The two rectangles serve different sums: the parent's is the frame that zoomToFit fills, and the
 * 800 by 600 of the content gives the middle around which applyZoom shifts the pan.
 */
function makeEngine(initialDrawing?: string): DrawingCanvasWrapper {
  const parent = document.createElement('div')
  const canvasContent = document.createElement('div')
  const canvasElement = document.createElement('canvas')
  canvasContent.append(canvasElement)
  parent.append(canvasContent)
  parent.getBoundingClientRect = () => frame as DOMRect
  canvasContent.getBoundingClientRect = () => ({ width: 800, height: 600 }) as DOMRect
  const papper = { canvasElement, orientation: 'a4landscape' }
  return new DrawingCanvasWrapper({ canvasContent, papper, initialDrawing, onZoomChange })
}

// The returned function runs after the test and disposes the engine held then, which may be one
// that the test made itself.
beforeEach(() => {
  stubCanvas()
  engine = makeEngine()
  return () => engine.dispose()
})

type Place = [x: number, y: number]

function mouse(event: 'down' | 'move' | 'up', [x, y]: Place, more: MouseEventInit = {}): void {
  const paper = engine.canvas!.upperCanvasEl
  // The element's width counts device pixels. Divided by the retina scaling it gives a rectangle
  // in which fabric maps clientX and clientY to the same numbers on the paper.
  const [width, height] = [paper.width, paper.height].map((side) => side / engine.canvas!.getRetinaScaling())
  paper.getBoundingClientRect = () => ({ left: 0, top: 0, width, height }) as DOMRect
  // Fabric listens for moves and releases on the document once a press has begun on the canvas.
  const target = event === 'down' ? paper : document
  target.dispatchEvent(new MouseEvent(`mouse${event}`, { clientX: x, clientY: y, ...more }))
}

function drag(from: Place, to: Place): void {
  mouse('down', from)
  mouse('move', to)
  mouse('up', to)
}

function drawChain(...places: Place[]): void {
  engine.setMode('draw')
  for (const place of places) mouse('down', place)
  // A detail of 2 marks the release of a double click, which ends the chain.
  mouse('up', places.at(-1)!, { detail: 2 })
}

/**
 * The target is the body even while a field has the focus, so the engine can't tell typing by the
 * event's target.
 */
const press = (key: string, more: KeyboardEventInit = {}) =>
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }))

test('chains share the points that they meet, and deleting one takes its lines', () => {
  // The last press, at 101, 101, meets the point at 100, 100: three points and two lines.
  drawChain([0, 0], [100, 0], [100, 100], [101, 101])
  expect(engine.mode).toBe('edit')
  // The start, 7 to the right and 7 below, joins the point at 100, 0. One point and one line are
  // new, which makes 4 and 3.
  drawChain([107, 7], [300, 0])
  expect([engine.connectionPoints.length, engine.lines.length]).toEqual([4, 3])
  const [, shared] = engine.connectionPoints
  expect(shared!.connectedLines).toHaveLength(3)
  engine.canvas!.setActiveObject(shared!.canvasObject)
  const dialog = document.createElement('div')
  dialog.className = 'v-dialog v-overlay--active'
  document.body.append(dialog)
  press('Delete')
  expect(engine.connectionPoints, 'a dialog above the drawing has the keys').toHaveLength(4)
  dialog.remove()
  press('Delete')
  expect([engine.connectionPoints.length, engine.lines.length]).toEqual([3, 0])
  expect(engine.canvas!.size()).toBe(3)
})

// A rectangle goes when one side is 5, however long the other; a circle goes at radius 5, here
// from 3 and 4. Both stay at 6.
test.each([
  ['rect', [5, 40], 0],
  ['rect', [6, 6], 1],
  ['circle', [3, 4], 0],
  ['circle', [6, 0], 1],
] as const)('a %s dragged by %j: %i stays', (mode, [x, y], count) => {
  engine.setMode(mode)
  drag([100, 100], [100 + x, 100 + y])
  expect(engine.shapes).toHaveLength(count)
  expect(engine.canvas!.getObjects()).toEqual(engine.shapes)
  // When nothing stays, both sides are undefined.
  expect(engine.canvas!.getActiveObject()).toBe(engine.shapes[0])
})

test('every press with a shape tool begins a shape, also inside the one before and at its corner', () => {
  engine.setMode('rect')
  drag([100, 100], [900, 700])
  drag([200, 200], [400, 400])
  // This press falls on the corner of the shape just drawn, which is still selected: a handle
  // there would otherwise stretch it.
  drag([400, 400], [600, 600])
  engine.setMode('circle')
  drag([700, 300], [790, 300])
  drag([700, 300], [750, 300])
  // Left and top are the centre: 100 to 900 gives 500 and a width of 800. A circle has its centre
  // at the press, so a drag of 90 gives 180.
  const places = () => engine.shapes.map(({ left, top, width }) => [left, top, width])
  const drawn = [
    ...[
      [500, 400, 800],
      [300, 300, 200],
      [500, 500, 200],
    ],
    ...[
      [700, 300, 180],
      [700, 300, 100],
    ],
  ]
  expect(places()).toEqual(drawn)

  engine.setMode('edit')
  drag([300, 300], [310, 320])
  expect(places()).toEqual(drawn.with(1, [310, 320, 200]))
})

test('everything stands at the level of its kind', () => {
  drawChain([0, 0], [100, 0])
  engine.addObjectWithLayering(new IText('Exit'))
  engine.addObjectWithLayering(new Group([new Rect(), new Rect()]))
  engine.setMode('rect')
  drag([0, 0], [50, 50])
  // The rectangle came last and still lies under text and group; the points, which are circles,
  // end on top.
  expect(engine.canvas!.getObjects().map(({ type }) => type)).toEqual([
    ...['line', 'rect', 'i-text', 'group', 'circle', 'circle'],
  ])
})

test('what is drawn by hand lies on the shapes that were there, also after it was stored', async () => {
  engine.setMode('rect')
  drag([0, 0], [500, 500])
  engine.setMode('freehand')
  drag([100, 100], [200, 300])
  engine.setMode('circle')
  drag([400, 400], [420, 420])
  engine.addObjectWithLayering(new FabricImage(document.createElement('img')))
  const stack = () => engine.canvas!.getObjects().map(({ type }) => type)
  // The image came last and lies lowest. Rectangle, path and circle share a level and keep the
  // order of their making.
  expect(stack()).toEqual(['image', 'rect', 'path', 'circle'])
  engine.deleteObject(engine.canvas!.item(0))
  // Importing sorts by level, and the sort is stable, so the stored order survives within a level.
  expect(await engine.importFromJSON(engine.exportToJSON()!)).toBe(true)
  expect(stack()).toEqual(['rect', 'path', 'circle'])
})

test('a saved drawing comes back, in a new engine and a second time', async () => {
  engine.options.drawing = { stroke: '#0000ff', strokeWidth: 4, fill: '#ffff00', strokeDashArray: [10, 5] }
  drawChain([0, 0], [100, 0], [100, 100])
  engine.setMode('rect')
  drag([10, 10], [60, 90])
  // Two exports of one drawing differ in their time of writing; this cuts from there to the end of
  // the line.
  const withoutDate = (text?: string) => text?.replace(/"exportDate".*/, '')
  const text = engine.exportToJSON()
  engine.dispose()

  engine = makeEngine(text)
  // Even a readable drawing is taken over asynchronously, so the engine can't be ready straight
  // after its construction.
  expect(engine.isReady).toBe(false)
  expect(await engine.ready).toBe(true)
  expect(withoutDate(engine.exportToJSON())).toBe(withoutDate(text))
  // Stored lines name their points by id; the indices show that they were tied to the new point
  // objects.
  expect(engine.lines.map(({ endPoint }) => engine.connectionPoints.indexOf(endPoint))).toEqual([1, 2])

  expect(await engine.importFromJSON('{"objects": [')).toBe(false)
  expect(withoutDate(engine.exportToJSON()), 'left alone by a text that is none').toBe(withoutDate(text))
  const first = engine.importFromJSON(text!)
  // The first import is still waiting for its objects. Until it is done, clearing does nothing and
  // a second import is refused.
  engine.clearCanvas()
  expect(await Promise.all([first, engine.importFromJSON('[]')])).toEqual([true, false])
  expect(engine.lines).toHaveLength(2)
})

test('a drawing that cannot be read never makes the engine ready', async () => {
  // The engine from beforeEach must go here, as the variable is about to lose it.
  engine.dispose()
  engine = makeEngine('[{"canvasId": 1}]')
  expect(await engine.ready).toBe(false)
  expect(engine.isReady).toBe(false)
})

// The tighter side decides: 0.9 * 1000 / 3508 is 0.2566 by width, 0.9 * 600 / 2480 is 0.2177 by
// height.
test.each([
  [{ width: 1000, height: 900 }, 0.2566],
  [{ width: 1000, height: 600 }, 0.2177],
  [{ width: 2000, height: 300 }, 0.1089],
])('the paper fits into %j', (size, zoom) => {
  // Changed in place, since the parent's rectangle is this very object.
  Object.assign(frame, size)
  engine.zoomToFit()
  expect(engine.currentZoom).toBeCloseTo(zoom, 4)
})

test('zooming keeps to its limits, and the paper under the pointer in its place', () => {
  for (let step = 0; step < 3; step++) engine.zoomIn()
  // Three steps of about 1.2 from 1 give 1.728, reported as a rounded percentage.
  expect(onZoomChange).toHaveBeenLastCalledWith(173)
  for (let step = 0; step < 9; step++) engine.zoomIn()
  expect(engine.currentZoom).toBe(5)
  for (let step = 0; step < 40; step++) engine.zoomOut()
  expect(engine.currentZoom).toBe(0.1)
  // A real Event, because the handler calls preventDefault and stopPropagation on it.
  const wheel = Object.assign(new Event('wheel'), { deltaY: -100, clientX: 500, clientY: 300 })
  engine.canvas!.fire('mouse:wheel', { e: wheel } as never)
  // The pointer is 100 pixels right of the middle.
  expect(engine.currentPanX).toBeCloseTo(-10.5, 1)
  // The pointer is at 300, half of the content's 600, so growth moves nothing vertically.
  expect(engine.currentPanY).toBeCloseTo(0)
})

test('lines are drawn between their points also when several objects are selected', () => {
  drawChain([0, 0], [100, 0], [100, 80])
  press('a', { ctrlKey: true })
  // Three points and two lines.
  expect(engine.canvas!.getActiveObjects()).toHaveLength(5)
  // Inside a selection x2 and y2 are in the plane of the group; its matrix brings them back to the
  // paper.
  const ends = engine.lines.map(({ canvasObject: { x2, y2, group } }) =>
    new Point(x2, y2).transform(group!.calcTransformMatrix()),
  )
  expect(ends).toMatchObject([
    { x: 100, y: 0 },
    { x: 100, y: 80 },
  ])
})

test('a symbol that is shown small can be dragged beside its middle: its handles stand around it', () => {
  engine.zoomToFit()
  const symbol = new Rect({ left: 500, top: 500, width: 100, height: 100 })
  engine.addObjectWithLayering(symbol)
  engine.canvas!.setActiveObject(symbol)
  // At a zoom of 0.25, say, a handle is 40 wide on the paper. On the bare corner at 550 it would
  // cover 540; a padding of 88 - 50 = 38 moves it to 588, where it begins at 568.
  expect(symbol.findControl(new Point(540, 540))).toBeUndefined()
})

test('the space key pans while it is held, and keys typed into a field are left alone', () => {
  engine.setMode('draw')
  mouse('down', [0, 0])
  press(' ')
  drag([0, 0], [30, 40])
  expect([engine.mode, engine.currentPanX, engine.currentPanY]).toEqual(['pan', 30, 40])
  document.body.dispatchEvent(new KeyboardEvent('keyup', { key: ' ', bubbles: true }))
  expect(engine.mode).toBe('draw')
  // Panning dropped the chain but kept its first point, so this press begins another: two points,
  // no line.
  mouse('down', [200, 0])
  expect(engine.lines, 'the chain was dropped').toEqual([])

  press('Escape')
  expect(engine.mode).toBe('edit')
  engine.canvas!.setActiveObject(engine.connectionPoints[0]!.canvasObject)
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  press('Backspace')
  expect(engine.connectionPoints).toHaveLength(2)
  field.remove()
  // The same key deletes once the field is gone, which shows that the focus had held it back.
  press('Backspace')
  expect(engine.connectionPoints).toHaveLength(1)
})
