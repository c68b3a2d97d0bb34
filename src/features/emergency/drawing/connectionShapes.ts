import { Circle, Line, Point, util } from 'fabric'
import { ConnectedLine, ConnectionPoint, type Place } from './connections'
import type { StoredLine, StoredPoint } from './format'

const halo = 'rgba(0, 102, 204, 0.35)'

/** The least radius of a point's dot on the screen. */
export const leastDot = 3

/** How many units of the paper a pixel of the screen covers. */
const perScreenPixel = (shape: Circle | Line): number => 1 / (shape.canvas?.wrapper?.currentZoom ?? 1)

/** Pictures of the drawing show no selection. */
const glows = (shape: Circle | Line, context: CanvasRenderingContext2D): boolean =>
  !!shape.shadow && context === shape.canvas?.getContext()

/** The library's own way takes several times as long, and a plan has hundreds of points and lines. */
function drawPlainly(shape: Circle | Line, context: CanvasRenderingContext2D, outline: () => void): void {
  if (!shape.visible || !shape.opacity) return
  context.save()
  context.globalAlpha *= shape.opacity
  if (shape.group) context.transform(...shape.group.calcTransformMatrix())
  context.beginPath()
  outline()
  context.strokeStyle = String(shape.stroke)
  context.lineWidth = shape.strokeWidth
  if (shape.strokeWidth) context.stroke()
  context.restore()
}

const handle = {
  originX: 'center',
  originY: 'center',
  hasControls: false,
  hasBorders: false,
} as const

/** The dot of a connection point. It stays big enough to be seen and grasped, however small the paper is shown. */
export class PointShape extends Circle {
  get place(): Place {
    return this.getCenterPoint()
  }
  set place({ x, y }: Place) {
    this.setXY(new Point(x, y), 'center', 'center')
    this.setCoords()
  }

  covers({ x, y }: Place): boolean {
    const { place } = this
    return Math.hypot(place.x - x, place.y - y) <= Math.max(this.radius, 8 * perScreenPixel(this))
  }

  override render(context: CanvasRenderingContext2D): void {
    const pixel = perScreenPixel(this)
    const radius = Math.max(this.radius, leastDot * pixel)
    drawPlainly(this, context, () => {
      if (glows(this, context)) {
        context.arc(this.left, this.top, radius + 4 * pixel, 0, 2 * Math.PI)
        context.fillStyle = halo
        context.fill()
        context.beginPath()
      }
      context.arc(this.left, this.top, radius, 0, 2 * Math.PI)
      context.fillStyle = String(this.fill)
      context.fill()
    })
  }
}

export class LineShape extends Line {
  get place(): Place {
    return this.getCenterPoint()
  }

  /** Draws it between two places of the paper, also while it belongs to a selection, which has a plane of its own. */
  stretch(start: Place, end: Place): void {
    const plane = this.group && util.invertTransform(this.group.calcTransformMatrix())
    const [from, to] = plane ? [start, end].map((place) => util.transformPoint(place, plane)) : [start, end]
    // Only the last step places the line, from all four.
    Object.assign(this, { x1: from!.x, y1: from!.y, x2: to!.x })
    this.set({ y2: to!.y })
    this.setCoords()
  }

  covers({ x, y }: Place): boolean {
    const across = { x: this.x2 - this.x1, y: this.y2 - this.y1 }
    const length = across.x ** 2 + across.y ** 2
    const along = length ? ((x - this.x1) * across.x + (y - this.y1) * across.y) / length : 0
    const part = Math.min(1, Math.max(0, along))
    const distance = Math.hypot(this.x1 + part * across.x - x, this.y1 + part * across.y - y)
    return distance <= this.strokeWidth / 2 + 4 * perScreenPixel(this)
  }

  override render(context: CanvasRenderingContext2D): void {
    drawPlainly(this, context, () => {
      context.moveTo(this.x1, this.y1)
      context.lineTo(this.x2, this.y2)
      if (glows(this, context)) {
        context.strokeStyle = halo
        context.lineWidth = this.strokeWidth + 8 * perScreenPixel(this)
        context.stroke()
      }
      context.setLineDash(this.strokeDashArray ?? [])
    })
  }
}

export function makePoint({ x, y }: Place, { objectId, tolerance, ...style }: Partial<StoredPoint> = {}) {
  const look = { radius: 4, fill: '#28a745', stroke: '#000000', strokeWidth: 1 }
  const circle = new PointShape({ ...handle, ...look, ...style, left: x, top: y })
  return new ConnectionPoint(circle, { objectId, tolerance })
}

export function makeLine(
  start: ConnectionPoint,
  end: ConnectionPoint,
  { objectId, stroke = '#ff0000', strokeWidth = 2, strokeDashArray = null }: Partial<StoredLine> = {},
) {
  const shape = new LineShape([0, 0, 0, 0], { ...handle, stroke, strokeWidth, strokeDashArray })
  return new ConnectedLine(shape, start, end, objectId)
}
