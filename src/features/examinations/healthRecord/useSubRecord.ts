import { computed, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import type { RecordAddress } from '@/catalog'
import { offline } from '@/core/http/hooks'
import { newRecordId } from '@/core/recordId'
import { isSameContent } from '@/core/records/mergeRecord'
import { createReference } from '@/core/records/references'
import { otherwise } from '@/core/records/requests'
import {
  confirm,
  entityService,
  type EntityQuery,
  t,
  useEntityDetail,
  useRead,
} from '@/framework/recordScreen'
import type { EntityDetail } from '@/framework/records/entityDetail'
import { copyOf, replaceFields } from '@/framework/records/lifeCycle/draft'
import { editAgain, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { kindOf } from '../examination/examination'
import type { Health, HealthPart, SubRecord } from './health'
import { type HealthRecord, withOrigin } from './healthRecord'

export interface SubRecordOptions<Kind extends HealthRecord> {
  health: Health
  part: HealthPart
  address: RecordAddress
  /** Finds it by the id of the record around it. */
  query(ownerId: string): EntityQuery
  /** What a new one has beside the employee, the company and its origin. */
  newRecord(): Partial<Kind> | Promise<Partial<Kind>>
  /** There is always one; the user can't switch it off. */
  always?: boolean
  /** The user may see it, but not store one: it is shown and never sent. */
  isReadOnly?: boolean
  /** Parts stored earlier that it is made from too. */
  alsoStemsFrom?: readonly HealthPart[]
  /**
   * Before each save: takes over what it has from the record around it, which is stored by then. `before` is what the
   * server had of that until this save; nothing for a new one.
   */
  follow?(record: Kind, before?: HealthRecord): void
  /** One that can't be changed any more takes nothing over, and so isn't sent. */
  isClosed?(record: Kind): boolean
  /** Completes the copy that is sent. */
  toSend?(record: Kind): Kind
  /** Unless given, a new one is sent by POST and a stored one by PUT. */
  method?: 'POST' | 'PUT'
  /** Asked before a stored one is deleted; false keeps it. */
  mayDelete?(): Promise<boolean>
  /** Its name in the draft of the page. */
  draftName?: string
}

/**
 * A record that the page of a health record makes, edits and stores with it. Fields in the calling component
 * belong to it; `<sub-record>` frames them and shows the switch.
 *
 * @example
 * const referral = useSubRecord<Referral>({
 *   health,
 *   part: 'referral',
 *   address: 'healthcare/examination-referral',
 *   query: (id) => ({ stemmingEntityRefIds: [id] }),
 *   newRecord: () => ({ _class: referralClass, referralDate: clock.now() }),
 * })
 */
export function useSubRecord<Kind extends HealthRecord>(options: SubRecordOptions<Kind>): SubRecord<Kind> {
  const { health, part, address, always, isReadOnly, alsoStemsFrom = [] } = options
  const { toSend = (record: Kind) => record } = options
  const owner = health.record
  const shown = shallowRef<Kind>()
  const isMade = shallowRef(false)

  // Read once: a record that is stored with the page's first save is known already.
  const ownerId = health.screen.isNew ? undefined : owner._id
  const read = useRead(
    () => ownerId,
    async (id) => (await entityService.queryList<Kind>(address, options.query(id)))[0] ?? null,
  )
  watch(
    () => read.data,
    (found) => {
      if (found) shown.value = reactive(found) as Kind
    },
  )

  const { order, name } = health.part(part)
  const isLeftOut = () => !!isReadOnly || !health.isShown(part)
  const screen: EntityDetail<Kind> = useEntityDetail<Kind>({
    address,
    record: () => shown.value,
    props: {
      get isNew() {
        return isMade.value
      },
    },
    rights: { canRequestModification: false },
    withHost: { order, name, isLeftOut },
    replace: () => ({ performActualSave: (isNew) => send(screen.record, isNew) }),
  })

  const send = (record: Kind, isNew: boolean): Promise<Kind> => {
    const { method = isNew ? 'POST' : 'PUT' } = options
    return entityService[method === 'POST' ? 'create' : 'update'](address, toSend({ ...record }))
  }

  function takeOver(record: Kind, before?: HealthRecord): void {
    const origins = [
      health.createReference(),
      ...alsoStemsFrom.flatMap((earlier) => {
        const other = health.subRecords.get(earlier)
        return other?.isPresent && !other.screen.isNew ? createReference(other.record) : []
      }),
    ]
    for (const origin of origins) record.stemmingEntityRefs = withOrigin(record, origin)
    if (owner.state) record.state = owner.state
    options.follow?.(record, before)
  }

  async function follow(_owner: HealthRecord, before?: HealthRecord): Promise<void> {
    const { value: record } = shown
    if (!record || isLeftOut() || options.isClosed?.(record)) return
    takeOver(record, before)
    const isStored = isSameContent(record, screen.stored) && !screen.keptEdit().sent
    if (screen.isNew || offline.isOffline() || isStored) return
    const followed = copyOf(screen.stored) as Kind
    takeOver(followed)
    if (!isSameContent(record, followed)) return
    // Nothing was entered in it here. A colleague may have deleted or closed it on its own page.
    const asked = entityService.queryList<Kind>(address, { ids: [record._id!] }, { showError: false })
    const [newest] = await asked.catch(otherwise([record]))
    if (!newest) return void (offline.isOffline() || drop())
    if (options.isClosed?.(newest)) {
      replaceFields(record, copyOf({ ...screen.stored, ...newest }))
      screen.renew(newest)
    }
  }
  // Just before the record's own turn, which then sends it only if something has changed.
  onScopeDispose(health.screen.register({ order: order - 1, name, save: follow, changed: () => true }))

  /** A new one of this edit as it began and as it is by now: it may be switched off by mistake. */
  let begun: KeptEdit<Kind> | undefined
  async function make(fields?: Partial<Kind>): Promise<void> {
    const { employeeRef, companyRef, ownerId: tenantId, diagnosisList } = owner
    // What is added to an assessment later has a date of its own.
    const creationDate = kindOf(owner) && owner.creationDate
    const common = { employeeRef, companyRef, ownerId: tenantId, creationDate, diagnosisList }
    const own = await options.newRecord()
    // Under the same id it is stored once, also when an answer was lost before it was switched off.
    const _id = begun?.edited._id ?? newRecordId()
    const made = { _id, ...copyOf(common), stemmingEntityRefs: [], ...own } as unknown as Kind
    const before = copyOf(made)
    // One that is copied from elsewhere has nothing of it.
    if (begun && !fields) editAgain(made, begun)
    isMade.value = true
    shown.value = reactive({ ...made, ...fields }) as Kind
    begun = { before, edited: shown.value }
  }

  function drop(): void {
    shown.value = undefined
    isMade.value = false
  }

  async function remove(message = 'HEALTH_RECORD.DELETE_PART'): Promise<void> {
    if (options.mayDelete && !(await options.mayDelete())) return
    const agrees = await confirm({
      title: t('ACTIONS.DELETE_APPROVE'),
      message: t(message, { name }),
      confirmLabel: t('ACTIONS.DELETE'),
      confirmStyle: 'danger',
      cancelLabel: t('ACTIONS.GENERAL.CANCEL'),
      destructive: true,
    })
    const result = agrees && (await entityService.deleteEntity(address, screen.record, { confirmation: '' }))
    if (!result || !result.removed) return
    begun = undefined
    drop()
  }

  // Given up with the rest of the form.
  watch(
    () => health.screen.beingEdited,
    (isEdited) => {
      if (isEdited) return
      begun = undefined
      if (shown.value && screen.isNew && !always) drop()
    },
  )

  const isOfNewPage = health.screen.isNew
  const draftName = !isReadOnly && health.draft && options.draftName
  if (draftName)
    health.draft!.keep(draftName, () =>
      shown.value ? { part, address, edits: [screen.keptEdit()] } : first.data && null,
    )
  const first = useRead(
    () => (isOfNewPage ? !!(always || draftName) : read.data !== undefined && !!(always || draftName)),
    async () => {
      const [kept] = draftName ? await health.draft!.read<Kind>(draftName) : []
      if (shown.value && kept) health.draft!.layOver(kept, screen.continueEdit)
      else if (!shown.value && (kept?.isNew || always)) await make(kept?.edited)
      return true
    },
  )
  if (always && !isReadOnly) for (const needed of [read, first]) health.screen.needs(needed)

  const isPresent = computed(() => !!shown.value)
  // A sick leave may hold without the examination that gave it: the user decides.
  health.onGone(() => isPresent.value && !screen.isNew && !always && remove('HEALTH_RECORD.DELETE_LEFT'))

  const subRecord: SubRecord<Kind> = {
    screen,
    record: screen.record,
    read,
    first,
    get isPresent() {
      return isPresent.value
    },
    get isShown() {
      return health.isShown(part)
    },
    async switchTo(on, fields) {
      if (on === isPresent.value) return void (on && fields && Object.assign(screen.record, fields))
      if (on) await make(fields)
      else if (screen.isNew) drop()
      else await remove()
    },
    async store(fields) {
      await screen.sendRecord(() => send({ ...screen.record, ...fields }, false))
    },
  }
  health.addSubRecord(part, subRecord)
  return subRecord
}
