import { markRaw } from 'vue'
import { ActiveSelection, type FabricObject, PencilBrush, version } from 'fabric'
import { clock } from '@/ui/clock'
import { type ConnectedLine, type ConnectionPoint, type Place, placeOf } from './connections'
import { makeLine, makePoint } from './connectionShapes'
import { type ConnectionSystem, readDrawing, type StoredObject, writeDrawing } from './format'
import { GridSheet } from './GridSheet'
import { listenToKeys } from './keyboard'
import {
  deepMerge,
  defaultOptions,
  type DrawingCallbacks,
  type DrawingOptions,
  type DrawingStyle,
  type EngineOptions,
  type SelectionProperties,
  type Size,
} from './options'
import { Paper } from './Paper'
import { pictureAccess } from './pictureAccess'
import { reviveObjects } from './storedObjects'
import { keepStroke, type Tool, tools } from './tools'

const drawingModes = ['draw', 'rect', 'circle', 'freehand']
const editModes = ['edit', 'object']
const mouseEvents = ['mouse:down', 'mouse:move', 'mouse:up', 'path:created'] as const
const storedKeys = ['objectId', 'sourceId', 'sourceName', 'sourceCategory', 'sourceSrc']

const handleColor = '#0b5f73'

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))

/**
 * The engine under the floor-plan editor: a sheet of A4 paper before a grid, seen through zoom and pan.
 *
 * @example
 * const engine = new DrawingCanvasWrapper({ canvasContent, papper: { canvasElement }, initialDrawing: blueprint.json })
 * if (!(await engine.ready)) tellThatItCannotBeRead()
 */
export class DrawingCanvasWrapper {
  static deepMerge = deepMerge

  readonly options: EngineOptions
  readonly gridSheet?: GridSheet
  /** Absent without an element for it, and once the engine is disposed. */
  canvas?: Paper
  /** False when the drawing to begin with can't be read: then nothing may be saved over it. */
  readonly ready: Promise<boolean>
  isReady = false
  /** A host sets this while it hands back to the editor what it has just saved. */
  skipImport = false

  mode = 'edit'
  connectionPoints: ConnectionPoint[] = []
  lines: ConnectedLine[] = []
  /** Everything but points and lines. */
  shapes: FabricObject[] = []
  currentZoom = 1
  currentPanX = 0
  currentPanY = 0
  isSpacePanning = false

  private readonly callbacks: DrawingCallbacks
  private _isImporting = false
  private previousMode?: string
  private tool?: Tool
  private endKeys?: () => void
  private endSharpening?: () => void

  constructor({ initialDrawing, onZoomChange, onModeChange, onSelectionChange, ...options }: DrawingOptions) {
    markRaw(this)
    this.callbacks = { onZoomChange, onModeChange, onSelectionChange }
    this.options = deepMerge(defaultOptions(), options)
    const { canvasContent } = this.options
    // A layer of its own: otherwise the browser paints the page anew with every change on the paper.
    if (canvasContent) canvasContent.style.willChange = 'transform'
    const { canvasElement } = this.options.papper
    if (canvasElement) this.initializePapper(canvasElement)
    const grid = this.options.gridOptions.canvasElement
    if (grid) this.gridSheet = new GridSheet(this.options, grid)
    const stored = initialDrawing?.trim() ?? ''
    this.ready = (/^(\{\})?$/.test(stored) ? Promise.resolve(true) : this.importFromJSON(stored)).then(
      (isRead) => (this.isReady = isRead),
    )
  }

