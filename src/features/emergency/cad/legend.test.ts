/*
 * Checks how legend rows are gathered from drawn objects and how a row takes on another symbol.
 * The small builders make lines and symbols with ids of their own, and the one-entry palette
 * leaves F002 unknown on purpose of the fallback.
 */
import { expect, test } from 'vitest'
import type { Palette } from '../blueprint/blueprint'
import { applySymbol, type DrawnObject, gatherItems, newItem } from './legend'
import { lineStylesFor } from './lineStyles'

const styles = lineStylesFor(true)
const palette: Palette = {
  fire: { icon: '', name: 'Fire', children: [{ id: 'F001', name: 'Extinguisher', src: '/F001.svg' }] },
}

/**
 * Rows with the same `objectId` count as one, so repeated ids would merge objects that the tests
 * mean to be different.
 */
let lastId = 0
const line = (stroke: string, strokeWidth: number, strokeDashArray: number[] | null = null): DrawnObject => ({
  type: 'line',
  customType: 'connectedLine',
  objectId: `line ${++lastId}`,
  ...{ stroke, strokeWidth, strokeDashArray },
})
const symbol = (sourceId: string, more: Partial<DrawnObject> = {}): DrawnObject => ({
  ...{ type: 'group', objectId: `group ${++lastId}`, sourceId, sourceCategory: 'fire', ...more },
})

// A line that matches no style exactly falls back on its dashes: '#ff0000' in small letters misses
// the emergency lighting and ends as solid. Empty dashes count as none, and [5, 5] fits no basic
// style, so that line gets no row.
test.each([
  ['#000000', 5, null, 'line_wall_interior'],
  ['#FF0000', 4, null, 'line_emergency_lighting'],
  ['#ff0000', 4, null, 'line_solid'],
  ['#404040', 6, [10, 5], 'line_wastewater'],
  ['#0000ff', 3, [10, 5], 'line_dashed'],
  ['#0000ff', 3, [], 'line_solid'],
  ['#000000', 2, [5, 5], undefined],
] as const)('a line of %s, %i wide, with the dashes %j is shown as %s', (stroke, width, dashes, expected) => {
  const [item] = gatherItems([line(stroke, width, dashes && [...dashes])], [], styles, palette)
  expect(item?.symbol).toBe(expected)
  if (item) expect(item).toMatchObject({ strokeColor: stroke, strokeWidth: width })
})

test('each kind of line and symbol is gathered once, lines first', () => {
  const objects = [
    symbol('F002', { sourceName: 'Alarm', sourceSrc: '/old.svg' }),
    ...[
      symbol('F001'),
      symbol('F001'),
      symbol('F001', { type: 'image' }),
      symbol('F001', { customType: 'legend' }),
    ],
    ...[line('#000000', 5), line('#000000', 5), line('#000000', 2)],
    { type: 'circle', customType: 'connectionPoint', objectId: 'point' },
  ]
  // The image, the legend and the connection point yield nothing, and the repeats collapse.
  const items = gatherItems(objects, [], styles, palette)
  // Within each kind the names decide: 'Alarm' comes before 'Extinguisher'. F002 is not in the
  // palette and so keeps the name and picture stored on the object.
  expect(items.map((item) => [item.symbol, item.src])).toEqual([
    ['line_solid', ''],
    ['line_wall_interior', ''],
    ['F002', '/old.svg'],
    ['F001', '/F001.svg'],
  ])
  expect(gatherItems(objects, items, styles, palette)).toEqual([])
})

test('a row takes the look of what is chosen for it, and the name unless it has one of its own', () => {
  const item = newItem(0)
  applySymbol(item, 'line_wastewater', styles, palette)
  const wastewater = item.name
  expect(wastewater).not.toBe('')
  expect(item).toMatchObject({ isLineStyle: true, strokeColor: '#404040', strokeDashArray: [10, 5] })
  // The name still equals that of the wastewater style, so it gives way to 'Extinguisher'. 'By the
  // door' matches no symbol's name and therefore stays.
  applySymbol(item, 'F001', styles, palette)
  expect(item).toMatchObject({ isLineStyle: false, name: 'Extinguisher', src: '/F001.svg' })
  item.name = 'By the door'
  applySymbol(item, 'line_wastewater', styles, palette)
  expect(item).toMatchObject({ symbol: 'line_wastewater', name: 'By the door' })
})
