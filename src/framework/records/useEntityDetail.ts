import { computed, inject, type InjectionKey, onScopeDispose, provide, reactive, ref, watch } from 'vue'
import { page } from '@/core/page'
import { newRecordId } from '@/core/recordId'
import type { TulanRecord } from '@/core/records/types'
import { go, useRouter } from '@/framework/router/router'
import { ask } from '@/ui/dialogs'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { deletionOf } from './deletion'
import { draftOf } from './draft'
import {
  type Authorization,
  type DetailRecord,
  type EntityDetail,
  type EntityDetailOptions,
  NotSaved,
  type RecordActions,
  type Redirects,
} from './entityDetail'
import { provideRecordForm, useRecordForm } from './form'
import { useFormFields } from './formFields'
import { useChangeNote } from './history'
import { useRecordClass } from './recordClass'
import { recordDialogKey } from './recordDialog'
import { revisionsOf } from './revisions'
import { rightsOver } from './rights'
import { followUp, useSaving } from './saving'
import { useUnsavedWork } from './unsavedWork'

declare module '@/ui/events' {
  interface AppEvents {
    /** Another record is shown. */
    EntitySelected: { entity: TulanRecord; entityAddress: string }
    /** A request for approval was decided. */
    'command-performed': {
      approveOrReject: 'approve' | 'reject'
      request: { _class?: string; contextEntityRef?: { _id?: string } }
    }
  }
}

const hostKey: InjectionKey<EntityDetail<never>> = Symbol('record screen')

/** The record screen around a part of it; none around a part that stands alone. */
export const useHostRecord = <Kind extends DetailRecord = DetailRecord>(): EntityDetail<Kind> | undefined =>
  inject<EntityDetail<Kind> | undefined>(hostKey as never, undefined)

/** Where a page goes, with the record's id where the address has a place for it. */
function destinationOf<Kind extends TulanRecord>(
  event: keyof Redirects<Kind>,
  after: Redirects<Kind>,
  record: Kind,
) {
  const target = after[event]
  if (typeof target === 'function') return target(record)
  if (!target) return undefined
  const url = String(useRouter().stateRegistry.get(target)?.url ?? '')
  const idParam = /:(\w+Id)\b/.exec(url)?.[1]
  return {
    state: target,
    params: {
      ...(idParam && { [idParam]: record._id }),
      ...(event === 'create' && url.includes('justSaved') && { justSaved: 'true' }),
    },
  }
}

const isDiscarded = () =>
  ask({
    title: t('BOOTBOX.CANCEL'),
    message: ' ',
    buttons: [
      { label: t('FORMS.YES'), value: true, style: 'danger' },
      { label: t('FORMS.NO'), value: false, style: 'success' },
    ],
  })

