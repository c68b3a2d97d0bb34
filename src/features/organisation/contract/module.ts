/*
 * Declares contractor contracts to the framework: their list, record and import pages, the menu
 * items, a renderer that links to a contract and a field for choosing one. The `declare module`
 * blocks add the names of the field and the renderer to the framework's interfaces, and the keys
 * under `fieldKinds` and `renderers` below have to match them.
 */
import type { TulanRecord } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import type { Entry } from '@/framework/fields/picker/entries'
import { showReferences } from '@/framework/fields/showReferences'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { ExcludedContracts } from './contractorContract'

/**
 * Merges into the framework's interface for the type check and leaves nothing at run time.
 * `excludeContractTypes` takes the values that `choiceQuery` understands.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    contractorContractSelect: FieldType<
      Entry,
      { entity?: TulanRecord; excludeContractTypes?: ExcludedContracts }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CONTRACTOR_CONTRACT: true
  }
}

/**
 * The class name is the same text as `contractorContractClass` in contractorContract.ts, so a
 * change to one has to be made in the other too.
 */
export default defineModule({
  definition: {
    moduleName: 'contractor-contract',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: 'com.halvestor.tulan.model.contractor.ContractorContract' },
    ui: {
      icon: 'fa-feather',
      translationBaseKey: 'CONTRACTOR_CONTRACT',
      translations: {
        new: 'CONTRACTOR_CONTRACT.ACTIONS.NEW',
        import: 'CONTRACTOR_CONTRACT.ACTIONS.IMPORT',
      },
      typeInfo: { clazz: 'text-warning', name: 'CONTRACTOR_CONTRACT.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideReport: false },
      menu: {
        list: {
          id: 'contractor_contract-multiple_name',
          label: 'CONTRACTOR_CONTRACT.MULTIPLE_NAME',
          parent: 'menu-settings-settings',
          permission: 'CONTRACTOR_CONTRACT_LIST',
        },
        import: {
          id: 'contractor_contract-actions-import',
          label: 'CONTRACTOR_CONTRACT.ACTIONS.IMPORT',
          parent: 'menu-import-import/menu-import-subcontractor-subcontractor',
          after: 'menu-import-subcontractor_machinery',
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    // The pages are dynamic imports, so this declaration can be read without loading their code.
    list: () => import('./ContractorContractList.vue'),
    record: () => import('./ContractorContractPage.vue'),
    import: () => import('./ContractorContractImport.vue'),
    states: {
      list: { url: '/contractor-contracts' },
      companyList: { url: '/contractor-contracts/:action' },
    },
  },
  renderers: {
    CONTRACTOR_CONTRACT: recordLink({
      // `||` passes over an empty name as well as a missing one: a contract with the name '' and
      // the description 'Roof' is shown as Roof.
      name: ({ name, description }: { name?: string; description?: string }) => name || description,
      maxLength: 500,
    }),
  },
  fieldKinds: {
    contractorContractSelect: { input: () => import('./ContractorContractSelect.vue'), show: showReferences },
  },
})
