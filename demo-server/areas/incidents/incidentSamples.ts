/*
 * Completes the sample incidents once the seed `incidents` has run. For each site it copies the
 * incidents, adds codes to those with lost days, gives longer absences of employees a doctor's
 * report and puts the whole list back into the store. `classify` and `addSickLeave` write to the
 * injured person's entry in place, so their changes reach the store only with the final `putAll`.
 */
import { areas, defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'
import { day } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import type { Item } from '../../seed/table.ts'
import { diagnosisOfInjury } from '../health/diagnoses.ts'
import { codeLists } from './incidentImport.ts'
import { affectedOf } from './incidentPrints.ts'

/** What usually leads to each mode of injury: the activity, the deviation and the material agent. */
const courses: Record<string, [activity: string, deviation: string, agent: string]> = {
  12: ['21', '11', '101'],
  13: ['12', '22', '141'],
  15: ['41', '22', '151'],
  16: ['41', '22', '151'],
  31: ['61', '51', '021'],
  32: ['61', '52', '011'],
  41: ['22', '32', '071'],
  42: ['41', '33', '141'],
  45: ['61', '42', '121'],
  51: ['21', '43', '061'],
  63: ['12', '41', '101'],
  71: ['51', '71', '141'],
}

function classify(affected: Record<string, unknown>, language: string): void {
  // The mode of injury has to be set already, because its `_id` is read at once. Mode 51 gives
  // activity 21, deviation 43 and agent 061; a mode outside the table leaves all three undefined.
  const [activity, deviation, agent] = courses[(affected.contactModeOfInjury as Item)._id] ?? []
  const codes = {
    incidentLocation: '1',
    workstation: '1',
    workingEnvironment: '011',
    workingProcess: '11',
    physicalActivity: activity,
    deviation,
    deviationMaterialAgent: agent,
    materialAgent: agent,
  }
  for (const [field, id] of Object.entries(codes)) {
    // `codeLists` names the reference list of a field, so a field added to `codes` needs an entry
    // there too. A field without a code keeps what it had.
    const list = areas.reference(codeLists[field as keyof typeof codes]) as (asked: object) => Item
    if (id) affected[field] = list({ language, rest: [id] })
  }
}

/** A longer absence has a doctor's report. */
function addSickLeave(samples: Samples, site: Site, incident: StoredRecord): void {
  const affected = affectedOf(incident)
  const [beginDate, durationInDays] = [Number(incident.date), Number(incident.lostDays)]
  const isTurkish = site.language === 'tr'
  const hospital = isTurkish ? 'Devlet Hastanesi' : 'Lakeshore Medical Center'
  const injury = affected.injuryType as Item
  // The first day of absence counts: 12 lost days from 1 March end on 12 March, and work starts
  // again on 13 March.
  const report = samples.of('examinationReport', site, {
    name: isTurkish ? 'İş kazası istirahat raporu' : 'Sick leave after an accident',
    employeeRef: affected.employeeRef,
    relatedIncidentRef: refTo('incident', incident),
    createdByRef: site.doctor,
    doctorName: site.doctor.name,
    creationDate: beginDate,
    beginDate,
    endDate: beginDate + (durationInDays - 1) * day,
    workStartDate: beginDate + durationInDays * day,
    durationInDays,
    diagnosisList: [{ diagnosisRef: diagnosisOfInjury(injury._id), diagnosisSource: 'ICD10' }],
    givenOrganization: hospital,
    description: injury.name,
    examinationReportContext: 'INCIDENT',
    decision: 'MAYWORK',
    state: 'COMPLETED',
  })
  // Comes after the report, whose id ties the person's entry to it. An absence of 20 days does not
  // count as a hospital stay; 21 days do.
  Object.assign(affected, {
    examinationReportId: report._id,
    medicalInterventionDoneAt: hospital,
    medicalInterventionDoneAtEmergencyRoom: true,
    medicalInterventionDoneWasHospitalized: durationInDays > 20,
  })
}

export default defineArea({
  seeds: {
    incidentDetails: {
      after: ['incidents'],
      fill({ samples, sites, store }) {
        for (const site of sites) {
          // The clone is deep, so writing to the nested person entry leaves the records that
          // `samples` holds unchanged.
          const incidents = structuredClone(samples.ofSite('incident', site))
          for (const incident of incidents) {
            // Stands before the skip, so incidents without lost days get a state too; `putAll`
            // stores them with the others.
            incident.state ??= 'NOT_REQUIRED'
            if (!incident.lostDays) continue
            classify(affectedOf(incident), site.language)
            // Exactly 10 lost days bring no report.
            if (Number(incident.lostDays) > 10 && incident.affectedPersonType === 'EMPLOYEE')
              addSickLeave(samples, site, incident)
          }
          store.putAll('incident', incidents)
        }
      },
    },
  },
})
