/*
 * Joins the preventives read for a stored analysis with those added on this page, and hands them
 * out per cause by the ids in stemmingEntityRefs. An added action refers at first only to the
 * owner and its cause; linkAll later stores the references to the analysis and its origins. The
 * list of added actions sits in a shallow ref, so changes replace the array, since a push into it
 * would not update the computed list.
 */
import { computed, reactive, shallowRef } from 'vue'
import { createReference } from '@/core/records/references'
import {
  planPreventive,
  type Preventive,
  removePreventive,
  removeStemming,
  uniqueRefs,
  usePreventivesOf,
} from '@/features/risk'
import { page, storeChanges } from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import {
  type RootCauseAnalysis,
  rootCauseAnalysisClass,
  type RootCauseLeaf,
  rootCauseLeafClass,
  type RootCauseOwner,
} from './rootCause'

const stemsFrom = ({ stemmingEntityRefs }: Preventive, id: string | undefined) =>
  !!stemmingEntityRefs?.some(({ _id }) => _id === id)

/** The corrective actions of the causes. They are records of their own, stored at once. */
export function useCauseActions(
  analysis: RootCauseAnalysis,
  owner: RootCauseOwner & Pick<Preventive, 'zoneRef' | 'locationRef'>,
  /** Of the analysis as it was read; one that is made on this page has only the actions made here. */
  storedId: () => string | undefined,
) {
  // Gives an id only to a user who may list preventives and only when there is a stored analysis;
  // otherwise the result is false or undefined.
  const read = usePreventivesOf(() => !!page.user?.hasPermission('PREVENTIVE_LIST') && storedId())
  const made = shallowRef<Preventive[]>([])
  // An action in both lists appears once, and the one made here wins because it carries the
  // references added by link.
  const all = computed(() => [
    ...(read.data ?? []).filter(({ _id }) => !made.value.some((action) => action._id === _id)),
    ...made.value,
  ])
  const of = (cause: RootCauseLeaf) => all.value.filter((action) => stemsFrom(action, cause._id))

  /** Only by the reference to the analysis are they found again. */
  const unlinked = () =>
    made.value.filter(
      (action) =>
        !stemsFrom(action, analysis._id) &&
        analysis.content?.items?.some(({ _id }) => stemsFrom(action, _id)),
    )

  async function link(action: Preventive): Promise<void> {
    // The owner is already a reference of an action that addPreventive made, which is why the
    // joined list goes through uniqueRefs.
    const stemmingEntityRefs = uniqueRefs(
      action.stemmingEntityRefs,
      createReference(analysis, rootCauseAnalysisClass),
      analysis.stemmingEntityRefs,
      createReference(owner),
    )
    // A copy, so that storeChanges gets the former and the new state side by side. If storing
    // rejects, the old object stays in the list and still counts as unlinked.
    const linked = { ...action, stemmingEntityRefs }
    await storeChanges('preventive', action, linked)
    // Read again after the wait, because linkAll runs several links at once and an array taken
    // earlier would undo the results of the others.
    made.value = made.value.map((other) => (other === action ? linked : other))
  }

  return reactive({
    read,
    of,
    hasUnlinked: () => unlinked().length > 0,
    /** One that fails has shown its message, and is tried again with the next save. */
    linkAll: () => Promise.allSettled(unlinked().map(link)),

    async addPreventive(cause: RootCauseLeaf): Promise<Preventive | undefined> {
      const action = await planPreventive(
        {
          name: '',
          creationDate: clock.now(),
          riskScoring: {},
          stemmingEntityRefs: [createReference(owner), createReference(cause, rootCauseLeafClass)],
          companyRef: analysis.companyRef,
          zoneRef: owner.zoneRef,
          locationRef: owner.locationRef,
          supervisingUserRef: page.user?.createRef(),
          temporary: false,
        },
        { hideRootCause: true, defaultShowInPlan: false },
      )
      // Without a planned action the list stays as it is, and the caller gets the empty result.
      if (action) made.value = [...made.value, action]
      return action
    },

    async deletePreventive(action: Preventive): Promise<void> {
      if (!(await removePreventive(action))) return
      const isLeft = ({ _id }: { _id?: string }) => _id !== action._id
      // Both lists are filtered: an action removed only from the added ones would come back from
      // the read ones.
      made.value = made.value.filter(isLeft)
      read.data = read.data?.filter(isLeft)
      // The owner changes only if it refers to the action: with references a and b, deleting b
      // makes the check fail and the reference goes, while an empty list passes and nothing
      // happens.
      if (!(owner.stemmingEntityRefs ?? []).every(isLeft)) removeStemming(owner, action._id)
    },
  })
}

export type CauseActions = ReturnType<typeof useCauseActions>