  private initializePapper(element: HTMLCanvasElement): void {
    const { papper, drawing } = this.options
    const canvas = new Paper(element, { backgroundColor: papper.backgroundColor, ...this.getPaperRect() })
    this.canvas = canvas
    canvas.wrapper = this
    const surface = canvas.upperCanvasEl
    surface.tabIndex = 0
    surface.addEventListener('mousedown', () => surface.focus({ preventScroll: true }))

    for (const change of ['moving', 'scaling', 'rotating', 'skewing'] as const)
      canvas.on(`object:${change}`, ({ target }) => this.handleObjectMoving(target))
    canvas.on('selection:created', ({ selected }) => this.showSelection(selected))
    canvas.on('selection:updated', ({ selected, deselected }) => {
      this.updateSelectedObjectsVisuals(deselected, false)
      this.showSelection(selected)
    })
    canvas.on('selection:cleared', ({ deselected = [] }) => {
      this.updateSelectedObjectsVisuals(deselected, false)
      this.callbacks.onSelectionChange?.()
    })
    canvas.on('object:modified', () => this.fitHandles())
    canvas.on('mouse:wheel', ({ e }) => {
      e.preventDefault()
      e.stopPropagation()
      const { left, top } = surface.getBoundingClientRect()
      const { wheelSensitivity } = this.options.zoom
      this.applyZoom(this.currentZoom * wheelSensitivity ** e.deltaY, {
        x: e.clientX - left,
        y: e.clientY - top,
      })
    })
    if (papper.keyboard) this.endKeys = listenToKeys(this)
    canvas.freeDrawingBrush = new PencilBrush(canvas)
    Object.assign(canvas.freeDrawingBrush, { width: drawing.strokeWidth, color: drawing.stroke })
    this.setMode('edit')
    this.sharpenSoon()
  }

  getPaperRect(): Size {
    const { sizes, orientation, dpi } = this.options.papper
    const { width, height } = sizes[orientation]!
    return { width: (width / 25.4) * dpi, height: (height / 25.4) * dpi }
  }

  // The view

  private applyTransform(): void {
    const { canvasContent } = this.options
    const { currentPanX, currentPanY, currentZoom } = this
    if (canvasContent)
      canvasContent.style.transform = `translate(${currentPanX}px, ${currentPanY}px) scale(${currentZoom})`
  }

  /** The paper under the focus, a place on the shown paper, stays where it is. */
  private applyZoom(wanted: number, focus?: Place): void {
    const { canvasContent, zoom } = this.options
    const factor = clamp(wanted, zoom.min, zoom.max)
    if (focus && canvasContent) {
      const { width, height } = canvasContent.getBoundingClientRect()
      const growth = factor / this.currentZoom - 1
      this.currentPanX -= (focus.x - width / 2) * growth
      this.currentPanY -= (focus.y - height / 2) * growth
    }
    this.currentZoom = factor
    zoom.initial = factor
    this.applyTransform()
    this.sharpenSoon()
    this.callbacks.onZoomChange?.(Math.round(100 * factor))
  }

  /** Once the view has come to rest. */
  private sharpenSoon(): void {
    this.endSharpening?.()
    this.endSharpening = clock.after(200, () => {
      this.fitHandles()
      this.canvas?.sharpenFor(this.currentZoom)
    })
  }

  panBy(x: number, y: number): void {
    this.currentPanX += x
    this.currentPanY += y
    this.applyTransform()
  }

  zoomIn(): void {
    if (this.canvas) this.applyZoom(this.currentZoom * this.options.zoom.step)
  }

  zoomOut(): void {
    if (this.canvas) this.applyZoom(this.currentZoom / this.options.zoom.step)
  }

  /** At this factor the whole paper is seen, with some room around it. */
  get fittingZoom(): number {
    const frame = this.options.canvasContent?.parentElement?.getBoundingClientRect()
    const paper = this.getPaperRect()
    return frame ? 0.9 * Math.min(frame.width / paper.width, frame.height / paper.height) : this.currentZoom
  }

  /** Shows the whole paper, in the middle. */
  zoomToFit(): void {
    if (!this.canvas || !this.options.canvasContent) return
    this.currentPanX = 0
    this.currentPanY = 0
    this.applyZoom(this.fittingZoom)
  }

  /** The place on the paper that is in the middle of the view. */
  getVisibleCenter(): Place {
    const { canvas, currentPanX, currentPanY, currentZoom } = this
    if (!canvas || !this.options.canvasContent) return { x: 200, y: 200 }
    return {
      x: clamp(canvas.width / 2 - currentPanX / currentZoom, 100, canvas.width - 100),
      y: clamp(canvas.height / 2 - currentPanY / currentZoom, 100, canvas.height - 100),
    }
  }

