/*
 * Checks that points and lines keep each other in place, whichever of them is moved. The tests
 * build real shapes but put them on no canvas, so they read coordinates and not pixels. Most start
 * from the same corner of two lines that share a point.
 */
import { ActiveSelection } from 'fabric'
import { expect, test } from 'vitest'
import { makeLine, makePoint } from './connectionShapes'
import { type ConnectedLine, findNearby } from './connections'

const endsOf = ({ x1, y1, x2, y2 }: ConnectedLine) => [x1, y1, x2, y2]

/** Two walls that meet in b. */
function corner() {
  const [a, b, c] = [makePoint({ x: 0, y: 0 }), makePoint({ x: 100, y: 0 }), makePoint({ x: 100, y: 80 })]
  return { a, b, c, ab: makeLine(a, b), bc: makeLine(b, c) }
}

test('a place means the first point that is near enough', () => {
  // Both points have the default tolerance of 10, so their reaches overlap. At 6 the second is
  // nearer, yet the first wins by its order; -10 and 18 are exactly 10 away and still count.
  const [first, second] = [makePoint({ x: 0, y: 0 }), makePoint({ x: 8, y: 0 })]
  const found = [-10.5, -10, 6, 12, 18, 18.5].map((x) => findNearby([first, second], { x, y: 0 }))
  expect(found).toEqual([undefined, first, first, second, second, undefined])
})

test('a moved point takes the ends of its lines along', () => {
  const { b, ab, bc } = corner()
  b.updatePosition(120, 10)
  expect([endsOf(ab), endsOf(bc)]).toEqual([
    [0, 0, 120, 10],
    [120, 10, 100, 80],
  ])
})

test('a dragged line takes its points along, each time from where they are', () => {
  const { a, b, ab, bc } = corner()
  function drag(...steps: number[]) {
    for (const step of steps) {
      // Stands in for the library's dragging, which moves the shape's `left` and `top` but knows
      // nothing of the points.
      ab.canvasObject.set({ left: ab.canvasObject.left + step, top: ab.canvasObject.top + step })
      ab.handleMoving()
    }
  }
  drag(5, 5)
  expect([endsOf(ab), endsOf(bc)]).toEqual([
    [10, 10, 110, 10],
    [110, 10, 100, 80],
  ])
  // Moves one end between two drags, so a start remembered from the first drag would give wrong
  // places here.
  a.updatePosition(0, 50)
  drag(1)
  expect(endsOf(ab)).toEqual([1, 51, 111, 11])
  expect([b.left, b.top]).toEqual([111, 11])
})

test('lines stay on their points while a selection of both is moved and turned', () => {
  const { a, b, c, ab, bc } = corner()
  const selection = new ActiveSelection([a, b, ab].map(({ canvasObject }) => canvasObject))
  // The centre goes from (50, 0) to (100, 20), and the quarter turn puts `a` 50 above it and `b`
  // 50 below.
  selection.set({ left: selection.left + 50, top: selection.top + 20, angle: 90 })
  for (const line of [ab, bc]) line.updatePosition()
  // Only the points are compared here, since the ends of `ab` are now in the selection's own
  // plane. Rounding removes what the turn leaves behind the decimal point.
  const [start, end] = [a, b].map(({ left, top }) => [Math.round(left), Math.round(top)])
  expect([start, end]).toEqual([
    [100, -30],
    [100, 70],
  ])
  // Leaving the selection gives the shapes paper coordinates again, so the line's ends can be
  // compared directly.
  selection.removeAll()
  for (const line of [ab, bc]) line.updatePosition()
  expect(endsOf(ab).map(Math.round)).toEqual([100, -30, 100, 70])
  expect(endsOf(bc).map(Math.round)).toEqual([100, 70, c.left, c.top])
})
