export type NodeColour = 'red' | 'yellow' | 'green' | 'blue' | 'orange' | 'purple'

/** What the views of a hierarchy draw. Further members are ignored, and handed back with a click. */
export interface TreeNode {
  /** Its line breaks are kept. */
  name: string
  children?: readonly TreeNode[]
  _id?: string | number
  id?: string | number
  style?: { fill?: NodeColour }
  /** Makes the node a link. */
  href?: string
  /** Says in words what the colour says. */
  hint?: string
}

/** From the root to the leaves: left to right, right to left, or top to bottom. */
export type TreeDirection = 'LR' | 'RL' | 'TB'

/** A dendrogram has all leaves on one line; the other keeps each next to its parent. */
export type TreeLayout = 'compact-box' | 'dendrogram'
