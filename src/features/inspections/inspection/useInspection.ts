import dayjs from 'dayjs'
import { computed, reactive, watch } from 'vue'
import type { RecordAddress } from '@/catalog'
import { newRecordId } from '@/core/recordId'
import { isSameContent } from '@/core/records/mergeRecord'
import { type EntityDetail, NotSaved } from '@/framework/records/entityDetail'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import {
  attempt,
  entityService,
  myalert,
  type RecordScreenProps,
  t,
  type TulanRecord,
  useEntityDetail,
  useNavigation,
} from '@/framework/recordScreen'
import { clock } from '@/ui/clock'
import { calculateScore, isChanged, type Lack, lacksOf, nameFor, revert } from './checklist'
import { type Inspection, inspectionClass } from './inspection'
import { removeDraft } from './inspectionDrafts'
import inspectionModule from './module'
import { canAddFinding, useAttachments } from './useAttachments'
import { type Checklist, useChecklist } from './useChecklist'
import { useInspectionDraft } from './useInspectionDraft'

export interface InspectionProps extends RecordScreenProps {
  /** Is edited in place. */
  inspection: Inspection
}

function start(inspection: Inspection): void {
  inspection._id ??= newRecordId()
  inspection._class ??= inspectionClass
  inspection.creationDate ??= dayjs(clock.now()).startOf('day').valueOf()
  inspection.name ||= nameFor(inspection)
}

/** The life cycle of an inspection with its answers. */
export function useInspection(props: InspectionProps) {
  const isNew = !!props.isNew
  const isDraft = isNew && !!props.inspection._id
  if (isNew) start(props.inspection)
  const { go, isLeft } = useNavigation()
  let completes = false

  const screen: EntityDetail<Inspection> = useEntityDetail<Inspection>({
    module: inspectionModule,
    props,
    record: () => props.inspection,
    after: { delete: 'inspections' },
    postSave({ _id, completed }) {
      removeDraft(_id!)
      const message = t(completed ? 'INSPECTION.COMPLETED' : 'INSPECTION.TO_BE_CONTINUED')
      if (screen.isQueued) myalert('pop-info', `${message} ${t('OFFLINE.ONLY_HERE')}`)
      else myalert(completed ? 'pop-success' : 'pop-info', message)
    },
    async postCancel() {
      if (screen.isNew) return discard()
      checklist.answers.forEach(revert)
      // An answer was stored with what was added to it.
      const score = scoreOf()
      if (scoreBefore && !isSameContent(score, scoreBefore))
        await screen.sendRecord(() => entityService.update('inspection', { ...record, ...score }))
    },
    postDelete: () => removeDraft(record._id!),
    async postReset() {
      checklist.forgetStored()
      record.uniqueName = await entityService.generateIdentifier('inspection', { ...record })
      await checklist.prepareChecklist()
    },
    replace: (defaults) => ({
      performActualSave: async () => defaults.performActualSave(!(await checklist.isStored())),
      async save() {
        const saved = await defaults.save()
        // It waits in the queue, and its page opens if the device can answer for it.
        const params = { inspectionId: saved._id, justSaved: 'true' }
        if (screen.isNew) await go('inspection', params, { replace: true })
        return saved
      },
    }),
  })
  const { record } = screen
  const checklist: Checklist = useChecklist(record, { isNew, isDraft })
  const scoreOf = () => (checklist.spec?.calculationNeeded ? calculateScore(checklist.answers) : undefined)
  let scoreBefore: ReturnType<typeof scoreOf>
  // The edit may begin before the answers are there.
  watch(
    () => screen.beingEdited && !!checklist.spec,
    (isReady) => isReady && (scoreBefore = scoreOf()),
    { flush: 'sync' },
  )
  // The answers come first, so that no inspection is stored as completed without them.
  screen.register({
    order: -1,
    name: t('INSPECTION.ANSWERS'),
    async save() {
      await checklist.storeAnswers()
      // They count others' answers too. A second try may come after an answer was taken back.
      record.completed = completes && mayComplete.value
      Object.assign(record, scoreOf())
    },
    changed: () => true,
  })
  useUnsavedWork(() => screen.beingEdited && checklist.answers.some(isChanged))

  /** What the server had before this form was opened stays. */
  async function discard(): Promise<void> {
    if (!(await checklist.isStored())) return void (await checklist.deleteAnswers())
    if (!checklist.wasStoredEarly()) return
    // Nobody else has seen what was made here, perhaps by mistake.
    const drop = (address: RecordAddress, { _id }: TulanRecord) =>
      attempt(() => entityService.deleteById(address, _id, { bypassApproval: true }))
    for (const { finding, actions } of checklist.answers) {
      for (const action of actions) await drop('preventive', action)
      if (finding) await drop('non-conformity', finding)
    }
    await entityService.deleteById('inspection', record._id, { bypassApproval: true })
  }

  /** A photo or a finding is added on the spot, unless this user has no way to. */
  const canWait = (lack: Lack) => lack !== 'PHOTO' && (lack !== 'FINDING' || !canAddFinding())
  const mayContinueLater = computed(
    () => !screen.isValid || checklist.open.some((answer) => lacksOf(answer).some(canWait)),
  )
  const mayComplete = computed(() => !!checklist.spec && screen.isValid && !checklist.open.length)

  return {
    screen,
    checklist,
    attachments: useAttachments(record, checklist, {
      checkFields: screen.checkFields,
      justSaved: props.justSaved,
    }),
    ...useInspectionDraft(screen, checklist),
    completion: reactive({
      mayContinueLater,
      mayComplete,
      async save({ continueLater = false } = {}): Promise<Inspection> {
        // It may be incomplete, but has what is typed and still looked for.
        if (continueLater && !(await screen.checkFields()) && isLeft())
          throw new NotSaved('The form was left before it was saved')
        if (!screen.busy) completes = !continueLater
        return screen.save()
      },
    }),
  }
}
