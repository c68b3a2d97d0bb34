import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { newRecordId } from '@/core/recordId'
import { createReference } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import { post } from '@/core/records/requests'
import type { Health } from '@/features/examinations'
import { type EntityQuery, entityService, page, storeChanges, useRead } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { clock } from '@/ui/clock'
import { openDialog } from '@/ui/dialogs/dialogs'
import {
  type ActivityCode,
  type ActivityPermission,
  type ApprovalStatus,
  changeOf,
  missingPermits,
  permitAddress,
  type PermitChange,
  type PermitRequirement,
  permitsFor,
  requirementsByDuty,
} from './activityPermission'

export interface PermitSettings {
  /** Last day of a permit whose own isn't chosen. */
  defaultEndDate?: number | null
  /** Narrows the query for earlier permits. */
  limitPreviousByQuery?: EntityQuery
  /** Each save issues all permits anew, in place of changing those of the record. */
  reissues?: boolean
  /** Permits of earlier records get the new dates unless the user says otherwise. */
  defaultChangeDates?: boolean
  /** The permits aren't stored with the record for now. */
  isOff?: boolean
}

/** Waits for all, then fails if one of them did. */
async function all(actions: readonly Promise<unknown>[]): Promise<void> {
  const failed = (await Promise.allSettled(actions)).find((result) => result.status === 'rejected')
  if (failed) throw failed.reason
}

const address = permitAddress
const query = (wanted: EntityQuery) => entityService.queryList<ActivityPermission>(address, wanted)

interface PermitEvents {
  /** The record has permits already. */
  found(): void
  /** The user goes back to a permit that is missing. */
  returned(permit: ActivityPermission): void
}

