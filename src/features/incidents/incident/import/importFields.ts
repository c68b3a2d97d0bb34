/*
 * Builds the columns that a sheet of incidents may have, each pairing a field name with a label
 * key. Small builders stack their defaults on one another, from a plain column through an optional
 * one to a yes/no one. `incidentImportFields` lays the results out in a fixed order and leaves out
 * the groups whose modules the caller's check turns down. `codeLists` points back at some of these
 * columns by field name, so a column renamed in one place has to be renamed in the other.
 */
import type { ModuleCondition } from '@/catalog'
import { operationReferenceImportFields } from '@/framework/imports/columnPresets'
import { type ExcelImportField, labelledValues, yesNoValues } from '@/framework/imports/excelImportField'
import { harmTypes, illnessTypes } from '../incident'

type More = Partial<ExcelImportField>

/**
 * The base of the other builders, and on its own a required column, since nothing marks it
 * `disabled`. `more` is spread last, so it can add a description or value mappings, and would also
 * win over `fieldName` and `name`.
 */
const needed = (fieldName: string, name: string, more?: More): ExcelImportField => ({
  fieldName,
  name,
  ...more,
})
/**
 * Only `disabled: true` sets this apart from a required column. `more` comes after the flag, so a
 * `disabled` passed in it would override the default.
 */
const optional = (fieldName: string, name: string, more?: More) =>
  needed(fieldName, name, { disabled: true, ...more })
/**
 * The mappings are made anew for each column, when the list is built and not when the module
 * loads. A `description` in `more` is kept beside them, as for `restrictedWork`, while
 * `valueMappings` in it would replace them.
 */
const yesNo = (fieldName: string, name: string, more?: More) =>
  optional(fieldName, name, { valueMappings: yesNoValues(), ...more })
/**
 * Returns only the extra part of a column, to be handed to a builder as `more`. For example,
 * `oneOf('INCIDENT.HARM_TYPE', harmTypes)` maps INJURY and ILLNESS. The ids come from the
 * incident's own lists, so a value added there reaches the sheet as well.
 */
const oneOf = (prefix: string, ids: readonly string[]): More => ({
  description: 'IMPORT.EXCEL_VALUEMAPPING_DESC',
  valueMappings: labelledValues(prefix, ids),
})
const address = (line: number) =>
  optional(
    `medicalInterventionDoneAtAddress${line}`,
    `INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DONE_AT_ADDRESS_${line}`,
  )

