/*
 * Holds two versions of a question: stored as the server has it and byId as the user edits it;
 * their difference tells what to save. Reading fills both through keep, the editor changes byId,
 * save sends the changed ones and restore copies stored over byId again. The order of the
 * questions lives in the record's sections and is compared separately with a snapshot.
 */
import { reactive, ref, shallowReactive, watch } from 'vue'
import { createReference } from '@/core/records/references'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { entityService, page, storeChanges, t, useRead } from '@/framework/recordScreen'
import {
  type ChecklistSpec,
  type ChecklistSpecItem,
  checklistSpecItemClass,
  type ChecklistSpecSection,
  choiceType,
} from './checklistSpec'
import { questionIdsOf, readQuestions } from './questions'
import { removeItems } from './sections'

const address = 'checklist-spec-item'

/** The questions of the template on a screen: read with it, edited one at a time, and stored before it. */
export function useQuestions(screen: EntityDetail<ChecklistSpec>) {
  const { record } = screen
  const isExtended = !!page.user?.isModuleEnabled('CHECKLIST_EXTENDED')
  const byId = reactive(new Map<string, ChecklistSpecItem>())
  /** As the server has them. */
  const stored = shallowReactive(new Map<string, ChecklistSpecItem>())
  const openId = ref<string>()

  // The copy keeps edits away from the stored version; with one shared object no change would
  // show.
  function keep(question: ChecklistSpecItem): void {
    stored.set(question._id, question)
    byId.set(question._id, copyOf(question))
  }

  // For an id that neither map has, both sides are undefined and equal, so a first read is kept; a
  // later read leaves edited questions alone.
  const isChanged = ({ _id }: ChecklistSpecItem) =>
    JSON.stringify(byId.get(_id)) !== JSON.stringify(stored.get(_id))
  const read = useRead(async () => {
    for (const question of await readQuestions(record)) if (!isChanged(question)) keep(question)
    return true
  })

  // References whose question was not read drop out here.
  const all = () => questionIdsOf(record).flatMap((id) => byId.get(id) ?? [])
  const unsaved = () => all().filter(isChanged)

  async function save(): Promise<void> {
    openId.value = undefined
    for (const question of unsaved()) {
      const before = stored.get(question._id)
      const answer = before
        ? await storeChanges(address, before, question)
        : await entityService.create(address, question)
      // Kept one by one, so after a failure the next save sends just the questions still
      // outstanding.
      keep({ ...copyOf(question), ...answer })
    }
  }

  const isUnsaved = () => unsaved().length > 0
  const arrangement = () => JSON.stringify(record.sections)
  let arranged = arrangement()
  watch(
    () => screen.beingEdited,
    () => (arranged = arrangement()),
  )
  // Another revision has other questions, where a changed order of these would be lost.
  const changed = () => isUnsaved() || arrangement() !== arranged
  screen.register({ order: -1, name: t('CHECKLIST_SPEC.QUESTIONS'), save, changed })
  useUnsavedWork(() => screen.beingEdited && isUnsaved())

  function open(id: string | undefined): void {
    const question = id ? byId.get(id) : undefined
    // The defaults go into the working copy, so opening alone can make a question count as
    // changed.
    if (question) {
      const type = (question.fieldDataType ??= {})
      if (!isExtended) type._class ??= choiceType
      if (type._class === choiceType) question.itemWeight ||= 1
    }
    openId.value = id
  }

  return reactive({
    isExtended,
    read,
    byId,
    /** The question whose editor is shown. */
    openId,
    all,
    open,
    isNew: (id: string) => byId.has(id) && !stored.has(id),

    /** Questions often come in runs of one kind: a new one is answered like the one that is open. */
    add(section: ChecklistSpecSection): void {
      // Unnamed questions go first, so blank ones do not pile up and none serves as the model.
      // This also gives each section an itemRefs array, which the push below relies on.
      removeItems(record.sections!, (id) => byId.has(id) && !byId.get(id)!.name)
      const last = all().find(({ _id }) => _id === openId.value)
      const question: ChecklistSpecItem = {
        _id: entityService.getNewIdSync(),
        _class: checklistSpecItemClass,
        fieldDataType: copyOf(last?.fieldDataType ?? {}),
        itemWeight: last?.itemWeight ?? 1,
      }
      // Set in byId alone, it counts as new, and save creates it.
      byId.set(question._id, question)
      section.itemRefs!.push(createReference(question))
      open(question._id)
    },

    /** The question's record stays: answers may refer to it. */
    remove: (id: string) => removeItems(record.sections!, (other) => other === id),

    // New questions vanish, as stored has none of them.
    restore(): void {
      openId.value = undefined
      byId.clear()
      for (const question of stored.values()) byId.set(question._id, copyOf(question))
    },
  })
}

export type Questions = ReturnType<typeof useQuestions>
