import type { TreeNode } from '@/framework/trees/treeNode'

export interface CatalogueModule {
  _id: string
  name?: string
  description?: string
  features?: string
  productName?: string
  parentId?: string
  hideFromModuleList?: boolean
}

export interface HelpVideo {
  name: string
  path: string
  /** It describes the modules of `moduleIds`. */
  moduleDescriptor?: boolean
  moduleIds?: string[]
}

export interface ActiveModule {
  module?: CatalogueModule
  activationDate?: number
}

export interface ModuleRow extends CatalogueModule {
  activationDate?: number
  parentName?: string
  descriptiveVideo?: HelpVideo
}

const listed = (catalogue: readonly CatalogueModule[]) =>
  new Map(catalogue.filter((module) => !module.hideFromModuleList).map((module) => [module._id, module]))

/** The active modules as the catalogue describes them, or else as the tenant's record does. */
export function moduleRows(
  active: readonly ActiveModule[],
  catalogue: readonly CatalogueModule[],
  videos: readonly HelpVideo[],
): ModuleRow[] {
  const modules = listed(catalogue)
  const videoOf = (id: string) =>
    videos.findLast((video) => video.moduleDescriptor && video.moduleIds?.includes(id))
  return active.flatMap(({ module: own, activationDate }) => {
    if (!own) return []
    const known = modules.get(own._id)
    const parentName = modules.get(own.parentId ?? known?.parentId ?? '')?.name
    return { ...(known ?? own), activationDate, parentName, descriptiveVideo: known && videoOf(own._id) }
  })
}

/** The catalogue by product, with the active modules marked. */
export function moduleTree(
  active: readonly ActiveModule[],
  catalogue: readonly CatalogueModule[],
  texts: { root: string; active: string },
): TreeNode {
  const modules = listed(catalogue)
  const all = [...modules.values()]
  const activeIds = new Set(active.map(({ module }) => module?._id))

  const nodeOf = ({ _id, name = _id, productName }: CatalogueModule): TreeNode => ({
    _id,
    name,
    children: all.filter((child) => child.parentId === _id && child.productName === productName).map(nodeOf),
    ...(activeIds.has(_id) && { style: { fill: 'green' }, hint: texts.active }),
  })
  const topLevel = all.filter(({ parentId, productName }) => {
    const parent = modules.get(parentId ?? '')
    return !parentId || (parent && parent.productName !== productName)
  })
  const products = [...new Set(topLevel.map(({ productName }) => productName))]
  return {
    _id: 'modules',
    name: texts.root,
    children: products.map((product) => ({
      id: product,
      name: product ?? '',
      style: { fill: 'purple' },
      children: topLevel.filter(({ productName }) => productName === product).map(nodeOf),
    })),
  }
}
