/*
 * Names an occupational disease after its diagnosis by default; without one the name stays
 * undefined.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'

export default defineArea({
  defaults: {
    'occupational-disease': ({ occupationalDiagnosis }) => ({
      name: (occupationalDiagnosis as Reference | undefined)?.name,
    }),
  },
})
