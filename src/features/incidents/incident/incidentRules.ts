import dayjs from 'dayjs'
import { dropHidden } from '@/core/records/dropHidden'
import { createReference } from '@/core/records/references'
import type { EntityReference } from '@/core/records/types'
import { clock } from '@/ui/clock'
import { prepareZones, tidyZones } from '../eventPlace'
import {
  type HealthReport,
  type Incident,
  incidentClass,
  type IncidentEmployeeRelationship,
  type IncidentWitnessRelationship,
} from './incident'

/** Fills in what the form's fields are bound to. */
export function prepareIncident(incident: Incident): void {
  if (!incident._id) incident.date ||= clock.now()
  incident.geolocation ??= {}
  prepareZones(incident)
  // The server answers with a variant that carries the corrective actions, and doesn't take that back.
  for (const field of ['_class', 'type'] as const)
    if (incident[field]?.includes('IncidentWithPreventives')) incident[field] = incidentClass
}

/** Another person takes over the answers that were given for the one before. */
export function setAffectedPerson(incident: Incident, employeeRef: EntityReference | undefined): void {
  const first = incident.employeeRelationships?.[0]
  if (first) first.employeeRef = employeeRef
  else if (employeeRef) incident.employeeRelationships = [{ harmType: 'INJURY', employeeRef }]
}

export const lacksBodyPart = ({ affectedBodyPart, severity }: IncidentEmployeeRelationship): boolean =>
  !affectedBodyPart?.name && severity !== 'UNHARMED'

export const witnessOf = ({ employee, employeeRef }: IncidentWitnessRelationship) =>
  createReference(employee) ?? employeeRef

type Affected = IncidentEmployeeRelationship

/** What is asked of the affected person only after certain answers. */
const furtherQuestions: [fields: (keyof Affected)[], isAsked: (affected: Readonly<Affected>) => unknown][] = [
  [['injuryType', 'affectedBodyPart'], ({ harmType }) => harmType === 'INJURY'],
  [['incidentIllnessType'], ({ harmType }) => harmType === 'ILLNESS'],
  [['firstAidDescription'], ({ firstAidRequired }) => firstAidRequired],
  [
    [
      'medicalInterventionDescription',
      'medicalInterventionDoneBy',
      'medicalInterventionDoneAt',
      'medicalInterventionDoneAtAddress1',
      'medicalInterventionDoneAtAddress2',
      'medicalInterventionDoneAtAddress3',
      'medicalInterventionDoneAtAddress4',
      'medicalInterventionDoneAtEmergencyRoom',
      'medicalInterventionDoneWasHospitalized',
    ],
    ({ medicalInterventionDone }) => medicalInterventionDone,
  ],
  [['restrictedWorkForDays'], ({ restrictedWorkPresent }) => restrictedWorkPresent],
  [['daysAwayFromWork'], ({ daysAwayFromWorkPresent }) => daysAwayFromWorkPresent],
  [['dateOfDeathIfApplicable'], ({ fatalityPresent }) => fatalityPresent],
]

/** Takes out what another answer has hidden. The team stays: its lead may want the investigation after all. */
export function dropUnasked(incident: Incident, before: Readonly<Incident>): void {
  const [affected] = incident.employeeRelationships ?? []
  const [affectedBefore = {}] = before.employeeRelationships ?? []
  if (affected)
    for (const [fields, isAsked] of furtherQuestions) dropHidden(affected, affectedBefore, fields, isAsked)
  dropHidden(incident, before, ['investigationDueDate'], ({ investigationRequired }) => investigationRequired)
  dropHidden(
    incident,
    before,
    ['processDoneAccordingToRiskAssessment'],
    ({ processSpecifiedInRiskAssessment }) => processSpecifiedInRiskAssessment,
  )
}

/** Brings an incident into the form in which it is stored. */
export function tidyIncident(incident: Incident, { isNew }: { isNew: boolean }): void {
  if (incident.relatedRiskAssessmentRef)
    incident.relatedRiskAssessmentRef = createReference(incident.relatedRiskAssessmentRef, 'FILLED_FORM')
  tidyZones(incident)
  if (isNew) return

  incident.employeeRelationships ??= []
  for (const affected of incident.employeeRelationships) delete affected.employee
  incident.witnessRelationships &&= incident.witnessRelationships.map((witness) => {
    const person = witnessOf(witness)
    return {
      employeeRef: person && { _id: person._id, name: person.name, type: person.type },
      testimony: witness.testimony,
    }
  })
}

/** Notes on each affected person what the health reports say about their leave. */
export function applyHealthReports(incident: Incident, reports: readonly HealthReport[]): void {
  for (const affected of incident.employeeRelationships ?? []) {
    const { leaveDays, examinationReportId } = affected
    if (typeof leaveDays === 'number') {
      if (leaveDays > 0) affected.leave = true
      if (incident.date) affected.workerStartDate = dayjs(incident.date).add(leaveDays, 'day').valueOf()
    }
    const report = reports.find(({ _id }) => _id === examinationReportId)
    if (report) affected.incidentReport = report
  }
}
