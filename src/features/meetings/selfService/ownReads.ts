import { effectScope } from 'vue'
import { companyService } from '@/core/companies/companyService'
import { page } from '@/core/page'
import { type Read, useRead } from '@/core/read/useRead'
import { rest } from '@/core/http/myrest'
import { entityService } from '@/core/records/entityService'
import { referenceService } from '@/core/records/referenceService'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { RiskScoring } from '@/features/risk'
import type { Employee } from '@/features/employees'
import {
  listUncompletedTrainingEntries,
  type RequiredTrainingEntry,
  type TrainingSufficiencyResult,
} from '@/features/training-content'
import { unsentCount } from '@/offline/mode'
import { events } from '@/ui/events'
import { submissionTypes } from './submissionTypes'

/** A corrective action or a part of one, as the lists of whoever is to do it show it. */
export interface Assignment extends TulanRecord {
  type?: string
  state?: string
  locationRef?: EntityReference | null
  /** Older records have a single zone. */
  zoneRef?: EntityReference
  zoneRefs?: EntityReference[]
  findingDate?: number
  dueDate?: number | null
}

/** A finding, a near miss or a suggestion, as the lists of its author show it. */
export interface Submission extends Assignment {
  riskScoring?: RiskScoring
  /** Waits on this device. */
  _queued?: boolean
  _queuedAt?: string
}

/** Whoever works here has an account, and most have an employee record too. */
export const ownIds = (): string[] => [page.user!._id, page.user!.employeeRef?._id].flatMap((id) => id ?? [])

/** Those that wait for a connection come first: the server doesn't have them yet. */
export async function readSubmissions(): Promise<Submission[]> {
  const stored = await entityService.queryList<Submission>('velshare', {})
  if (!unsentCount.value) return stored
  const { unsentRecords } = await import('@/offline/unsent/unsentRecords')
  const unsent = unsentRecords<Submission>(submissionTypes.map(({ address }) => address))
    .filter(({ _id }) => !stored.some((one) => one._id === _id))
    .map((one) => ({ type: one._class, creationDate: Date.parse(one._queuedAt!), ...one }))
  return [...unsent, ...stored]
}

/** Everything that the user is to do, in any state unless one is given. */
export const readAssignments = (state?: string) =>
  entityService.queryList<Assignment>(
    'velshare/query-assigned',
    { assigneeIds: ownIds(), ...(state && { includedTaskStates: [state] }) },
    { showError: false },
  )

/** Nothing for an account without an employee record. */
export async function readOwnEmployee(): Promise<Employee | null> {
  if (!page.user?.employeeRef) return null
  return rest<Employee>({ method: 'GET', root: 'tulan', segments: ['velshare', 'self-details'] })
}

export async function readTrainingStatus(): Promise<TrainingSufficiencyResult[]> {
  if (!page.user?.employeeRef) return []
  return rest({ method: 'GET', root: 'tulan', segments: ['velshare', 'remote-training-status'] })
}

let missingTrainings: Read<RequiredTrainingEntry[]> | undefined

/** What the user still has to take: one list for the menu and the home page, which outlives both. */
export function useMissingTrainings(): Read<RequiredTrainingEntry[]> {
  missingTrainings ??= effectScope(true).run(() => {
    const read = useRead(
      () => page.user?.isModuleEnabled('VELSHARE_TRAINING') && !!page.user.employeeRef,
      async () => listUncompletedTrainingEntries(await readTrainingStatus()),
    )
    events.on('refresh-trainings', () => void read.reload())
    return read
  })!
  return missingTrainings
}

/** Reads what reporting something needs, so that it can be done without a connection. */
export async function preCacheSubmission(): Promise<void> {
  if (!page.user?.isEmployeeUser()) return
  const [only, ...others] = await companyService.getAuthorizedCompanies({ onlyNameAndId: true })
  if (!only || others.length) return
  const companyIds = [only._id!]
  await Promise.all([
    companyService.getCompany(only._id),
    referenceService.getResourceCategories(),
    page.user.isModuleEnabled('ZONE') && entityService.queryList('zone', { companyIds }),
    page.user.isModuleEnabled('LOCATION') && entityService.queryList('location', { companyIds }),
  ])
}
