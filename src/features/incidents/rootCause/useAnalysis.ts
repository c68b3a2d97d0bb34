import { computed, watch } from 'vue'
import { createReference } from '@/core/records/references'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { provideHostRecord } from '@/framework/records/hostRecord'
import { entityService, page, t, useEntityDetail, useRead } from '@/framework/recordScreen'
import { isNamed, joinAnalyses, rebuildCauses, withoutWorkingMembers } from './causes'
import { type RootCauseAnalysis, rootCauseAnalysisClass, type RootCauseOwner } from './rootCause'
import { useCauseActions } from './useCauseActions'
import { useCauses } from './useCauses'

async function findAnalysis({ _id }: RootCauseOwner): Promise<RootCauseAnalysis | undefined> {
  const [stored] = await entityService.queryList<RootCauseAnalysis>('root-cause', {
    rootCauseOwnerEntityIds: [_id],
  })
  return stored
}

async function retrieveRootCauseAnalysisForOwner(owner: RootCauseOwner): Promise<RootCauseAnalysis> {
  return (
    (await findAnalysis(owner)) ?? {
      _class: rootCauseAnalysisClass,
      companyRef: owner.companyRef,
      ownerId: owner.ownerId,
      rootCauseAnalysisOwnerEntityRef: createReference(owner),
    }
  )
}

/** The right to edit its owner is not yet the right to write an analysis. */
function mayWrite({ _id, createdByRef }: RootCauseAnalysis): boolean {
  const user = page.user!
  if (!_id) return user.hasPermission('ROOTCAUSE_CREATE')
  const isOwn = !createdByRef || createdByRef._id === user._id
  return (
    user.hasPermission('ROOTCAUSE_MODIFY_CREATEDBY_ALL') ||
    (isOwn && user.hasPermission('ROOTCAUSE_MODIFY_CREATEDBY_SELF'))
  )
}

/**
 * The analysis of a record, as a part of that record's save: the owner, the analysis, the actions that don't
 * know it yet, and the owner again if it doesn't either.
 */
export function useAnalysis(owner: EntityDetail<RootCauseOwner>, given?: RootCauseAnalysis) {
  const read = useRead(
    () => owner.record._id,
    async () => {
      const analysis = given ?? (await retrieveRootCauseAnalysisForOwner(owner.record))
      return { analysis, storedId: analysis._id, isWritable: mayWrite(analysis) }
    },
  )
  const name = t('incident-new.ROOT_CAUSE_ANALYSIS')
  const screen = useEntityDetail<RootCauseAnalysis>({
    address: 'root-cause',
    record: () => read.data?.analysis,
    rights: { canRequestModification: false },
    withHost: { order: 20, name, onlyIfFilledIn: ({ content }) => !!content?.items?.length },
    prepare({ content }) {
      if (content) content.items = rebuildCauses((content.items ?? []).map(withoutWorkingMembers))
    },
    replace: ({ performActualSave }) => ({
      async performActualSave(isNew) {
        const begun = isNew && (await findAnalysis(owner.record))
        if (begun) Object.assign(analysis, joinAnalyses(begun, analysis))
        return performActualSave(isNew && !begun)
      },
    }),
    preSave() {
      // An analysis that has only its empty first cause keeps it.
      if (causes.items.some(isNamed)) causes.cleanNotPresentItems()
    },
  })
  // The analysis is a section of the owner's page, and no record within it.
  provideHostRecord(owner)

  const analysis = screen.record
  const causes = useCauses(analysis)
  const actions = useCauseActions(analysis, owner.record, () => read.data?.storedId)
  const beingEdited = computed(() => owner.beingEdited && !!read.data?.isWritable)
  watch(beingEdited, causes.forgetCard)

  // Actions outlive a cancelled edit, and without their link they would be missing from their causes.
  let wasLinked = false
  function linkActions(): Promise<unknown> {
    wasLinked = true
    return actions.linkAll()
  }
  watch(
    beingEdited,
    (now) => {
      if (!now && !wasLinked && analysis._id) void actions.linkAll()
      wasLinked = false
    },
    { flush: 'post' },
  )

  const isUnknownToOwner = () =>
    !!read.data?.isWritable && !!analysis._id && owner.record.rootCauseAnalysisRef?._id !== analysis._id
  async function storeReference(): Promise<void> {
    if (!isUnknownToOwner()) return
    const { record } = owner
    const before = record.rootCauseAnalysisRef
    const reference = createReference(analysis, rootCauseAnalysisClass)
    record.rootCauseAnalysisRef = { ...reference, archived: analysis.archived }
    try {
      await owner.performActualSave(false)
    } catch (failure) {
      record.rootCauseAnalysisRef = before
      throw failure
    }
  }
  screen.register({ order: 1, name, save: linkActions, changed: actions.hasUnlinked })
  screen.register({ order: 2, name, save: storeReference, changed: isUnknownToOwner })

  return { read, analysis, causes, actions, beingEdited }
}
