import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'

export const rootCauseAnalysisClass = 'com.halvestor.tulan.model.rootcause.RootCauseAnalysis'
export const rootCauseLeafClass = 'com.halvestor.tulan.model.rootcause.RootCauseLeaf'
export const categoryListClass = 'com.halvestor.tulan.model.rootcause.category.RootCauseCategoryList'
export const categoryItemClass = 'com.halvestor.tulan.model.rootcause.category.RootCauseCategoryItem'

/** A record whose causes can be analysed: an incident, a near miss, a finding or a corrective action. */
export interface RootCauseOwner extends TulanRecord {
  rootCauseIsRequired?: boolean
  /** Empty while an analysis has been started and not yet stored. */
  rootCauseAnalysisRef?: Partial<EntityReference> & { archived?: boolean }
}

export type ViewKind =
  | 'Tree'
  | 'TreeRL'
  | 'CategoryTree'
  | 'CategoryTreeRL'
  | 'FishBone'
  | 'Ishikawa'
  | 'CategoryFishBone'

export interface MethodInfo {
  hierarchyType?: 'Tree' | 'TreeRL' | 'List'
  categoryType?: 'WithCategory' | 'WithoutCategory'
  criticalFactorType?: 'WithCriticalFactor' | 'WithoutCriticalFactor'
  /** The diagram that was chosen last. */
  defaultVisualization?: ViewKind
}

export interface MethodDefinition extends ReferenceItem, MethodInfo {
  _class?: string
  defaultCategoryListId?: string
}

export interface RootCauseCategoryItem extends ReferenceItem {
  children?: RootCauseCategoryItem[]
  /** Its path from the top of its list. */
  displayName?: string
}

export interface RootCauseCategoryList extends ReferenceItem {
  /** The top level. */
  items?: RootCauseCategoryItem[]
  /** The items of every level, by id. */
  itemsMap?: Record<string, RootCauseCategoryItem>
  onlyLastChildrenSelectable?: boolean
}

/** One cause. */
export interface RootCauseLeaf {
  _id: string
  _class?: string
  name?: string
  parentLeafId?: string
  /** Its number, such as "1.2.1". */
  index?: string
  /** The ids on the way to it from below the top level, so its length is the level. */
  depth?: string[]
  criticalFactor?: boolean
  categoryItemRef?: RootCauseCategoryItem | null
  createdByRef?: EntityReference
}

export interface AnalysisContent {
  methodDefinitionRef?: EntityReference
  methodInfo?: MethodInfo
  categoryListRef?: EntityReference | null
  /** The causes of every level, each followed by its branch. */
  items?: RootCauseLeaf[]
}

export interface RootCauseAnalysis extends TulanRecord {
  rootCauseAnalysisOwnerEntityRef?: EntityReference
  /** Missing until a method is chosen. */
  content?: AnalysisContent
}

export const isTree = (info?: MethodInfo): boolean =>
  info?.hierarchyType === 'Tree' || info?.hierarchyType === 'TreeRL'
export const hasCategories = (info?: MethodInfo): boolean => info?.categoryType === 'WithCategory'
export const hasCriticalFactors = (info?: MethodInfo): boolean =>
  info?.criticalFactorType === 'WithCriticalFactor'
