/*
 * Lists the query words of three kinds of record and does nothing else.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    inspection: ['completed', 'inspectedEntityIds', 'specIds'],
    'inspection-checklist-item': ['inspectionIds'],
    'ppe-item': ['employeeIds', 'givenAtFrom', 'givenAtTo'],
  },
})
