/*
 * Turns short table rows into the translated line styles a toolbar can offer, and finds the way
 * back from the look of a drawing to a style. Names are looked up at each call of lineStylesFor,
 * not when the module loads. The way back compares stroke, width and dashes, so styles that look
 * alike can't be told apart.
 */
import { t } from '@/ui/translate'
import type { DrawingStyle } from '../drawing/options'

export interface LineStyle {
  key: string
  name: string
  stroke: string
  strokeWidth: number
  strokeDashArray?: number[]
}

export interface LineStyleCategory {
  category: string
  categoryName: string
  types: LineStyle[]
}

type Row = [key: string, stroke: string, strokeWidth: number, strokeDashArray?: number[]]

const basic: Row[] = [
  ['SOLID', '#000000', 2],
  ['DOTTED', '#000000', 2, [2, 2]],
  ['DASHED', '#000000', 2, [10, 5]],
]

/**
 * WALL_INTERIOR and WALL_EXTERIOR share #000000 at width 5, so findLineStyle answers WALL_INTERIOR
 * for both: the order of rows decides.
 */
const architectural: Record<string, Row[]> = {
  STRUCTURE: [
    ['WALL_INTERIOR', '#000000', 5],
    ['WALL_EXTERIOR', '#000000', 5],
    ['WALL_STRUCTURAL', '#000000', 6],
  ],
  ELECTRICAL: [
    ['ELECTRICAL_MAIN', '#FFA500', 5],
    ['EMERGENCY_LIGHTING', '#FF0000', 4],
  ],
  WATER: [
    ['WATER_COLD', '#0000FF', 4],
    ['WATER_HOT', '#FF0000', 4],
    ['WASTEWATER', '#404040', 6, [10, 5]],
  ],
  HEATING: [['GAS_LINE', '#F5E722', 6]],
  VENTILATION: [['VENTILATION_MAIN', '#008000', 6]],
  FIRE: [
    ['FIRE_PIPE', '#FF0000', 7],
    ['SMOKE_DUCT', '#808080', 6],
  ],
}

/** The kinds of lines on offer, named in the user's language. */
export function lineStylesFor(isArchitectural: boolean): LineStyleCategory[] {
  // Spreading false adds nothing. BASIC stays in front, which makes SOLID the first style, the one
  // useCadTools falls back to.
  const categories = { BASIC: basic, ...(isArchitectural && architectural) }
  return Object.entries(categories).map(([category, rows]) => ({
    category,
    categoryName: t(`BLUEPRINT.CAD.TOOLBAR.LINE_CATEGORIES.${category}`),
    types: rows.map(([key, stroke, strokeWidth, strokeDashArray]) => ({
      key,
      name: t(`BLUEPRINT.CAD.TOOLBAR.LINE.${key}`),
      stroke,
      strokeWidth,
      strokeDashArray,
    })),
  }))
}

type Dashes = readonly number[] | null | undefined

/**
 * Null and undefined both mean no dashes and are equal; an empty array differs from them, since it
 * is truthy.
 */
export const areEqualDashes = (one: Dashes, other: Dashes): boolean =>
  one && other ? one.join() === other.join() : !one && !other

/** The first style that looks like this. Colours are compared as texts: one from a colour field is in small letters. */
export const findLineStyle = (
  categories: readonly LineStyleCategory[],
  { stroke, strokeWidth, strokeDashArray }: DrawingStyle,
): LineStyle | undefined =>
  categories
    .flatMap(({ types }) => types)
    .find(
      (style) =>
        style.stroke === stroke &&
        style.strokeWidth === strokeWidth &&
        areEqualDashes(style.strokeDashArray, strokeDashArray),
    )
