/*
 * Pins down how an incident is prepared for the page, changed there and tidied before it is sent,
 * and who may plan its investigation. The rule functions change the incident they are given, so
 * the tests call them in sequence on one object and then compare that object. `toEqual` treats a
 * key set to undefined like a missing one, so a dropped answer may be either.
 */
import { describe, expect, test } from 'vitest'
import type { Job } from '@/core/companies/job'
import type { Incident, InvestigationTeamMember } from './incident'
import {
  applyHealthReports,
  dropUnasked,
  prepareIncident,
  setAffectedPerson,
  tidyIncident,
} from './incidentRules'
import { calculateUserAbilityToChangeInvestigationState } from './investigation'

const ayse = { _id: 'e1', name: 'Ayşe Kaya', type: 'EMPLOYEE' }
const can = { _id: 'e2', name: 'Can Er', type: 'EMPLOYEE' }

// The record has to outlive the moment without a person, or `firstAidRequired` would be lost. The
// harm type INJURY is never set here, so it is a default of the new record.
test('another affected person takes over the answers, also after a moment without anybody', () => {
  const incident: Incident = {}
  setAffectedPerson(incident, ayse)
  incident.employeeRelationships![0]!.firstAidRequired = true
  setAffectedPerson(incident, undefined)
  setAffectedPerson(incident, can)
  expect(incident.employeeRelationships).toEqual([
    { harmType: 'INJURY', firstAidRequired: true, employeeRef: can },
  ])
})

// The two kinds of people differ. The affected person keeps the reference and loses `employee`,
// whereas for a witness `employee` wins: e3 replaces e2, with its `_class` as the type. Extra
// fields such as `uniqueName` and `rows` go.
test('a stored incident is sent with plain references', () => {
  const incident: Incident = {
    employeeRelationships: [{ employeeRef: ayse, employee: { _id: 'e1', uniqueName: '10000000146' } }],
    witnessRelationships: [
      { employeeRef: { ...can, uniqueName: '10000000078' }, testimony: 'Saw it' },
      { employeeRef: can, employee: { _id: 'e3', name: 'Ece Ak', _class: '.Employee' } },
    ],
    relatedRiskAssessmentRef: { _id: 'f1', name: 'Press shop', _class: '.FilledForm', rows: [1] } as never,
  }
  tidyIncident(incident, { isNew: false })
  expect(incident).toEqual({
    employeeRelationships: [{ employeeRef: ayse }],
    witnessRelationships: [
      { employeeRef: can, testimony: 'Saw it' },
      { employeeRef: { _id: 'e3', name: 'Ece Ak', type: '.Employee' } },
    ],
    relatedRiskAssessmentRef: { _id: 'f1', name: 'Press shop', type: 'FILLED_FORM' },
  })
})

test('what another answer has hidden is not reported; what was stored like that stays', () => {
  const before: Incident = {
    investigationRequired: true,
    investigationDueDate: 5,
    processDoneAccordingToRiskAssessment: true,
    employeeRelationships: [
      {
        harmType: 'INJURY',
        injuryType: { _id: '010', name: 'Wound' },
        medicalInterventionDone: true,
        medicalInterventionDoneAtEmergencyRoom: true,
        daysAwayFromWorkPresent: true,
        daysAwayFromWork: 4,
        restrictedWorkForDays: 2,
      },
    ],
  }
  // A deep copy, because the nested relationship is changed below and `before` must keep the old
  // answers for the comparison.
  const incident = structuredClone(before)
  incident.investigationRequired = false
  Object.assign(incident.employeeRelationships![0]!, {
    harmType: 'ILLNESS',
    incidentIllnessType: 'SKIN',
    medicalInterventionDone: false,
  })
  // Three answers go because their question was changed just now: the due date, the injury type
  // and the emergency room. `restrictedWorkForDays` stays although `restrictedWorkPresent` was
  // never set, since it was already stored that way.
  dropUnasked(incident, before)
  expect(incident).toEqual({
    investigationRequired: false,
    processDoneAccordingToRiskAssessment: true,
    employeeRelationships: [
      {
        harmType: 'ILLNESS',
        incidentIllnessType: 'SKIN',
        medicalInterventionDone: false,
        daysAwayFromWorkPresent: true,
        daysAwayFromWork: 4,
        restrictedWorkForDays: 2,
      },
    ],
  })
})

