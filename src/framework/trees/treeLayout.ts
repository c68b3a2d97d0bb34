import { cluster, hierarchy, type HierarchyNode, tree } from 'd3-hierarchy'
import type { TreeDirection, TreeLayout, TreeNode } from './treeNode'

export const lineHeight = 15
export const padding = { x: 8, y: 4 }
const siblingGap = 6
const levelGap = 28
const indent = 20
/** Letters in a line of a tree that grows downwards, where width is scarce. */
const downwardsLine: Record<TreeLayout, number> = { dendrogram: 14, 'compact-box': 20 }

export interface Box {
  /** Of the centre. */
  x: number
  y: number
  width: number
  height: number
}

export interface PlacedNode extends Box {
  /** The path from the root, which stays the same while other branches change. */
  key: string
  data: TreeNode
  lines: string[]
  /** Its text runs upwards. */
  isUpright: boolean
  /** Text without a frame, aligned to the left. */
  isPlain?: boolean
  depth: number
  parent?: PlacedNode
  children: PlacedNode[]
  /** The line from its parent, as an SVG path. */
  link?: string
}

export interface Drawing {
  /** In reading order, the root first. */
  nodes: PlacedNode[]
  bounds: Box
  direction: TreeDirection
  /** One node a line, in reading order. */
  isOutline?: boolean
}

interface Options {
  direction: TreeDirection
  layout: TreeLayout
  /** The width of a line of text. */
  measure(text: string): number
  /** Letters in a line of a tree that grows sideways; unlimited unless given. */
  longestLine?: number
}

type Branch = HierarchyNode<PlacedNode>

export function wrap(line: string, most: number): string[] {
  const lines: string[] = []
  // The mark of a shortened text stays with its last word.
  for (const word of line.split(/ (?! *\.{3}$)/)) {
    const last = lines.at(-1)
    if (last !== undefined && last.length + word.length < most) lines[lines.length - 1] = `${last} ${word}`
    else lines.push(word)
  }
  return lines
}

function sized(data: TreeNode, options: Options, key = '0', parent?: PlacedNode): PlacedNode {
  const { direction, layout } = options
  const isLeaf = !!parent && !data.children?.length
  const isUpright = isLeaf && direction === 'TB' && layout === 'dendrogram'
  const given = data.name.split('\n')
  const most = direction === 'TB' ? downwardsLine[layout] : options.longestLine
  const lines = most && !isUpright ? given.flatMap((line) => wrap(line, most)) : given
  const length = Math.ceil(Math.max(...lines.map((line) => options.measure(line)))) + 2 * padding.x
  const thickness = lines.length * lineHeight + 2 * padding.y
  const [width, height] = isUpright ? [thickness, length] : [length, thickness]
  const depth = parent ? parent.depth + 1 : 0
  const node: PlacedNode = {
    key,
    data,
    lines,
    isUpright,
    depth,
    parent,
    children: [],
    x: 0,
    y: 0,
    width,
    height,
  }
  node.children = (data.children ?? []).map((child, index) => sized(child, options, `${key}.${index}`, node))
  return node
}

/** Gives each branch its `x`: where it stands across the tree. */
function spread(root: Branch, layout: TreeLayout, breadthOf: (node: PlacedNode) => number): void {
  const room = ({ data }: Branch) => breadthOf(data) + siblingGap
  if (layout === 'compact-box') {
    tree<PlacedNode>()
      .nodeSize([1, 1])
      .separation((one, other) => (room(one) + room(other)) / 2)(root)
    return
  }
  // Only leaves are kept apart here, so each also reserves its share of what its ancestors need.
  root.count()
  const slot = (leaf: Branch) => Math.max(...leaf.ancestors().map((above) => room(above) / above.value!))
  cluster<PlacedNode>()
    .nodeSize([1, 1])
    .separation((one, other) => (slot(one) + slot(other)) / 2)(root)
  root.each((branch) => {
    if (!branch.children) return
    const leaves = branch.leaves()
    const [first, last] = [leaves[0]!, leaves.at(-1)!]
    branch.x = (first.x! - slot(first) / 2 + last.x! + slot(last) / 2) / 2
  })
}

