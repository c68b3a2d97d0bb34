/*
 * Fetches the values that the root cause states need. The ids come from the address, and
 * itemOfList builds on the list that listOfItem has found. A cause without an analysis resolves to
 * null, whereas a category item that is in no list ends in NoRecord.
 */
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import { NoRecord } from '@/core/records/requests'
import type { PendingValues } from '@/framework/router/stateDef'
import type { RootCauseAnalysis, RootCauseCategoryItem, RootCauseCategoryList } from './rootCause'

export const analysisById = ({ params }: PendingValues): Promise<RootCauseAnalysis> =>
  entityService.queryById('root-cause', params.rootCauseId)

/**
 * Searches the analyses by the ids of their causes and takes the first match.
 */
export async function analysisOfCause({ params }: PendingValues): Promise<RootCauseAnalysis | null> {
  const { rootCauseLeafId } = params
  if (!rootCauseLeafId) return null
  const [first] = await entityService.queryList('root-cause', { leafIdsIn: [rootCauseLeafId] })
  return first ?? null
}

export const categoryLists = (): Promise<RootCauseCategoryList[]> =>
  referenceService.getList('root-cause-categories')

/** The list that the address names, or else the first one that has the item. */
export async function listOfItem({ params }: PendingValues): Promise<RootCauseCategoryList> {
  const { rootCauseCategoryListId: id, itemId = '' } = params
  const lists = id
    ? [await referenceService.getRootCauseCategoryList<RootCauseCategoryList>(id)]
    : await referenceService.getRootCauseCategoryLists<RootCauseCategoryList[]>()
  // Object.hasOwn ignores inherited names such as "constructor", and a missing list or map counts
  // as empty.
  const list = lists.find((one) => Object.hasOwn(one?.itemsMap ?? {}, itemId))
  if (!list) throw new NoRecord()
  return list
}

/**
 * The assertions hold because listOfItem returns only a list whose map has this item.
 */
export const itemOfList = async (values: PendingValues): Promise<RootCauseCategoryItem> =>
  (await values.rootCauseCategory).itemsMap![values.params.itemId!]!
