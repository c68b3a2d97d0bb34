/*
 * Checks the tree and outline layouts on one shared tree, by geometry and not by exact
 * coordinates, so that gaps and paddings can change freely. Boxes are compared by their centres
 * and sizes. The line wrapping and the moves by keyboard have exact expectations, which rest on
 * the shape of `root`.
 */
import { expect, test } from 'vitest'
import { type Box, layOutOutline, layOutTree, nodeAfterKey, wrap } from './treeLayout'
import type { TreeDirection, TreeLayout, TreeNode } from './treeNode'

const node = (name: string, ...children: TreeNode[]): TreeNode => ({ name, children })
/**
 * Eight nodes with unequal depths, a line break and a parent far wider than its child, where
 * neighbours are most likely to collide. The names are unique, as the keyboard test finds nodes by
 * them.
 */
const root = node(
  'root',
  node('a parent much wider than its only child', node('a')),
  node('another wide parent', node('two\nlines', node('deep')), node('b')),
  node('leaf'),
)
/**
 * Seven pixels a letter, so no canvas is needed and widths can be worked out by hand.
 */
const measure = (text: string) => text.length * 7
const draw = (direction: TreeDirection, layout: TreeLayout) =>
  layOutTree(root, { direction, layout, measure })
const drawOutline = (direction: TreeDirection) =>
  layOutOutline(root, { direction, layout: 'compact-box', measure, longestLine: 18 })

/**
 * Two boxes overlap when their centres are closer than half their summed sizes on both axes. Boxes
 * that merely touch don't count.
 */
const overlap = (one: Box, other: Box) =>
  Math.abs(one.x - other.x) < (one.width + other.width) / 2 &&
  Math.abs(one.y - other.y) < (one.height + other.height) / 2

/**
 * The coordinate that grows away from the root. It is negated for `RL`, where the tree runs
 * towards smaller x.
 */
const onward = { LR: ({ x }: Box) => x, RL: ({ x }: Box) => -x, TB: ({ y }: Box) => y }

test.each(
  (['LR', 'RL', 'TB'] as const).flatMap((direction) =>
    (['compact-box', 'dendrogram'] as const).map((layout) => [direction, layout] as const),
  ),
)('%s %s: children follow their parent and no node covers another', (direction, layout) => {
  const { nodes } = draw(direction, layout)
  expect(nodes).toHaveLength(8)
  for (const one of nodes) {
    // A node overlaps itself, so its own key is the one hit expected.
    expect(nodes.filter((other) => overlap(one, other)).map(({ key }) => key)).toEqual([one.key])
    if (one.parent) expect(onward[direction](one)).toBeGreaterThan(onward[direction](one.parent))
  }
})

test.each([
  ['LR', 1],
  ['RL', -1],
] as const)('%s: in an outline children stand below their parent, a step onward', (direction, side) => {
  const { nodes, bounds } = drawOutline(direction)
  // The edge nearest the root, mirrored for `RL`. Centres won't do here, because a long parent's
  // centre can lie further on than that of a short child.
  const start = ({ x, width }: Box) => side * x - width / 2
  for (const one of nodes) {
    expect(nodes.filter((other) => overlap(one, other)).map(({ key }) => key)).toEqual([one.key])
    if (!one.parent) continue
    expect(start(one)).toBeGreaterThan(start(one.parent))
    expect(one.y).toBeGreaterThan(one.parent.y)
  }
  // The first parent, unwrapped, would be 39 × 7 + 16 = 289 wide. Wrapped, its longest line has 14
  // letters, so it ends at 20 + 114 = 134.
  expect(bounds.width).toBeLessThan(200)
})

test('the dots of a shortened text stay with its last word', () => {
  // `three ...` has nine letters and so exceeds the limit of eight, since the dots must not stand
  // alone.
  expect(wrap('one two three ...', 8)).toEqual(['one two', 'three ...'])
  expect(wrap('one two three  ...', 8)).toEqual(['one two', 'three  ...'])
})

test('the leaves of a dendrogram begin on one line', () => {
  const leaves = draw('TB', 'dendrogram').nodes.filter(({ children }) => !children.length)
  // The upper edges are compared, as upright leaves differ in height with their text.
  expect(new Set(leaves.map(({ y, height }) => y - height / 2)).size).toBe(1)
})

// In an outline, up and down go through the rows, across branches. In a tree they go by the
// picture, so `RL` swaps left and right, and neighbours of one depth may have different parents. A
// move with no target stays put, while a key that is no move gives undefined.
test.each([
  ['outline', 'another wide parent', 'ArrowDown', 'two\nlines'],
  ['outline', 'another wide parent', 'ArrowUp', 'a'],
  ['outline', 'leaf', 'ArrowDown', 'leaf'],
  ['outline', 'b', 'ArrowLeft', 'another wide parent'],
  ['TB', 'a', 'ArrowRight', 'two\nlines'],
  ['TB', 'a', 'ArrowLeft', 'a'],
  ['LR', 'deep', 'ArrowLeft', 'two\nlines'],
  ['RL', 'two\nlines', 'ArrowLeft', 'deep'],
  ['LR', 'b', 'Home', 'root'],
  ['LR', 'b', 'Tab', undefined],
] as const)('%s: from %j, %s leads to %j', (kind, from, key, to) => {
  const drawing = kind === 'outline' ? drawOutline('LR') : draw(kind, 'compact-box')
  const start = drawing.nodes.find(({ data }) => data.name === from)!
  expect(nodeAfterKey(drawing, start, key)?.data.name).toBe(to)
})
