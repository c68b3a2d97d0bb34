/*
 * Registers the words for task queries, such as `processInstanceId` for process pages.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'simple-task': ['assigneeIds', 'processInstanceId', 'state', 'step'],
  },
})