test('the single zone is offered among the zones, and goes when they are cleared', () => {
  const zoneRef = { _id: 'z1', name: 'Dock' }
  const incident: Incident = { zoneRef }
  prepareIncident(incident)
  expect(incident.zoneRefs).toEqual([zoneRef])
  // An emptied list counts as a choice, unlike a missing one, so the old `zoneRef` must not
  // survive it.
  incident.zoneRefs = []
  tidyIncident(incident, { isNew: true })
  expect(incident.zoneRef).toBeUndefined()
})

test('only a new incident gets a date of its own accord, and no day of return follows from a missing one', () => {
  const [incident, stored]: Incident[] = [{}, { _id: 'i1', employeeRelationships: [{ leaveDays: 3 }] }]
  for (const one of [incident!, stored!]) prepareIncident(one)
  expect(incident!.date).toBeDefined()
  applyHealthReports(stored!, [])
  expect(stored).toMatchObject({ employeeRelationships: [{ leaveDays: 3, leave: true }] })
  // `toMatchObject` above ignores fields it isn't told about, so the missing date and day of
  // return are checked separately.
  expect([stored!.date, stored!.employeeRelationships![0]!.workerStartDate]).toEqual([undefined, undefined])
})

// Months count from 0, so the incident is on 30 January 2025 at 9:00; three days of leave lead to
// 2 February at the same hour. The report is found by `examinationReportId`, not by position, and
// the person without leave days stays untouched.
test('leave sets the day of return; without leave days there is none', () => {
  const incident: Incident = {
    date: new Date(2025, 0, 30, 9).getTime(),
    employeeRelationships: [{ leaveDays: 3, examinationReportId: 'r2' }, {}],
  }
  applyHealthReports(incident, [{ _id: 'r1' }, { _id: 'r2' }])
  const [onLeave, atWork] = incident.employeeRelationships!
  expect(onLeave).toMatchObject({
    leave: true,
    workerStartDate: new Date(2025, 1, 2, 9).getTime(),
    incidentReport: { _id: 'r2' },
  })
  expect(atWork).toEqual({})
})

describe('the right to plan an investigation', () => {
  const me = { _id: 'u1' }
  const member = (role: InvestigationTeamMember['role'], _id = 'u1') => [
    { role, predefinedPersonRef: { _id } },
  ]
  // The only assignment is the user's own, so just `defaultAssignment` decides between the two job
  // cases.
  const assigned = (defaultAssignment: boolean): Job[] => [
    { jobAssignments: [{ userRef: me, defaultAssignment }] },
  ]

  // Each row names only what differs from the defaults below, so one condition at a time grants or
  // denies the right. The second and third rows keep the overriding right to show that it doesn't
  // make up for a missing module or company.
  test.each([
    ['by the overriding right', { overrides: true }, true],
    ['not without the module', { overrides: true, hasModule: false }, false],
    ['not without a company', { overrides: true, hasCompany: false }, false],
    ['as the lead', { team: member('TEAM_LEAD') }, true],
    ['not as another member', { team: member('INVESTIGATOR') }, false],
    ['not as a lead who was chosen as an employee', { team: member('TEAM_LEAD', 'e1') }, false],
    ['as the default assignee of the job', { jobs: assigned(true) }, true],
    ['not as a further assignee', { jobs: assigned(false) }, false],
  ])('%s', (_name, given, expected) => {
    // `given` is spread last and so replaces the defaults, under which nothing grants the right.
    const { overrides, hasModule, hasCompany, team, jobs } = {
      overrides: false,
      hasModule: true,
      hasCompany: true,
      team: [],
      jobs: [],
      ...given,
    }
    const user = { ...me, isModuleEnabled: () => hasModule, hasPermission: () => overrides }
    const company = {
      // Jobs are handed out for this concept alone, so asking for another one would fail the
      // default assignee's case.
      getJobsRelatedToConcept: (concept: string) => (concept === 'INCIDENT_INVESTIGATION' ? jobs : []),
    }
    expect(calculateUserAbilityToChangeInvestigationState(user, hasCompany ? company : null, team)).toBe(
      expected,
    )
  })
})
