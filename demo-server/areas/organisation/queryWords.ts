/*
 * Declares, for departments, jobs and zones, the query words that concern including children;
 * there are no routes here.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    department: ['includeAllChildren'],
    job: [
      'includeChildDepartmentsForCompany',
      'includeChildZonesForCompany',
      'includeChildDepartmentsForHierarchicalEntity',
      'includeChildZonesForHierarchicalEntity',
    ],
    zone: ['includeAllChildren'],
  },
})
