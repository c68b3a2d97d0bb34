import type { TreeNode } from '@/framework/trees/treeNode'
import { t } from '@/ui/translate'
import { parentCategoryOf } from './categories'
import { childrenOf, isNamed } from './causes'
import {
  hasCategories,
  isTree,
  type MethodInfo,
  type RootCauseCategoryList,
  type RootCauseLeaf,
  type ViewKind,
} from './rootCause'

interface View {
  label: string
  shape: 'LR' | 'RL' | 'fishbone'
  shows: 'causes' | 'categories' | 'causesByCategory'
}

export const views: Record<ViewKind, View> = {
  Tree: { label: 'ROOT_CAUSE.TREELR', shape: 'LR', shows: 'causes' },
  TreeRL: { label: 'ROOT_CAUSE.TREERL', shape: 'RL', shows: 'causes' },
  CategoryTree: { label: 'ROOT_CAUSE.CATEGORY_TREE', shape: 'LR', shows: 'categories' },
  CategoryTreeRL: { label: 'ROOT_CAUSE.CATEGORY_TREE_RL', shape: 'RL', shows: 'categories' },
  FishBone: { label: 'ROOT_CAUSE.FISHBONE', shape: 'fishbone', shows: 'causes' },
  Ishikawa: { label: 'ROOT_CAUSE.ISHIKAWA', shape: 'fishbone', shows: 'causesByCategory' },
  CategoryFishBone: { label: 'ROOT_CAUSE.CATEGORY_FISHBONE', shape: 'fishbone', shows: 'categories' },
}

const effectLine = 20
const causeLine = 50

/** The kinds that the user can choose from; `list` is the analysis' category list, if it is known. */
export function offeredViews(info: MethodInfo | undefined, list?: RootCauseCategoryList): ViewKind[] {
  if (!isTree(info)) return []
  if (!hasCategories(info)) return ['Tree', 'TreeRL', 'FishBone']
  if (!list) return []
  return list._id === 'ISHIKAWA'
    ? ['Tree', 'TreeRL', 'FishBone', 'Ishikawa', 'CategoryFishBone']
    : ['Tree', 'TreeRL', 'CategoryTree', 'CategoryTreeRL', 'FishBone', 'CategoryFishBone']
}

/** The kind that is drawn: the stored one, or the plain tree where the properties no longer allow that. */
export function shownView(info: MethodInfo | undefined, list?: RootCauseCategoryList): ViewKind | undefined {
  const kind = info?.defaultVisualization
  if (!kind || !views[kind] || (hasCategories(info) && !list)) return undefined
  if (isTree(info)) return offeredViews(info, list).includes(kind) ? kind : 'Tree'
  return hasCategories(info) || views[kind].shows === 'causes' ? kind : undefined
}

/** Breaks a text into lines of at most `width` letters, at white space where there is some. */
export function trimNamesForVisualization(text: string, width: number): string {
  const lines: string[] = []
  let rest = text
  while (rest.length > width) {
    const space = rest.slice(0, width).search(/\s\S*$/)
    lines.push(rest.slice(0, space < 0 ? width : space))
    rest = rest.slice(space < 0 ? width : space + 1)
  }
  return [...lines, rest].join('\n')
}

function effectText(name: string | undefined, { shape }: View): string {
  if (!name) return t('ROOT_CAUSE.EFFECT')
  const longest = shape === 'fishbone' ? 20 : 80
  const shown = trimNamesForVisualization(name.slice(0, longest).trimEnd(), effectLine)
  return name.length > longest ? `${shown}...` : shown
}

const markOf = ({ criticalFactor }: RootCauseLeaf): Partial<TreeNode> =>
  criticalFactor ? { style: { fill: 'red' }, hint: t('ROOT_CAUSE.CRITICAL_FACTOR') } : {}

/** One leaf for each cause, named after its category and hung below that category's ancestors. */
function categoryHierarchy(causes: RootCauseLeaf[], list: RootCauseCategoryList): TreeNode[] {
  const top: TreeNode[] = []
  const groups = new Map<string, TreeNode[]>()
  function childrenOfGroup({ _id, name }: { _id: string; name: string }): TreeNode[] {
    const known = groups.get(_id)
    if (known) return known
    const children: TreeNode[] = []
    groups.set(_id, children)
    const parent = parentCategoryOf(list, _id)
    if (parent) childrenOfGroup(parent).push({ _id, name, children })
    else top.push({ _id, name: trimNamesForVisualization(name, causeLine), children })
    return children
  }
  for (const cause of causes) {
    const item = list.itemsMap?.[cause.categoryItemRef?._id ?? '']
    const parent = item && parentCategoryOf(list, item._id)
    if (parent) childrenOfGroup(parent).push({ name: item.name, children: [], ...markOf(cause) })
  }
  return top
}

interface Subject {
  /** The name of the record that is analysed. */
  effect?: string
  items: readonly RootCauseLeaf[]
  list?: RootCauseCategoryList
}

/** What a kind of diagram shows of an analysis. A cause that has no name yet is left out. */
export function visualize(kind: ViewKind, { effect, items, list }: Subject): TreeNode {
  const view = views[kind]
  const named = items.filter(isNamed)
  const top = childrenOf(named)
  const nodeOf = (cause: RootCauseLeaf): TreeNode => ({
    _id: cause._id,
    name: view.shows === 'causes' ? trimNamesForVisualization(cause.name!, causeLine) : cause.name!,
    children: childrenOf(named, cause._id).map(nodeOf),
    ...markOf(cause),
  })
  const branches = {
    causes: () => top.map(nodeOf),
    categories: () => (list ? categoryHierarchy(top, list) : []),
    causesByCategory: () =>
      (list?.items ?? []).map(({ _id, name }) => ({
        name: trimNamesForVisualization(name, causeLine),
        children: top.filter(({ categoryItemRef }) => categoryItemRef?._id === _id).map(nodeOf),
      })),
  }
  return { _id: 0, name: effectText(effect, view), style: { fill: 'blue' }, children: branches[view.shows]() }
}
