/*
 * Lists the query words for three kinds of subcontractor records, keyed by record path; it is data
 * alone.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'subcontractor-employee': ['subcontractorIds', 'uniqueNames'],
    'subcontractor-job': [
      'subcontractorId',
      'subcontractorIds',
      'relatedEmployeeIds',
      'relatedMachineryIds',
      'startDateFrom',
      'startDateTo',
    ],
    'subcontractor-machinery': ['subcontractorIds'],
  },
})
