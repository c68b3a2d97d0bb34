/*
 * Turns mouse events on the drawing canvas into chains of lines, dragged shapes, panning and kept
 * brush strokes. `tools` maps the name of a mode to a maker, which binds a tool to one engine and
 * its canvas. What a tool has begun lives in the closure of that maker, so `cancel` has to run on
 * the same tool to take a preview off the canvas. Unfinished objects are put on the canvas
 * directly; finished ones go into the lists of the engine and through `addObjectWithLayering`.
 */
import { Circle, type FabricObject, Line, Rect, type TPointerEvent, type TPointerEventInfo } from 'fabric'
import { type ConnectionPoint, findNearby, type Place, placeOf } from './connections'
import { leastDot, makeLine, makePoint } from './connectionShapes'
import type { DrawingCanvasWrapper } from './DrawingCanvasWrapper'
import type { Paper } from './Paper'

type PointerEvent = TPointerEventInfo<TPointerEvent>

/** What the mouse does in a mode. */
export interface Tool {
  down(event: PointerEvent): void
  move(event: PointerEvent): void
  up(event: PointerEvent): void
  /** Drops what was begun and not finished. */
  cancel(): void
}

type ToolMaker = (engine: DrawingCanvasWrapper, canvas: Paper) => Tool

/**
 * The main mouse button is 0 and touch events have no `button`, so both pass; other buttons don't.
 */
const isPrimary = ({ e }: PointerEvent): boolean => !('button' in e && e.button)

/** Walls, pipes and cables: each click adds a line to the chain, and joins a point that is there. */
const chainTool: ToolMaker = (engine, canvas) => {
  // Where the next line starts; undefined while no chain is begun.
  let last: ConnectionPoint | undefined
  let preview: Line | undefined

  function dropPreview(): void {
    if (preview) canvas.remove(preview)
    preview = undefined
  }

  function addPoint(place: Place): ConnectionPoint {
    const { radius, colors } = engine.options.connectionPoint
    const point = makePoint(place, { radius: radius.normal, fill: colors.normal })
    engine.connectionPoints.push(point)
    engine.addObjectWithLayering(point.canvasObject)
    return point
  }

  return {
    down(event) {
      if (!isPrimary(event)) return
      const { scenePoint } = event
      // Scene units shrink on screen as the zoom falls, so dividing keeps the reach the same for
      // the eye: at zoom 2 it is half as many units.
      const reach = leastDot / engine.currentZoom
      // A point that is found is reused as the same object, which lets lines share it and makes
      // the identity check below work.
      const point = findNearby(engine.connectionPoints, scenePoint, reach) ?? addPoint(scenePoint)
      // The second click of a double click ends the chain where it is.
      if (last && last !== point) {
        const { stroke, strokeWidth, strokeDashArray } = engine.options.drawing
        const line = makeLine(last, point, { stroke, strokeWidth, strokeDashArray })
        engine.lines.push(line)
        engine.addObjectWithLayering(line.canvasObject)
      }
      last = point
    },
    move({ scenePoint: { x, y } }) {
      if (!last) return
      // Each move makes a new preview, so the former one has to go first or the dashed lines would
      // pile up.
      dropPreview()
      const start = placeOf(last)
      const style = { stroke: 'gray', strokeWidth: 1 / engine.currentZoom, strokeDashArray: [5, 5] }
      preview = new Line([start.x, start.y, x, y], { ...style, objectCaching: false })
      canvas.add(preview)
    },
    up({ e }) {
      // `detail` is the browser's click count, so this is the release of a double click; its
      // second press has already been through `down`.
      if (last && e.detail === 2) engine.setMode('edit')
    },
    cancel() {
      // Only the preview goes: points and lines already clicked are finished and stay.
      dropPreview()
      last = undefined
    },
  }
}

