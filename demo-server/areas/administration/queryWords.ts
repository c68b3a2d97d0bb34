/*
 * Names the additional query words for `auth-delegation` and `user` records.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    'auth-delegation': ['untilDateFrom', 'untilDateTo'],
    user: ['includeEmployeeUsers'],
  },
})
