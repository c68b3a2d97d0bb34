import type { EntityReference, TulanRecord } from '@/core/records/types'

declare module '@/ui/events' {
  interface AppEvents {
    /** A company, a department, a zone or another part of an organisation was saved or deleted. */
    OrgStructureChanged: undefined
  }
}

/** A department or a zone: both stand in a tree of their own within one company. */
export interface HierarchicalRecord extends TulanRecord {
  /** Missing at the top. */
  parentRef?: EntityReference
}

export interface TreeNode {
  _id: string
  name: string
  children: TreeNode[]
}

function childrenByParent(list: readonly HierarchicalRecord[]): Map<string, HierarchicalRecord[]> {
  const children = new Map<string, HierarchicalRecord[]>()
  for (const record of list) {
    const parentId = record.parentRef?._id
    if (parentId) children.set(parentId, [...(children.get(parentId) ?? []), record])
  }
  return children
}

/** Each record has one place, so that a loop ends. */
function nodeOf(
  record: HierarchicalRecord,
  children: Map<string, HierarchicalRecord[]>,
  placed: Set<string>,
): TreeNode {
  placed.add(record._id!)
  const below = (children.get(record._id!) ?? []).filter(({ _id }) => !placed.has(_id!))
  return {
    _id: record._id!,
    name: record.name ?? '',
    children: below.map((child) => nodeOf(child, children, placed)),
  }
}

function findNode(tree: TreeNode, id: string): TreeNode | undefined {
  if (tree._id === id) return tree
  for (const child of tree.children) {
    const found = findNode(child, id)
    if (found) return found
  }
  return undefined
}

const idsBelow = ({ children }: TreeNode): string[] =>
  children.flatMap((child) => [child._id, ...idsBelow(child)])

/** All are pure. */
export const hierarchyTreeUtils = {
  /** The whole forest. Records without their parent in the list stand at the top, as does one of each loop. */
  buildHierarchyRoots(list: readonly HierarchicalRecord[]): TreeNode[] {
    const children = childrenByParent(list)
    const ids = new Set(list.map(({ _id }) => _id))
    const placed = new Set<string>()
    const isTop = ({ parentRef }: HierarchicalRecord) => !parentRef?._id || !ids.has(parentRef._id)
    return [...list.filter(isTop), ...list].flatMap((record) =>
      placed.has(record._id!) ? [] : nodeOf(record, children, placed),
    )
  },

  /** The record with everything below it. */
  buildSubtree: (
    list: readonly HierarchicalRecord[],
    record: HierarchicalRecord | null | undefined,
  ): TreeNode | undefined => (record ? nodeOf(record, childrenByParent(list), new Set()) : undefined),

  /** Of everything below the node with the id. */
  collectSubtreeIds(tree: TreeNode | null | undefined, id: string): string[] {
    const node = tree && findNode(tree, id)
    return node ? idsBelow(node) : []
  },

  filterByIds: <Kind extends TulanRecord>(list: readonly Kind[], ids: readonly string[]): Kind[] => {
    const wanted = new Set(ids)
    return list.filter(({ _id }) => wanted.has(_id!))
  },
}
