/** A canvas object as the drawing library writes it. */
export interface StoredObject {
  type: string
  version?: string
  objects?: StoredObject[]
  [property: string]: unknown
}

export interface StoredPoint {
  objectId: string
  left: number
  top: number
  /** How near a click has to be to mean this point. */
  tolerance: number
  radius: number
  fill: string
  stroke: string
  strokeWidth: number
}

export interface StoredLine {
  objectId: string
  startPointId: string
  endPointId: string
  stroke: string
  strokeWidth: number
  strokeDashArray: number[] | null
}

export interface ConnectionSystem {
  connectionPoints: StoredPoint[]
  lines: StoredLine[]
}

/** What a blueprint keeps as text in its `json`. */
export interface BlueprintDrawing {
  /** Of the drawing library that wrote `objects`. */
  version: string
  /** From the bottom of the stack to its top, without points and lines. */
  objects: StoredObject[]
  connectionSystem: ConnectionSystem
  metadata: { exportDate: string; canvasSize: { width: number; height: number }; totalObjects: number }
}

export type DrawingContent = Pick<BlueprintDrawing, 'objects' | 'connectionSystem'>

export function writeDrawing(
  { version, objects, connectionSystem }: Omit<BlueprintDrawing, 'metadata'>,
  canvasSize: { width: number; height: number },
  now: number,
): string {
  const drawing: BlueprintDrawing = {
    version,
    objects,
    connectionSystem,
    metadata: { exportDate: new Date(now).toISOString(), canvasSize, totalObjects: objects.length },
  }
  return JSON.stringify(drawing, undefined, 2)
}

/**
 * What a stored text draws, in the form that the present library reads. Nothing when the text is no drawing, or
 * one of the first generation, which would be lost if it were opened as an empty sheet and saved.
 */
export function readDrawing(text: string): DrawingContent | undefined {
  let stored: unknown
  try {
    stored = JSON.parse(text)
  } catch {
    return undefined
  }
  if (stored === null || (Array.isArray(stored) && Object(stored[0]).canvasId)) return undefined
  const { version, objects, connectionSystem } = Object(stored) as Partial<BlueprintDrawing>
  return {
    objects: listOf<StoredObject>(objects).map((object) =>
      modernize(object, majorOf(version ?? object.version)),
    ),
    connectionSystem: completeConnections(connectionSystem),
  }
}

const listOf = <T extends object>(value: unknown): T[] =>
  Array.isArray(value) ? value.filter((item) => item && typeof item === 'object') : []

/** Points and lines with nothing missing; a line without both of its points is left out. */
function completeConnections(system?: Partial<ConnectionSystem>): ConnectionSystem {
  const connectionPoints = listOf<StoredPoint>(system?.connectionPoints)
    .filter(({ left, top }) => Number.isFinite(left) && Number.isFinite(top))
    .map(({ objectId, left, top, tolerance, radius, fill, stroke, strokeWidth }) => ({
      objectId,
      left,
      top,
      tolerance: tolerance || 10,
      radius: radius || 4,
      fill: fill || '#28a745',
      stroke: stroke || '#000000',
      strokeWidth: strokeWidth || 1,
    }))
  const known = new Set(connectionPoints.map(({ objectId }) => objectId))
  const lines = listOf<StoredLine>(system?.lines)
    .filter(({ startPointId, endPointId }) => known.has(startPointId) && known.has(endPointId))
    .map(({ objectId, startPointId, endPointId, stroke, strokeWidth, strokeDashArray }) => ({
      objectId,
      startPointId,
      endPointId,
      stroke: stroke || '#ff0000',
      strokeWidth: strokeWidth || 2,
      strokeDashArray: strokeDashArray ?? null,
    }))
  return { connectionPoints, lines }
}

/** The library wrote names such as `i-text` until its fifth version. */
const typeNames: Record<string, string> = {
  circle: 'Circle',
  ellipse: 'Ellipse',
  group: 'Group',
  'i-text': 'IText',
  image: 'Image',
  line: 'Line',
  path: 'Path',
  polygon: 'Polygon',
  polyline: 'Polyline',
  rect: 'Rect',
  text: 'Text',
  textbox: 'Textbox',
  triangle: 'Triangle',
}

const majorOf = (version: unknown): number => Number.parseInt(String(version), 10) || 6

const degrees = (radians: unknown) => (typeof radians === 'number' ? (radians * 180) / Math.PI : undefined)

/** Until the sixth version a gradient's colours had their opacity beside them. */
function modernizeFill(fill: unknown): unknown {
  const stops: { color: string; opacity?: number }[] | undefined = Object(fill).colorStops
  if (!Array.isArray(stops)) return fill
  const colorStops = stops.map(({ opacity = 1, ...stop }) =>
    opacity < 1 ? { ...stop, color: stop.color.replace(/^rgb\((.+)\)$/, `rgba($1,${opacity})`) } : stop,
  )
  return { ...Object(fill), colorStops }
}

/** An object of any version as the present one writes it, in the same place and size. */
function modernize(object: StoredObject, major: number): StoredObject {
  const modern: StoredObject = { ...object, type: typeNames[object.type] ?? object.type }
  // What an object left out had its default value, and these are other ones today.
  if (major < 7) {
    modern.originX ??= 'left'
    modern.originY ??= 'top'
    for (const key of ['fill', 'stroke']) if (modern[key]) modern[key] = modernizeFill(modern[key])
  }
  if (major < 5 && modern.type === 'Circle') {
    modern.startAngle = degrees(modern.startAngle) ?? 0
    modern.endAngle = degrees(modern.endAngle) ?? 360
  }
  if (object.objects)
    modern.objects = listOf<StoredObject>(object.objects).map((member) => modernize(member, major))
  if (object.clipPath) modern.clipPath = modernize(object.clipPath as StoredObject, major)
  return modern
}
