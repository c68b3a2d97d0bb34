/*
 * Names the query words that go with training and training-certificate records.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    training: ['assigneeIds', 'completed', 'ministerySendStates'],
    'training-certificate': ['employeeIds', 'certificationDateFrom', 'certificationDateTo'],
  },
})
