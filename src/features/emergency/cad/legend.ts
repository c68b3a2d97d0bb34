import { fillIn } from '@/core/records/fillIn'
import type { Palette, PlacementSource } from '../blueprint/blueprint'
import type { DrawingStyle } from '../drawing/options'
import { areEqualDashes, findLineStyle, type LineStyle, type LineStyleCategory } from './lineStyles'

/** A row of a legend: a symbol or a piece of a line, and what it stands for. */
export interface LegendItem extends Partial<Pick<PlacementSource, 'sourceId' | 'sourceCategory'>> {
  id: string
  /** The object that it was gathered from; made up for a row of the user's own. */
  objectId: string
  /** Empty, `line_` and the key of a line style in small letters, or the id of a palette entry. */
  symbol: string
  name: string
  /** The address of its icon. */
  src: string
  strokeColor?: string
  strokeWidth?: number
  strokeDashArray?: number[] | null
  isLineStyle?: boolean
  fromCanvas?: boolean
  /** The kind of object that it was gathered from. */
  objectType?: string
}

export interface LegendData {
  title: string
  items: LegendItem[]
}

/** What a legend has to know of an object on the drawing. */
export interface DrawnObject extends Partial<PlacementSource> {
  type: string
  objectId?: string
  customType?: string
  stroke?: unknown
  strokeWidth?: number
  strokeDashArray?: number[] | null
}

export function newItem(now: number): LegendItem {
  const id = `manual_${now}`
  return { id, objectId: `${id}_${Math.random().toString(36).slice(2, 11)}`, symbol: '', name: '', src: '' }
}

const symbolOf = ({ key }: LineStyle) => `line_${key.toLowerCase()}`

const lookOf = ({ stroke, strokeWidth, strokeDashArray }: DrawnObject): DrawingStyle => ({
  stroke: typeof stroke === 'string' && stroke ? stroke : '#000000',
  strokeWidth: strokeWidth || 2,
  strokeDashArray,
})

const dashesOfBasicStyles: Record<string, number[] | undefined> = {
  DOTTED: [2, 2],
  DASHED: [10, 5],
  SOLID: undefined,
}

/** The style that a line was drawn with, or the basic one with the same dashes. */
function styleOf(look: DrawingStyle, lineStyles: readonly LineStyleCategory[]): LineStyle | undefined {
  const dashes = look.strokeDashArray?.length ? look.strokeDashArray : undefined
  return (
    findLineStyle(lineStyles, look) ??
    lineStyles
      .find(({ category }) => category === 'BASIC')
      ?.types.find(
        ({ key }) => key in dashesOfBasicStyles && areEqualDashes(dashesOfBasicStyles[key], dashes),
      )
  )
}

function lineItem(line: DrawnObject, lineStyles: readonly LineStyleCategory[]): LegendItem | undefined {
  const look = lookOf(line)
  const style = styleOf(look, lineStyles)
  if (!style) return undefined
  return {
    ...{
      id: line.objectId ?? '',
      objectId: line.objectId ?? '',
      symbol: symbolOf(style),
      name: style.name,
      src: '',
    },
    strokeColor: look.stroke,
    strokeWidth: look.strokeWidth,
    strokeDashArray: look.strokeDashArray,
    ...{ isLineStyle: true, fromCanvas: true, objectType: 'line' },
  }
}

function symbolItem(symbol: DrawnObject, palette: Palette): LegendItem {
  const { objectId = '', type, sourceId = '', sourceCategory = '', sourceName, sourceSrc } = symbol
  const entry = palette[sourceCategory]?.children.find(({ id }) => id === sourceId)
  return {
    ...{ id: objectId, objectId, symbol: sourceId, name: entry?.name || sourceName || sourceId },
    src: entry?.src || sourceSrc || '',
    ...{ isLineStyle: false, fromCanvas: true, objectType: type, sourceId, sourceCategory },
  }
}

const isLine = ({ customType, type }: DrawnObject) => customType === 'connectedLine' || type === 'line'
const isSymbol = ({ customType, type, sourceId }: DrawnObject) =>
  customType !== 'legend' && ['group', 'svg'].includes(type) && !!sourceId

const standForTheSame = (one: LegendItem, other: LegendItem): boolean =>
  one.objectId === other.objectId ||
  (!!one.sourceId && one.sourceId === other.sourceId) ||
  (!!one.isLineStyle && !!other.isLineStyle && one.symbol === other.symbol)

const byKindAndName = (one: LegendItem, other: LegendItem): number =>
  Number(!!other.isLineStyle) - Number(!!one.isLineStyle) ||
  one.name.localeCompare(other.name, 'tr', { sensitivity: 'base' })

/** A row for each kind of line and symbol on the drawing that the legend doesn't have yet. */
export function gatherItems(
  objects: readonly DrawnObject[],
  known: readonly LegendItem[],
  lineStyles: readonly LineStyleCategory[],
  palette: Palette,
): LegendItem[] {
  const gathered: LegendItem[] = []
  for (const object of objects) {
    const item = isLine(object)
      ? lineItem(object, lineStyles)
      : isSymbol(object)
        ? symbolItem(object, palette)
        : undefined
    if (item && ![...known, ...gathered].some((other) => standForTheSame(item, other))) gathered.push(item)
  }
  return gathered.toSorted(byKindAndName)
}

/** How a line style or an entry of the palette is drawn, and what it is called. */
function lookOfSymbol(
  symbol: string,
  lineStyles: readonly LineStyleCategory[],
  palette: Palette,
): Partial<LegendItem> & Pick<LegendItem, 'name'> {
  const style = lineStyles.flatMap(({ types }) => types).find((one) => symbolOf(one) === symbol)
  if (style) {
    const { stroke: strokeColor, strokeWidth, strokeDashArray, name } = style
    return { strokeColor, strokeWidth, strokeDashArray, name, src: '', isLineStyle: true }
  }
  const entry = Object.values(palette)
    .flatMap(({ children }) => children)
    .findLast(({ id }) => id === symbol)
  return { src: entry?.src ?? '', name: (entry?.src && entry.name) || '', isLineStyle: false }
}

/** Lets a row stand for this symbol. */
export function applySymbol(
  item: LegendItem,
  symbol: string,
  lineStyles: readonly LineStyleCategory[],
  palette: Palette,
): void {
  const { name: nameBefore } = lookOfSymbol(item.symbol, lineStyles, palette)
  const { name, ...look } = lookOfSymbol(symbol, lineStyles, palette)
  Object.assign(item, look, { symbol })
  fillIn(item, { name }, { name: nameBefore })
}

export interface SymbolChoice {
  symbol: string
  name: string
  group: string
}

/** All that a row can stand for. */
export const symbolChoices = (lineStyles: readonly LineStyleCategory[], palette: Palette): SymbolChoice[] => [
  ...lineStyles.flatMap(({ categoryName: group, types }) =>
    types.map((style) => ({ symbol: symbolOf(style), name: style.name, group })),
  ),
  ...Object.values(palette).flatMap(({ name: group, children }) =>
    children
      .filter(({ id }) => id !== 'customImage')
      .map(({ id, name }) => ({ symbol: id, name: name || id, group })),
  ),
]
