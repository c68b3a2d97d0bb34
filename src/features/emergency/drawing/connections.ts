/*
 * Ties the dots and lines on the paper into a network in which lines follow their points. A
 * point's place is read from its shape and not stored a second time, and a line's ends are derived
 * from its two points. Moving a point therefore stretches its lines, while a dragged line first
 * moves its points and is then stretched between them. The shapes are imported as types only,
 * because their file needs these classes when it runs.
 */
import type { LineShape, PointShape } from './connectionShapes'
import type { StoredLine, StoredPoint } from './format'

/** A place on the paper. */
export interface Place {
  x: number
  y: number
}

const glow = { color: 'rgba(0, 102, 204, 0.8)', blur: 8, offsetX: 2, offsetY: 2 }

/**
 * The random part keeps ids apart that are made within the same millisecond.
 */
const newId = (kind: string) => `${kind}_${Date.now()}_${Math.random()}`

/**
 * Pairs a shape with its role in the network. Both carry the same `objectId`, and the subclasses
 * add a reference from the shape back to themselves, by which the paper finds the lines and points
 * that follow a drag.
 */
abstract class Connection<Shape extends PointShape | LineShape> {
  readonly objectId: string

  constructor(
    /** What shows it on the paper. */
    readonly canvasObject: Shape,
    objectId: string,
  ) {
    this.objectId = objectId
    canvasObject.objectId = objectId
  }

  get canvas() {
    return this.canvasObject.canvas
  }
  get stroke() {
    return this.canvasObject.stroke
  }
  get strokeWidth() {
    return this.canvasObject.strokeWidth
  }
  get fill() {
    return this.canvasObject.fill
  }

  set(properties: Parameters<Shape['set']>[0]): void {
    this.canvasObject.set(properties as object)
  }

  setCoords(): void {
    this.canvasObject.setCoords()
  }

  /**
   * The shapes draw themselves and take the shadow only as a sign to paint their halo, so `glow`'s
   * own colour and blur do not show there.
   */
  select(): void {
    this.canvasObject.set({ shadow: glow })
  }

  deselect(): void {
    this.canvasObject.set({ shadow: null })
  }
}

/** Where lines meet. Its place is the centre of its circle. */
export class ConnectionPoint extends Connection<PointShape> {
  readonly type = 'connectionPoint'
  readonly tolerance: number
  connectedLines: ConnectedLine[] = []

  constructor(circle: PointShape, { objectId = newId('point'), tolerance = 10 }: Partial<StoredPoint> = {}) {
    super(circle, objectId)
    this.tolerance = tolerance
    circle.customType = this.type
    circle.connectionPointRef = this
  }

  get left(): number {
    return this.canvasObject.place.x
  }
  /**
   * Moves the dot alone; its lines follow only through `updatePosition`.
   */
  set left(x: number) {
    this.canvasObject.place = { x, y: this.top }
  }
  get top(): number {
    return this.canvasObject.place.y
  }
  set top(y: number) {
    this.canvasObject.place = { x: this.left, y }
  }

  /** Moves the point, and with it the ends of its lines. */
  updatePosition(x: number, y: number, except?: ConnectedLine): void {
    this.canvasObject.place = { x, y }
    // `except` is the line that is moving this point and will stretch itself once both of its ends
    // are in place.
    for (const line of this.connectedLines) if (line !== except) line.updatePosition()
  }

  addConnectedLine(line: ConnectedLine): void {
    // A line that starts and ends at the same point registers twice but is kept once.
    if (!this.connectedLines.includes(line)) this.connectedLines.push(line)
  }

  removeConnectedLine(line: ConnectedLine): void {
    // Makes a new array, so a loop still running over the old one skips nothing.
    this.connectedLines = this.connectedLines.filter((other) => other !== line)
  }

  /** Its lines stay. */
  remove(): void {
    this.canvas?.remove(this.canvasObject)
    this.connectedLines = []
  }

  toStored(): StoredPoint {
    const { objectId, left, top, tolerance, strokeWidth } = this
    const { radius } = this.canvasObject
    return {
      objectId,
      left,
      top,
      tolerance,
      radius,
      fill: String(this.fill),
      stroke: String(this.stroke),
      strokeWidth,
    }
  }
}

/** A straight line that is always drawn between its two points. */
export class ConnectedLine extends Connection<LineShape> {
  readonly type = 'connectedLine'

  constructor(
    shape: LineShape,
    readonly startPoint: ConnectionPoint,
    readonly endPoint: ConnectionPoint,
    objectId = newId('line'),
  ) {
    super(shape, objectId)
    shape.customType = this.type
    shape.connectedLineRef = this
    startPoint.addConnectedLine(this)
    endPoint.addConnectedLine(this)
    // The shape is created with all of its ends at zero and gets its real place here.
    this.updatePosition()
  }

  get x1() {
    return this.canvasObject.x1
  }
  get y1() {
    return this.canvasObject.y1
  }
  get x2() {
    return this.canvasObject.x2
  }
  get y2() {
    return this.canvasObject.y2
  }

  updatePosition(): void {
    this.canvasObject.stretch(placeOf(this.startPoint), placeOf(this.endPoint))
  }

  /** The line was dragged and takes its points along. */
  handleMoving(): void {
    // Both places are read before either point moves, so the second is not affected by the first.
    const [start, end] = [placeOf(this.startPoint), placeOf(this.endPoint)]
    const { x, y } = this.canvasObject.place
    // The drag is the distance between the shape's centre and the middle of its points. With
    // points at (0, 0) and (100, 0) and the centre dragged to (55, 5), that is (5, 5). Once the
    // points have followed it is zero again, so no start of the drag has to be remembered.
    const moved = { x: x - (start.x + end.x) / 2, y: y - (start.y + end.y) / 2 }
    this.startPoint.updatePosition(start.x + moved.x, start.y + moved.y, this)
    this.endPoint.updatePosition(end.x + moved.x, end.y + moved.y, this)
    // Dragging changed only where the shape lies, not its ends, so they are set anew from the
    // points.
    this.updatePosition()
  }

  remove(): void {
    this.startPoint.removeConnectedLine(this)
    this.endPoint.removeConnectedLine(this)
    this.canvas?.remove(this.canvasObject)
  }

  /**
   * The ends are stored as ids, so the points must be stored too: `readDrawing` drops a line whose
   * points it does not find.
   */
  toStored(): StoredLine {
    const { objectId, startPoint, endPoint, stroke, strokeWidth } = this
    return {
      objectId,
      startPointId: startPoint.objectId,
      endPointId: endPoint.objectId,
      stroke: String(stroke),
      strokeWidth,
      strokeDashArray: this.canvasObject.strokeDashArray ?? null,
    }
  }
}

export const placeOf = ({ left, top }: { left: number; top: number }): Place => ({ x: left, y: top })

/** The first of the points that is meant by this place. `reach` is how far the dots are drawn, where that is more. */
export const findNearby = (
  points: readonly ConnectionPoint[],
  { x, y }: Place,
  reach = 0,
): ConnectionPoint | undefined =>
  points.find(({ left, top, tolerance }) => Math.hypot(left - x, top - y) <= Math.max(tolerance, reach))
