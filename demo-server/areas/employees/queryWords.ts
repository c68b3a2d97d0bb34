/*
 * Lists extra query words by record type, such as `assigneeIds` for visits; there is no logic
 * here, and `defineArea` receives the lists as they are.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    appointment: ['assigneeIds'],
    visit: ['assigneeIds', 'relatedConcept'],
    employee: [
      'registrationType',
      'registrationTypes',
      'registrationTypesNotIn',
      'occupationCodes',
      'jobStartDateFrom',
      'jobStartDateTo',
      'hasValidCertificateOfCertSpecs',
      'notHasValidCertificateOfCertSpecs',
      'certificateValidOn',
      'notpaged',
    ],
    'employee-group-employee-content-transition-log': ['employeeGroupIds'],
    'predefined-employee-group-membership': ['groupIds'],
  },
})
