import type { Ref } from 'vue'
import { newRecordId } from '@/core/recordId'
import type { Health } from '@/features/examinations'
import { entityService, page, storeChanges } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { clock } from '@/ui/clock'
import { type ActivityPermission, changeOf, permitAddress, type PermitChange } from './activityPermission'
import type { PermitSettings } from './useActivityPermissions'

const address = permitAddress

/** Waits for all, then fails if one of them did. */
async function all(actions: readonly Promise<unknown>[]): Promise<void> {
  const failed = (await Promise.allSettled(actions)).find((result) => result.status === 'rejected')
  if (failed) throw failed.reason
}

/** Stores the permits after their health record. Where that fails, the next try sends only what is left. */
export function usePermitSaving(
  health: Health,
  settings: Readonly<PermitSettings>,
  permits: Ref<ActivityPermission[]>,
  refreshesDates: () => boolean,
) {
  const { record, employee } = health
  /** As the server has them, by id. */
  const known = new Map<string, ActivityPermission>()
  function learn(permit: ActivityPermission): void {
    if (permit._id) known.set(permit._id, copyOf(permit))
  }

  // The rest is about one edit, and goes by the kind of work.
  const decided = new Set<string>()
  const limited = new Set<string>()
  /** What each permit was like when it was stored. */
  const stored = new Map<string, string>()
  /** Under an id of its own a permit is stored once, also when the answer to it was lost. */
  const newIds = new Map<string, string>()
  /** Replaced or taken back, and still on the server. */
  const unwanted = new Set<ActivityPermission>()
  let formerTimes: (number | undefined)[] = []

  const stateOf = (permit: ActivityPermission) =>
    JSON.stringify([permit, record.startTime, record.endTime, settings.defaultEndDate])
  const isStored = (permit: ActivityPermission) => stored.get(permit.dutyId) === stateOf(permit)

  function show(changed: ActivityPermission): void {
    permits.value = permits.value.map((permit) => (permit.dutyId === changed.dutyId ? changed : permit))
  }

  async function send(permit: ActivityPermission): Promise<ActivityPermission> {
    if (permit._id) return storeChanges(address, known.get(permit._id)!, permit)
    const { dutyId } = permit
    const _id = newIds.get(dutyId) ?? newRecordId()
    newIds.set(dutyId, _id)
    const { contractRef = permit.contractRef } = employee
    return entityService.create(address, { ...permit, _id, contractRef })
  }

  async function carryOut({ permit, replaced }: PermitChange): Promise<void> {
    const createdByRef = replaced && page.user?.createRef()
    if (permit) {
      const answer = { ...permit, ...(await send({ ...permit, ...(createdByRef && { createdByRef }) })) }
      learn(answer)
      show(answer)
    } else show({ ...replaced!, _id: undefined, stemmingEntityRefs: undefined, durationScope: undefined })
    if (replaced) unwanted.add(replaced)
  }

  async function remove(permit: ActivityPermission): Promise<void> {
    // Who may not delete it has been told so.
    if (!(await entityService.deleteEntity(address, permit, { confirmation: '' })))
      throw new NotSaved('A permit could not be deleted')
    unwanted.delete(permit)
  }

  return {
    learn,
    decided,
    limited,
    /** Editing begins. */
    begin(): void {
      for (const part of [decided, limited, stored, newIds, unwanted]) part.clear()
      formerTimes = [record.startTime, record.endTime]
    },
    isDone: () => permits.value.every(isStored) && !unwanted.size,
    async save(): Promise<void> {
      const saved = {
        record,
        reference: health.createReference(),
        reissues: !!settings.reissues,
        defaultEnd: settings.defaultEndDate ?? undefined,
        refreshesDates: refreshesDates(),
        decided,
        limited,
        formerTimes,
        now: clock.now(),
      }
      const left = permits.value
        .filter((permit) => !isStored(permit))
        .map((permit) => ({ dutyId: permit.dutyId, change: changeOf(permit, saved) }))
      await all(
        left.map(async ({ dutyId, change }) => {
          if (change) await carryOut(change)
          stored.set(dutyId, stateOf(permits.value.find((permit) => permit.dutyId === dutyId)!))
        }),
      )
      await all([...unwanted].map(remove))
    },
  }
}
