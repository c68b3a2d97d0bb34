/*
 * Computes a floor plan of fixed size for the drawing benchmark, the same at each call, so that
 * runs can be compared. A grid of corners comes first, then the lines that join them by id, and
 * the signs are laid over them in rows of their own.
 */
import type { BlueprintDrawing, StoredObject } from '@/features/emergency/drawing/format'

/**
 * 16 by 16 makes 256 corners, whose neighbours are joined by 480 lines. A grid of 17 by 17 would
 * already need 544, more than the 500 that makePlan fills up to.
 */
const columns = 16
const rows = 16
const step = 200
const symbols = 200

/**
 * What is in more comes last and so wins over the common values.
 */
const shape = (type: string, left: number, top: number, fill: string, more: object): StoredObject => ({
  ...{ type, left, top, fill, strokeWidth: 0, originX: 'center', originY: 'center' },
  ...more,
})

/** Looks like a sign: a coloured field with a figure of three parts. */
const sign = (index: number): StoredObject => ({
  ...shape('Group', 200 + (index % 20) * 160, 180 + Math.floor(index / 20) * 220, '', {}),
  ...{
    width: 200,
    height: 200,
    scaleX: 0.5,
    scaleY: 0.5,
    objectId: `svg_${index}`,
    sourceId: `E00${index % 9}`,
  },
  objects: [
    shape('Rect', 0, 0, '#237f52', { width: 200, height: 200 }),
    shape('Circle', 0, -55, '#ffffff', { radius: 20 }),
    shape('Rect', 0, 10, '#ffffff', { width: 40, height: 70, angle: 15 }),
    shape('Path', 40, 60, '#ffffff', {
      width: 60,
      height: 60,
      path: [['M', 0, 0], ['L', 60, 30], ['L', 0, 60], ['Z']],
    }),
  ],
})

/** Rooms beside each other, 500 walls that share their corners, with 200 signs in them. */
export function makePlan(): BlueprintDrawing {
  // Corner 17 is in column 1 of row 1, at left 300 and top 210. The benchmark drags corner 120, in
  // column 8 of row 7, near the middle of the grid.
  const corners = Array.from({ length: columns * rows }, (_, index) => ({
    ...{ left: 100 + (index % columns) * step, top: 60 + Math.floor(index / columns) * (step * 0.75) },
    ...{
      objectId: `point_${index}`,
      tolerance: 10,
      radius: 4,
      fill: '#28a745',
      stroke: '#000000',
      strokeWidth: 1,
    },
  }))
  // The last corner of a row has no right neighbour: for index 15, 16 % 16 is 0 and no line is
  // made. That leaves 15 lines in each of 16 rows, 240 in all.
  const across = corners.flatMap((_, index) => ((index + 1) % columns ? [[index, index + 1]] : []))
  // The bottom row, from index 240 on, has nothing below it, which gives another 240.
  const down = corners.flatMap((_, index) =>
    index + columns < corners.length ? [[index, index + columns]] : [],
  )
  // The last ones are diagonals.
  const more = Array.from({ length: 500 - across.length - down.length }, (_, index) => [
    index,
    index + columns + 1,
  ])
  const lines = [...across, ...down, ...more].map(([start, end], index) => ({
    ...{ objectId: `line_${index}`, startPointId: `point_${start}`, endPointId: `point_${end}` },
    ...{ stroke: '#000000', strokeWidth: 5, strokeDashArray: index % 10 ? null : [10, 5] },
  }))
  const objects = Array.from({ length: symbols }, (_, index) => sign(index))
  return {
    version: '7.4.0',
    objects,
    connectionSystem: { connectionPoints: corners, lines },
    metadata: {
      exportDate: '2026-01-01T00:00:00.000Z',
      canvasSize: { width: 3508, height: 2480 },
      totalObjects: symbols,
    },
  }
}
