/*
 * Collects the shapes and walls of a floor plan and writes them out as the JSON text that a
 * blueprint stores. Shapes go into one list of objects, while lines are kept apart as pairs of
 * point ids, so that walls can share their ends. The drawing methods return the plan itself and
 * can be chained; the order of the calls is the order in the text. `toText` comes last, as it
 * writes only what has been added by then.
 */
import type { BlueprintDrawing, StoredObject } from '../../../src/features/emergency/drawing/format.ts'

type Place = [x: number, y: number]
/**
 * Without `strokeDashArray` a line is solid, which the stored text spells as null.
 */
type Style = { stroke: string; strokeWidth: number; strokeDashArray?: number[] }

/** A sheet of A4 across, at 300 dots to the inch. */
const canvasSize = { width: (297 / 25.4) * 300, height: (210 / 25.4) * 300 }
const libraryVersion = '7.4.0'
/**
 * These two decide what `left` and `top` mean for an object: its middle, or its upper left corner.
 */
const centred = { originX: 'center', originY: 'center' }
const fromCorner = { originX: 'left', originY: 'top' }
const symbols = '/asset/images/blueprint/ISO7010'

interface Symbol {
  /** As "fire/ISO_7010_F001". */
  file: string
  name: string
  at: Place
  size?: number
  angle?: number
}

/** Draws a floor plan as the editor stores it; places are the pixels of the sheet. */
export class DrawnPlan {
  private readonly objects: StoredObject[] = []
  /**
   * Keyed by an id made from the coordinates, so a place used twice is stored once.
   */
  private readonly points = new Map<string, Place>()
  private readonly lines: (Style & { from: string; to: string })[] = []

  private add(object: StoredObject): this {
    // The number in the id is the length of the list before the push, which keeps ids unique as
    // long as nothing is removed. Objects inside a group do not come through here and carry
    // neither id nor version.
    this.objects.push({ version: libraryVersion, objectId: `sample_${this.objects.length}`, ...object })
    return this
  }

  private pointAt(place: Place): string {
    // The place [180, 420] becomes `point_180_420`. Two lines meet only if their coordinates are
    // exactly equal; a difference of a fraction makes two points.
    const id = `point_${place.join('_')}`
    this.points.set(id, place)
    return id
  }

  /** Connected lines; those that end in the same place hang together. */
  line(style: Style, ...places: Place[]): this {
    const ids = places.map((place) => this.pointAt(place))
    // `entries` counts from 0 on the shortened list, so `ids[index]` is the point before `to`.
    // Three places give two lines; a single place gives a point and no line.
    for (const [index, to] of ids.slice(1).entries()) this.lines.push({ ...style, from: ids[index]!, to })
    return this
  }

  /** The middle of the text is at the place. */
  text(text: string, [left, top]: Place, fontSize = 40, style: object = {}): this {
    // `style` is spread after these values and can therefore replace any of them.
    const font = { fontFamily: 'Arial, sans-serif', fontSize, fill: '#1c252e', textAlign: 'center' }
    return this.add({ type: 'IText', text, left, top, ...centred, ...font, ...style })
  }

  note(text: string, [left, top]: Place, width: number): this {
    const font = { fontFamily: 'Arial, sans-serif', fontSize: 34, fill: '#2c2c2c', textAlign: 'center' }
    const look = { backgroundColor: '#ffeb3b', padding: 15 }
    return this.add({ type: 'Textbox', text, left, top, width, ...centred, ...font, ...look })
  }

  rectangle([left, top]: Place, width: number, height: number, fill: string): this {
    return this.add({ type: 'Rect', left, top, width, height, fill, strokeWidth: 0, ...fromCorner })
  }

  /**
   * Width and height are those of the picture before scaling; the size on the sheet is their
   * product with `scale`.
   */
  picture(src: string, [left, top]: Place, [width, height]: Place, scale: number): this {
    const size = { width, height, scaleX: scale, scaleY: scale }
    return this.add({ type: 'Image', src, left, top, ...size, ...centred })
  }

