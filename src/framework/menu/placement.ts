import { idForm, idOf, type MenuItem } from './menuItem'

/** The side menu, what it has for the open company or user, and what only the search offers. */
export type TreeName = 'main' | 'additional' | 'hidden'
export type Trees = Record<TreeName, MenuItem[]>

/** An entry that a feature adds to a tree. */
export interface Placement {
  tree: TreeName
  item: MenuItem
  /** Ids or labels from the top down, as "MENU.IMPORT.IMPORT/menu-import-safety"; the top when missing. */
  parentPath?: string
  /** Id or label of the entry that it follows. */
  after?: string
}

const copyOf = (item: MenuItem): MenuItem => ({
  ...item,
  id: idOf(item),
  subItems: item.subItems?.map(copyOf),
})

const isNamed = (name: string) => (item: MenuItem) => item.id === name || idForm(item.label) === name

/** The index that continues the list. */
function nextIndex(siblings: MenuItem[]): number {
  const last = siblings.at(-1)?.index
  return last === undefined ? siblings.length : last + 1
}

function placeByIndex(item: MenuItem, siblings: MenuItem[]): void {
  const next = nextIndex(siblings)
  const { index = next } = item
  const higher = item.index === undefined ? -1 : siblings.findIndex((sibling) => (sibling.index ?? 0) > index)
  item.index = index
  siblings.splice(higher < 0 ? Math.min(index, next) : higher, 0, item)
}

/** The list that the path leads to; without `create` only if all of its branches are there. */
function siblingsAt(path: string[], top: MenuItem[], create: boolean): MenuItem[] | undefined {
  let siblings = top
  for (const id of path) {
    let branch = siblings.find(isNamed(id))
    if (!branch) {
      if (!create) return undefined
      branch = { label: id, id, index: nextIndex(siblings) }
      siblings.push(branch)
    }
    siblings = branch.subItems ??= []
  }
  return siblings
}

/** False when its parent or neighbour is not there yet; placed all the same with `force`. */
function place({ tree, item, parentPath = '', after = '' }: Placement, trees: Trees, force = false): boolean {
  const path = parentPath.split('/').map(idForm).filter(Boolean)
  const siblings = siblingsAt(path, trees[tree], force)
  if (!siblings) return false
  const neighbour = idForm(after)
  const position = neighbour ? siblings.findIndex(isNamed(neighbour)) : -1
  if (neighbour && position < 0 && !force) return false

  const copy = copyOf(item)
  if (copy.index === 0) siblings.unshift(copy)
  else if (position >= 0) siblings.splice(position + 1, 0, copy)
  else placeByIndex(copy, siblings)
  return true
}

/** One that waits for no other waiting entry, so that a chain behind a missing neighbour keeps its order. */
function firstToForce(waiting: Placement[]): number {
  const waitsFor = ({ tree, parentPath = '', after = '' }: Placement, other: Placement) =>
    other.tree === tree &&
    [after, ...parentPath.split('/')].some((name) => name && isNamed(idForm(name))(copyOf(other.item)))
  const index = waiting.findIndex((one) => !waiting.some((other) => other !== one && waitsFor(one, other)))
  return Math.max(index, 0)
}

/**
 * The trees with all that the features add, in whatever order they came. An entry whose neighbour
 * never comes goes to the end of its parent.
 */
export function arrange(builtIn: Trees, placements: readonly Placement[]): Trees {
  const { main, additional, hidden } = builtIn
  const trees = { main: main.map(copyOf), additional: additional.map(copyOf), hidden: hidden.map(copyOf) }
  let waiting = placements
  while (waiting.length) {
    const late = waiting.filter((placement) => !place(placement, trees))
    if (late.length === waiting.length) place(late.splice(firstToForce(late), 1)[0]!, trees, true)
    waiting = late
  }
  return trees
}
