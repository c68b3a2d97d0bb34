/*
 * Sets the five parameters of the `summaries` route to null for the walk.
 */
import { defineWalkHints } from '../walk/hints.ts'

export default defineWalkHints({
  summaries: {
    params: {
      summaryType: null,
      summaryGroupRefId: null,
      restrictToCompanyId: null,
      restrictToCompanyName: null,
      summaryDetailName: null,
    },
  },
})
