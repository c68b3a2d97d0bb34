/*
 * Turns a walk-in examination into an incident that the user can finish in a dialog. The defaults
 * come from the examination, its employee, the type of injury that the first diagnosis points to,
 * and the sick leave and referral if these are stored. Once the dialog returns a stored incident,
 * the caller hears of it first, and then the sick leave and the referral are stored again with a
 * reference to it. The links thus run both ways: the incident names its origins, and these two
 * records name the incident.
 */
import { createReference } from '@/core/records/references'
import { referenceService } from '@/core/records/referenceService'
import type { ReferenceItem } from '@/core/records/types'
import type { Employee } from '@/features/employees'
import { type Incident, incidentClass } from '@/features/incidents'
import { attempt, openRecordDialog, t } from '@/framework/recordScreen'
import { adHocExaminationClass, type Examination } from '../examination/examination'
import type { Health, HealthPart } from '../healthRecord/health'
import { withOrigin } from '../healthRecord/healthRecord'
import { daysOf } from '../report/examinationReport'
import type { SickLeave } from './sickLeave'

/**
 * The institution may be free text or an entry of the list. The hospital of the incident takes the
 * text first and falls back to the name of the entry.
 */
interface Referral {
  referredTo?: string
  referredToInstitution?: ReferenceItem
}

/** What the code of the first diagnosis says about the injury. */
async function injuryTypeOf({ diagnosisList }: Examination): Promise<ReferenceItem | undefined> {
  // Only the first diagnosis counts. Without its code neither list is asked for.
  const code = diagnosisList?.[0]?.diagnosisRef?._id
  if (!code) return undefined
  const [found, known] = await Promise.all([
    referenceService.getIcd10InjuryType(code),
    referenceService.getInjuryTypes(),
  ])
  // Gives the entry of the known list with the same id, not the one found by code. A code without
  // a type, or with one that the list lacks, ends as undefined.
  return (known as ReferenceItem[]).find(({ _id }) => _id === (found as ReferenceItem | null)?._id)
}

/**
 * With a sick leave of 2 days both `lostDays` and `leaveDays` are 2; without one `lostDays` is 0
 * and the leave fields are left out. The four fields taken out of the employee don't go into
 * `createReference`.
 */
function incidentFrom(
  examination: Examination,
  { departmentRef, locationRef, zoneRefs, occupation, ...employee }: Employee,
  stored: { report?: SickLeave; referral?: Referral & SickLeave },
  injuryType?: ReferenceItem,
): Partial<Incident> {
  const { report, referral } = stored
  return {
    _class: incidentClass,
    date: examination.startTime,
    departmentRef,
    locationRef,
    zoneRef: zoneRefs?.[0],
    companyRef: examination.companyRef,
    lostDays: (report && daysOf(report)) ?? 0,
    rootCauseIsRequired: true,
    duringRoutineWork: true,
    processSpecifiedInRiskAssessment: true,
    realization: 'REALIZED',
    witnessRelationships: [],
    relatedMachineryRefs: [],
    relatedPreventiveRefs: [],
    rootCauseAnalysis: { causes: [], beingEdited: false },
    geolocation: {},
    stemmingEntityRefs: [
      createReference(examination, adHocExaminationClass),
      ...[report, referral].flatMap((one) => (one ? createReference(one) : [])),
    ],
    employeeRelationships: [
      {
        result: 'MINORINJURY',
        harmType: 'INJURY',
        occupation,
        employeeRef: createReference(employee, 'EMPLOYEE'),
        ...(injuryType && { injuryType }),
        ...(report && { leave: true, leaveDays: daysOf(report), examinationReportId: report._id }),
        ...(referral && { hospital: referral.referredTo || referral.referredToInstitution?.name }),
      },
    ],
  } as Partial<Incident>
}

/** Opens an incident filled in from an examination. `made` gets the stored one, which the other records then name. */
export async function createIncidentFromExam(
  health: Health<Examination>,
  made: (incident: Incident) => void,
): Promise<void> {
  // A part that is new has no stored record that the incident could refer to, so it counts as
  // absent.
  const storedPart = (part: HealthPart) => {
    const found = health.subRecords.get(part)
    return found?.isPresent && !found.screen.isNew ? found : undefined
  }
  const parts = { report: storedPart('report'), referral: storedPart('referral') }
  // A failed lookup of the injury type only leaves that field out; the dialog opens all the same.
  const defaults = incidentFrom(
    { ...health.record },
    health.employee,
    { report: parts.report?.record, referral: parts.referral?.record },
    await injuryTypeOf(health.record).catch(() => undefined),
  )
  const incident = (await openRecordDialog(incidentClass, defaults, {
    title: t('FORMS.EXAMINATION.CREATE_INCIDENT_FROM_EXAM_MODAL_TITLE'),
    props: { embedded: true, preSelectedAffectedPerson: true },
  })) as Incident | undefined
  // Without an id nothing was stored, and no record may point to it.
  if (!incident?._id) return
  made(incident)
  for (const part of Object.values(parts))
    // One that fails keeps nothing from the other.
    await attempt(() =>
      part?.store({ stemmingEntityRefs: withOrigin(part.record, createReference(incident, incidentClass)) }),
    )
}
