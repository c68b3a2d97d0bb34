import { createReference } from '@/core/records/references'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { SessionUser } from '@/core/session/sessionUser'
import type { AreaRecord } from '@/features/organisation'
import type { Preventive, RiskScoring } from '@/features/risk'
import type { NamedEntry } from '@/framework/fields/picker/entries'
import type { Since } from '@/framework/lists/dateFilters'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import type { RootCauseOwner } from '../rootCause/rootCause'
import { ncrClass } from './ncrClass'

export { ncrClass }

export const ncrTypes = ['UNSAFE_BEHAVIOR', 'UNSAFE_CONDITION'] as const
export type NcrState = 'AwaitingApproval' | 'Open' | 'ActionPlanned' | 'Completed' | 'Refused'

/** A non-conformity, or finding: an unsafe behaviour or condition that was seen at a company. */
export interface Ncr extends AreaRecord, RootCauseOwner {
  type?: string
  description?: string
  /** What was done about it on the spot. */
  correction?: string
  ncrType?: (typeof ncrTypes)[number]
  state?: NcrState
  findingDate?: number
  completionDate?: number
  completedByRef?: EntityReference
  reportedByRef?: EntityReference
  supervisingUserRef?: EntityReference
  /** The zone on whose page it was started. */
  zoneRef?: TulanRecord
  tags?: NamedEntry[]
  geolocation?: object
  domainContext?: string | null
  channel?: 'MOBILE_APP' | 'WEB'
  origin?: string
  riskScoring?: RiskScoring
  simpleRiskScoring?: object
  taskRef?: EntityReference
  _offlineEnabled?: boolean
}

/** What a finding needs to know of its corrective actions. */
export interface NcrAction extends TulanRecord {
  state?: string
}

export const longestName = 400
export const longestText = 5000

export const ncrReference = (ncr: Ncr): EntityReference => createReference(ncr, 'NCR')

/** The server may send a finding under the class that carries its actions, and without a state. */
export function normalizeNcr(ncr: Ncr): Ncr {
  for (const field of ['_class', 'type'] as const)
    if (ncr[field]?.includes('NcrWithPreventives')) ncr[field] = ncrClass
  ncr.state ??= 'Open'
  return ncr
}

/** The finding as it is sent; the form keeps what was typed until the server has answered. */
export function ncrToSave(ncr: Ncr, { approves = false } = {}): Ncr {
  const { state, stemmingEntityRefs: origins } = ncr
  const hasLostItsActions =
    state === 'ActionPlanned' && !!origins && !origins.some(({ type }) => type === 'PREVENTIVE_ACTION')
  return {
    ...ncr,
    name: ncr.name || ncr.description?.slice(0, longestName),
    state: approves || hasLostItsActions ? 'Open' : state,
  }
}

export const nextStates: Readonly<Record<string, NcrState[]>> = {
  Open: ['Completed'],
  ActionPlanned: ['Completed'],
  Completed: ['Open'],
}

/** The states that the user may move the finding to. */
export function calculateStates(ncr: Ncr, user: Pick<SessionUser, '_id' | 'hasPermission'>): NcrState[] {
  const isInCharge =
    ['EMPLOYEE', 'EMPLOYEE_USER'].includes(ncr.origin ?? '') ||
    [ncr.createdByRef, ncr.supervisingUserRef].some((person) => person?._id === user._id) ||
    user.hasPermission('OTHERUSER_RELATED_DATA_MODIFY')
  const mayChange = isInCharge && user.hasPermission('NCR_MODIFY_CREATEDBY_SELF')
  return (mayChange && nextStates[ncr.state ?? '']) || []
}

/** Those of the actions that answer the finding and are not completed. */
export function getRelatedPreventives(ncr: Ncr, actions: readonly NcrAction[] | undefined): NcrAction[] {
  const isFinding = ({ _id, type, _class }: EntityReference & { _class?: string }) =>
    _id === ncr._id && /^ncr$|nonconformity/i.test(type || _class || '')
  return Array.isArray(actions)
    ? actions.filter(
        ({ state, stemmingEntityRefs }: NcrAction) =>
          state !== 'Completed' && stemmingEntityRefs?.some(isFinding),
      )
    : []
}

/** Keeps the machines among the finding's origins in step with those that it is about. */
export function machinerySelectionChanged(ncr: Ncr): void {
  const machines = ncr.relatedMachineryRefs ?? []
  const isMachine = ({ type }: EntityReference) => /machinery/i.test(type ?? '')
  const kept = (ncr.stemmingEntityRefs ?? []).filter(
    (origin) => !isMachine(origin) || machines.some(({ _id }) => _id === origin._id),
  )
  const added = machines.filter(({ _id }) => !kept.some((origin) => isMachine(origin) && origin._id === _id))
  ncr.stemmingEntityRefs = [...kept, ...added.map((machine) => createReference(machine))]
}

/** What a corrective action takes over from the finding that it answers. */
export const actionFor = (ncr: Ncr): Preventive => ({
  name: ncr.name,
  description: ncr.description,
  companyRef: ncr.companyRef,
  riskScoring: copyOf(ncr.riskScoring),
})

/** How far back the list opens, so that it stays quick with so many findings. */
export function listSince(count = 0): Since | undefined {
  if (count > 10_000) return { weeks: 2 }
  if (count > 7000) return { months: 1 }
  return count > 3000 ? { months: 6 } : undefined
}
