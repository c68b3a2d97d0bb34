import { computed, reactive, shallowRef } from 'vue'
import { createReference } from '@/core/records/references'
import { entityService, page } from '@/framework/recordScreen'
import { isNamed, type Move, moveCause, movesOf, rebuildCauses, removeCause } from './causes'
import { type RootCauseAnalysis, type RootCauseLeaf, rootCauseLeafClass } from './rootCause'

interface Card {
  causeId: string
  /** What Cancel puts back; a new cause has none. */
  before?: Pick<RootCauseLeaf, 'name' | 'criticalFactor' | 'categoryItemRef'>
}

/** The causes of an analysis and the one edit card among them. The card edits its cause in place. */
export function useCauses(analysis: RootCauseAnalysis) {
  const items = computed({
    get: () => analysis.content?.items ?? [],
    set: (causes) => void (analysis.content!.items = causes),
  })
  const card = shallowRef<Card>()
  const edited = () => items.value.find(({ _id }) => _id === card.value?.causeId)

  function cancelItemEdit(): void {
    const [cause, before] = [edited(), card.value?.before]
    card.value = undefined
    if (cause && before) Object.assign(cause, before)
    else if (cause) items.value = removeCause(items.value, cause)
  }

  /** Closes the card with what was typed, and drops the causes that never got a name. */
  function cleanNotPresentItems(): void {
    const cause = edited()
    if (cause && !isNamed(cause)) cancelItemEdit()
    card.value = undefined
    if (!items.value.every(isNamed)) items.value = rebuildCauses(items.value.filter(isNamed))
  }

  function addNewItem(parentLeafId?: string): void {
    cleanNotPresentItems()
    const cause: RootCauseLeaf = {
      _id: entityService.getNewIdSync(),
      _class: rootCauseLeafClass,
      createdByRef: createReference(page.user!, 'com.halvestor.tulan.model.ManagingUser'),
      parentLeafId,
    }
    items.value = rebuildCauses([...items.value, cause])
    card.value = { causeId: cause._id }
  }

  return reactive({
    items,
    card,
    /** The properties of the method are fixed once the first cause has been entered. */
    canEditMethod: computed(() => {
      const [first] = items.value
      const isBeingAdded = card.value?.causeId === first?._id && !card.value?.before
      return !first || isBeingAdded || !(isNamed(first) || first.categoryItemRef)
    }),
    addNewItem,
    cancelItemEdit,
    cleanNotPresentItems,
    forgetCard: () => void (card.value = undefined),

    editItem(cause: RootCauseLeaf): void {
      if (isNamed(cause)) cleanNotPresentItems()
      else cancelItemEdit()
      const { _id: causeId, name, criticalFactor, categoryItemRef } = cause
      card.value = { causeId, before: { name, criticalFactor, categoryItemRef } }
    },
    /** Goes on with the next cause of the same level, unless a main cause was only corrected. */
    completeAddition({ parentLeafId }: RootCauseLeaf): void {
      if (parentLeafId || !card.value?.before) addNewItem(parentLeafId)
      else cleanNotPresentItems()
    },
    removeItem(cause: RootCauseLeaf): void {
      items.value = removeCause(items.value, cause)
      if (!edited()) card.value = undefined
    },
    move(cause: RootCauseLeaf, move: Move): void {
      cleanNotPresentItems()
      if (movesOf(items.value, cause)[move]) items.value = moveCause(items.value, cause, move)
    },
  })
}

export type Causes = ReturnType<typeof useCauses>
