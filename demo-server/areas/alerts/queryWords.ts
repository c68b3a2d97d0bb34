/*
 * Gives defineArea six query words, listed under summary, and no routes or seeds.
 */
import { defineArea } from '../../areas.ts'

export default defineArea({
  queryWords: {
    summary: [
      'summaryType',
      'summaryTypes',
      'summaryDetailName',
      'summaryGroupRefIds',
      'hideRelations',
      'searchBasedOnModuleRightsForUser',
    ],
  },
})
