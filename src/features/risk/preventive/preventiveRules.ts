import type { CompanyRecord } from '@/core/companies/company'
import { createReference } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { codeText } from '@/ui/translate'
import { type Preventive, preventiveClass, type TimeUnit } from './preventive'

const hour = 3_600_000
/** Working time: eight hours a day, five days a week, twenty a month. */
const millisecondsIn: Record<TimeUnit, number> = {
  MONTH: 160 * hour,
  WEEK: 40 * hour,
  DAY: 8 * hour,
  HOUR: hour,
}

/** In the largest unit that gives a whole number, or else in hours. */
function durationOf(milliseconds: number | undefined): Partial<Preventive> {
  if (!milliseconds) return { durationTimeUnit: 'DAY' }
  const fits = (unit: TimeUnit) => milliseconds > 0 && milliseconds % millisecondsIn[unit] === 0
  const unit = (['MONTH', 'WEEK', 'DAY'] as const).find(fits) ?? 'HOUR'
  return {
    durationAmount: milliseconds / millisecondsIn[unit],
    durationTimeUnit: unit,
    durationAmountUnit: codeText(`FORMS.${unit}`),
  }
}

/** Gives an action what the form's fields are bound to. */
export function preparePreventive(action: Preventive): void {
  action._class ??= preventiveClass
  action.capaBehaviour ??= {}
  action.stemmingEntityRefs ??= []
  action.assigneeRefs ??= []
  action.geolocation ??= {}
  action.cpaType ??= 'UNDEFINED'
  // An answer leaves out the date that its save has cleared.
  if (action.state === 'Open') delete action.completionDate
  Object.assign(action, durationOf(action.durationInMilliseconds))
}

export function takeFromCompany(action: Preventive, { ownerId, address }: Partial<CompanyRecord>): void {
  if (ownerId) action.ownerId ??= ownerId
  if (address) action.address = copyOf(address)
}

/** An emptied chooser leaves a hole at the start of the list. */
export const storedAssignees = (assigneeRefs?: EntityReference[]): EntityReference[] =>
  assigneeRefs?.[0] ? assigneeRefs : []

interface Circumstances {
  user: { _id: string; name?: string }
  isAwaitingTaskCompletion?: boolean
}

/** What a save sends; the form keeps what was typed. */
export function storedPreventive(
  { riskScoring, ...action }: Preventive,
  { user, isAwaitingTaskCompletion }: Circumstances,
): Preventive {
  const { departmentRef, state, durationAmount, durationTimeUnit } = action
  return {
    ...action,
    ...(departmentRef &&
      'creationDate' in departmentRef && { departmentRef: createReference(departmentRef) }),
    assigneeRefs: storedAssignees(action.assigneeRefs),
    ...(riskScoring?._class && { riskScoring }),
    // Queries leave out temporary records, so not even its task would find the action again.
    temporary: false,
    ...(state === 'Open' && { completionDate: null }),
    ...(isAwaitingTaskCompletion && (!state || state === 'Open') && { state: 'AwaitingTaskCompletion' }),
    ...(durationAmount &&
      durationTimeUnit && {
        durationInMilliseconds: Math.round(durationAmount * millisecondsIn[durationTimeUnit]),
      }),
    createdByRef: action.createdByRef ?? { _id: user._id, name: user.name, type: 'MANAGING_USER' },
  }
}

export const lacksRootCause = (action: Preventive): boolean =>
  !!action.rootCauseIsRequired && !action.rootCauseAnalysisRef
