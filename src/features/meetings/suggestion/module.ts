/*
 * Declares suggestions as a record module: texts, list settings, menu entry, dashboard tiles, list
 * and record pages, and a renderer that links to a record. The record class comes from
 * suggestionClass, which submissionTypes uses too, so what employees report and what this module
 * shows stay the same class.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import type { TileDefinition } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import { suggestionClass } from './suggestionClass'

/**
 * Exists for the type checker only. The key is the one used under renderers below, so both have to
 * change together.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    SUGGESTION: true
  }
}

/**
 * Spread first into each of the three tiles, so a change here reaches them all, and a field that a
 * tile sets itself would win.
 */
const tile: TileDefinition = { context: 'DASHBOARD', class: 'green', type: 'count' }

/**
 * The tenant and created-by-user tiles name their own key with condition true and
 * SUGGESTION_STAT_COUNT_USER with false; the user tile lists no permissions. Keys recur in
 * statKey, beforeStat and permissions, so renaming one means changing each place.
 */
export default defineModule({
  definition: {
    moduleName: 'suggestion',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: suggestionClass },
    ui: {
      icon: 'fa-lightbulb',
      translationBaseKey: 'SUGGESTION',
      translations: { new: 'SUGGESTION.ACTIONS.NEW' },
      typeInfo: { href: 'suggestion', clazz: 'text-info', name: 'SUGGESTION.MULTIPLE_NAME' },
      list: { userQueryField: 'supervisedByUserId', dateIntervalEnabled: false, hideReport: false },
      menu: {
        list: {
          id: 'suggestion-multiple_name',
          parent: 'menu-safety-safety',
          after: 'measurement-multiple_name',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [
        {
          ...tile,
          statKey: 'SUGGESTION_STAT_COUNT_TENANT',
          countPath: { address: 'SUGGESTION/ALL' },
          beforeStat: 'SUGGESTION_STAT_COUNT_USER',
          permissions: [
            { name: 'SUGGESTION_STAT_COUNT_TENANT', condition: true },
            { name: 'SUGGESTION_STAT_COUNT_USER', condition: false },
          ],
        },
        {
          ...tile,
          statKey: 'SUGGESTION_STAT_COUNT_USER',
          countPath: { address: 'SUGGESTION/AUTHORIZED', addRelatedUser: true, includeDurationScope: true },
        },
        {
          ...tile,
          statKey: 'SUGGESTION_STAT_COUNT_CREATEDBYUSER',
          countPath: { address: 'SUGGESTION/CREATED_BY_USER' },
          beforeStat: 'PREVENTIVE.NAME',
          permissions: [
            { name: 'SUGGESTION_STAT_COUNT_CREATEDBYUSER', condition: true },
            { name: 'SUGGESTION_STAT_COUNT_USER', condition: false },
          ],
        },
      ],
    },
  },
  pages: { list: () => import('./SuggestionList.vue'), record: () => import('./SuggestionPage.vue') },
  renderers: { SUGGESTION: recordLink() },
})