/** The life of one record on the screen: seen, edited, saved, deleted, revised. */
export function useEntityDetail<Kind extends DetailRecord>(
  options: EntityDetailOptions<Kind>,
): EntityDetail<Kind> {
  const { address, props = {}, after = {}, relatedRecords = [], withHost } = options
  const host = useHostRecord()
  const hostForm = withHost && useRecordForm()
  const dialog = inject(recordDialogKey, undefined)
  const place = host ? 'part' : dialog ? 'dialog' : 'page'

  const record = computed(() => reactive(options.record()) as Kind)
  const isNew = ref(false)
  const isOpen = ref(false)
  const beingEdited = computed(() => (withHost && host ? host.beingEdited : isOpen.value))
  const busy = ref(false)
  const modificationAuthorization = ref<Authorization>('NOT_AUTHORIZED')

  const draft = draftOf(() => record.value)
  const fields = useFormFields()
  const recordClass = useRecordClass(address, () => record.value)
  const note = useChangeNote<Kind>(options.allowEmptyHistoryDescription)
  const rights = rightsOver(() => record.value, options.rights)

  async function leave(event: keyof Redirects<Kind>, about = record.value): Promise<boolean> {
    const destination = place === 'page' && destinationOf(event, after, about)
    return !!destination && go(destination.state, destination.params)
  }

  /** The form is ready for the next record. */
  async function startAnew(): Promise<void> {
    if (options.keepsQueuedEntry) return
    draft.startAnew()
    const needsId = record.value._id || (await recordClass.hasEventually('OfflineCapableEntity'))
    record.value._id = needsId ? newRecordId() : undefined
    isNew.value = true
    await options.postReset?.()
  }

  const screen = {
    address,
    place,
    get record() {
      return record.value
    },
    get isNew() {
      return isNew.value
    },
    get justSaved() {
      return !!props.justSaved
    },
    get beingEdited() {
      return beingEdited.value
    },
    get busy() {
      return busy.value
    },
    isSavedByHost: !!(withHost && host),
    get failedPart() {
      return saving.failedPart.value
    },
    get invalidFields() {
      return fields.invalid.value
    },
    get modificationAuthorization() {
      return modificationAuthorization.value
    },
    get deletionAuthorization() {
      return page.user ? rights.deletionAuthorization(page.user) : 'NOT_AUTHORIZED'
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
      return isClosed || page.user?.isEmployeeUser() ? [] : relatedRecords
    },
    get isSuperseded() {
      return !!record.value.archived && record.value.archivementInfo?.reason === 'revision'
    },
    get hasLaterRevision() {
      const latest = options.latestRevision?.()?._id
      return !!record.value.archived && !!latest && latest !== record.value._id
    },
    checkFields: fields.check,
    registerField: fields.register,
    register: (part) => saving.register(part),
    async describeChange(action = 'save') {
      if (isNew.value || !(await recordClass.hasEventually('HistoryOwner'))) return true
      return !screen.keepsHistory || note.ask(action)
    },
    async changeState(state, { field = 'state', save } = {}) {
      if (!(await screen.describeChange())) return
      await saveWith({ [field]: state } as never, save ? () => save(state) : screen.save)
    },
    touch: () => void (beingEdited.value && draft.touch(isNew.value)),
  } as EntityDetail<Kind>

  const saving = useSaving(screen, options, {
    draft,
    note: note.part,
    isOfflineCapable: () => recordClass.hasEventually('OfflineCapableEntity'),
    onStored: () => void (isNew.value = false),
    async onSaved(event, isQueued) {
      fields.forget()
      if (event === 'create' && isQueued && place === 'page') return startAnew()
      isOpen.value = event === 'update' && !!options.staysInEditMode
      if (dialog && place === 'dialog') dialog.close({ ...record.value })
      else await leave(event)
    },
  })
  /** Saves the record with other values, which it loses again when they could not be stored. */
  async function saveWith(values: Partial<Kind>, save: () => unknown = screen.save): Promise<void> {
    const own = record.value
    const names = Object.keys(values) as (keyof Kind)[]
    const before = names.map((name) => [name, own[name]] as const)
    Object.assign(own, values)
    try {
      await save()
    } catch (failure) {
      if (!saving.isHalfDone()) {
        Object.assign(own, Object.fromEntries(before))
        note.forget()
      }
      throw failure
    }
  }

  async function onDeleted(): Promise<void> {
    await followUp(() => note.store(record.value))
    isOpen.value = false
    await followUp(() => options.postDelete?.())
    if (place === 'dialog') dialog?.close()
    else await leave('delete')
  }

  const usual: RecordActions<Kind> = {
    ...saving.actions,
    ...rights,
    ...deletionOf(screen, { note, onDeleted }),
    ...revisionsOf(screen, options, { leave, saveWith }),

    async edit() {
      await options.preEdit?.()
      draft.keep()
      isOpen.value = true
    },
    isRevisable: () => recordClass.hasEventually('RevisableEntity'),
    async editIfApplicable() {
      const mustRevise = (await screen.isRevisable()) && (await screen.mustRevise())
      await (mustRevise ? screen.confirmAndCreateRevision() : screen.edit())
    },
    async cancel() {
      if (isNew.value && place === 'page' && !(await isDiscarded())) return
      const event = saving.wasCreated() ? 'create' : isNew.value ? 'cancelNew' : 'cancel'
      draft.restore()
      saving.forget()
      fields.forget()
      note.forget()
      isOpen.value = false
      await options.postCancel?.()
      if (place === 'dialog') dialog?.close(event === 'create' ? { ...record.value } : undefined)
      else await leave(event)
    },
  }

  /** One at a time: whoever comes while another runs is refused. */
  const alone =
    <Args extends unknown[], Result>(action: (...args: Args) => Promise<Result>) =>
    async (...args: Args): Promise<Result> => {
      if (busy.value) throw new NotSaved('Another action is still running')
      busy.value = true
      try {
        return await action(...args)
      } finally {
        busy.value = false
      }
    }

  const actions = { ...usual, ...options.replace?.(usual) }
  Object.assign(screen, actions, {
    save: alone(actions.save),
    deleteEntity: alone(actions.deleteEntity),
    createRevision: alone(actions.createRevision),
    rollbackRevision: alone(actions.rollbackRevision),
  })

  watch(
    options.record,
    () => {
      draft.keep()
      isNew.value = !!props.isNew || !record.value._id
      isOpen.value = isNew.value || !!props.beingEdited
    },
    { immediate: true },
  )
  watch(
    () => {
      const { _id, companyRef, companyRefs } = record.value
      return _id ?? companyRef?._id ?? companyRefs?.[0]?._id
    },
    (id) => id && events.emit('EntitySelected', { entity: record.value, entityAddress: address }),
    { immediate: true },
  )
  onScopeDispose(
    events.on('command-performed', ({ approveOrReject, request }) => {
      const isDeletion = request._class?.includes('DeleteUnownedEntityApproval')
      const isOwn = request.contextEntityRef?._id === record.value._id
      if (approveOrReject === 'approve' && isDeletion && isOwn) void onDeleted()
    }),
  )
  useUnsavedWork(() => beingEdited.value && (draft.isTouched() || saving.isHalfDone()))
  if (!isNew.value)
    void screen.calculateModificationRight().then((right) => (modificationAuthorization.value = right))

  provide(hostKey as InjectionKey<EntityDetail<Kind>>, screen)
  provideRecordForm({
    beingEdited,
    register(field) {
      const leaveAll = [fields.register(field), hostForm?.register(field)]
      return () => leaveAll.forEach((leaveForm) => leaveForm?.())
    },
  })
  if (withHost && host)
    onScopeDispose(
      host.register({
        ...withHost,
        save: () => (isNew.value || draft.differs() ? screen.save() : undefined),
        changed: () => isNew.value || draft.differs(),
      }),
    )
  return screen
}