/** The permits of a health record's employee, stored after that record. Settings are read when they are needed. */
export function useActivityPermissions(
  health: Health,
  settings: Readonly<PermitSettings>,
  { found, returned }: PermitEvents,
) {
  const { record, employee, screen } = health
  const employeeId = employee._id!
  const permits = ref<ActivityPermission[]>([])
  const requirements = ref<ReadonlyMap<string, PermitRequirement[]>>(new Map())
  const dates = reactive({ hasEarlier: false, areRefreshed: false as boolean | undefined })
  const [decided, limited] = [shallowReactive(new Set<string>()), shallowReactive(new Set<string>())]
  let shown = JSON.stringify(permits.value)
  /** As the server has them, by id. */
  const known = new Map<string, ActivityPermission>()
  function learn(permit: ActivityPermission): void {
    if (permit._id) known.set(permit._id, copyOf(permit))
  }

  const announce = () => health.announcePermits(permits.value)

  async function readRequirements(): Promise<PermitRequirement[]> {
    if (!page.user?.isModuleEnabled('EMPLOYEE_SET')) return []
    const groups = await post<{ _id: string }[]>(['custom-employee-group/groups-of', employeeId])
    const employeeGroupIds = groups.map(({ _id }) => _id)
    return employeeGroupIds.length
      ? entityService.queryList('activity-permission-requirement-spec', { employeeGroupIds })
      : []
  }

  async function readEarlier(recordId: string | undefined): Promise<ActivityPermission[]> {
    dates.hasEarlier = false
    if (recordId && !settings.reissues) return []
    const earlier = await query({
      ...(recordId ? { stemmingEntityRefIds: [recordId] } : { employeeIds: [employeeId] }),
      ...settings.limitPreviousByQuery,
    })
    dates.hasEarlier = earlier.length > 0
    dates.areRefreshed = !!settings.defaultChangeDates || !earlier.length
    return earlier
  }

  const read = useRead(async () => {
    const recordId = screen.isNew ? undefined : record._id
    const own = recordId
      ? await query({
          employeeIds: [employeeId],
          stemmingEntityRefIds: [recordId],
          includeArchiveds: false,
        })
      : []
    if (own.length) found()
    const earlier = await readEarlier(recordId)
    const codes = await referenceService.getList<ActivityCode[]>('activity-permission-codes')
    const required = requirementsByDuty(await readRequirements())
    const draft = (await health.draft?.read<ActivityPermission[]>('activityPermissions')) ?? []
    const employeeRef = createReference(employee, 'EMPLOYEE')
    const { companyRef } = record
    return {
      codes,
      required,
      draft,
      permits: permitsFor({ codes, own, earlier, required, employeeRef, companyRef }),
    }
  })
  screen.needs(read, () => !settings.isOff)
  watch(
    () => read.data,
    (answer) => {
      if (!answer) return
      permits.value = answer.permits
      requirements.value = answer.required
      shown = JSON.stringify(answer.permits)
      answer.permits.forEach(learn)
      forget()
      goOnWith(answer.draft)
      announce()
    },
    { flush: 'sync' },
  )
  /** What was decided in a form that was never saved; a permit that was stored since then holds. */
  function goOnWith(draft: readonly ActivityPermission[]): void {
    for (const permit of permits.value) {
      const { dutyId, _id, approvalStatus, durationScope } = permit
      const kept = draft.find((one) => one.dutyId === dutyId && one._id === _id)
      if (!kept) continue
      if (kept.approvalStatus !== approvalStatus) {
        permit.approvalStatus = kept.approvalStatus
        decided.add(dutyId)
      }
      if (kept.limitedByDate && kept.durationScope?.endDate !== durationScope?.endDate) {
        Object.assign(permit, { durationScope: kept.durationScope, limitedByDate: true })
        limited.add(dutyId)
      }
    }
  }
  health.draft?.keep('activityPermissions', () => permits.value.length && permits.value)

  /** By kind of work: what this save has stored, and the ids of those that it makes. */
  const stored = new Map<string, string>()
  const newIds = new Map<string, string>()
  /** Replaced or taken back, and still on the server. */
  const unwanted = new Set<ActivityPermission>()
  let formerTimes: (number | undefined)[] = []
  function forget(): void {
    for (const part of [decided, limited, stored, newIds, unwanted]) part.clear()
    formerTimes = [record.startTime, record.endTime]
  }

  const stateOf = (permit: ActivityPermission) =>
    JSON.stringify([permit, record.startTime, record.endTime, settings.defaultEndDate])
  const areStored = () => permits.value.every((permit) => stored.get(permit.dutyId) === stateOf(permit))

  function take(changed: ActivityPermission): void {
    permits.value = permits.value.map((permit) => (permit.dutyId === changed.dutyId ? changed : permit))
  }

  async function send(permit: ActivityPermission): Promise<ActivityPermission> {
    if (permit._id) return storeChanges(address, known.get(permit._id)!, permit)
    // Under an id of its own a permit is stored once, also when the answer to it was lost.
    const { dutyId } = permit
    const _id = newIds.get(dutyId) ?? newRecordId()
    newIds.set(dutyId, _id)
    const { contractRef = permit.contractRef } = employee
    return entityService.create(address, { ...permit, _id, contractRef })
  }

  async function carryOut({ permit, replaced }: PermitChange): Promise<void> {
    const createdByRef = replaced && page.user?.createRef()
    if (permit) {
      const stored = { ...permit, ...(await send({ ...permit, ...(createdByRef && { createdByRef }) })) }
      learn(stored)
      take(stored)
    } else take({ ...replaced!, _id: undefined, stemmingEntityRefs: undefined, durationScope: undefined })
    if (replaced) unwanted.add(replaced)
  }

  async function remove(permit: ActivityPermission): Promise<void> {
    // Who may not delete it has been told so.
    if (!(await entityService.deleteEntity(address, permit, { confirmation: '' })))
      throw new NotSaved('A permit could not be deleted')
    unwanted.delete(permit)
  }

  async function save(): Promise<void> {
    if (settings.isOff) return
    const saved = {
      record,
      reference: health.createReference(),
      isInPlace: !settings.reissues,
      defaultEnd: settings.defaultEndDate ?? undefined,
      refreshesDates: !!dates.areRefreshed,
      decided,
      limited,
      formerTimes,
      now: clock.now(),
    }
    const changes = permits.value.flatMap((permit) => {
      const isDone = stored.get(permit.dutyId) === stateOf(permit)
      return isDone ? [] : { dutyId: permit.dutyId, change: changeOf(permit, saved) }
    })
    await all(
      changes.map(async ({ dutyId, change }) => {
        if (change) await carryOut(change)
        stored.set(dutyId, stateOf(permits.value.find((permit) => permit.dutyId === dutyId)!))
      }),
    )
    await all([...unwanted].map(remove))
    shown = JSON.stringify(permits.value)
    if (permits.value.some(({ _id }) => _id)) found()
  }
  health.screen.register({
    ...health.part('permits'),
    save,
    changed: () => !areStored() || unwanted.size > 0,
  })

  /** The user has closed the question about missing permits. */
  let isReturning = false
  /** Asks what becomes of an employee who lacks a permit that the work needs. */
  async function check(): Promise<void> {
    isReturning = false
    const missing = settings.isOff ? [] : missingPermits(permits.value)
    if (!missing.length || record.result === 'CHANGE_OF_DUTY' || record.result === 'CANNOTWORK') return
    const { default: dialog } = await import('./MissingPermits.vue')
    const answer = await openDialog<'CHANGE_OF_DUTY' | 'CANNOTWORK' | 'CONTINUE'>(dialog, {
      permits: missing,
      requirements: requirements.value,
    })
    if (!answer) {
      isReturning = true
      returned(missing[0]!)
      throw new NotSaved('The user goes back to the permits')
    }
    if (answer === 'CONTINUE') return
    health.decide(answer)
    await health.storeAgain()
  }
  const checkPart = health.part('permitCheck')
  health.screen.register({
    order: checkPart.order,
    // Whoever goes back to the permits isn't told that something has failed.
    get name() {
      return isReturning ? '' : checkPart.name
    },
    save: check,
  })

  const differs = () => shown !== JSON.stringify(permits.value)
  useUnsavedWork(() => screen.beingEdited && !settings.isOff && differs())
  watch(
    () => screen.beingEdited,
    (isEdited) => {
      if (isEdited) forget()
      // Given up, or stored in part.
      else if (!screen.isNew && differs()) void read.reload()
    },
  )

  return {
    read,
    permits,
    dates,
    groups: computed(() => groupsOf(read.data?.codes ?? [], permits.value)),
    decide(permit: ActivityPermission, status: ApprovalStatus | undefined): void {
      permit.approvalStatus = status
      decided.add(permit.dutyId)
      announce()
    },
    limit(permit: ActivityPermission, endDate: number): void {
      const startDate = permit.limitedByDate ? permit.durationScope?.startDate : record.endTime
      permit.durationScope = { _class: '.TimeFramed', startDate, endDate }
      permit.limitedByDate = true
      limited.add(permit.dutyId)
      announce()
    },
  }
}

/** By the id of the group; in each of them those that are required come first. */
function groupsOf(codes: readonly ActivityCode[], permits: readonly ActivityPermission[]) {
  const names = new Map<string, { _id: string; name: string; dutyIds: Set<string> }>()
  for (const { _id, groupId = '', groupName = '' } of codes) {
    const group = names.get(groupName) ?? { _id: groupId, name: groupName, dutyIds: new Set() }
    names.set(groupName, group)
    group.dutyIds.add(_id)
  }
  return [...names.values()]
    .toSorted((one, other) => one._id.localeCompare(other._id))
    .map(({ dutyIds, ...group }) => ({
      ...group,
      permits: permits
        .filter(({ dutyId }) => dutyIds.has(dutyId))
        .toSorted((one, other) => Number(!!other.required) - Number(!!one.required)),
    }))
}