  setBounds(rect?: Size, orientation?: string): void {
    const { papper } = this.options
    if (this.canvas && orientation && orientation in papper.sizes) papper.orientation = orientation
    if (!rect || !this.gridSheet) return
    this.options.boundrect = rect
    this.gridSheet.draw()
  }

  toggleGrid(): boolean {
    return this.gridSheet?.toggle() ?? false
  }

  // Modes

  /** Answers false for a mode that it doesn't know. */
  setMode(mode: string): boolean {
    this.mode = mode
    const { canvas } = this
    if (!canvas) return false
    this.clearPendingOperations()
    // Those of a placement that waits for a click too.
    for (const event of mouseEvents) canvas.off(event)
    this.tool = tools[mode]?.(this, canvas)
    const isEditing = editModes.includes(mode)
    const isDrawing = drawingModes.includes(mode)
    const cursor = isDrawing ? 'crosshair' : mode === 'pan' ? 'grab' : 'default'
    canvas.isDrawingMode = mode === 'freehand'
    canvas.selection = isEditing
    canvas.defaultCursor = cursor
    canvas.hoverCursor = isEditing ? 'move' : cursor
    canvas.moveCursor = 'move'
    // A press draws or pans, whatever lies there: also on the shape that was drawn last, which is selected.
    canvas.skipTargetFind = isDrawing || mode === 'pan'

    if (isDrawing)
      canvas.on('mouse:down', ({ e }) => {
        if (!('button' in e) || e.button !== 2) return
        e.preventDefault()
        e.stopPropagation()
        this.setMode('edit')
      })
    const { tool } = this
    if (tool) {
      canvas.on('mouse:down', (event) => tool.down(event))
      canvas.on('mouse:move', (event) => tool.move(event))
      canvas.on('mouse:up', (event) => tool.up(event))
    }
    if (canvas.isDrawingMode) {
      const { strokeWidth, stroke } = this.options.drawing
      Object.assign(canvas.freeDrawingBrush!, { width: strokeWidth, color: stroke })
      canvas.on('path:created', ({ path }) => keepStroke(this, canvas, path))
    }
    if (!isDrawing && !isEditing && mode !== 'pan') return false
    canvas.requestRenderAll()
    this.callbacks.onModeChange?.(mode)
    return true
  }

  /** Drops the selection, and what was begun and not finished. */
  clearPendingOperations(): void {
    this.canvas?.discardActiveObject()
    this.tool?.cancel()
    this.isSpacePanning = false
    this.previousMode = undefined
  }

  /** Escape leaves a drawing mode, or drops the selection. */
  escape(): void {
    if (drawingModes.includes(this.mode)) this.setMode('edit')
    else {
      this.canvas?.discardActiveObject()
      this.canvas?.requestRenderAll()
    }
  }

  /** The space key pans as long as it is held. */
  startSpacePanning(): void {
    if (this.isSpacePanning) return
    const { mode } = this
    this.setMode('pan')
    this.previousMode = mode
    this.isSpacePanning = true
  }

  endSpacePanning(): void {
    this.setMode(this.previousMode ?? 'edit')
  }

  // The stack

  getObjectPriority(object: FabricObject): number {
    const { layerPriorities } = this.options.papper
    return layerPriorities[object.customType ?? ''] ?? layerPriorities[object.type] ?? 20
  }

  /** Adds an object above those of its level and below the higher ones. */
  addObjectWithLayering(object: FabricObject): void {
    const { canvas } = this
    if (!canvas) return
    const level = this.getObjectPriority(object)
    const above = canvas.getObjects().findIndex((other) => this.getObjectPriority(other) > level)
    canvas.insertAt(above < 0 ? canvas.size() : above, object)
  }

  generateObjectId(kind: string): string {
    return `${kind}_${clock.now()}_${Math.random().toString(36).slice(2, 11)}`
  }

  // The selection

  private showSelection(selected: FabricObject[]): void {
    this.updateSelectedObjectsVisuals(selected, true)
    // Several objects together have a plane of their own, which moves with every one that comes or goes.
    for (const { connectedLineRef } of this.canvas?.getActiveObjects() ?? [])
      connectedLineRef?.updatePosition()
    this.fitHandles()
    this.callbacks.onSelectionChange?.(this.getSelectedProperties())
  }

