/*
 * Checks the stored text of a drawing in both directions: what is written comes back unchanged,
 * gaps are filled with defaults, and text that is no drawing is told apart from an empty one.
 */
import { expect, test } from 'vitest'
import { type BlueprintDrawing, readDrawing, writeDrawing } from './format'

/**
 * Each of the style values here and in `wall` differs from its default, so a field lost on the way
 * would show up as a changed value.
 */
const corner = {
  left: 100,
  top: 60.5,
  tolerance: 12,
  radius: 6,
  fill: '#ff0000',
  stroke: '#00ff00',
  strokeWidth: 2,
}
const wall = {
  startPointId: 'a',
  endPointId: 'b',
  stroke: '#404040',
  strokeWidth: 6,
  strokeDashArray: [10, 5],
}

/**
 * Version 7 matters: for an older one the reader would add `originX` and `originY`, and the
 * objects would no longer be equal.
 */
const drawing: Omit<BlueprintDrawing, 'metadata'> = {
  version: '7.4.0',
  objects: [
    { type: 'Rect', left: 10, top: 20, width: 30, height: 40, objectId: 'rect_1' },
    { type: 'Group', left: 5, objects: [{ type: 'Circle', radius: 3, endAngle: 90 }], sourceId: 'E001' },
  ],
  connectionSystem: {
    connectionPoints: [
      { objectId: 'a', ...corner },
      { objectId: 'b', ...corner, left: 0 },
    ],
    lines: [
      { objectId: 'wall', ...wall },
      { objectId: 'loop', ...wall, endPointId: 'a', strokeDashArray: null },
    ],
  },
}

test('a drawing is read as it was written', () => {
  const text = writeDrawing(drawing, { width: 3507.87, height: 2480.31 }, 0)
  const { objects, connectionSystem } = drawing
  expect(readDrawing(text)).toEqual({ objects, connectionSystem })
  const { metadata } = JSON.parse(text) as BlueprintDrawing
  // The count covers the top level only, so the circle inside the group is not in it.
  expect(metadata).toEqual({
    exportDate: '1970-01-01T00:00:00.000Z',
    canvasSize: { width: 3507.87, height: 2480.31 },
    totalObjects: 2,
  })
})

test('what points and lines lack is completed, and lines without both points go', () => {
  // A width of 0 counts as lacking and becomes 1. The point `lost` has no place and is dropped,
  // which takes the second line with it.
  const connectionSystem = {
    connectionPoints: [{ objectId: 'a', left: 1, top: 2, strokeWidth: 0 }, { objectId: 'lost' }, null],
    lines: [
      { objectId: 'l', startPointId: 'a', endPointId: 'a' },
      { startPointId: 'a', endPointId: 'lost' },
    ],
  }
  const read = readDrawing(JSON.stringify({ connectionSystem }))!.connectionSystem
  const look = { tolerance: 10, radius: 4, fill: '#28a745', stroke: '#000000', strokeWidth: 1 }
  expect(read.connectionPoints).toEqual([{ objectId: 'a', left: 1, top: 2, ...look }])
  const style = { stroke: '#ff0000', strokeWidth: 2, strokeDashArray: null }
  expect(read.lines).toEqual([{ objectId: 'l', startPointId: 'a', endPointId: 'a', ...style }])
})

test.each([
  ['[]', true],
  ['{}', true],
  ['7', true],
  ['null', false],
  ['{"objects": [', false],
  ['[{"canvasId": "first generation"}]', false],
])('%s is a drawing: %s', (text, isDrawing) => {
  // Any other valid JSON, even a bare number, reads as an empty drawing. `undefined` is left for
  // `null`, text that cannot be parsed, and a list whose first entry has a `canvasId`.
  const empty = { objects: [], connectionSystem: { connectionPoints: [], lines: [] } }
  expect(readDrawing(text)).toEqual(isDrawing ? empty : undefined)
})
