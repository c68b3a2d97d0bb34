/*
 * Makes fabric objects from requests and puts them on the drawing. `addObject` settles the place,
 * `make` picks the builder by the request's type, and the finished object gets its id, joins the
 * engine's shapes and becomes the selection. Builders report trouble by throwing, which
 * `addObject` alone turns into a warning and an undefined answer. `loadPicture` uses the same
 * loaders but places nothing and lets the error through to its caller.
 */
import { FabricImage, type FabricObject, IText, loadSVGFromString, Textbox, util } from 'fabric'
import type { PlacementSource } from '../blueprint/blueprint'
import type { DrawingCanvasWrapper } from './DrawingCanvasWrapper'
import { pictureAccess } from './pictureAccess'

/**
 * What text and notes share. Font values that are missing come from the engine's `fonts` options,
 * through `textStyle`.
 */
interface TextStyle {
  text?: string
  fontSize?: number
  fontFamily?: string
  fontWeight?: string
  fontStyle?: string
  backgroundColor?: string
}

interface TextRequest extends TextStyle {
  type: 'text'
  fill?: string
  stroke?: string
  strokeWidth?: number
  textAlign?: 'left' | 'center' | 'right'
  angle?: number
  scaleX?: number
  scaleY?: number
}

interface NoteRequest extends TextStyle {
  type: 'postit'
  textColor?: string
  width?: number
  padding?: number
}

interface PictureStyle extends Partial<PlacementSource> {
  /** The address of the file. */
  src?: string
  angle?: number
  scaleX?: number
  scaleY?: number
  opacity?: number
  /** True unless it is false. */
  maintainAspectRatio?: boolean
}

interface ImageRequest extends PictureStyle {
  type: 'image'
  /** A loaded image, in place of an address. It keeps its size. */
  imageElement?: HTMLImageElement
  flipX?: boolean
  flipY?: boolean
  maxWidth?: number
  maxHeight?: number
}

interface SymbolRequest extends PictureStyle {
  type: 'svg'
  /** What the file would hold, in place of an address. */
  svgString?: string
  width?: number
  height?: number
}

/** What is to be placed. A value that is left out, 0 or empty takes its default: the place is the middle of the view. */
export type AddRequest = { left?: number; top?: number } & (
  | TextRequest
  | NoteRequest
  | ImageRequest
  | SymbolRequest
)

/**
 * A request whose place is settled, so the builders need no default for it.
 */
type Placed<Request> = Request & { left: number; top: number }

/**
 * Makes `left` and `top` mean the upper left corner. Notes don't use it: their place is their
 * centre.
 */
const fromCorner = ({ left, top }: { left: number; top: number }) =>
  ({ left, top, originX: 'left', originY: 'top' }) as const

const textStyle = (engine: DrawingCanvasWrapper, request: TextStyle) => {
  const { fonts } = engine.options
  return {
    fontSize: request.fontSize || fonts.fontSize,
    fontFamily: request.fontFamily || fonts.fontFamily,
    fontWeight: request.fontWeight || fonts.fontWeight,
    fontStyle: (request.fontStyle || fonts.fontStyle) as '',
    lineHeight: fonts.lineHeight,
  }
}

function createTextObject(engine: DrawingCanvasWrapper, request: Placed<TextRequest>): FabricObject {
  const { drawing } = engine.options
  return new IText(request.text || 'Sample Text', {
    ...fromCorner(request),
    ...textStyle(engine, request),
    fill: request.fill || drawing.fill,
    stroke: request.stroke || drawing.stroke,
    strokeWidth: request.strokeWidth || drawing.strokeWidth,
    // A broad outline would cover the letters.
    paintFirst: 'stroke',
    textAlign: request.textAlign || 'left',
    backgroundColor: request.backgroundColor || 'transparent',
    angle: request.angle || 0,
    scaleX: request.scaleX || 1,
    scaleY: request.scaleY || 1,
  })
}

function createPostitObject(engine: DrawingCanvasWrapper, request: Placed<NoteRequest>): FabricObject {
  const { left, top } = request
  const note = new Textbox(request.text || 'Note', {
    ...{ left, top, originX: 'center', originY: 'center' },
    ...textStyle(engine, request),
    fill: request.textColor || '#2c2c2c',
    backgroundColor: request.backgroundColor || '#ffeb3b',
    textAlign: 'center',
    width: request.width || 140,
    padding: request.padding || 15,
  })
  // The object is otherwise an ordinary `Textbox`; this marks it as a note.
  note.customType = 'postit'
  return note
}

/** Pictures are only ever made smaller. */
export function calculateImageScale(
  [width, height]: [width: number, height: number],
  [maxWidth, maxHeight]: [width: number, height: number],
  keepsProportions: boolean,
): [x: number, y: number] {
  if (width <= maxWidth && height <= maxHeight) return [1, 1]
  // A picture of 400 by 100 in a room of 200 by 200 gives 0.5 and 2. With proportions kept both
  // sides take 0.5, which makes 200 by 50; otherwise each side takes its own and the room is
  // filled.
  const [x, y] = [maxWidth / width, maxHeight / height]
  return keepsProportions ? [Math.min(x, y), Math.min(x, y)] : [x, y]
}

/**
 * The access also carries the `crossOrigin` setting. A picture from another origin that is loaded
 * without it taints the canvas, and the browser then refuses `toDataURL`, so the drawing could no
 * longer be exported.
 */
async function loadImage(address: string): Promise<FabricImage> {
  const access = pictureAccess(address)
  if (!access) throw new Error(`A drawing loads no pictures from ${address}.`)
  return FabricImage.fromURL(address, access)
}

