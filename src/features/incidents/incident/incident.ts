import type { EntityReference, ReferenceItem, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'

export const incidentClass = 'com.halvestor.tulan.model.incident.Incident'

export const harmTypes = ['INJURY', 'ILLNESS'] as const
export const illnessTypes = ['SKIN', 'RESPIRATORY', 'POISONING', 'HEARING_LOSS', 'OTHER'] as const

/** The fields of the European statistics on accidents at work (ESAW). */
export type ClassificationField =
  | 'incidentLocation'
  | 'workstation'
  | 'workingEnvironment'
  | 'workingProcess'
  | 'physicalActivity'
  | 'physicalActivityMaterialAgent'
  | 'deviation'
  | 'deviationMaterialAgent'
  | 'contactModeOfInjury'
  | 'materialAgent'

/** A sick-leave report that was given because of an incident. */
export interface HealthReport extends TulanRecord {
  employeeRef?: EntityReference
  relatedIncidentRef?: EntityReference
  beginDate?: number
  endDate?: number
  durationInDays?: number
  description?: string
}

/** The affected person, and what happened to them. */
export interface IncidentEmployeeRelationship extends Partial<
  Record<ClassificationField, ReferenceItem | null>
> {
  employeeRef?: EntityReference
  /** The whole person, which some answers carry beside the reference. */
  employee?: TulanRecord
  harmType?: (typeof harmTypes)[number]
  incidentIllnessType?: string | null
  injuryType?: ReferenceItem | null
  affectedBodyPart?: ReferenceItem | null
  severity?: string
  result?: string
  occupation?: string
  injuryOrIllnessReason?: string
  harmingObjectOrMaterial?: string
  workStartHour?: number | null
  jobRotation?: string | null

  firstAidRequired?: boolean
  firstAidDescription?: string
  medicalInterventionDone?: boolean
  medicalInterventionDescription?: string
  medicalInterventionDoneBy?: string
  /** The place, not a time. */
  medicalInterventionDoneAt?: string
  medicalInterventionDoneAtAddress1?: string
  medicalInterventionDoneAtAddress2?: string
  medicalInterventionDoneAtAddress3?: string
  medicalInterventionDoneAtAddress4?: string
  medicalInterventionDoneAtEmergencyRoom?: boolean
  medicalInterventionDoneWasHospitalized?: boolean

  restrictedWorkPresent?: boolean
  restrictedWorkForDays?: number | null
  daysAwayFromWorkPresent?: boolean
  daysAwayFromWork?: number | null
  fatalityPresent?: boolean
  dateOfDeathIfApplicable?: number | null

  leave?: boolean
  leaveDays?: number
  examinationReportId?: string
  hospital?: string
  /** When the person is back at work. */
  workerStartDate?: number
  incidentReport?: HealthReport
}

export interface IncidentWitnessRelationship {
  employeeRef?: EntityReference
  /** The whole person, which some answers carry; it wins over the reference. */
  employee?: TulanRecord
  testimony?: string
}

export interface InvestigationTeamMember {
  predefinedPersonRef: EntityReference
  role: 'TEAM_LEAD' | 'INVESTIGATOR'
}

/** An accident at work, or the onset of an occupational illness. */
export interface Incident extends TulanRecord {
  /** The class once more. */
  type?: string
  date?: number
  description?: string
  jobBeingDone?: string
  tags?: NamedEntry[]

  departmentRef?: EntityReference
  /** The first of the zones. */
  zoneRef?: EntityReference
  zoneRefs?: EntityReference[]
  locationRef?: EntityReference
  relatedMachineryRefs?: EntityReference[]
  locationDescription?: string
  geolocation?: object

  affectedPersonType?: string
  /** The page keeps at most one. */
  employeeRelationships?: IncidentEmployeeRelationship[]
  witnessRelationships?: IncidentWitnessRelationship[]
  /** Entered by hand: it is not the sum of anybody's leave. */
  lostDays?: number | null

  investigationRequired?: boolean
  investigationDueDate?: number | null
  investigationTeamMembers?: InvestigationTeamMember[]
  /** Of the investigation. */
  state?: string
  rootCauseIsRequired?: boolean
  rootCauseAnalysisRef?: Partial<EntityReference> & { archived?: boolean }

  duringRoutineWork?: boolean
  financialLossPresent?: boolean
  /** The work was stopped. */
  restrictedWork?: boolean
  cameraRecord?: boolean
  processSpecifiedInRiskAssessment?: boolean
  processDoneAccordingToRiskAssessment?: boolean
  relatedRiskAssessmentRef?: EntityReference | null
  missingEquipment?: string
  cause?: string
  relatedPreventiveRefs?: EntityReference[]
  realization?: string
}