  /**
   * Each symbol is a box of 200 by 200 that is scaled to `size`: the default of 110 gives a scale
   * of 0.55. The place is the middle of the box. The image sits at 0, 0 within the group, which is
   * the group's middle.
   */
  symbol({ file, name, at: [left, top], size = 110, angle = 0 }: Symbol): this {
    const src = `${symbols}/${file}.svg`
    // For "fire/ISO_7010_F001" the category is "fire" and the id "ISO_7010_F001". The name needs
    // exactly one slash for this to hold.
    const [sourceCategory, sourceId] = file.split('/')
    const source = { sourceId, sourceCategory, sourceName: name, sourceSrc: src }
    const scale = size / 200
    return this.add({
      type: 'Group',
      left,
      top,
      angle,
      width: 200,
      height: 200,
      scaleX: scale,
      scaleY: scale,
      ...centred,
      ...source,
      objects: [{ type: 'Image', src, left: 0, top: 0, width: 200, height: 200, ...centred }],
    })
  }

  /** A framed list of symbols with what they mean. */
  legend(title: string, entries: Pick<Symbol, 'file' | 'name'>[], [left, top]: Place, width: number): this {
    const [step, edge] = [112, 36]
    // Nine entries give 120 + 9 * 112 = 1128. The last icon starts 108 + 8 * 112 = 1004 below the
    // top and is 200 * 0.44 = 88 high, which leaves 36 under it, the same as `edge`. Change these
    // numbers together.
    const height = 120 + entries.length * step
    // Places within a group are counted from its middle, so the upper left corner lies at minus
    // half the width and height.
    const [x, y] = [-width / 2, -height / 2]
    const text = { type: 'Text', fontFamily: 'Arial, sans-serif', fill: '#333333', ...fromCorner }
    const frame = { fill: '#fefefe', stroke: '#bababa', strokeWidth: 3, rx: 10, ry: 10 }
    const rows = entries.flatMap(({ file, name }, index): StoredObject[] => {
      const rowTop = y + 108 + index * step
      const image = { width: 200, height: 200, scaleX: 0.44, scaleY: 0.44, ...fromCorner }
      return [
        { type: 'Image', src: `${symbols}/${file}.svg`, left: x + edge, top: rowTop, ...image },
        { ...text, text: name, left: x + edge + 112, top: rowTop + 27, fontSize: 32 },
      ]
    })
    // Callers give the upper left corner, but a group is placed by its middle, hence the added
    // halves. The frame is 3 smaller than the group, so that it fills the group exactly once its
    // stroke of 3 is counted.
    return this.add({
      type: 'Group',
      left: left + width / 2,
      top: top + height / 2,
      width,
      height,
      ...centred,
      objects: [
        { type: 'Rect', left: x, top: y, width: width - 3, height: height - 3, ...frame, ...fromCorner },
        { ...text, text: title, left: x + edge, top: y + 34, fontSize: 44, fontWeight: 'bold' },
        ...rows,
      ],
    })
  }

  /** What a blueprint keeps in its `json`. */
  toText(): string {
    // A missing dash pattern is turned into null because JSON would drop an undefined key.
    // `totalObjects` counts neither lines nor points. The export date is the present moment, so
    // the same plan gives a different text each time.
    const drawing: BlueprintDrawing = {
      version: libraryVersion,
      objects: this.objects,
      connectionSystem: {
        connectionPoints: [...this.points].map(([objectId, [left, top]]) => ({
          objectId,
          left,
          top,
          tolerance: 10,
          radius: 4,
          fill: '#28a745',
          stroke: '#000000',
          strokeWidth: 1,
        })),
        lines: this.lines.map(({ from, to, stroke, strokeWidth, strokeDashArray = null }, index) => ({
          objectId: `line_${index}`,
          startPointId: from,
          endPointId: to,
          stroke,
          strokeWidth,
          strokeDashArray,
        })),
      },
      metadata: { exportDate: new Date().toISOString(), canvasSize, totalObjects: this.objects.length },
    }
    return JSON.stringify(drawing, undefined, 2)
  }
}
