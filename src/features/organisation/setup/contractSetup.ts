import { reactive } from 'vue'
import type { Job, JobAssignment, JobContract } from '@/core/companies/job'
import { newRecordId } from '@/core/recordId'
import type { EntityReference, JobContractScope, TulanRecord } from '@/core/records/types'
import type { TenantRecord } from '@/core/tenants/managingEntity'
import { clock } from '@/ui/clock'
import { assignmentFor } from '../job/assignments'
import type { JobContractLists } from '../job/jobContracts'

export type Recurral = 'MONTHLY' | 'YEARLY' | 'SINGLEPAYMENT'

/** The service contract between a provider and a client company. */
export interface Indenture extends TulanRecord {
  jobScopes?: { _id: string; name: string; weight?: number }[]
  indentureJobRefs?: { jobRef: Job; weightPercentage?: number }[]
  contractAmount?: { recurral?: Recurral; amount?: number }
  durationScope?: Partial<Job['durationScope']>
}

/** A scope with those of its contracts that the tenant may use. */
export interface OfferedScope {
  scope: JobContractScope
  contracts: JobContract[]
}

/** A scope that is switched on. */
export interface ScopeDraft extends OfferedScope {
  contractId?: string
  /** By contract, so that they are still there when the user comes back to one. */
  assignments: Record<string, JobAssignment[]>
  /** The users who serve the chosen contract at the company already; missing while that is being asked. */
  ownerIds?: string[]
  /** Its share of the contract amount, in percent. */
  weight?: number
  requiredVisits: NonNullable<Job['requiredVisits']>
  /** Tells its job from others after a lost answer. */
  preparedAt: number
  /** The job, once the server has it. */
  created?: Job
}

/** What has been entered, and which of it is stored already. */
export interface ContractSetup {
  startDate?: number
  endDate?: number
  recurral?: Recurral
  amount?: number
  scopes: ScopeDraft[]
  indenture?: Indenture
  /** Known before it is stored, so that another try doesn't make a second one. */
  indentureId: string
}

/** For whom the jobs are made. */
export interface SetupTarget {
  company: TulanRecord & { jobs?: Job[] }
  owner: Pick<EntityReference, '_id' | 'type'>
  /** The class of the tenant's accountability. */
  accountability?: string
}

export const newContractSetup = (): ContractSetup =>
  reactive({ recurral: 'YEARLY', scopes: [], indentureId: newRecordId() })

export const isOutsourced = ({ accountability }: Pick<SetupTarget, 'accountability'>): boolean =>
  accountability === '.OutsourceAccountable'

/** In the order in which the tenant's contracts first name them. */
export function offeredScopes(
  { contracts, scopes }: JobContractLists,
  { applicableEventContractRefs: refs }: Pick<TenantRecord, 'applicableEventContractRefs'> = {},
): OfferedScope[] {
  const allowed = new Set((refs?.Job ?? refs?.JOB)?.map(({ _id }) => _id))
  const applicable = contracts.filter(({ _id, obsolete }) => !obsolete && allowed.has(_id!))
  const scopeIdOf = ({ contractScopeRef }: JobContract) => contractScopeRef?._id
  return [...new Set(applicable.map(scopeIdOf))].flatMap((id) => {
    const scope = scopes.find(({ _id }) => _id === id)
    return scope ? [{ scope, contracts: applicable.filter((one) => scopeIdOf(one) === id) }] : []
  })
}

/** An assignment for each role, waiting for its user; the first is the default one. */
export const emptyAssignments = (roles: readonly string[]): JobAssignment[] =>
  roles.map((role, index) => ({ ...assignmentFor(role), defaultAssignment: index === 0 }))

function draftOf({ scope, contracts }: OfferedScope): ScopeDraft {
  const firstRole = scope.supportedManagingRoles?.slice(0, 1) ?? []
  return {
    scope,
    contracts,
    contractId: contracts.length === 1 ? contracts[0]!._id : undefined,
    assignments: Object.fromEntries(contracts.map(({ _id }) => [_id, emptyAssignments(firstRole)])),
    ownerIds: [],
    requiredVisits: {},
    preparedAt: clock.now(),
  }
}

export const draftFor = ({ scopes }: ContractSetup, scopeId: string): ScopeDraft | undefined =>
  scopes.find(({ scope }) => scope._id === scopeId)

/** The scopes that are on then share the amount equally. */
export function switchScope(setup: ContractSetup, offered: OfferedScope, isOn: boolean): void {
  const known = draftFor(setup, offered.scope._id)
  if (isOn === !!known) return
  setup.scopes = known ? setup.scopes.filter((one) => one !== known) : [...setup.scopes, draftOf(offered)]
  for (const draft of setup.scopes) draft.weight = 100 / setup.scopes.length
}

export const assignmentsOf = ({ assignments, contractId = '' }: ScopeDraft): JobAssignment[] =>
  assignments[contractId] ?? []

/** A job is never left without a place for somebody. */
export function removeAssignment(draft: ScopeDraft, assignment: JobAssignment): void {
  const others = assignmentsOf(draft).filter((one) => one !== assignment)
  draft.assignments[draft.contractId!] = others.length
    ? others
    : emptyAssignments(draft.scope.supportedManagingRoles ?? [])
}

export const isDatesValid = ({ startDate, endDate }: ContractSetup): boolean =>
  !!startDate && !!endDate && endDate > startDate

/** Thirds don't add up to exactly a hundred. */
export function isWeightsValid({ scopes }: ContractSetup): boolean {
  const sum = scopes.reduce((total, { weight }) => total + (weight ?? 0), 0)
  return sum >= 99 && sum < 101
}

export const isMonetaryAmountInputted = (setup: ContractSetup): boolean =>
  typeof setup.amount === 'number' && !!setup.recurral && isWeightsValid(setup)
