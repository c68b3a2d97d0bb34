/*
 * Registers `sent` as a query word for `user-communication-log` records.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'user-communication-log': ['sent'],
  },
})