  /** Points and lines glow instead of having a frame. */
  private updateSelectedObjectsVisuals(objects: FabricObject[], isSelected: boolean): void {
    for (const { connectionPointRef, connectedLineRef } of objects) {
      const connection = connectionPointRef ?? connectedLineRef
      if (isSelected) connection?.select()
      else connection?.deselect()
      if (isSelected || !connection) continue
      // A selection that was turned or stretched has done the same to its members.
      connection.set({ scaleX: 1, scaleY: 1, angle: 0, skewX: 0, skewY: 0, flipX: false, flipY: false })
      connectionPointRef?.updatePosition(connectionPointRef.left, connectionPointRef.top)
      connectedLineRef?.updatePosition()
    }
  }

  /** Frame and handles of the selection keep their size on the screen. */
  private fitHandles(): void {
    const selected = this.canvas?.getActiveObject()
    if (!selected) return
    const pixel = 1 / this.currentZoom
    selected.set({
      ...{ cornerSize: 10 * pixel, touchCornerSize: 24 * pixel, borderScaleFactor: 1.5 * pixel },
      ...{ cornerColor: handleColor, borderColor: handleColor, transparentCorners: false },
    })
    // Around a symbol that is shown small: they would cover it, and whoever drags it would change its size.
    const side = Math.min(selected.getScaledWidth(), selected.getScaledHeight())
    if (selected.customType !== 'postit') selected.set({ padding: Math.max(0, 22 * pixel - side / 2) })
    // The caret would have the colour of the letters, which are white with an outline at first.
    if ('cursorWidth' in selected) selected.set({ cursorWidth: 2 * pixel, cursorColor: handleColor })
    if (selected.controls.mtr) selected.controls.mtr.offsetY = -28 * pixel
    selected.setCoords()
    this.canvas?.requestRenderAll()
  }

  selectAll(): void {
    const { canvas } = this
    const objects = canvas?.getObjects()
    if (!canvas || !objects?.length || !editModes.includes(this.mode)) return
    canvas.discardActiveObject()
    canvas.setActiveObject(objects.length > 1 ? new ActiveSelection(objects, { canvas }) : objects[0]!)
    canvas.requestRenderAll()
  }

  getSelectedProperties(): SelectionProperties | undefined {
    const objects = this.canvas?.getActiveObjects() ?? []
    const [first] = objects
    if (!first) return undefined
    const isDrawable = !['image', 'svg', 'group'].includes(first.type)
    const common = { type: first.type || String(first.customType), count: objects.length, isDrawable }
    if (!isDrawable) return common
    const { stroke, strokeWidth, strokeDashArray, fill } = first
    const differs = (key: 'fill' | 'stroke' | 'strokeWidth') =>
      objects.some((object) => object[key] !== first[key])
    const mixed = (['fill', 'stroke', 'strokeWidth'] as const).filter(differs).map((key) => [key, true])
    return {
      ...common,
      fill: typeof fill === 'string' ? fill : undefined,
      stroke: typeof stroke === 'string' ? stroke : undefined,
      strokeWidth,
      strokeDashArray,
      ...(objects.length > 1 && { mixed: Object.fromEntries(mixed) }),
    }
  }

  /** The style of what is drawn from now on, and of what is selected. */
  setPropertiesToSelected({ radius, ...style }: DrawingStyle & { radius?: number }): void {
    const { stroke, strokeWidth, fill, strokeDashArray } = style
    this.options.drawing = { stroke, strokeWidth, fill, strokeDashArray }
    const given = Object.fromEntries(
      Object.entries(this.options.drawing).filter(([, value]) => value !== undefined),
    )
    for (const object of this.canvas?.getActiveObjects() ?? []) {
      object.set(radius && object.connectionPointRef ? { ...given, radius } : given)
      object.setCoords()
    }
    this.canvas?.requestRenderAll()
  }

  /** Lines follow what is dragged, one object or many, and a line takes its points along. */
  private handleObjectMoving(target: FabricObject): void {
    if (target.connectedLineRef) return target.connectedLineRef.handleMoving()
    const members = target instanceof ActiveSelection ? target.getObjects() : [target]
    const lines = members.flatMap(
      ({ connectionPointRef, connectedLineRef }) =>
        connectionPointRef?.connectedLines ?? connectedLineRef ?? [],
    )
    for (const line of new Set(lines)) line.updatePosition()
  }

