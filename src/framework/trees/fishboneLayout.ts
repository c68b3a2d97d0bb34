import { boundsOf, branchOf, type Drawing, lineHeight, padding, type PlacedNode, wrap } from './treeLayout'
import type { TreeNode } from './treeNode'

/** How far a bone leans towards the tail for each pixel that it leaves the spine. */
const lean = 0.2
const usualLine = 50
const shortestBone = 56
const indent = 14
const ribGap = 8
const boneGap = 14
/** Of a bone's label, towards the head. */
const overhang = 48
const tailLength = 28

export interface Fishbone extends Drawing {
  /** SVG paths. The lines of ribs and twigs are the links of their nodes. */
  spine: string
  bones: string
  /** The tail fin and the arrow into the head, to be filled. */
  ends: string
}

type Measure = (text: string) => number

function sized(data: TreeNode, measure: Measure, most: number, key = '0', parent?: PlacedNode): PlacedNode {
  const depth = parent ? parent.depth + 1 : 0
  const lines = data.name.split('\n').flatMap((line) => wrap(line, parent ? most : usualLine))
  const room = [8, 3][depth] ?? -1
  const node: PlacedNode = {
    key,
    data,
    lines,
    isUpright: false,
    isPlain: depth > 1,
    depth,
    parent,
    children: [],
    x: 0,
    y: 0,
    width: Math.ceil(Math.max(...lines.map(measure))) + 2 * (padding.x + Math.max(room, 0)),
    height: lines.length * lineHeight + 2 * (padding.y + room),
  }
  node.children = (data.children ?? []).map((child, index) =>
    sized(child, measure, most, `${key}.${index}`, node),
  )
  return node
}

const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)
const heightOf = (rib: PlacedNode) => sum(branchOf(rib).map(({ height }) => height))
const leftOf = ({ x, width }: PlacedNode) => x - width / 2
const bottomOf = ({ y, height }: PlacedNode) => y + height / 2

/** A rib's text stands on its line, and what is below it hangs under the line as an outline. */
function placeRib(rib: PlacedNode, top: number): void {
  const rows = branchOf(rib)
  const inset = ({ depth }: PlacedNode) => (depth - rib.depth) * indent
  let y = top
  for (const row of rows) {
    row.y = y + row.height / 2
    y += row.height
  }
  const farthest = ({ y: middle, height }: PlacedNode) => Math.abs(middle) + height / 2
  const left = Math.min(...rows.map((row) => -lean * farthest(row) - row.width - inset(row))) - 2
  for (const row of rows) row.x = left + inset(row) + row.width / 2
}

/** Places a bone that meets the spine at x = 0; `side` is -1 above the spine and 1 below. */
function placeBone(bone: PlacedNode, side: number, length: number): void {
  const gap = (length - sum(bone.children.map(heightOf))) / (bone.children.length + 1)
  let top = (side < 0 ? -length : 0) + gap
  for (const rib of bone.children) {
    placeRib(rib, top)
    top += heightOf(rib) + gap
  }
  bone.x = -lean * length - Math.max(0, bone.width / 2 - overhang)
  bone.y = side * (length + bone.height / 2)
}

/** The room that bones take along the spine. They are parallel, so it is measured along their slant. */
function reachOf(bones: PlacedNode[]): { back: number; ahead: number } {
  const nodes = bones.flatMap(branchOf)
  const along = (edge: number) =>
    nodes.map(
      ({ x, y, width, height }) => x + (edge * width) / 2 + lean * (Math.abs(y) + (edge * height) / 2),
    )
  return { back: -Math.min(0, ...along(-1)), ahead: Math.max(0, ...along(1)) }
}

function linkOf(node: PlacedNode, joint: number): string {
  if (node.depth === 2) return `M${leftOf(node)},${bottomOf(node)}H${joint - lean * Math.abs(bottomOf(node))}`
  const parent = node.parent!
  return `M${leftOf(parent) + padding.x + 2},${bottomOf(parent)}V${node.y}H${leftOf(node) + padding.x / 2}`
}

/**
 * Places a hierarchy as a fishbone: the root is the head on the right, its children are bones that alternate
 * above and below the spine, theirs are ribs. Nothing covers anything else, at any depth.
 *
 * @example layOutFishbone(effect, (text) => text.length * 7)
 */
export function layOutFishbone(data: TreeNode, measure: Measure, longestLine = usualLine): Fishbone {
  const head = sized(data, measure, longestLine)
  const needed = ({ children }: PlacedNode) => sum(children.map(heightOf)) + (children.length + 1) * ribGap
  const lengths = [0, 1].map((side) =>
    Math.max(shortestBone, ...head.children.filter((_bone, index) => index % 2 === side).map(needed)),
  )

  let bones = ''
  let joint = 0
  for (let first = 0; first < head.children.length; first += 2) {
    const pair = head.children.slice(first, first + 2)
    for (const [side, bone] of pair.entries()) placeBone(bone, side ? 1 : -1, lengths[side]!)
    const { back, ahead } = reachOf(pair)
    joint += back + boneGap
    for (const node of pair.flatMap(branchOf)) node.x += joint
    for (const [side, bone] of pair.entries()) {
      bones += `M${joint},0l${-lean * lengths[side]!},${(side ? 1 : -1) * lengths[side]!}`
      for (const node of branchOf(bone).slice(1)) node.link = linkOf(node, joint)
    }
    if (first + 2 < head.children.length) joint += ahead
  }

  const nodes = branchOf(head)
  const neck = joint + overhang
  head.x = neck + head.width / 2
  const tail = Math.min(0, ...nodes.map(leftOf).map((left) => left + tailLength)) - tailLength
  return {
    nodes,
    direction: 'RL',
    bones,
    spine: `M${tail + tailLength / 2},0H${neck - 10}`,
    ends: `M${tail},-18l${tailLength},18l${-tailLength},18l9,-18Z M${neck},0l-14,-8v16Z`,
    bounds: boundsOf([...nodes, { x: tail + tailLength / 2, y: 0, width: tailLength, height: 36 }]),
  }
}
