import type { Ref } from 'vue'
import { newRecordId } from '@/core/recordId'
import type { Health } from '@/features/examinations'
import { entityService, page, storeChanges } from '@/framework/recordScreen'
import { NotSaved } from '@/framework/records/entityDetail'
import { copyOf, sendKept } from '@/framework/records/lifeCycle/draft'
import type { KeptEdit } from '@/framework/records/lifeCycle/keptEdit'
import { clock } from '@/ui/clock'
import {
  type ActivityPermission,
  changeOf,
  lastDayOf,
  permitAddress,
  type PermitChange,
  type SavedWith,
} from './activityPermission'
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
  /** Without an answer. */
  const sent = new Map<string, ActivityPermission[]>()
  /** Replaced or taken back, and still on the server. */
  const unwanted = new Set<ActivityPermission>()
  const formerTimes: (number | undefined)[] = []
  const formerEnds: (number | undefined)[] = []
  const timesNow = () => ({
    visit: [record.startTime, record.endTime],
    lastDay: settings.defaultEndDate ?? undefined,
  })
  function noteTimes() {
    const now = timesNow()
    formerTimes.push(...now.visit)
    formerEnds.push(now.lastDay)
    return now
  }
  noteTimes()
  const savedNow = (): SavedWith => ({
    record,
    reference: health.createReference(),
    reissues: !!settings.reissues,
    defaultEnd: timesNow().lastDay,
    refreshesDates: refreshesDates(),
    decided,
    limited,
    formerTimes,
    formerEnds,
    now: clock.now(),
  })

  const stateOf = (permit: ActivityPermission, times = timesNow()) => JSON.stringify([permit, times])
  const isStored = (permit: ActivityPermission) => stored.get(permit.dutyId) === stateOf(permit)

  const shownOf = (dutyId: string) => permits.value.find((permit) => permit.dutyId === dutyId)!
  function show(changed: ActivityPermission): void {
    permits.value = permits.value.map((permit) => (permit.dutyId === changed.dutyId ? changed : permit))
  }

  const withId = (permit: ActivityPermission): ActivityPermission => ({
    ...permit,
    _id: permit._id ?? newIds.get(permit.dutyId),
  })

  async function send(permit: ActivityPermission): Promise<ActivityPermission> {
    const { dutyId } = permit
    if (!permit._id && !newIds.has(dutyId)) newIds.set(dutyId, newRecordId())
    const { contractRef = permit.contractRef } = employee
    const tries = sent.get(dutyId) ?? []
    sent.set(dutyId, tries)
    const saved = await sendKept(tries, withId(shownOf(dutyId)), () =>
      permit._id
        ? storeChanges(address, known.get(permit._id)!, permit)
        : entityService.create(address, { ...withId(permit), contractRef }),
    )
    sent.delete(dutyId)
    newIds.delete(dutyId)
    return saved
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

  /** Nothing of a permit that can stay as it is. */
  function findChanges() {
    const saved = savedNow()
    return permits.value
      .filter((permit) => !isStored(permit))
      .map((permit) => ({ permit, change: changeOf(permit, saved) }))
  }

  function forget(): void {
    for (const part of [decided, limited, stored, newIds, sent, unwanted]) part.clear()
  }

  return {
    learn,
    decided,
    limited,
    unwanted,
    /** The permits have been read, perhaps while the record is being edited. */
    forget,
    /** Editing begins. */
    begin(): void {
      forget()
      noteTimes()
    },
    lastDayOf: (permit: ActivityPermission) => lastDayOf(permit, savedNow()),
    /** The save of this edit has sent something already. */
    isBegun: () => stored.size > 0 || newIds.size > 0,
    /** Gives a permit as it is by now what was decided about it here. */
    takeOver(newest: ActivityPermission): ActivityPermission {
      const { dutyId } = newest
      const { approvalStatus, durationScope } = shownOf(dutyId)
      learn(newest)
      // Another last day, unless somebody has chosen it, is what the record said meanwhile.
      const lastDay = newest.durationScope?.endDate
      if (lastDay !== durationScope?.endDate) formerEnds.push(lastDay)
      return {
        ...newest,
        ...(decided.has(dutyId) && { approvalStatus }),
        ...(limited.has(dutyId) && { durationScope, limitedByDate: true }),
      }
    },
    isDone: () => permits.value.every(isStored) && !unwanted.size,
    /** What is still to be stored, for the draft. */
    edits: (): KeptEdit<ActivityPermission>[] =>
      findChanges().flatMap(({ permit, change }) =>
        change
          ? {
              before: known.get(permit._id ?? '') ?? ({} as ActivityPermission),
              edited: withId(permit),
              sent: sent.get(permit.dutyId),
              isNew: !permit._id,
            }
          : [],
      ),
    async save(): Promise<void> {
      // What is typed meanwhile is for the next save.
      const times = noteTimes()
      await all(
        findChanges().map(async ({ permit: { dutyId }, change }) => {
          if (change) await carryOut(change)
          stored.set(dutyId, stateOf(shownOf(dutyId), times))
        }),
      )
      await all([...unwanted].map(remove))
    },
  }
}
