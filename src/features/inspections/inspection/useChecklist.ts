import { computed, reactive, shallowRef } from 'vue'
import { offline } from '@/core/http/hooks'
import { changedFrom } from '@/core/records/changedFrom'
import { fillIn } from '@/core/records/fillIn'
import { isSameContent } from '@/core/records/mergeRecord'
import { otherwise } from '@/core/records/requests'
import { entityService, type TulanRecord, useRead } from '@/framework/recordScreen'
import { sendKept } from '@/framework/records/lifeCycle/draft'
import type { ChecklistSpec } from '../checklistSpec/checklistSpec'
import { readQuestions } from '../checklistSpec/questions'
import {
  type Answer,
  arrange,
  type InspectionSection,
  itemToSend,
  lacksOf,
  mayInspect,
  needsStoring,
  takeOver,
} from './checklist'
import type { Inspection } from './inspection'
import { readActions, readFindings, readItems, readPhotos, readTemplate } from './inspectionReads'

interface Prepared {
  /** Missing while none is chosen, and where the user may not read it. */
  spec?: ChecklistSpec
  sections: InspectionSection[]
}

type Fields = Record<string, unknown>
type Saved = { entity?: Fields; _queued?: boolean; offline?: boolean } & Fields

/** What the server added or changed; the other fields may have been typed in since they were sent. */
function serverFields(sent: object, answer: object): Fields {
  const { _queued, offline: _offline, entity, ...fields } = answer as Saved
  const isNews = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify((sent as Fields)[name])
  return Object.fromEntries(Object.entries(entity ?? fields).filter(isNews))
}

const stemsFrom = (id: string) => (record: TulanRecord) =>
  record.stemmingEntityRefs?.some(({ _id }) => _id === id)

