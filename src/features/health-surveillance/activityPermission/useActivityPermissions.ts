import { computed, reactive, ref, watch } from 'vue'
import { offline } from '@/core/http/hooks'
import { referenceService } from '@/core/records/referenceService'
import { post } from '@/core/records/requests'
import type { Health } from '@/features/examinations'
import { createReference } from '@/core/records/references'
import { type EntityQuery, entityService, page, useRead } from '@/framework/recordScreen'
import { baseOf, type KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import {
  type ActivityCode,
  type ActivityPermission,
  type ApprovalStatus,
  groupsOf,
  missingPermits,
  permitAddress,
  type PermitRequirement,
  permitsFor,
  requirementsByDuty,
} from './activityPermission'
import { usePermitCheck } from './usePermitCheck'
import { usePermitSaving } from './usePermitSaving'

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

const query = (wanted: EntityQuery) => entityService.queryList<ActivityPermission>(permitAddress, wanted)

/** What the employee's groups call for. */
async function readRequirements(employeeId: string): Promise<PermitRequirement[]> {
  if (!page.user?.isModuleEnabled('EMPLOYEE_SET')) return []
  const groups = await post<{ _id: string }[] | null>(['custom-employee-group/groups-of', employeeId])
  const employeeGroupIds = (groups ?? []).map(({ _id }) => _id)
  return employeeGroupIds.length
    ? entityService.queryList('activity-permission-requirement-spec', { employeeGroupIds })
    : []
}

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
  const dates = reactive({ hasEarlier: false, areRefreshed: false as boolean | undefined })
  const saving = usePermitSaving(health, settings, permits, () => !!dates.areRefreshed)
  /** The permits as they were read or saved. */
  let stored = '[]'
  const differs = () => stored !== JSON.stringify(permits.value)
  const announce = () => health.announcePermits(permits.value)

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

  const readOwn = () =>
    query({ employeeIds: [employeeId], stemmingEntityRefIds: [record._id!], includeArchiveds: false })

  const read = useRead(async () => {
    const recordId = screen.isNew ? undefined : record._id
    const own = recordId ? await readOwn() : []
    if (own.length) found()
    // Those that the first save hasn't taken over yet are still another record's.
    const earlier = await readEarlier(health.draft ? undefined : recordId)
    const codes = await referenceService.getList<ActivityCode[]>('activity-permission-codes')
    const required = requirementsByDuty(await readRequirements(employeeId))
    const draft = (await health.draft?.read<ActivityPermission>('activityPermissions')) ?? []
    const employeeRef = createReference(employee, 'EMPLOYEE')
    const sources = { codes, earlier, required, employeeRef, companyRef: record.companyRef }
    return { codes, required, draft, sources, permits: permitsFor({ ...sources, own }) }
  })
  screen.needs(read, () => !settings.isOff)
  watch(
    () => read.data,
    (answer) => {
      if (!answer) return
      permits.value = answer.permits
      stored = JSON.stringify(answer.permits)
      answer.permits.forEach(saving.learn)
      saving.forget()
      goOnWith(answer.draft)
      announce()
    },
    { flush: 'sync' },
  )
  /** What was decided in a form that was not saved whole; a permit that was stored since then holds. */
  function goOnWith(draft: readonly KeptEdit<ActivityPermission>[]): void {
    for (const permit of permits.value) {
      const { dutyId, _id } = permit
      const kept = draft.find(
        ({ edited, isNew }) => edited.dutyId === dutyId && (edited._id === _id || (isNew && !_id)),
      )
      if (!kept) continue
      const { edited } = kept
      const base = _id ? baseOf(permit, kept) : undefined
      const isNews = <Value>(valueOf: (one: ActivityPermission) => Value) =>
        valueOf(edited) !== valueOf(permit) && !(base && valueOf(edited) === valueOf(base))
      if (isNews((one) => one.approvalStatus)) {
        permit.approvalStatus = edited.approvalStatus
        saving.decided.add(dutyId)
      }
      if (edited.limitedByDate && isNews((one) => one.durationScope?.endDate)) {
        Object.assign(permit, { durationScope: edited.durationScope, limitedByDate: true })
        saving.limited.add(dutyId)
      }
    }
  }
  health.draft?.keep('activityPermissions', () => {
    const edits = settings.isOff ? [] : saving.edits()
    const isUnsent = edits.some(({ sent }) => !sent?.length)
    return edits.length ? { part: 'permits', address: permitAddress, edits, isUnsent } : read.data && null
  })

  /** A colleague who has saved the record since has changed its permits, or issued them anew under other ids. */
  async function takeOverNewest(): Promise<void> {
    const { data } = read
    // Those of a draft may still be another record's.
    if (!data || health.draft || saving.isBegun() || offline.isOffline() || !saving.edits().length) return
    const own = await readOwn()
    permits.value = permitsFor({ ...data.sources, earlier: [], own }).map(saving.takeOver)
    if (!settings.reissues) return
    // A save that was given up, theirs or an earlier one here, may have left the former ones.
    const isReplaced = ({ _id, dutyId }: ActivityPermission) =>
      permits.value.some((permit) => permit.dutyId === dutyId && permit._id !== _id)
    own.filter(isReplaced).forEach((permit) => saving.unwanted.add(permit))
  }

  health.screen.register({
    ...health.part('permits'),
    async save(_record, before) {
      if (settings.isOff) return
      if (before) await takeOverNewest()
      await saving.save()
      stored = JSON.stringify(permits.value)
      if (permits.value.some(({ _id }) => _id)) found()
    },
    changed: () => !saving.isDone(),
  })
  usePermitCheck(health, {
    missing: () => (settings.isOff ? [] : missingPermits(permits.value)),
    requirements: () => read.data?.required ?? new Map(),
    returned,
  })

  useUnsavedWork(() => screen.beingEdited && !settings.isOff && differs())
  watch(
    () => screen.beingEdited,
    (isEdited) => {
      if (isEdited) saving.begin()
      // Given up, or stored in part.
      else if (!screen.isNew && differs()) void read.reload()
    },
  )

  return {
    read,
    permits,
    dates,
    lastDayOf: saving.lastDayOf,
    groups: computed(() => groupsOf(read.data?.codes ?? [], permits.value)),
    decide(permit: ActivityPermission, status: ApprovalStatus | undefined): void {
      permit.approvalStatus = status
      saving.decided.add(permit.dutyId)
      announce()
    },
    limit(permit: ActivityPermission, endDate: number): void {
      const startDate = permit.limitedByDate ? permit.durationScope?.startDate : record.endTime
      permit.durationScope = { _class: '.TimeFramed', startDate, endDate }
      permit.limitedByDate = true
      saving.limited.add(permit.dutyId)
      announce()
    },
  }
}
