import type { RootCauseAnalysis, RootCauseLeaf } from './rootCause'

export type Move = 'up' | 'down' | 'left' | 'right'

type Causes = readonly RootCauseLeaf[]

/** Siblings are in the order in which they stand in the list. Without a parent, the top level. */
export const childrenOf = (items: Causes, parentId?: string): RootCauseLeaf[] =>
  items.filter(({ parentLeafId }) => (parentLeafId || undefined) === (parentId || undefined))

/** Numbers the causes and returns them in tree order. One whose parent is lost goes to the top level. */
export function rebuildCauses(items: Causes): RootCauseLeaf[] {
  const ordered = new Set<RootCauseLeaf>()
  let topLevel = 0
  function add(cause: RootCauseLeaf, index: string, depth: string[]): void {
    ordered.add(Object.assign(cause, { index, depth }))
    const children = childrenOf(items, cause._id).filter((child) => !ordered.has(child))
    for (const [place, child] of children.entries())
      add(child, `${index}.${place + 1}`, [...depth, child._id])
  }
  const ids = new Set(items.map(({ _id }) => _id))
  const roots = items.filter(({ parentLeafId }) => !ids.has(parentLeafId ?? ''))
  // What is left after the roots are causes that are each other's parents.
  for (const cause of [...roots, ...items]) {
    if (ordered.has(cause)) continue
    delete cause.parentLeafId
    add(cause, String(++topLevel), [])
  }
  return [...ordered]
}

export function movesOf(items: Causes, cause: RootCauseLeaf): Record<Move, boolean> {
  const siblings = childrenOf(items, cause.parentLeafId)
  const [up, down] = [siblings[0] !== cause, siblings.at(-1) !== cause]
  const left = !!cause.parentLeafId
  return { up, down, left, right: up && !(left && down) }
}

/** Moves a cause with its branch. The causes are given, and returned, in tree order. */
export function moveCause(items: Causes, cause: RootCauseLeaf, move: Move): RootCauseLeaf[] {
  const others = items.filter((other) => other !== cause)
  const siblings = childrenOf(items, cause.parentLeafId)
  const at = (place: number) => rebuildCauses(others.toSpliced(place, 0, cause))
  if (move === 'up') return at(others.indexOf(siblings[siblings.indexOf(cause) - 1]!))
  if (move === 'down') return at(others.indexOf(siblings[siblings.indexOf(cause) + 1]!) + 1)
  if (move === 'right') {
    cause.parentLeafId = items[items.indexOf(cause) - 1]!._id
    return at(others.length)
  }
  const parent = others.find(({ _id }) => _id === cause.parentLeafId)!
  cause.parentLeafId = parent.parentLeafId
  return at(parent.parentLeafId ? others.length : others.indexOf(parent) + 1)
}

/** Without a cause and all that is below it. */
export function removeCause(items: Causes, { _id }: RootCauseLeaf): RootCauseLeaf[] {
  const gone = new Set([_id])
  for (const cause of items) if (gone.has(cause.parentLeafId ?? '')) gone.add(cause._id)
  return rebuildCauses(items.filter((cause) => !gone.has(cause._id)))
}

/** An analysis that somebody else has begun meanwhile, with the causes that were entered here; its method stays. */
export function joinAnalyses(begun: RootCauseAnalysis, own: RootCauseAnalysis): RootCauseAnalysis {
  const causes = [begun, own].flatMap(({ content }) => content?.items ?? [])
  const items = rebuildCauses([...new Map(causes.map((cause) => [cause._id, cause])).values()])
  return { ...begun, content: { ...own.content, ...begun.content, items } }
}

export const isNamed = ({ name }: RootCauseLeaf): boolean => !!name?.trim()

/** A stored cause without what older clients sent along of their screen. */
export function withoutWorkingMembers(cause: RootCauseLeaf): RootCauseLeaf {
  const working =
    /^(children|preventives|newPreventive|preventiveBeingEdited|being(Edited|Updated)|movable.+)$/
  return Object.fromEntries(Object.entries(cause).filter(([name]) => !working.test(name))) as RootCauseLeaf
}
