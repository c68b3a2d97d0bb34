import { dayHere } from '@/core/days'
import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import { type HealthRecord, withOrigin } from '@/features/examinations'

export const permitAddress = 'activity-permission'
const permitClass = '.ActivityPermission'

export type ApprovalStatus = 'APPROVED' | 'DENIED'

export interface TimeFrame {
  _class: '.TimeFramed'
  startDate?: number
  /** Missing: until the next examination. */
  endDate?: number
}

/** Whether an employee may do one kind of work. */
export interface ActivityPermission extends TulanRecord {
  /** The kind of work. */
  dutyId: string
  groupId?: string
  employeeRef?: EntityReference
  contractRef?: EntityReference
  /** Missing while nothing is decided. */
  approvalStatus?: ApprovalStatus
  durationScope?: TimeFrame
  /** Was issued by an earlier health record, and taken over. */
  fromPreviousRecord?: boolean
  /** The employee's groups call for it. */
  required?: boolean
  /** Somebody has chosen its last day. */
  limitedByDate?: boolean
}

/** A kind of work that needs a permit. */
export interface ActivityCode extends ReferenceItem {
  groupId?: string
  groupName?: string
}

export interface PermitRequirement extends TulanRecord {
  requiredPermissionCodes?: { _id: string }[]
}

/** The requirements that call for each kind of work, by its id. */
export function requirementsByDuty(
  requirements: readonly PermitRequirement[],
): ReadonlyMap<string, PermitRequirement[]> {
  const found = new Map<string, PermitRequirement[]>()
  for (const requirement of requirements)
    for (const _id of new Set(requirement.requiredPermissionCodes?.map((code) => code._id)))
      found.set(_id, [...(found.get(_id) ?? []), requirement])
  return found
}

/** The newest decision on one kind of work is the one that holds, wherever the server lists it. */
export function newestPermit(
  permits: readonly ActivityPermission[],
  dutyId: string,
): ActivityPermission | undefined {
  const madeAt = ({ creationDate }: ActivityPermission) => Number(creationDate ?? 0)
  return permits
    .filter((permit) => permit.dutyId === dutyId)
    .toSorted((one, other) => madeAt(one) - madeAt(other))
    .at(-1)
}

export interface PermitSources {
  codes: readonly ActivityCode[]
  /** Of the record itself. */
  own: readonly ActivityPermission[]
  earlier: readonly ActivityPermission[]
  required: ReadonlyMap<string, unknown>
  /** For new ones. */
  employeeRef?: EntityReference
  companyRef?: EntityReference
}

/** One permit for each kind of work: the stored one, or a new one that nothing is decided about. */
export function permitsFor({ codes, own, earlier, required, ...common }: PermitSources) {
  return codes.map((code): ActivityPermission => {
    const permit = newestPermit(own, code._id) ??
      newestPermit(earlier, code._id) ?? { _class: permitClass, name: code.name, dutyId: code._id, ...common }
    return { ...permit, groupId: code.groupId, ...(required.has(code._id) && { required: true }) }
  })
}

export interface SavedWith {
  record: HealthRecord
  /** To the record. */
  reference: EntityReference
  /** Each stored permit is replaced by one that this record issues, in place of being changed. */
  reissues: boolean
  /** Last day of permits whose own wasn't chosen. */
  defaultEnd?: number
  /** Permits of earlier records get the new last day. */
  refreshesDates: boolean
  /** What the user has decided or limited since the permits were read, by kind of work. */
  decided: ReadonlySet<string>
  limited: ReadonlySet<string>
  /** When the record began and ended, and its `defaultEnd`, before each edit and as it was sent. */
  formerTimes: readonly (number | undefined)[]
  formerEnds: readonly (number | undefined)[]
  now: number
}

/** What a save does with one permit. */
export interface PermitChange {
  /** Is stored: by its id, or as a new one. */
  permit?: ActivityPermission
  /** Goes once the permit is stored. */
  replaced?: ActivityPermission
}

