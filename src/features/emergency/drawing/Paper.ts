import { Canvas, type CanvasOptions, config, type FabricObject, type Point, type TSize } from 'fabric'
import type { ConnectedLine, ConnectionPoint } from './connections'
import { LineShape, PointShape } from './connectionShapes'
import type { DrawingCanvasWrapper } from './DrawingCanvasWrapper'

declare module 'fabric' {
  interface FabricObject {
    objectId?: string
    customType?: 'connectionPoint' | 'connectedLine' | 'postit' | 'legend'
    connectionPointRef?: ConnectionPoint
    connectedLineRef?: ConnectedLine
    /** Where a symbol or a picture comes from: the palette's entry. */
    sourceId?: string
    sourceName?: string
    sourceCategory?: string
    sourceSrc?: string
  }
  interface StaticCanvas {
    wrapper?: DrawingCanvasWrapper
  }
}

interface Area {
  left: number
  top: number
  right: number
  bottom: number
}

const areaOf = (objects: FabricObject[], margin: number): Area => {
  const boxes = objects.map((object) => object.getBoundingRect())
  return {
    left: Math.min(...boxes.map(({ left }) => left)) - margin,
    top: Math.min(...boxes.map(({ top }) => top)) - margin,
    right: Math.max(...boxes.map(({ left, width }) => left + width)) + margin,
    bottom: Math.max(...boxes.map(({ top, height }) => top + height)) + margin,
  }
}

/** Without one for a small sheet, thin lines would get lost between the pixels of the screen. */
const resolutions = [0.12, 0.25, 0.35, 0.5, 0.7, 1]

/** The canvas of an A4 sheet at 300 dpi. It holds only as many pixels as the screen can show of it. */
export class Paper extends Canvas {
  declare private resolution?: number
  /** Where the dragged objects were drawn last. */
  declare private drawnArea?: Area

  constructor(element: HTMLCanvasElement, options: Partial<CanvasOptions>) {
    // Hundreds of short lines and small symbols are drawn faster without the graphics card, real or emulated.
    element.getContext('2d', { willReadFrequently: true })
    // Symbols are small here, and each is copied with all of its margin.
    config.configure({ minCacheSideLimit: 16 })
    super(element, { ...options, selection: true, preserveObjectStacking: true, stopContextMenu: true })
    // Only texts would be dragged out of it, and the browser paints the whole sheet before it asks which.
    this.upperCanvasEl.draggable = false
  }

  /** The library scales its pixels by this, and the pointer's place with them. */
  override getRetinaScaling(): number {
    return this.enableRetinaScaling ? (this.resolution ?? 0.25) : 1
  }

  /** The library itself only knows screens with more pixels, not with fewer. */
  protected override _setDimensionsImpl(size: TSize, options?: object): void {
    super._setDimensionsImpl(size, options)
    const scale = this.getRetinaScaling()
    for (const { el, ctx } of [this.elements.lower, this.elements.upper]) {
      el.width = Math.round(this.width * scale)
      el.height = Math.round(this.height * scale)
      ctx.scale(scale, scale)
    }
  }

  /** Makes the paper sharp for a size at which it is shown. */
  sharpenFor(zoom: number): void {
    const wanted = resolutions.find((one) => one >= zoom * devicePixelRatio) ?? 1
    if (wanted === this.getRetinaScaling() || this._currentTransform) return
    this.resolution = wanted
    this.setDimensions({ width: this.width, height: this.height })
    this.renderAll()
  }

  /** Points and lines are thin, and the box around a slanting line covers half a room. */
  override _checkTarget(object: FabricObject, place: Point): boolean {
    if ((object instanceof PointShape || object instanceof LineShape) && !object.group)
      return object.visible && object.covers(place)
    return super._checkTarget(object, place)
  }

  /** Handles are shown only where they can be dragged. */
  override drawControls(context: CanvasRenderingContext2D): void {
    this.getActiveObject()?._renderControls(context, this.skipTargetFind ? { hasControls: false } : {})
  }

  /** While something is dragged, only the part of the paper is drawn that this changes. */
  override renderCanvas(context: CanvasRenderingContext2D, objects: FabricObject[]): void {
    if (context !== this.getContext()) return super.renderCanvas(context, objects)
    const before = this.drawnArea
    const pixel = 1 / (this.wrapper?.currentZoom ?? 1)
    // There is room for the handles.
    this.drawnArea = this._currentTransform ? areaOf(this.draggedObjects(), 60 * pixel) : undefined
    if (!before || !this.drawnArea) return super.renderCanvas(context, objects)

    // Up to whole pixels, or its edges would be seen.
    const scale = this.getRetinaScaling()
    const left = Math.floor(Math.min(before.left, this.drawnArea.left) * scale) / scale
    const top = Math.floor(Math.min(before.top, this.drawnArea.top) * scale) / scale
    const right = Math.ceil(Math.max(before.right, this.drawnArea.right) * scale) / scale
    const bottom = Math.ceil(Math.max(before.bottom, this.drawnArea.bottom) * scale) / scale
    const touched = objects.filter((object) => {
      // Dots are drawn bigger than they are.
      const area = areaOf([object], 10 * pixel)
      return area.left < right && area.right > left && area.top < bottom && area.bottom > top
    })
    context.save()
    context.beginPath()
    context.rect(left, top, right - left, bottom - top)
    context.clip()
    super.renderCanvas(context, touched)
    context.restore()
  }

  /** With the lines and points that follow. */
  private draggedObjects(): FabricObject[] {
    const active = this.getActiveObject()
    active?.setCoords()
    const points = this.getActiveObjects().flatMap(({ connectionPointRef: point, connectedLineRef: line }) =>
      line ? [line.startPoint, line.endPoint] : (point ?? []),
    )
    const lines = points.flatMap(({ connectedLines }) => connectedLines)
    return [...(active ? [active] : []), ...[...points, ...lines].map(({ canvasObject }) => canvasObject)]
  }
}
