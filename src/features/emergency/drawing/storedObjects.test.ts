/*
 * Checks that stored drawings come back where they were, and that what can't be shown survives
 * loading and saving. The stored objects go through `reviveObjects`, and the results are compared
 * by their corners or by what `toObject` would save.
 */
import { Circle, type FabricObject, Group } from 'fabric'
import { expect, test } from 'vitest'
import { readDrawing, type StoredObject } from './format'
import olderDrawings from './olderDrawings.json'
import { KeptObject, reviveObjects } from './storedObjects'

/**
 * Refuses every address, so nothing is fetched.
 */
const noPictures = () => undefined

/**
 * Compares to a hundredth, so that tiny differences in floating-point sums don't matter.
 */
const rounded = (places: { x: number; y: number }[]) =>
  places.map(({ x, y }) => [x, y].map((value) => Math.round(value * 100) / 100))

/** Written by those versions, without default values, with the corners that they gave the objects. */
test.each(olderDrawings)('a drawing of version $version has its place and size', async (older) => {
  const { objects } = readDrawing(JSON.stringify(older))!
  const revived = await reviveObjects(objects, noPictures)
  expect(revived.map((object) => rounded(object.getCoords()))).toEqual(older.corners)
  const symbol = revived.find((object) => object instanceof Group)!
  expect(rounded(symbol.getObjects().map((member) => member.getCenterPoint()))).toEqual(older.members)
  const circles = [...revived, ...symbol.getObjects()].filter((object) => object instanceof Circle)
  expect(circles.map(({ startAngle, endAngle }) => endAngle - startAngle)).toEqual([360, 360])
})

const picture = {
  type: 'Image',
  left: 50,
  top: 60,
  width: 40,
  height: 20,
  src: 'https://elsewhere.test/plan.png',
}

// The first three hold a refused address, directly or nested; `Hologram` has no registered class,
// and `Blur` is a filter and no `FabricObject`.
test.each<[string, StoredObject]>([
  ['a picture from elsewhere', picture],
  ['a pattern from elsewhere', { type: 'Rect', left: 5, fill: { type: 'pattern', source: picture.src } }],
  ['a clipped shape', { type: 'Rect', left: 5, clipPath: picture }],
  ['a kind that nobody knows', { type: 'Hologram', left: 5, depth: 3 }],
  ['what is no object of a drawing', { type: 'Blur', left: 5, blur: 3 }],
])('%s is not loaded, and is kept', async (_name, stored) => {
  // Group members are revived through a registered type of their own, so each case is tried alone
  // and inside a group.
  const objects = [stored, { type: 'Group', objects: [stored, { type: 'Rect', width: 5 }] }]
  const [alone, group] = (await reviveObjects(objects, noPictures)) as [FabricObject, Group]
  expect(alone).toBeInstanceOf(KeptObject)
  expect(alone.toObject()).toMatchObject(stored)
  expect(group.toObject().objects).toMatchObject([stored, { type: 'Rect', width: 5 }])
  // Only the placement may change: a moved `KeptObject` saves its new place over otherwise
  // untouched stored values.
  alone.set({ left: 500, angle: 90 })
  expect(alone.toObject()).toMatchObject({ ...stored, left: 500, angle: 90 })
})
