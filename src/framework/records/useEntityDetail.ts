import { computed, onScopeDispose, provide, reactive, ref, watch } from 'vue'
import { missingPartKey } from '@/core/lazyPart'
import { page } from '@/core/page'
import { newRecordId } from '@/core/recordId'
import { type FollowUp, withFollowUps } from '@/core/records/followUps'
import { continueAs, forgetVisit, forgetWhenLeft, useNavigation, useState } from '@/framework/router/router'
import { uploads } from '@/core/uploads/uploads'
import { holdDialog } from '@/ui/dialogs/dialogLayer'
import { ask } from '@/ui/dialogs/dialogs'
import { files } from '@/ui/loadFile'
import { t } from '@/ui/translate'
import { attempt } from '@/ui/attempt'
import { deletionOf } from './lifeCycle/deletion'
import { draftOf, isLost } from './lifeCycle/draft'
import type {
  Authorization,
  DetailRecord,
  EntityDetail,
  EntityDetailOptions,
  RecordActions,
  RecordState,
} from './entityDetail'
import { provideRecordForm, useRecordForm } from '../fields/form'
import { useFormFields } from '../fields/formFields'
import { useChangeNote } from './lifeCycle/history'
import { provideHostRecord } from './hostRecord'
import { useNeededReads } from './lifeCycle/neededReads'
import { oneAtATime } from './lifeCycle/oneAtATime'
import { useRecordClass } from './recordClass'
import { useRecordEvents } from './recordEvents'
import { defaultRedirects, listOf, recordModuleOf } from './recordModules'
import { liveRecord } from './liveRecord'
import { useRecordPlace } from './recordPlace'
import { revisionsOf } from './lifeCycle/revisions'
import { rightsOver } from './lifeCycle/rights'
import { useSaving } from './lifeCycle/saving'
import { useUnsavedWork } from './lifeCycle/unsavedWork'

async function isGivenUp(): Promise<boolean> {
  const answer = await ask({
    title: t('BOOTBOX.CANCEL'),
    message: ' ',
    buttons: [
      { label: t('FORMS.YES'), value: true, style: 'danger' },
      { label: t('FORMS.NO'), value: false, style: 'success' },
    ],
  })
  return answer === true
}

/**
 * Gives a screen the life cycle of one record: view, edit, save, cancel, delete and revise, as a page, in a
 * dialog or embedded in another record.
 *
 * @example
 * const props = defineProps<RecordScreenProps & { zone: Zone }>()
 * const screen = useEntityDetail({ module: zoneModule, props, record: () => props.zone })
 * const { record } = screen
 */