/** A rectangle or a circle that is dragged out. */
const shapeTool =
  <Shape extends Rect | Circle>(
    kind: string,
    make: (start: Place) => Shape,
    fit: (shape: Shape, start: Place, pointer: Place) => void,
    isBigEnough: (shape: Shape) => boolean,
  ): ToolMaker =>
  (engine, canvas) => {
    // The start is kept because `fit` works out the whole shape from it at each move, not from the
    // previous pointer position.
    let drag: { shape: Shape; start: Place } | undefined
    return {
      down(event) {
        if (!isPrimary(event)) return
        const shape = make(event.scenePoint)
        const { stroke, strokeWidth, fill } = engine.options.drawing
        shape.set({ stroke, strokeWidth, fill })
        shape.objectId = engine.generateObjectId(kind)
        drag = { shape, start: event.scenePoint }
        canvas.add(shape)
      },
      move({ scenePoint }) {
        if (!drag) return
        fit(drag.shape, drag.start, scenePoint)
        // Fabric keeps the corners it uses for finding objects under the pointer, and `set` alone
        // doesn't renew them.
        drag.shape.setCoords()
        canvas.requestRenderAll()
      },
      up() {
        if (!drag) return
        const { shape } = drag
        drag = undefined
        // The shape was on the canvas only for the drag. It comes off before the size check, so a
        // mere click leaves nothing behind, and a shape that is big enough is added again with its
        // layer.
        canvas.remove(shape)
        if (!isBigEnough(shape)) return
        engine.shapes.push(shape)
        engine.addObjectWithLayering(shape)
        canvas.setActiveObject(shape)
      },
      cancel() {
        if (drag) canvas.remove(drag.shape)
        drag = undefined
      },
    }
  }

/**
 * `left` and `top` are the middle of the drag, which counts on an origin in the centre. From (10,
 * 20) to (50, 40) gives 30, 30 and a size of 40 by 20; dragging backwards gives the same. Both
 * sides must exceed 5.
 */
const rectangleTool = shapeTool(
  'rect',
  ({ x, y }) => new Rect({ left: x, top: y, width: 0, height: 0 }),
  (shape, start, { x, y }) =>
    shape.set({
      left: (start.x + x) / 2,
      top: (start.y + y) / 2,
      width: Math.abs(x - start.x),
      height: Math.abs(y - start.y),
    }),
  ({ width, height }) => width > 5 && height > 5,
)

/**
 * The centre stays at the first press and the pointer lies on the edge: 30 across and 40 down make
 * a radius of 50. A radius of exactly 5 is still dropped.
 */
const circleTool = shapeTool(
  'circle',
  ({ x, y }) => new Circle({ left: x, top: y, radius: 0 }),
  (shape, start, { x, y }) => shape.set({ radius: Math.hypot(x - start.x, y - start.y) }),
  ({ radius }) => radius > 5,
)

/**
 * Panning moves the scene under the pointer, so distances are taken on the screen instead. Of
 * several fingers, the first changed one counts.
 */
const pointerOnScreen = (event: TPointerEvent): Place => {
  const { clientX, clientY } = 'changedTouches' in event ? event.changedTouches[0]! : event
  return { x: clientX, y: clientY }
}

const panTool: ToolMaker = (engine, canvas) => {
  let last: Place | undefined

  function show(cursor: string): void {
    // Fabric goes back to `defaultCursor` over empty canvas, while `setCursor` shows the change at
    // once; both are needed.
    canvas.defaultCursor = cursor
    canvas.setCursor(cursor)
  }

  return {
    down({ e }) {
      last = pointerOnScreen(e)
      show('grabbing')
    },
    move({ e }) {
      if (!last) return
      const now = pointerOnScreen(e)
      // Only the step since the last event: a pointer going from 100 to 130 to 150 pans by 30,
      // then by 20.
      engine.panBy(now.x - last.x, now.y - last.y)
      last = now
    },
    up() {
      last = undefined
      show('grab')
    },
    cancel() {
      last = undefined
    },
  }
}

export const tools: Record<string, ToolMaker> = {
  draw: chainTool,
  rect: rectangleTool,
  circle: circleTool,
  pan: panTool,
}

/** The brush of the canvas has drawn a stroke and put it on top. */
export function keepStroke(engine: DrawingCanvasWrapper, canvas: Paper, stroke: FabricObject): void {
  stroke.objectId = engine.generateObjectId('path')
  // The brush has already added the stroke, so it is taken off before it is added again in its
  // layer.
  canvas.remove(stroke)
  engine.shapes.push(stroke)
  engine.addObjectWithLayering(stroke)
}
