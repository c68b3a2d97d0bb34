/*
 * Hands defineArea a table that gives, per record path of the health area, the names of the query
 * words that belong to it. Three words shared by several kinds of record sit in one array, which
 * is spread into longer lists or used whole.
 */
import { defineArea } from '../../areas.ts'

/** Of records that are reported to the ministry. */
const reported = ['assigneeIds', 'ministerySendStates', 'stateIn']

/**
 * The admission register takes the shared array as it stands, so it has no employeeIds. The keys
 * repeat paths under which samples.ts stores records, such as healthcare/intervention, so both
 * must change together.
 */
export default defineArea({
  queryWords: {
    'activity-permission': ['employeeIds', 'dutyIds'],
    'employee-health-record': ['employeeIds'],
    'employee-owned-job-risks': ['employeeIds'],
    examination: [...reported, 'employeeIds', 'includeDummies'],
    examinationReport: ['employeeIds', 'relatedAbstractExaminationIds', 'relatedIncidentRefIds'],
    'health-vital': ['employeeIds'],
    'healthcare/admission-register': reported,
    'healthcare/examination-referral': ['employeeIds', 'readmittanceDone'],
    'healthcare/examination-test-item': ['employeeIds', 'parentIds', 'completionDateFrom'],
    'healthcare/intervention': ['employeeIds'],
    immunity: [
      'employeeIds',
      'immunizationIds',
      'vaccinationIds',
      'actualVaccinationDateFrom',
      'actualVaccinationDateTo',
    ],
    'integration-transaction': ['startedAtFrom', 'startedAtTo'],
    'jobtransfer-examination': [...reported, 'employeeIds'],
    'occupational-disease': ['employeeIds'],
    prescription: ['employeeIds'],
    'psychological-exam': ['employeeIds'],
    'returntowork-assessment': [...reported, 'employeeIds'],
    'sensitive-info': ['employeeIds'],
    vaccination: ['approve', 'employeeIds'],
  },
})
