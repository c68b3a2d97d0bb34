import { inject, nextTick, onScopeDispose, ref, shallowReactive } from 'vue'
import { isRecord } from '@/core/http/calls'
import { offline } from '@/core/http/hooks'
import { knownUser } from '@/core/page'
import { changedFrom } from '@/core/records/changedFrom'
import { entityService } from '@/core/records/entityService'
import type { FollowUp } from '@/core/records/followUps'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { uploads } from '@/core/uploads/uploads'
import { clock } from '@/ui/clock'
import { attempt } from '@/ui/attempt'
import { dismissMessage, dismissSuccess, messagesTold, myalert, withoutSuccess } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { creationOf } from './creation'
import { type Draft, isLost } from './draft'
import { demandMerged, inTurn, readNewest, readStored } from './newest'
import {
  type EntityDetail,
  type EntityDetailOptions,
  NotSaved,
  type RecordActions,
  type SavePart,
} from '../entityDetail'
import { recordDialogKey } from '../recordDialog'

/** A save waits this long for its uploads; slower ones go on in the background. */
const longestWait = 5000

type Answer<Kind> = Kind & { entity?: Kind; _queued?: boolean; offline?: boolean }

/** The record waits on the device. */
export const isQueuedAnswer = ({ _queued, offline }: Answer<object>): boolean => !!(_queued || offline)

/** Adds the fields that the offline queue needs in order to send the record later. */
async function completeForDevice(
  record: TulanRecord & { _offlineEnabled?: boolean },
  isNew: boolean,
): Promise<void> {
  record._offlineEnabled = true
  if (isNew) record.creationDate ??= clock.now()
  if (record.createdByRef) return
  const { account, _class: type = 'com.halvestor.tulan.model.user.ManagingUser' } = await knownUser()
  const creator: EntityReference & { _class: string } = {
    _id: account._id,
    name: account.name ?? '',
    type,
    _class: type,
  }
  record.createdByRef = creator
}

/** Typing, or a key that chooses from a list; the save itself may have been asked for with Ctrl+Enter. */
const isEntry = (event?: Event): boolean =>
  event?.type === 'input' || (event instanceof KeyboardEvent && !event.ctrlKey && !event.metaKey)

/** The fields of a record and of all that is in it. */
function fieldsIn(value: unknown): [owner: Record<string, unknown>, name: string, value: unknown][] {
  if (Array.isArray(value)) return value.flatMap(fieldsIn)
  if (!isRecord(value)) return []
  return Object.entries(value).flatMap(([name, inner]) => [[value, name, inner], ...fieldsIn(inner)])
}

interface Dependencies<Kind extends object> {
  draft: Draft<Kind>
  isOfflineCapable(): Promise<boolean>
  /** Describes the change, once everything else is stored. */
  note: SavePart<Kind>
  /** The server has the record. */
  onStored(): void
  /** Everything is stored. */
  onSaved(event: 'create' | 'update', isQueued: boolean): Promise<void>
}