/** Reads an inspection's questions and answers, and stores the answers. */
export function useChecklist(
  inspection: Inspection,
  { isNew, isDraft }: { isNew: boolean; isDraft: boolean },
) {
  /** The server has the inspection. */
  let isStored = !isNew
  /** A draft may be of a stored inspection. */
  let mayBeStored = isDraft
  let takesTags = isNew
  let tagsOfSpec: ChecklistSpec['tags']
  let firstStore: Promise<void> | undefined

  const findings = shallowRef<TulanRecord[]>([])
  const actions = shallowRef<TulanRecord[]>([])
  const attachments = reactive({
    data: undefined,
    isLoading: false,
    hasFailed: false,
    reload: () => attach(answers.value),
  })

  /** The checklist can be worked with although some of this is missing. */
  async function attach(to: Answer[]): Promise<void> {
    Object.assign(attachments, { isLoading: true, hasFailed: false })
    const [ncrs, preventives, photos] = await Promise.all([
      readFindings(inspection._id!).catch(otherwise(undefined)),
      readActions(inspection._id!).catch(otherwise(undefined)),
      readPhotos(to.flatMap(({ stored }) => stored?._id ?? [])).catch(otherwise(undefined)),
    ])
    for (const answer of to) {
      const id = answer.item._id
      if (ncrs) answer.finding = ncrs.findLast(stemsFrom(id))
      if (preventives) answer.actions = preventives.filter(stemsFrom(id))
      if (photos)
        answer.photoIds = photos.flatMap(({ _id, ownerEntityRefs }) =>
          _id && ownerEntityRefs?.some((owner) => owner._id === id) ? _id : [],
        )
    }
    findings.value = ncrs ?? findings.value
    actions.value = preventives ?? actions.value
    Object.assign(attachments, { isLoading: false, hasFailed: !ncrs || !preventives || !photos })
  }

  const read = useRead(async (): Promise<Prepared> => {
    const id = inspection._id!
    const specId = inspection.specRef?._id
    if (mayBeStored) isStored = (await entityService.queryList('inspection', { ids: [id] })).length > 0
    mayBeStored = false
    const spec = await readTemplate(specId)
    const questions = spec ? await readQuestions(spec) : []
    // The answers of a draft may have arrived without their inspection.
    const items = spec && (isStored || isDraft) ? await readItems(id) : []
    if (spec && specId === inspection.specRef?._id) {
      if (takesTags && !isStored) fillIn(inspection, { tags: [...(spec.tags ?? [])] }, { tags: tagsOfSpec })
      tagsOfSpec = spec.tags
      if (!mayInspect(spec, inspection)) delete inspection.inspectedEntityRef
    }
    const sections = spec ? arrange(spec, questions, inspection, items) : []
    if (isStored) await attach(sections.flatMap((section) => section.answers))
    return { spec, sections }
  })

  const answers = computed(() => read.data?.sections.flatMap((section) => section.answers) ?? [])
  /** Each knows by itself whether it is open, so that a tap doesn't look through all of them. */
  const states = computed(() =>
    answers.value.map((answer) => ({ answer, isOpen: computed(() => lacksOf(answer).length > 0) })),
  )
  const open = computed(() => states.value.flatMap(({ answer, isOpen }) => (isOpen.value ? answer : [])))

  const storing = new WeakMap<Answer, Promise<unknown>>()

  /** Waits for an earlier write of the same answer, which would otherwise be created twice. */
  function storeAnswer(answer: Answer): Promise<unknown> {
    async function send(): Promise<void> {
      if (!needsStoring(answer)) return
      const { stored } = answer
      const sent = itemToSend(answer)
      const saved = await sendKept((answer.sent ??= []), sent, () =>
        stored
          ? changedFrom(stored, () => entityService.update('inspection-checklist-item', sent))
          : entityService.create('inspection-checklist-item', sent),
      )
      answer.sent = undefined
      const news = serverFields(sent, saved)
      Object.assign(answer.item, news)
      answer.stored = { ...sent, ...news }
    }
    const running = (storing.get(answer) ?? Promise.resolve()).then(send, send)
    storing.set(answer, running)
    return running
  }

  /** Whoever else has the inspection open may have stored answers since this form read them. */
  async function takeStored(): Promise<void> {
    if (!isStored || offline.isOffline()) return
    const known = answers.value.map((answer) => ({ answer, stored: answer.stored }))
    const found = await readItems(inspection._id!).catch(otherwise([]))
    const items = new Map(found.map((item) => [item.specItemRef?._id, item]))
    for (const { answer, stored } of known) {
      const now = items.get(answer.question._id)
      // What was stored here meanwhile is newer.
      if (now && answer.stored === stored && !isSameContent(now, stored)) takeOver(answer, now)
    }
  }

  async function create(): Promise<void> {
    inspection.completed = false
    const sent = { ...inspection }
    const saved = await entityService.create('inspection', { ...sent, _offlineEnabled: true })
    const { _offlineEnabled, ...news } = serverFields(sent, saved)
    Object.assign(inspection, news)
    isStored = true
  }

  /** Builds the checklist anew; answers that are not stored are dropped. */
  function prepareChecklist({ keepTags = false } = {}): Promise<void> {
    takesTags = isNew && !keepTags
    read.data = undefined
    return read.reload()
  }

  const storedIds = () => answers.value.flatMap(({ stored }) => stored?._id ?? [])
  /** Answers that were stored before another template was chosen. */
  const replacedIds = new Set<string>()

  async function deleteItems(ids: string[]): Promise<void> {
    const deleteOne = async (id: string) => {
      const result = await entityService.deleteById('inspection-checklist-item', id, { bypassApproval: true })
      if (result && result.removed) replacedIds.delete(id)
    }
    await Promise.all(ids.map(deleteOne))
  }

  return reactive({
    read,
    attachments,
    spec: computed(() => read.data?.spec),
    answers,
    /** The answers that lack something, in their order. */
    open,
    findings,
    actions,

    prepareChecklist,
    changeSpec(): Promise<void> {
      for (const id of storedIds()) replacedIds.add(id)
      return prepareChecklist()
    },
    deleteAnswers: () => deleteItems([...replacedIds, ...storedIds()]),
    /** The form goes on with another new inspection. */
    forgetStored(): void {
      isStored = false
      firstStore = undefined
    },

    async isStored(): Promise<boolean> {
      await Promise.allSettled([firstStore])
      return isStored
    },
    /** This form stored the inspection early, for the sake of an attachment. */
    wasStoredEarly: (): boolean => !!firstStore,

    /** Gives the server the inspection and one answer, so that something can be attached to them. */
    async storeEarly(answer: Answer): Promise<void> {
      if (needsStoring(answer)) await takeStored()
      if (!isStored)
        await (firstStore ??= create().catch((failure: unknown) => {
          firstStore = undefined
          throw failure
        }))
      await storeAnswer(answer)
    },

    /** One failure doesn't stop the others, and rejects once all have ended. */
    async storeAnswers(): Promise<void> {
      await takeStored()
      const results = await Promise.allSettled(answers.value.map(storeAnswer))
      const failed = results.find((result) => result.status === 'rejected')
      if (failed) throw failed.reason
      const shown = new Set(storedIds())
      await deleteItems([...replacedIds].filter((id) => !shown.has(id)))
    },
  })
}

export type Checklist = ReturnType<typeof useChecklist>
