/*
 * Reads the values that a session's page starts with: its people, the trainings on offer, the
 * chosen ones, and the defaults of a new session. Each function awaits the pending values that it
 * needs, and both the stored and the preselected choice build on the one pending list of all
 * trainings. People and trainings pass through completedFrom, so the references of the session
 * decide what is listed and in which order, whatever the queries found.
 */
import { knownUser } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { createIdMapFromEntityArray } from '@/core/records/references'
import { otherwise } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import type { PendingValues } from '@/framework/router/stateDef'
import { clock } from '@/ui/clock'
import { type CustomCertificateSpec, readCertificateSpecs } from '../certificateSpec/certificateSpec'
import { readTrainingSpecs } from '../trainingSpec/trainingSpec'
import { locationAt, type SessionSpec, type TrainingSession } from './trainingSession'

/**
 * In milliseconds; newSession relies on it being the same span as its 60 minutes.
 */
const hour = 3_600_000
/**
 * employeesOf asks for these fields alone, so whatever else is to be shown of an attendee has to
 * be added here.
 */
export const employeeFields = [
  'jobStartDate',
  'uniqueName',
  'name',
  'companyRef',
  'departmentRef',
  'dateOfBirth',
  'gender',
  'occupationCode',
  'occupation',
  'internalUniqueName',
]

/** In the order of the references; whoever can't be read stays as the session names them. */
export function completedFrom<Kind extends TulanRecord>(
  references: readonly EntityReference[] | undefined,
  found: readonly Kind[],
): Kind[] {
  const byId = createIdMapFromEntityArray(found)
  // With references a and b, of which only b was found, the result is a copy of reference a, then
  // the record b. The cast hides that such a copy has no more fields than the reference had.
  return (references ?? []).map((reference) => byId[reference._id] ?? ({ ...reference } as unknown as Kind))
}

export async function employeesOf(references: readonly EntityReference[] | undefined): Promise<Employee[]> {
  if (!references?.length) return []
  // Archived employees are included because a session may name people who have been archived
  // since.
  const found = await entityService
    .queryList<Employee>('employee', {
      notPaged: true,
      includeArchiveds: true,
      ids: references.map(({ _id }) => _id),
      fields: employeeFields,
    })
    .catch(otherwise([]))
  return completedFrom(references, found)
}

const sessionOf = async ({ record }: PendingValues) => (await record) as TrainingSession

export const attendingEmployees = async (values: PendingValues): Promise<Employee[]> =>
  employeesOf((await sessionOf(values)).attendeeRefs)
export const successfulEmployees = async (values: PendingValues): Promise<Employee[]> =>
  employeesOf((await sessionOf(values)).result?.successfulEmployeeRefs)

/**
 * The record's owner goes first; the company is awaited only when the record names none.
 */
export const allTrainingSpecs = async ({ record, company }: PendingValues): Promise<SessionSpec[]> =>
  readTrainingSpecs((await record).ownerId ?? (await company).ownerId)

/** A session also names trainings that are no longer offered. */
export async function selectedTrainingSpecs(values: PendingValues & SpecValues): Promise<SessionSpec[]> {
  const [session, all] = await Promise.all([sessionOf(values), values.allTrainingSpecs])
  const { specRefs = [] } = session
  const known = new Set(all.map(({ _id }) => _id))
  // Only what isn't on offer is asked for: with x offered and x and y in the session, ids is just
  // y. If nothing is left, the request is skipped.
  const ids = specRefs.flatMap(({ _id }) => (known.has(_id) ? [] : _id))
  const archived = ids.length
    ? await entityService
        .queryList<SessionSpec>('custom-training-spec', { ids, includeArchiveds: true })
        .catch(otherwise([]))
    : []
  const specs = completedFrom(specRefs, [...all, ...archived])
  // A side effect on the session itself: an empty description takes the first one found among its
  // trainings, in their order. A description that is already there stays.
  session.description ||= specs.find(({ description }) => description)?.description
  return specs
}

interface SpecValues {
  readonly allTrainingSpecs: Promise<SessionSpec[]>
}

/** The trainings that a certificate needs; the tenant may give one of its own in place of the system's. */
export function requiredSpecs(
  certificate: CustomCertificateSpec | undefined,
  specs: readonly SessionSpec[],
): SessionSpec[] {
  const chosen = (certificate?.requiredTrainingSpecRefs ?? []).flatMap((required) => {
    if (!required?._id) return []
    // Exactly one substitute wins over the required training itself. With none, or with two that
    // could both serve, the required one is taken, and if that isn't offered either, the
    // requirement yields nothing.
    const satisfying = specs.filter((spec) => spec.satisfyingTrainingSpecRef?._id === required._id)
    const own = specs.find(({ _id }) => _id === required._id)
    return (satisfying.length === 1 ? satisfying[0] : own) ?? []
  })
  // One training may meet two requirements. Comparing objects is enough here, since all of them
  // come from the same specs list.
  return [...new Set(chosen)]
}

export async function preselectedSpecs(values: PendingValues & SpecValues): Promise<SessionSpec[]> {
  const { certificateSpecId } = values.params
  // Without a certificate in the parameters, neither list is waited for. An id that matches no
  // certificate also ends in an empty choice.
  if (!certificateSpecId) return []
  const [specs, certificates] = await Promise.all([values.allTrainingSpecs, readCertificateSpecs()])
  return requiredSpecs(
    certificates.find(({ _id }) => _id === certificateSpecId),
    specs,
  )
}

export async function newSession({ company: pending }: PendingValues): Promise<Partial<TrainingSession>> {
  const [company] = await Promise.all([pending, knownUser()])
  // Nine in the morning of the current day, local time, even if that has passed. setHours returns
  // the timestamp as a number, so the end is a plain sum; it has to agree with both durations
  // below.
  const dueDate = new Date(clock.now()).setHours(9, 0, 0)
  return {
    specRefs: [],
    remoteTrainingInfo: {},
    dueDate,
    endDate: dueDate + hour,
    attendeeRefs: [],
    description: '',
    durationInMilliseconds: hour,
    durationInMinutes: 60,
    autoCalculateTrainingDuration: true,
    organizer: '',
    trainingLocation: locationAt(company),
  }
}
