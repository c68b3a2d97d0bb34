/*
 * Lays out generated trees of several shapes and checks by geometry, not by fixed coordinates,
 * that nodes overlap neither each other nor the bones.
 */
import { expect, test } from 'vitest'
import { layOutFishbone } from './fishboneLayout'
import type { Box } from './treeLayout'
import type { TreeNode } from './treeNode'

/** So many children on each level, with names of very different lengths. */
const grown = ([count = 0, ...deeper]: number[], seed = 1): TreeNode => ({
  name: 'word '.repeat(1 + ((seed * 7) % 23)).trim(),
  children: Array.from({ length: count }, (_, index) =>
    grown((seed + index) % 4 ? deeper : [], seed * 3 + index),
  ),
})

/**
 * Boxes are given by their centres, so they overlap when the distance is below half the summed
 * sizes on both axes. The 0.01 lets edges touch; a point counts as a box without size.
 */
const covers = (box: Box, { x, y, width = 0, height = 0 }: Pick<Box, 'x' | 'y'> & Partial<Box>) =>
  Math.abs(box.x - x) < (box.width + width) / 2 - 0.01 &&
  Math.abs(box.y - y) < (box.height + height) / 2 - 0.01

test.each([[[1]], [[7]], [[6, 4, 2]], [[5, 2, 2, 2, 1]]])('levels of %j: all is in the clear', (levels) => {
  const { nodes, bones, bounds } = layOutFishbone(grown(levels), (text) => text.length * 7)
  const [head, ...causes] = nodes
  // Reads each bone back from its SVG path and samples 101 points from spine to tip.
  const onBones = [...bones.matchAll(/M([^,]+),0l([^,]+),([^M]+)/g)].flatMap(([, from, across, along]) =>
    Array.from({ length: 101 }, (_, step) => ({
      x: Number(from) + (Number(across) * step) / 100,
      y: (Number(along) * step) / 100,
    })),
  )
  expect(onBones).toHaveLength(101 * levels[0]!)
  for (const node of causes) {
    // A node always covers itself, so its own key must be the only one found.
    expect(nodes.filter((other) => covers(node, other)).map(({ key }) => key)).toEqual([node.key])
    expect(onBones.filter((point) => covers(node, point))).toEqual([])
    expect(Math.abs(node.y), 'off the spine').toBeGreaterThan(node.height / 2)
    expect(node.x).toBeLessThan(head!.x)
    expect(covers(bounds, node)).toBe(true)
  }
  expect(head!.children.map(({ y }) => y > 0)).toEqual(head!.children.map((_bone, index) => index % 2 === 1))
})
