/*
 * Names the query words for incidents, near misses and findings.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    incident: ['dateFrom', 'dateTo'],
    'near-miss': ['dateFrom', 'dateTo'],
    'non-conformity': ['excludedTaskStates', 'findingDateFrom', 'findingDateTo'],
  },
})