async function createImageObject(_: unknown, request: Placed<ImageRequest>): Promise<FabricObject> {
  const { src, imageElement, maintainAspectRatio } = request
  // An address wins over an element when both are given. `make` calls this only with one of them
  // present, which is what the `!` relies on.
  const image = src ? await loadImage(src) : new FabricImage(imageElement!)
  const room: [number, number] = [request.maxWidth || 200, request.maxHeight || 200]
  const [x, y] = src
    ? calculateImageScale([image.width, image.height], room, maintainAspectRatio !== false)
    : [1, 1]
  // The requested scale multiplies the fitted one: 0.5 from the fit and a `scaleX` of 2 give 1.
  image.set({
    ...fromCorner(request),
    scaleX: x * (request.scaleX || 1),
    scaleY: y * (request.scaleY || 1),
    angle: request.angle || 0,
    opacity: request.opacity || 1,
    flipX: !!request.flipX,
    flipY: !!request.flipY,
  })
  return image
}

async function readFile(address: string): Promise<string> {
  const answer = await fetch(address)
  // `fetch` also resolves for answers such as 404, whose error page would otherwise be parsed as a
  // symbol.
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
  return answer.text()
}

async function symbolOf(svg: string): Promise<FabricObject> {
  const { objects, options } = await loadSVGFromString(svg)
  // Fabric leaves null for elements that it couldn't turn into objects.
  const members = objects.filter((object) => object !== null)
  if (!members.length) throw new Error('There is nothing to draw in the file.')
  // With one member fabric returns that object itself, not a group, so callers can't count on
  // `getObjects`.
  return util.groupSVGElements(members, { ...options, subTargetCheck: true })
}

/** A picture of the palette as an object that is not placed yet. */
export const loadPicture = async (address: string): Promise<FabricObject> =>
  address.endsWith('.svg') ? symbolOf(await readFile(address)) : loadImage(address)

async function createSVGObject(
  engine: DrawingCanvasWrapper,
  request: Placed<SymbolRequest>,
): Promise<FabricObject> {
  const symbol = await symbolOf(request.src ? await readFile(request.src) : request.svgString!)
  const x = (request.width || 100) / (symbol.width || symbol.getScaledWidth())
  // Unlike images, symbols are also enlarged: 50 by 20 gives 2 and 5, and with proportions kept it
  // becomes 100 by 40. A side of 0 gives Infinity; `Math.min` then takes the other side, and `fit`
  // turns what is still infinite into 1.
  const y = (request.height || 100) / (symbol.height || symbol.getScaledHeight())
  const isEven = request.maintainAspectRatio !== false
  // A symbol that is a single straight line has no height.
  const fit = (scale: number) => (Number.isFinite(scale) ? scale : 1)
  symbol.set({
    ...fromCorner(request),
    scaleX: fit(isEven ? Math.min(x, y) : x) * (request.scaleX || 1),
    scaleY: fit(isEven ? Math.min(x, y) : y) * (request.scaleY || 1),
    angle: request.angle || 0,
    opacity: request.opacity || 1,
  })
  // Members of a group get ids of their own, and an id that is already there is kept. A symbol
  // that is a single shape has no members, hence the empty list.
  for (const part of 'getObjects' in symbol ? (symbol.getObjects as () => FabricObject[])() : [])
    part.objectId ??= engine.generateObjectId(part.type || 'svg-part')
  return symbol
}

/**
 * Answers undefined when a picture or symbol names nothing to load. Text comes back at once and
 * pictures as a promise; the `await` in `addObject` takes both.
 */
function make(engine: DrawingCanvasWrapper, request: Placed<AddRequest>) {
  switch (request.type) {
    case 'text':
      return createTextObject(engine, request)
    case 'postit':
      return createPostitObject(engine, request)
    case 'image':
      return request.src || request.imageElement ? createImageObject(engine, request) : undefined
    case 'svg':
      return request.src || request.svgString ? createSVGObject(engine, request) : undefined
  }
}

/**
 * Places something whole on the drawing: text, a note, a picture or a symbol. Answers with nothing when it
 * can't be made or loaded.
 *
 * @example await addObject(engine, { type: 'svg', src: '/asset/images/exit.svg', left: 200, top: 100 })
 */
export async function addObject(
  engine: DrawingCanvasWrapper,
  request: AddRequest,
): Promise<FabricObject | undefined> {
  if (!engine.canvas) return undefined
  // This happens before anything is loaded, so the mode stays `edit` even if the placing fails.
  if (engine.mode !== 'edit') engine.setMode('edit')
  const middle = engine.getVisibleCenter()
  // Settled before the loading, so panning meanwhile doesn't move the target. A `left` of 0 with a
  // `top` of 20 becomes the middle's x and 20.
  const place = { left: request.left || middle.x, top: request.top || middle.y }
  try {
    // `place` is spread last, or a 0 in the request would win over the middle. The `await` inside
    // the `try` also brings failed loads to the `catch`.
    const object = await make(engine, { ...request, ...place })
    // Read anew, since the canvas may be gone by the time a picture has loaded.
    const { canvas } = engine
    if (!object || !canvas) return undefined
    object.objectId = engine.generateObjectId(request.type)
    // `sourceId` decides for all four: without that key the other source values are not copied
    // either.
    if ('sourceId' in request) {
      const { sourceId, sourceCategory, sourceName, sourceSrc } = request
      Object.assign(object, { sourceId, sourceCategory, sourceName, sourceSrc })
    }
    engine.shapes.push(object)
    engine.addObjectWithLayering(object)
    canvas.setActiveObject(object)
    canvas.requestRenderAll()
    return object
  } catch (failure) {
    console.warn(failure)
    return undefined
  }
}