/** The columns of a sheet of incidents, for a tenant with these modules. */
export function incidentImportFields(isEnabled: (modules: ModuleCondition) => boolean): ExcelImportField[] {
  // Gives an empty array when the modules are off, so spreading it adds nothing to the list. The
  // fields are arguments and so are built before the check: the columns of a disabled module are
  // made and then dropped, and building them must not depend on that module.
  const given = (modules: ModuleCondition, ...fields: ExcelImportField[]) =>
    isEnabled(modules) ? fields : []
  // A field name may occur only once, whichever modules are on. That is why `injuryType`, which
  // two modules want, has a group of its own with `anyOf`: listed under each of them, it would
  // appear twice for a tenant with both. The address lines are split in the same spirit: 2 and 3
  // are there for everybody, 1 and 4 only with INCIDENT_OSHA, so such a tenant gets them in the
  // order 2, 3, 1, 4.
  return [
    needed('date', 'FORMS.DATE'),
    optional('dateHour', 'FORMS.HOUR', { description: 'FORMS.INFO_DATE_HOUR_FORMAT' }),
    needed('description', 'FORMS.DEFINITION'),
    needed('lostDays', 'FORMS.TOTALWORKLOSS'),
    optional('cause', 'FORMS.CAUSE'),
    optional('jobBeingDone', 'INCIDENT.JOB_BEING_DONE'),
    optional('locationDescription', 'INCIDENT.LOCATION_OF'),
    needed('employeeRelationships', 'INCIDENT.AFFECTED_PERSON'),
    yesNo('rootCauseIsRequired', 'ROOT_CAUSE.IS_REQUIRED'),
    yesNo('processSpecifiedInRiskAssessment', 'RISK_ASSESSMENT.SPECIFIED_IN'),
    yesNo('processDoneAccordingToRiskAssessment', 'RISK_ASSESSMENT.DONE_AS_IN'),
    yesNo('duringRoutineWork', 'INCIDENT.DURING_ROUTINE_WORK'),
    yesNo('financialLossPresent', 'FORMS.FINANCIAL_LOSS_PRESENT'),
    // Columns that share a name are told apart by their hints.
    yesNo('restrictedWork', 'INCIDENT.RESTRICTED_WORK', { description: 'INCIDENT.STOPPEDWORK' }),
    yesNo('cameraRecord', 'INCIDENT.CAMERA_RECORDING'),
    optional('missingEquipment', 'PPE_ITEM.UNUSED'),
    yesNo('restrictedWorkPresent', 'INCIDENT.RESTRICTED_WORK'),
    optional('restrictedWorkForDays', 'INCIDENT.DAYS_AWAY_FROM_WORK_DAYS', {
      description: 'INCIDENT.RESTRICTED_WORK',
    }),
    yesNo('daysAwayFromWorkPresent', 'INCIDENT.DAYS_AWAY_FROM_WORK'),
    optional('daysAwayFromWork', 'INCIDENT.DAYS_AWAY_FROM_WORK_DAYS', {
      description: 'INCIDENT.DAYS_AWAY_FROM_WORK',
    }),
    yesNo('fatalityPresent', 'INCIDENT.FATALITY'),
    optional('dateOfDeathIfApplicable', 'INCIDENT.DATE_OF_DEATH'),
    yesNo(
      'medicalInterventionDoneAtEmergencyRoom',
      'INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DONE_EMERGENCY_ROOM',
    ),
    yesNo(
      'medicalInterventionDoneWasHospitalized',
      'INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DONE_WAS_HOSPITALIZED',
    ),
    optional('medicalInterventionDoneAt', 'INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DONE_AT'),
    optional('medicalInterventionDescription', 'INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DESCRIPTION'),
    yesNo('firstAidRequired', 'FORMS.NEEDED_FIRSTAID'),
    optional('firstAidDescription', 'FORMS.NEEDED_FIRSTAID_DESCRIPTION'),
    optional('medicalInterventionDoneBy', 'INTERVENTION.NEEDED_MEDICAL_INTERVENTION_DONE_BY'),
    optional('department', 'DEPARTMENT.NAME'),
    ...given('LOCATION', optional('location', 'LOCATION.NAME')),
    ...given('ZONE', optional('zone', 'ZONE.IMPORT')),
    ...given('TAG', optional('tag', 'TAG.NAME', { description: 'FORMS.INFO_SEPARATE_COMMA' })),
    ...given('MACHINERY', optional('machineryId', 'MACHINERY.RELATED')),
    ...given('OPERATION', ...operationReferenceImportFields()),
    ...given(
      'INCIDENT_INVESTIGATION',
      needed('investigationRequired', 'INCIDENT.IS_INVESTIGATION_NEEDED', { valueMappings: yesNoValues() }),
      needed('investigationDueDate', 'INCIDENT.INVESTIGATION_DUE_DATE'),
      optional('investigationTeamMembers', 'INCIDENT.INVESTIGATION_TEAM'),
    ),
    optional('witnessRelationshipsEmployeeRef', 'FORMS.WITNESS'),
    optional('testimony', 'LIST.GENERAL.TESTIMONY'),
    address(2),
    address(3),
    ...given(
      'INCIDENT_OSHA',
      needed('harmType', 'INCIDENT.HARM_TYPE.NAME', oneOf('INCIDENT.HARM_TYPE', harmTypes)),
      needed('injuryOrIllnessReason', 'INCIDENT.INJURY_ILLNESS_REASON'),
      needed('incidentIllnessType', 'INCIDENT.ILLNESS.NAME', oneOf('INCIDENT.ILLNESS', illnessTypes)),
      address(1),
      address(4),
      optional('workStartHour', 'COMPANY.START_TIME'),
    ),
    ...given(
      { anyOf: ['INCIDENT_OSHA', 'INCIDENT_ESAW_CLASSIFICATION'] },
      needed('injuryType', 'INCIDENT.INJURY_TYPE'),
    ),
    ...given(
      'INCIDENT_ESAW_CLASSIFICATION',
      needed('affectedBodyPart', 'INCIDENT.AFFECTEDBODYPART'),
      optional('jobRotation', 'INCIDENT.SHIFT'),
      optional('incidentLocation', 'INCIDENT.LOCATION'),
      optional('workingEnvironment', 'INCIDENT.WORKING_ENVIRONMENT'),
      optional('workingProcess', 'INCIDENT.WORKING_PROCESS'),
      optional('physicalActivity', 'INCIDENT.PHYSICAL_ACTIVITY'),
      optional('physicalActivityMaterialAgent', 'INCIDENT.PHYSICAL_ACTIVITY_MATERIALAGENT'),
      optional('deviation', 'INCIDENT.DEVIATION'),
      optional('deviationMaterialAgent', 'INCIDENT.DEVIATION_MATERIALAGENT'),
      optional('materialAgent', 'INCIDENT.MATERIAL_AGENT'),
      optional('contactModeOfInjury', 'INCIDENT.CONTACT_MODE_OF_INJURY'),
      optional('workstation', 'INCIDENT.WORKSTATION'),
    ),
  ]
}

/** The reference lists whose codes some columns take. */
export const codeLists = [
  { list: 'injury-types', hint: 'incident-import.TYPE_OF_INJURY_WRITE_CODE', columns: ['injuryType'] },
  {
    list: 'injurybodyparts',
    hint: 'incident-import.INJURED_BODY_PART_WRITE_CODE',
    columns: ['affectedBodyPart'],
  },
  {
    list: 'incident-locations',
    hint: 'incident-import.PLACE_OF_INCIDENT_WRITE_CODE',
    columns: ['incidentLocation'],
  },
  {
    list: 'working-environments',
    hint: 'incident-import.WORKING_ENVIRONMENT_WRITE_CODE',
    columns: ['workingEnvironment'],
  },
  {
    list: 'working-processes',
    hint: 'incident-import.WORKING_PROCESS_WRITE_CODE',
    columns: ['workingProcess'],
  },
  {
    list: 'physical-activities',
    hint: 'incident-import.PHYSICAL_ACTIVITY_WRITE_CODE',
    columns: ['physicalActivity'],
  },
  {
    list: 'material-agents',
    hint: 'incident-import.MATERIAL_AGENTS_WRITE_CODE',
    columns: ['physicalActivityMaterialAgent', 'deviationMaterialAgent', 'materialAgent'],
  },
  { list: 'deviations', hint: 'incident-import.DEVIATION_WRITE_CODE_FROM_LIST', columns: ['deviation'] },
  {
    list: 'contact-modes',
    hint: 'incident-import.MODE_OF_INJURY_WRITE_CODE',
    columns: ['contactModeOfInjury'],
  },
  {
    list: 'workstations',
    hint: 'incident-import.WORKSTATION_WRITE_CODE_FROM_LIST',
    columns: ['workstation'],
  },
]
