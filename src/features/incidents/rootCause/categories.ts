/*
 * Finds the parent of a category, flattens a category list into choices named by their paths, and
 * builds the tree of one category with the records whose causes lie in it. Parents are looked up
 * in itemsMap, whereas the choices are gathered from items downwards, so both have to describe the
 * same tree. The list itself is left unchanged, since renamed items are copies.
 */
import type { EntityReference } from '@/core/records/types'
import type { NodeColour, TreeNode } from '@/framework/trees/treeNode'
import type { RootCauseAnalysis, RootCauseCategoryItem, RootCauseCategoryList } from './rootCause'

type Item = RootCauseCategoryItem

/** Nothing for an item of the top level. */
export const parentCategoryOf = (list: RootCauseCategoryList, id: string): Item | undefined =>
  Object.values(list.itemsMap ?? {}).find(({ children }) => children?.some(({ _id }) => _id === id))

/** What the select offers: the top level by id, then what is below each, all named by their paths. */
export function categoryChoices(list: RootCauseCategoryList, showNonSelectable = false): Item[] {
  // A child gets its path before the recursion, because the next level builds on it: A, then A >
  // B, then A > B > C.
  const below = ({ children = [], displayName }: Item): Item[] =>
    children
      .map((child) => ({ ...child, displayName: `${displayName} > ${child.name}` }))
      .flatMap((child) => [child, ...below(child)])
  const top = (list.items ?? [])
    .toSorted((one, other) => one._id.localeCompare(other._id))
    .map((item) => ({ ...item, displayName: item.name }))
  const all = [...top, ...top.flatMap(below)]
  // The groups are dropped last, as the paths of the items below them are built from theirs.
  const onlyLast = list.onlyLastChildrenSelectable && !showNonSelectable
  return onlyLast ? all.filter(({ children }) => !children?.length) : all
}

function colourOf(type: string | undefined): NodeColour {
  if (!type) return 'blue'
  // This is tested first, so a type that matches both patterns is red.
  if (/INCIDENT/i.test(type)) return 'red'
  return /NONCONFORMITY|NCR/i.test(type) ? 'yellow' : 'green'
}

interface InsightOptions {
  /** The address of a category's page. */
  hrefOf(id: string): string | undefined
  typeNameOf(owner: EntityReference): string | undefined
}

/** A category below its parent, with the records whose causes are in it or in its sub-categories. */
export function insightTree(
  list: RootCauseCategoryList,
  item: Item,
  analyses: readonly RootCauseAnalysis[],
  { hrefOf, typeNameOf }: InsightOptions,
): TreeNode {
  function ownersIn(id: string): TreeNode[] {
    const nodes = new Map<string, TreeNode>()
    for (const { content, rootCauseAnalysisOwnerEntityRef: owner } of analyses) {
      // However many causes of an analysis are in the category, it adds its owner once; without an
      // owner it is passed over.
      if (!owner || !content?.items?.some(({ categoryItemRef }) => categoryItemRef?._id === id)) continue
      const name = [owner.uniqueName, owner.name].filter(Boolean).join(' : ').slice(0, 50)
      // An owner with several analyses in one category still gets a single node.
      if (!nodes.has(name))
        nodes.set(name, {
          name,
          children: [],
          style: { fill: colourOf(owner.type) },
          hint: typeNameOf(owner),
        })
    }
    return [...nodes.values()]
  }
  const nodeOf = ({ _id, name, children = [] }: Item): TreeNode => ({
    _id,
    name,
    href: hrefOf(_id),
    children: [...children.map(nodeOf), ...ownersIn(_id)],
  })
  // An item of the top level hangs below the list itself, which gets no link.
  const parent = parentCategoryOf(list, item._id)
  const { _id, name } = parent ?? list
  return { _id, name, href: parent && hrefOf(_id), children: [nodeOf(item)] }
}