export function boundsOf(boxes: readonly Box[]): Box {
  const span = (from: number[], to: number[]) => [Math.min(...from), Math.max(...to)] as const
  const edges = (side: 1 | -1) => ({
    x: boxes.map(({ x, width }) => x + (side * width) / 2),
    y: boxes.map(({ y, height }) => y + (side * height) / 2),
  })
  const [low, high] = [edges(-1), edges(1)]
  const [left, right] = span(low.x, high.x)
  const [top, bottom] = span(low.y, high.y)
  return { x: (left + right) / 2, y: (top + bottom) / 2, width: right - left, height: bottom - top }
}

/**
 * Places the nodes of a tree so that none covers another.
 *
 * @example layOutTree(root, { direction: 'LR', layout: 'compact-box', measure: (text) => text.length * 7 })
 */
export function layOutTree(data: TreeNode, options: Options): Drawing {
  const { direction, layout } = options
  const isVertical = direction === 'TB'
  const extentOf = (node: PlacedNode) => (isVertical ? node.height : node.width)
  const root = hierarchy(sized(data, options))
  spread(root, layout, (node) => (isVertical ? node.width : node.height))

  const levelOf = ({ children, depth }: Branch) =>
    layout === 'dendrogram' && !children ? root.height : depth
  const extents: number[] = []
  root.each((branch) => {
    extents[levelOf(branch)] = Math.max(extents[levelOf(branch)] ?? 0, extentOf(branch.data))
  })
  const startOf = (level: number) =>
    extents.slice(0, level).reduce((sum, extent) => sum + extent + levelGap, 0)
  const point = (along: number, across: number): [number, number] =>
    isVertical ? [across, along] : [direction === 'RL' ? -along : along, across]

  const nodes: PlacedNode[] = []
  root.eachBefore((branch) => {
    const { data: node, parent } = branch
    const start = startOf(levelOf(branch))
    ;[node.x, node.y] = point(start + extentOf(node) / 2, branch.x!)
    nodes.push(node)
    if (!parent) return
    const from = startOf(parent.depth) + extentOf(parent.data)
    const bend = startOf(parent.depth + 1) - levelGap / 2
    const corners = [
      point(from, parent.x!),
      point(bend, parent.x!),
      point(bend, branch.x!),
      point(start, branch.x!),
    ]
    node.link = `M${corners.join('L')}`
  })
  return { nodes, bounds: boundsOf(nodes), direction }
}

/** A node and all below it, in reading order. */
export const branchOf = (node: PlacedNode): PlacedNode[] => [node, ...node.children.flatMap(branchOf)]

/** Places a tree that grows sideways as an outline, where its levels have no room beside each other. */
export function layOutOutline(data: TreeNode, options: Options): Drawing {
  const nodes = branchOf(sized(data, options))
  const { direction } = options
  const side = direction === 'RL' ? -1 : 1
  let top = 0
  for (const node of nodes) {
    const { width, height, depth, parent } = node
    const start = depth * indent
    node.x = side * (start + width / 2)
    node.y = top + height / 2
    top += height + siblingGap
    if (!parent) continue
    node.link = `M${side * (start - indent / 2)},${parent.y + parent.height / 2}V${node.y}H${side * start}`
  }
  return { nodes, bounds: boundsOf(nodes), direction, isOutline: true }
}

const arrows: Record<TreeDirection, [parent: string, child: string, previous: string, next: string]> = {
  LR: ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'],
  RL: ['ArrowRight', 'ArrowLeft', 'ArrowUp', 'ArrowDown'],
  TB: ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'],
}

/** The node that a key leads to: arrows follow the picture. Nothing for a key that doesn't move. */
export function nodeAfterKey(
  { nodes, direction, isOutline }: Drawing,
  from: PlacedNode,
  key: string,
): PlacedNode | undefined {
  if (key === 'Home') return nodes[0]
  if (key === 'End') return nodes.at(-1)
  const move = arrows[direction].indexOf(key)
  if (move < 0) return undefined
  const row = isOutline ? nodes : nodes.filter(({ depth }) => depth === from.depth)
  const index = row.indexOf(from)
  return [from.parent, from.children[0], row[index - 1], row[index + 1]][move] ?? from
}