  // Deleting

  deleteSelected(): void {
    const { canvas } = this
    const objects = canvas?.getActiveObjects() ?? []
    if (!canvas || !objects.length) return
    canvas.discardActiveObject()
    for (const object of objects) this.deleteObject(object)
    canvas.requestRenderAll()
  }

  deleteObject(object: FabricObject): void {
    const { connectionPointRef: point, connectedLineRef: line } = object
    if (line) this.deleteLine(line)
    else if (!point) {
      this.shapes = this.shapes.filter((shape) => shape !== object)
      this.canvas?.remove(object)
    } else if (this.connectionPoints.includes(point)) {
      for (const attached of point.connectedLines) this.deleteLine(attached)
      this.connectionPoints = this.connectionPoints.filter((other) => other !== point)
      point.remove()
    }
  }

  /** Its points stay. */
  deleteLine(line: ConnectedLine): void {
    if (!this.lines.includes(line)) return
    this.lines = this.lines.filter((other) => other !== line)
    line.remove()
  }

  clearCanvas(): void {
    if (!this._isImporting) this.empty()
  }

  private empty(): void {
    this.clearPendingOperations()
    this.connectionPoints = []
    this.lines = []
    this.shapes = []
    const { canvas } = this
    canvas?.remove(...canvas.getObjects())
  }

  // The stored form

  /** The text that a blueprint keeps; nothing when it can't be written. */
  exportToJSON(): string | undefined {
    const { canvas } = this
    if (!canvas) return undefined
    this.clearPendingOperations()
    canvas.requestRenderAll()
    try {
      const objects = canvas
        .getObjects()
        .filter(({ connectionPointRef, connectedLineRef }) => !connectionPointRef && !connectedLineRef)
        .map((object) => object.toObject(storedKeys as never[]) as unknown as StoredObject)
      const connectionSystem = {
        connectionPoints: this.connectionPoints.map((point) => point.toStored()),
        lines: this.lines.map((line) => line.toStored()),
      }
      const { width, height } = canvas
      return writeDrawing({ version, objects, connectionSystem }, { width, height }, clock.now())
    } catch (error) {
      console.error(error)
      return undefined
    }
  }

  /** Replaces the drawing. Answers false, and leaves the paper as it is, when the text can't be read. */
  async importFromJSON(text: string): Promise<boolean> {
    const { canvas } = this
    const drawing = canvas && !this._isImporting && readDrawing(text)
    if (!canvas || !drawing) return false
    this._isImporting = true
    try {
      const shapes = await reviveObjects(drawing.objects, pictureAccess)
      if (this.canvas !== canvas) return false
      this.empty()
      this.shapes = shapes
      this.buildConnectionSystem(drawing.connectionSystem)
      const connections = [...this.connectionPoints, ...this.lines].map(({ canvasObject }) => canvasObject)
      const stack = [...shapes, ...connections].map((object) => ({
        object,
        level: this.getObjectPriority(object),
      }))
      canvas.add(...stack.toSorted((a, b) => a.level - b.level).map(({ object }) => object))
      return true
    } catch (error) {
      console.error(error)
      return false
    } finally {
      this._isImporting = false
    }
  }

  private buildConnectionSystem({ connectionPoints, lines }: ConnectionSystem) {
    this.connectionPoints = connectionPoints.map((stored) => makePoint(placeOf(stored), stored))
    // Of two points with the same id the first counts.
    const byId = new Map(this.connectionPoints.toReversed().map((point) => [point.objectId, point]))
    this.lines = lines.map((stored) =>
      makeLine(byId.get(stored.startPointId)!, byId.get(stored.endPointId)!, stored),
    )
  }

  dispose(): void {
    const { canvas } = this
    this.endKeys?.()
    this.endSharpening?.()
    canvas?.off()
    this.canvas = undefined
    void canvas?.dispose()
    this.gridSheet?.clear()
    this.connectionPoints = []
    this.lines = []
    this.shapes = []
  }
}
