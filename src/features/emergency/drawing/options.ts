export interface DrawingStyle {
  stroke?: string
  fill?: string
  strokeWidth?: number
  strokeDashArray?: number[] | null
}

export interface Size {
  width: number
  height: number
}

/** What is selected, as a toolbar shows it. */
export interface SelectionProperties extends DrawingStyle {
  /** The kind of the first object. */
  type: string
  count: number
  /** False for pictures and symbols, which have no style of their own. */
  isDrawable: boolean
  /** What the selected objects don't have in common. */
  mixed?: { fill?: true; stroke?: true; strokeWidth?: true }
}

export interface DrawingCallbacks {
  onZoomChange?(percent: number): void
  onModeChange?(mode: string): void
  onSelectionChange?(properties?: SelectionProperties): void
}

/** The level of each kind in the stack, lowest drawn first. */
const layerPriorities: Record<string, number> = {
  background: 0,
  image: 10,
  svg: 12,
  path: 15,
  rect: 15,
  circle: 15,
  polygon: 15,
  line: 15,
  group: 25,
  connectionPoint: 45,
  text: 50,
  textbox: 50,
  postit: 50,
}

/** Made anew for every drawing, which changes them. */
export const defaultOptions = () => ({
  /** Carries zoom and pan. */
  canvasContent: undefined as HTMLElement | undefined,
  boundrect: { width: 800, height: 500 } as Size,
  papper: {
    canvasElement: undefined as HTMLCanvasElement | undefined,
    backgroundColor: 'transparent',
    dpi: 300,
    orientation: 'a4portrait',
    keyboard: true,
    /** In millimetres. */
    sizes: { a4portrait: { width: 210, height: 297 }, a4landscape: { width: 297, height: 210 } } as Record<
      string,
      Size
    >,
    layerPriorities: { ...layerPriorities },
    export: { includeBackground: true },
  },
  gridOptions: {
    canvasElement: undefined as HTMLCanvasElement | undefined,
    visible: true,
    size: 5,
    pixelsPerMM: 3,
    mainGridMultiplier: 10,
    colors: { background: '#ffffff', smallGrid: '#e0e0e0', mainGrid: '#c0c0c0', border: '#333333' },
    lineWidths: { small: 0.5, main: 1, border: 2 },
  },
  fonts: {
    fontFamily: 'Arial, sans-serif',
    fontSize: 20,
    fontWeight: 'normal',
    fontStyle: 'normal',
    lineHeight: 1.2,
  },
  /** `initial` follows the present factor. */
  zoom: { initial: 1, min: 0.1, max: 5, step: 1.2, wheelSensitivity: 0.999 },
  drawing: { stroke: '#000000', fill: '#ffffff', strokeWidth: 2 } as DrawingStyle,
  connectionPoint: { radius: { normal: 4 }, colors: { normal: '#28a745' } },
})

export type EngineOptions = ReturnType<typeof defaultOptions>

type Partially<T> = T extends HTMLElement | unknown[]
  ? T
  : T extends object
    ? { [K in keyof T]?: Partially<T[K]> }
    : T

export interface DrawingOptions extends Partially<EngineOptions>, DrawingCallbacks {
  /** The stored text of the drawing to begin with. */
  initialDrawing?: string
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  Object.prototype.toString.call(value) === '[object Object]' && typeof value !== 'function'

/** Merges records key by key; everything else replaces what was there. */
export function deepMerge<T extends object>(target: T, source: object, merged = new Set<object>()): T {
  merged.add(source)
  const into = target as Record<string, unknown>
  for (const [key, value] of Object.entries(source)) {
    if (!isRecord(value)) into[key] = value
    else if (!merged.has(value)) into[key] = deepMerge(isRecord(into[key]) ? into[key] : {}, value, merged)
  }
  return target
}