/** Stores a record and its parts one after the other. What is stored is not sent again after a failure. */
export function useSaving<Kind extends TulanRecord>(
  screen: EntityDetail<Kind>,
  options: EntityDetailOptions<Kind>,
  { draft, isOfflineCapable, note, onStored, onSaved }: Dependencies<Kind>,
) {
  const parts = shallowReactive(new Set<SavePart<Kind>>())
  /** What keeps the page from offering to save, beside its fields. */
  const refusals = new Set<() => string | boolean>()
  const refusal = () => [...refusals].map((isRefused) => isRefused()).find(Boolean)
  const mayBeSaved = () => screen.isValid && !refusal()
  const failedPart = ref<string>()
  const failedBeforeRecord = ref(false)
  const creation = creationOf<Kind>(screen.address)
  onScopeDispose(creation.end)

  /** The parts that an unfinished save has stored already. */
  const stored = new Set<SavePart<Kind>>()
  /** What the server had before the first of its tries that may have stored the record. */
  let former: Kind | undefined
  let isCreation = false
  /** The user has gone on typing since the record was sent. */
  let isTypedOn = false
  const hasTypedOn = (): boolean =>
    (isTypedOn && draft.differs()) || [...parts].some((part) => part.hasTypedOn?.())
  let isQueued = false
  let sending: Promise<unknown> = Promise.resolve()

  /** For whoever closes the form: a dead line doesn't keep them there. */
  const findOnClosing = () => Promise.race([creation.find(), clock.wait(longestWait).then(() => undefined)])
  if (screen.place === 'dialog') inject(recordDialogKey)?.onClosing?.(findOnClosing)

  /** Gives the form other contents, but for what was typed since the record was sent. */
  function keepTyped(change: () => void): void {
    const typed = { ...screen.record }
    change()
    if (isTypedOn) draft.typeOn(typed)
  }
  const noteSent = (send: () => Promise<Kind>) => () => {
    const answer = draft.send(send)
    isTypedOn = false
    return answer
  }
  const create = () =>
    creation.create(
      screen.record,
      noteSent(() => screen.performActualSave(true)),
    )

  /** Each change was valid, and both together aren't: the form shows them, to be corrected. */
  async function refuse(): Promise<never> {
    await screen.checkFields()
    const reason = refusal()
    myalert('pop-warning', typeof reason === 'string' ? reason : t('RECORD.CHANGED_MEANWHILE.INVALID'))
    throw new NotSaved('The merged record is not valid')
  }

  /** The form gets what others have saved since, and sends it with its own changes. */
  async function overNewest(send: () => Promise<Kind>): Promise<Kind> {
    const { record, address } = screen
    return inTurn(address, record, async () => {
      const { readNewest: read, module } = options
      // What waits on the device isn't missing on the server: it may not know it yet.
      const wasRead = !!module && !isQueued
      const newest = read === false ? undefined : await readNewest(address, record, { read, wasRead })
      const hasArrived = !!newest && draft.hasArrived(newest)
      if (hasArrived) former ??= draft.before()
      else if (!stored.has(own)) former = newest ?? draft.before()
      const merged = newest && draft.over(newest)
      if (!merged) return changedFrom(draft.before(), noteSent(send))

      await demandMerged(merged)
      const wasValid = mayBeSaved()
      const showFormer = draft.renew(newest)
      await nextTick()
      if (wasValid && !mayBeSaved()) await refuse()
      // Whoever has completed a record may not be allowed to change it any more.
      if (hasArrived && !screen.beingEdited && !draft.differs()) {
        dismissMessage(t('SERVICE_MESSAGES.MAY_BE_DONE.TRY_AGAIN'))
        return newest
      }
      return changedFrom(newest, noteSent(send)).catch((failure: unknown) => {
        // What may be stored stays: it has the changes of others.
        if (!isLost(failure)) keepTyped(showFormer)
        throw failure
      })
    })
  }

  function show(answer: Answer<Kind>): void {
    const { _queued, offline: _offline, entity, ...fields } = answer
    keepTyped(() => {
      Object.assign(screen.record, entity ?? fields)
      draft.arrive(entity ?? fields)
    })
    if (draft.isUnclear() && !isQueuedAnswer(answer)) void showWhatIsLeft()
  }

  /** What a rule of the server has emptied goes from the page too. The next save finds it out in any case. */
  async function showWhatIsLeft(): Promise<void> {
    const { record, address } = screen
    const { readNewest: read = ({ _id }: Kind) => readStored<Kind>(address, _id) } = options
    if (!read) return
    await inTurn(address, record, async () => {
      const newest = await read(record).catch(() => undefined)
      // Rows and dialogs in which the user works by now keep their objects.
      const isInUse = screen.beingEdited && draft.isBegun()
      if (newest?._id === record._id && !isInUse && !offline.isOffline()) draft.renew(newest!)
    })
  }

  /** A record of several companies names the first of them apart, which may be taken off it. */
  function followCompanies(record: TulanRecord): void {
    const { companyRef, companyRefs = [] } = record
    if (!companyRef || !companyRefs.length || !draft.hasChanged('companyRefs')) return
    if (!companyRefs.some(({ _id }) => _id === companyRef._id)) record.companyRef = companyRefs[0]
  }

  async function storeRecord(): Promise<void> {
    const { record, isNew } = screen
    followCompanies(record)
    if (await isOfflineCapable()) await completeForDevice(record, isNew)
    const answer: Answer<Kind> = await (isNew ? create() : overNewest(() => screen.performActualSave(false)))
    show(answer)
    isCreation ||= isNew
    isQueued = isQueuedAnswer(answer)
    onStored()
  }
  const own: SavePart<Kind> = { order: 0, name: '', save: storeRecord, changed: draft.differs }

  async function store(part: SavePart<Kind>, isSilent: boolean): Promise<void> {
    if (stored.has(part) && !part.changed?.()) return
    try {
      const save = async () => part.save(screen.record, former)
      await (isSilent ? withoutSuccess(save) : save())
      stored.add(part)
    } catch (failure) {
      // The page says what is stored and what isn't.
      dismissSuccess()
      failedPart.value = part.name || undefined
      failedBeforeRecord.value = part.order < own.order
      throw failure
    }
  }

  function forget(): void {
    stored.clear()
    failedPart.value = undefined
    former = undefined
    isCreation = false
  }

  const actions: Pick<RecordActions<Kind>, 'performActualSave' | 'save' | 'waitForUploads'> = {
    performActualSave: (isNew) =>
      isNew
        ? entityService.create(screen.address, screen.record)
        : entityService.update(screen.address, screen.record),

    async save() {
      if (screen.isLoading) throw new NotSaved('The record has not arrived yet')
      const told = messagesTold()
      failedPart.value = undefined
      isTypedOn = false
      const typed = fieldsIn(screen.record)
      await options.preSave?.()
      // What was deleted is no entry of the user's.
      const hidden = typed.filter(([owner, name]) => name in owner && owner[name] === undefined)
      const inOrder = [own, ...parts, note].toSorted((a, b) => a.order - b.order)
      // The record's own message stands for what is stored with it. A second try may send no record.
      const isUnsaved = () => !stored.has(own) || draft.differs()
      const hasMessage = isUnsaved()
      try {
        for (const part of inOrder) await store(part, hasMessage && part !== own)
      } catch (failure) {
        // What a choice in the form hides goes only with the stored record: the user may take the choice back.
        if (isUnsaved()) for (const [owner, name, value] of hidden) owner[name] ??= value
        throw failure
      }
      const event = isCreation ? 'create' : 'update'
      const before = former
      forget()
      // The record is stored: nothing here can undo that.
      await attempt(() => options.postSave?.(screen.record, before))
      await screen.waitForUploads()
      // The next save leads to the new record.
      isCreation = event === 'create' && hasTypedOn()
      const saved = { ...screen.record }
      await onSaved(event, isQueued)
      // Not every request has a message. A new record is shown, and what waits is counted.
      const isOwnSave = screen.place === 'page' || screen.place === 'dialog'
      if (isOwnSave && event === 'update' && !isQueued && messagesTold() === told)
        myalert('pop-success', t('RECORD.CHANGES_SAVED'), { keep: true })
      return saved
    },

    async waitForUploads() {
      const { record } = screen
      const send = async (): Promise<void> => {
        await uploads.send(record, options.uploadTarget?.(record))
        if (record._id) await uploads.settled(record._id)
      }
      sending = attempt(send)
      await Promise.race([sending, clock.wait(longestWait)])
    },
  }

  return {
    actions,
    overNewest,
    async sendRecord(send: () => Promise<Kind>): Promise<Kind> {
      const answer = await overNewest(send)
      show(answer)
      return answer
    },
    failedPart,
    failedBeforeRecord,
    unanswered: creation.unanswered,
    findOnClosing,
    forget,
    /** For a phone, which keeps what a save is about to send. */
    sent: {
      change(): FollowUp[] {
        const { record, address, isNew } = screen
        const { _offlineEnabled: isKept } = record as Kind & { _offlineEnabled?: boolean }
        if (isNew || !isKept) return []
        const before = draft.before()
        return [{ method: 'PUT', root: 'tulan', segments: [address], data: { ...record }, before }]
      },
      followUps: (): FollowUp[] => [
        ...[...parts, note].flatMap((part) => part.followUps?.(screen.record) ?? []),
        ...uploads.toSend(screen.record, options.uploadTarget?.(screen.record)),
        ...(options.followUps?.(screen.record) ?? []),
      ],
      rest: () => sending,
    },
    touch(event?: Event): void {
      isTypedOn ||= isEntry(event)
      parts.forEach((part) => part.touch?.(event))
    },
    /** There is something in the form that the save which is about to end has not sent. */
    hasTypedOn,
    hasChangedPart: () => [...parts].some((part) => part.changed?.()),
    /** The record is stored, and a part of it isn't. */
    isHalfDone: () => stored.has(own),
    wasCreated: () => isCreation,
    isQueued: () => isQueued,
    refuseWhile(isRefused: () => string | boolean): () => void {
      refusals.add(isRefused)
      return () => refusals.delete(isRefused)
    },
    register(part: SavePart<Kind>): () => void {
      parts.add(part)
      return () => parts.delete(part)
    },
  }
}