function periodOf(permit: ActivityPermission, saved: SavedWith): TimeFrame {
  const { record, reference, reissues, defaultEnd, formerEnds, refreshesDates, limited, formerTimes, now } =
    saved
  const { startTime, endTime } = record
  const { durationScope: period, fromPreviousRecord, limitedByDate, stemmingEntityRefs } = permit
  const fresh: TimeFrame = {
    _class: '.TimeFramed',
    startDate: endTime ?? startTime ?? now,
    endDate: defaultEnd,
  }
  if (!period) return fresh
  const beginsWithRecord = !!period.startDate && [startTime, endTime].includes(period.startDate)
  const isIssuedHere = !!stemmingEntityRefs?.some(({ _id }) => _id === reference._id)
  const isFromBefore = fromPreviousRecord && !formerTimes.includes(period.startDate)
  if (limited.has(permit.dutyId)) return beginsWithRecord ? period : { ...fresh, endDate: period.endDate }
  if (!reissues && permit._id && (isFromBefore || !isIssuedHere)) {
    const isCurrent = beginsWithRecord && (!defaultEnd || isNear(period.endDate, defaultEnd))
    return refreshesDates && !isCurrent ? fresh : period
  }
  if (!beginsWithRecord) return limitedByDate && isIssuedHere ? { ...fresh, endDate: period.endDate } : fresh
  const isLast = (date: number | undefined) => dayHere(date ?? 0) === dayHere(period.endDate ?? 0)
  const follows = !limitedByDate && isIssuedHere && formerEnds.some(isLast) && !isLast(defaultEnd)
  return follows ? { ...period, endDate: defaultEnd } : period
}

/** The last day that the next save gives a permit; nothing while it has no period. */
export const lastDayOf = (permit: ActivityPermission, saved: SavedWith): number | undefined =>
  permit.durationScope && periodOf(permit, saved).endDate

const day = 86_400_000
const isNear = (one: number | undefined, other: number) => !!one && Math.abs(one - other) < 2 * day

/** Nothing for a permit that the server needn't hear of. */
export function changeOf(permit: ActivityPermission, saved: SavedWith): PermitChange | undefined {
  const { record, reference, reissues, decided } = saved
  const { _id, approvalStatus, dutyId } = permit
  const isTouched = decided.has(dutyId) || saved.limited.has(dutyId)
  if (!approvalStatus) return _id && (isTouched || reissues) ? { replaced: permit } : undefined

  const durationScope = periodOf(permit, saved)
  const isSameEnd = durationScope.endDate === permit.durationScope?.endDate
  const limitedByDate = isSameEnd ? permit.limitedByDate : undefined
  const issued = { ...permit, durationScope, limitedByDate, companyRef: record.companyRef }
  if (_id && !reissues) {
    const stemmingEntityRefs = withOrigin(permit, reference)
    const isTakenOver = stemmingEntityRefs !== permit.stemmingEntityRefs
    const changed = {
      ...issued,
      stemmingEntityRefs,
      ...(isTakenOver && { fromPreviousRecord: true }),
    }
    const isSame = JSON.stringify(changed) === JSON.stringify({ ...permit, companyRef: record.companyRef })
    return isTouched || !isSame ? { permit: changed } : undefined
  }
  const made = { ...issued, _id: undefined, fromPreviousRecord: undefined, stemmingEntityRefs: [reference] }
  return { permit: made, ...(_id && { replaced: permit }) }
}

/** Required ones that the employee wasn't found fit for. */
export const missingPermits = (permits: readonly ActivityPermission[]): ActivityPermission[] =>
  permits.filter(({ required, approvalStatus }) => required && approvalStatus !== 'APPROVED')

/** The permits as the form lists them: by the id of the group, and in each those that are required first. */
export function groupsOf(codes: readonly ActivityCode[], permits: readonly ActivityPermission[]) {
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