export function useEntityDetail<Kind extends DetailRecord>(
  options: EntityDetailOptions<Kind>,
): EntityDetail<Kind> {
  const { props = {}, withHost } = options
  const module = options.module && recordModuleOf(options.module)
  const address = options.address ?? module?.address
  if (!address) throw new Error('A record screen needs a module or an address')
  const { host, wizard, place, leave, showAsStored, tellStored } = useRecordPlace<Kind>({
    ...(module && defaultRedirects(module)),
    ...options.after,
  })
  const { reload } = useNavigation()
  const editor = withHost && host

  const source = computed(options.record)
  const record = computed(() => reactive(source.value ?? {}) as Kind)
  const isNew = ref(false)
  const isOpen = ref(false)
  const justSaved = ref(!!props.justSaved)
  const beingEdited = computed(() => (editor ? editor.beingEdited : !!wizard || isOpen.value))
  const modificationAuthorization = ref<Authorization>()
  const { busy, exclusive } = oneAtATime()
  holdDialog(() => busy.value)
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  const draft = draftOf(() => record.value, options)
  const fields = useFormFields()
  const needed = useNeededReads()
  const recordClass = useRecordClass(address, () => record.value)
  const note = useChangeNote<Kind>(options.allowEmptyHistoryDescription)
  const { deletionAuthorization, ...rights } = rightsOver(() => record.value, options.rights)

  const state: RecordState<Kind> = {
    address,
    place,
    isSavedByHost: !!(editor ?? wizard),
    get justSaved() {
      return justSaved.value
    },
    record: liveRecord(() => record.value),
    get stored() {
      return draft.stored()
    },
    get isLoading() {
      return !source.value
    },
    get isNew() {
      return isNew.value
    },
    get beingEdited() {
      return beingEdited.value
    },
    get isViewed() {
      return !isNew.value && !beingEdited.value
    },
    get busy() {
      return busy.value
    },
    get failedPart() {
      return saving.failedPart.value
    },
    get failedBeforeRecord() {
      return saving.failedBeforeRecord.value
    },
    get mayBeStored() {
      return saving.unanswered.value.length > 0
    },
    get isQueued() {
      return saving.isQueued()
    },
    get list() {
      // What is entered in a dialog is often listed on the page behind it.
      const list = place === 'page' && module ? listOf(module.states, record.value) : undefined
      return list && { ...list, title: module!.listTitle }
    },
    get invalidFields() {
      return fields.invalid.value
    },
    get isValid() {
      return !fields.unfinished.value.length
    },
    get modificationAuthorization() {
      return modificationAuthorization.value
    },
    get deletionAuthorization() {
      return page.user ? deletionAuthorization(page.user) : 'NOT_AUTHORIZED'
    },
    get keepsHistory() {
      return recordClass.has('HistoryOwner') && !!page.user?.isModuleEnabled('ENTITY_HISTORY')
    },
    get hasAiSuggestion() {
      return recordClass.has('AiFeedableOwnableEntity')
    },
    get relatedRecords() {
      const { archived, state = '' } = record.value
      const isClosed = archived || ['AwaitingApproval', 'Refused'].includes(state)
      return isClosed || page.user?.isEmployeeUser() ? [] : (options.relatedRecords ?? [])
    },
    get awaitsDecision() {
      return !!options.decision && record.value.state === 'AwaitingApproval'
    },
    get isSuperseded() {
      return !!record.value.archived && record.value.archivementInfo?.reason === 'revision'
    },
    get hasLaterRevision() {
      const latest = options.latestRevision?.()?._id
      return !!record.value.archived && !!latest && latest !== record.value._id
    },
    implements: recordClass.has,
    async checkFields(whileTyping) {
      await needed.arrive()
      // Whoever has left the form meanwhile wants nothing saved.
      return (await fields.check(whileTyping)) && !isLeft
    },
    registerField: fields.register,
    needs: (read, isNeeded) => (editor ? editor.needs(read, isNeeded) : needed.add(read, isNeeded)),
    refuseWhile: (isRefused) => saving.refuseWhile(isRefused),
    countFrom: draft.countFrom,
    register: (part) => saving.register(part),
    sendRecord: (send) => saving.sendRecord(send),
    renew(newest) {
      if (!beingEdited.value) draft.settle()
      draft.renew(newest)
    },
    keptEdit: () => draft.edit(isNew.value),
    continueEdit(edit) {
      screen.touch()
      // One with an id of its own is stored once in any case.
      if (isNew.value) saving.unanswered.value = edit.sent?.filter(({ _id }) => !_id).toReversed() ?? []
      return draft.editAgain(edit, isNew.value)
    },
    touch(event) {
      if (!beingEdited.value) return
      draft.touch(isNew.value)
      saving.touch(event)
    },
    async describeChange(action = 'save', step) {
      if (isNew.value || !(await recordClass.hasEventually('HistoryOwner'))) return true
      return !screen.keepsHistory || note.ask(action, step)
    },
    async approve() {
      await options.decision?.approve()
    },
    async reject() {
      if (await screen.describeChange('save', t('ACTIONS.DENY'))) await options.decision?.reject()
    },
    async changeState(target, { field = 'state', save, label } = {}) {
      if (!(await screen.describeChange('save', label))) return
      await saveWith({ [field]: target } as Partial<Kind>, save && (() => save(target)))
      // A save of the screen's own may have gone round the note.
      await attempt(() => note.store(record.value))
    },
  }
  // The actions are added below.
  const screen = state as EntityDetail<Kind>

  const saving = useSaving(screen, options, {
    draft,
    note: note.part,
    isOfflineCapable: async () => options.offlineEnabled || recordClass.hasEventually('OfflineCapableEntity'),
    onStored() {
      // What waits on the device has no page yet.
      if (isNew.value && !saving.isQueued()) showAsStored(record.value)
      isNew.value = false
      tellStored(record.value)
    },
    async onSaved(event, isQueued) {
      fields.forget()
      if (saving.hasTypedOn()) return
      if (event === 'create' && isQueued && place === 'page') return startAnew()
      const stays = options.staysInEditMode
      isOpen.value = typeof stays === 'function' ? stays() : event === 'update' && !!stays
      await leave(event, record.value)
    },
  })

  /** A record saved without a connection has no page yet: the form is there for the next one. */
  async function startAnew(): Promise<void> {
    if (options.keepsQueuedEntry) return
    if (options.needsConnection) {
      isOpen.value = false
      return void (await leave('cancelNew', record.value))
    }
    // The server may have had the last one before: the form has gone on at its address.
    const { name, params } = useState()
    if (!isLeft) continueAs(name, params)
    // What was entered beside the record goes only with the page.
    if (!options.postReset && (await reload())) return
    draft.startAnew()
    fields.startAnew()
    const needsId = !!record.value._id || (await recordClass.hasEventually('OfflineCapableEntity'))
    record.value._id = needsId ? newRecordId() : undefined
    isNew.value = true
    await options.postReset?.()
  }

  /** Saves the record with other values, which it loses again when they could not be stored. */
  async function saveWith(values: Partial<Kind>, save: () => unknown = screen.save): Promise<void> {
    const own = record.value
    const before = { ...own }
    // What the page has taken over since it was opened is no change of this user's.
    if (!beingEdited.value && !draft.hasSent(values)) draft.settle()
    Object.assign(own, values)
    try {
      await save()
    } catch (failure) {
      if (!saving.isHalfDone()) {
        for (const name of Object.keys(values) as (keyof Kind)[]) own[name] = before[name]
        // For the next try, which finds out whether it is done.
        if (!isLost(failure)) note.forget()
      }
      throw failure
    }
  }

  async function onDeleted(): Promise<void> {
    isOpen.value = false
    await attempt(() => options.postDelete?.())
    await leave('delete', record.value)
  }

  const { followRevision, ...revisionActions } = revisionsOf<Kind>(screen, options, {
    draft,
    hasChangedPart: saving.hasChangedPart,
    leave,
    saveWith,
    overNewest: saving.overNewest,
  })
  const defaults: RecordActions<Kind> = {
    ...saving.actions,
    ...rights,
    ...deletionOf(screen, { note, onDeleted }),
    ...revisionActions,

    async edit() {
      await options.preEdit?.()
      // It was given for a step that may be done already.
      note.forget()
      draft.keep()
      isOpen.value = true
      justSaved.value = false
    },
    isRevisable: () => recordClass.hasEventually('RevisableEntity'),
    async editIfApplicable() {
      await followRevision()
      let mustRevise = false
      // If the check fails, the record is edited and the server may still refuse the change.
      await attempt(async () => (mustRevise = (await screen.isRevisable()) && (await screen.mustRevise())))
      await (mustRevise ? screen.confirmAndCreateRevision() : screen.edit())
    },
    async cancel() {
      if (isNew.value && place === 'page' && !(await isGivenUp())) return
      const found = await saving.findOnClosing()
      // A record can have been made while a part of it still could not be saved, or without an answer.
      const event = found || saving.wasCreated() ? 'create' : isNew.value ? 'cancelNew' : 'cancel'
      draft.restore()
      if (found) Object.assign(record.value, found)
      for (const part of [saving, fields, note]) part.forget()
      isOpen.value = false
      await options.postCancel?.()
      await leave(event, record.value)
    },
  }
  const actions = { ...defaults, ...options.replace?.(defaults) }
  Object.assign(screen, actions, {
    save: exclusive(async () => {
      await needed.arrive()
      await followRevision()
      return withFollowUps({ record: record.value, ...saving.sent }, actions.save)
    }),
    deleteEntity: exclusive(actions.deleteEntity),
    createRevision: exclusive(actions.createRevision),
    rollbackRevision: exclusive(actions.rollbackRevision),
  })

  /** Edit mode was asked for at the start; it begins once the user is known to have the right. */
  let isEditRequested = false
  watch(
    source,
    () => {
      draft.arrive()
      isNew.value = !!props.isNew || !record.value._id
      isOpen.value = isNew.value
      isEditRequested = !isNew.value && !!props.beingEdited
    },
    { immediate: true },
  )
  async function readModificationRight(): Promise<void> {
    await attempt(async () => (modificationAuthorization.value = await screen.calculateModificationRight()))
    modificationAuthorization.value ??= 'NOT_AUTHORIZED'
    if (!isEditRequested) return
    isOpen.value = modificationAuthorization.value === 'AUTHORIZED' && !record.value.archived
    isEditRequested = false
    if (!isOpen.value && place === 'page') forgetVisit()
  }
  watch([source, isNew], () => isNew.value || readModificationRight(), { immediate: true })
  if (place === 'page') {
    watch(isOpen, () => isEditRequested || forgetVisit(), { flush: 'sync' })
    forgetWhenLeft(() => !isOpen.value)
  }
  useRecordEvents(address, () => record.value, onDeleted)
  useUnsavedWork(
    () =>
      beingEdited.value &&
      ((draft.isTouched() && (busy.value || !options.isKeptOnLeaving?.())) || saving.isHalfDone()),
    { question: options.questions?.leave, isSaving: () => busy.value },
  )

  /** An embedded record that has not arrived, or an optional one that was left empty. */
  function isSkipped(): boolean {
    if (screen.isLoading || withHost?.isLeftOut?.()) return true
    const isFilledIn = withHost?.onlyIfFilledIn
    if (!isFilledIn || !isNew.value || uploads.hasChosen(record.value)) return false
    return isFilledIn === true ? !draft.isTouched() : !isFilledIn(record.value)
  }

  const hostForm = (editor ?? wizard) && useRecordForm()
  provideRecordForm({
    beingEdited,
    register(field) {
      const forHost = Object.create(field, {
        valid: { value: () => isSkipped() || field.valid() },
        isUnfinished: { value: () => !isSkipped() && field.isUnfinished?.() },
      })
      const removers = [fields.register(field), hostForm?.register(forHost)]
      return () => removers.forEach((remove) => remove?.())
    },
  })
  provideHostRecord(screen)
  // Without a connection, or after a new release, a part may never come: what is typed can be saved all the same.
  provide(missingPartKey, (part) => screen.needs(part, () => beingEdited.value && !files.areGone()))

  if (wizard) onScopeDispose(wizard.register(screen.save))
  if (editor) {
    const changed = () => !isSkipped() && (isNew.value || draft.differs() || saving.hasChangedPart())
    async function save(): Promise<void> {
      if (changed()) await screen.save()
      // An unchanged record may still have new files.
      else if (!isSkipped()) await screen.waitForUploads()
    }
    const { order, name } = withHost
    function followUps(): FollowUp[] {
      const data = isNew.value && changed() && withHost?.toSend?.()
      return data
        ? [{ method: 'POST', root: 'tulan', segments: [screen.address], data }, ...saving.sent.followUps()]
        : []
    }
    const hasTypedOn = () => !isSkipped() && saving.hasTypedOn()
    const part = { order, name, save, changed, touch: screen.touch, hasTypedOn, followUps }
    onScopeDispose(editor.register(part))
    watch(beingEdited, (now) => (now ? draft.keep() : draft.restore()))
  }
  return screen
}
