/*
 * Declares the screens for exchanges with the personnel system: a list and a record page, with no
 * states for creating or importing. The definition gives the address, the rights and the menu
 * entries, while labels name the translation prefixes from which the renderers build their texts.
 * The class name is the same string as integrationTransactionClass in integrationTransaction.ts,
 * so the two must change together.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { namedLabel } from '@/framework/renderers/factories'

declare module '@/framework/renderers/rendererService' {
  // Adds these names to the renderer kinds by declaration merging, for type checking only. The
  // renderers below supply the functions under the same three keys, so a new kind needs both.
  interface FeatureKinds {
    INTEGRATION_TRANSACTION_STATUS: true
    INTEGRATION_TRANSACTION_OPERATION: true
    INTEGRATION_TRANSACTION_CHANNEL: true
  }
}

const group = 'INTEGRATION_TRANSACTION'
/**
 * One text key for the type, both menu entries and the root of the breadcrumb.
 */
const label = `${group}.MULTIPLE_NAME`
const icon = 'fa-exchange'

export default defineModule({
  definition: {
    moduleName: 'integration-transaction',
    stateNamingConvention: 'camelCase',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.integration.IntegrationTransaction',
      restBasePath: 'tulan/integration-transaction',
      requiredModuleId: 'INTEGRATION_HR',
      entityName: group,
    },
    ui: {
      icon,
      translationBaseKey: group,
      states: { new: false, import: false, companyImport: false, companyList: false },
      typeInfo: { clazz: 'text-info', name: label },
      list: { hideReport: true, hideUserFilter: true, dateQueryField: 'startedAt', dateMonthFilter: 3 },
      menu: {
        list: [
          {
            id: 'integration-transaction-list',
            label,
            icon,
            parent: 'MENU.INTEGRATION.INTEGRATION',
            permission: 'INTEGRATION_TRANSACTION_LIST',
          },
          {
            id: 'integration-transaction-list-import-menu',
            label,
            icon,
            parent: 'menu-import-import',
            permission: 'INTEGRATION_TRANSACTION_LIST',
          },
        ],
      },
    },
  },
  pages: {
    // Pages are given as functions, so their code is loaded when they are called and not with this
    // module.
    list: () => import('./IntegrationTransactionList.vue'),
    record: () => import('./IntegrationTransactionPage.vue'),
    states: {
      edit: {
        // The list comes first in the trail and the single record after it. With void the handler
        // returns nothing, whatever the chain gives back.
        onEnter: () =>
          void breadcrumbService
            .addRootItem(label, 'integrationTransactions')
            .addCustomItem('INTEGRATION_TRANSACTION.NAME'),
      },
    },
  },
  labels: {
    integrationOperation: { prefix: 'INTEGRATION_TRANSACTION.OPERATION' },
    integrationStatus: { prefix: 'INTEGRATION_TRANSACTION.STATUS' },
    integrationChannel: { prefix: 'INTEGRATION_TRANSACTION.CHANNEL' },
    integrationDirection: { prefix: 'INTEGRATION_TRANSACTION.DIRECTION' },
    integrationResult: { prefix: 'INTEGRATION_TRANSACTION.RESULT_ENTITY' },
    persistenceOperation: { prefix: 'INTEGRATION_TRANSACTION' },
  },
  renderers: {
    INTEGRATION_TRANSACTION_STATUS: namedLabel('integrationStatus', {
      tones: { SUCCESSFUL: 'success', PARTIAL: 'warning', FAILED: 'error', MISSED: 'error' },
    }),
    INTEGRATION_TRANSACTION_OPERATION: namedLabel('integrationOperation'),
    INTEGRATION_TRANSACTION_CHANNEL: namedLabel('integrationChannel'),
  },
})
