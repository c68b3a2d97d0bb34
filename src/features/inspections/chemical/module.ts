/*
 * Declares the chemical products to the framework: their definition with menu and list settings,
 * the pages, a renderer, label prefixes and a field kind for choosing products. The two module
 * declarations add the matching names to the framework's types, so that the type checker knows the
 * renderer and the field.
 */
import type { EntityQuery, EntityReference } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import { showReferences } from '@/framework/fields/showReferences'
import { recordLink } from '@/framework/renderers/recordLinks'
import { chemicalProductClass } from './chemicalProduct'

/**
 * Types alone: the working part is the entry of the same name under fieldKinds, and the two must
 * agree on the key.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    chemical: FieldType<EntityReference[], { entity?: object; baseQuery?: EntityQuery }>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CHEMICAL: true
  }
}

export default defineModule({
  definition: {
    moduleName: 'chemical-product',
    stateNamingConvention: 'rest-path',
    primaryEntity: { class: chemicalProductClass },
    ui: {
      icon: 'fa-flask',
      translationBaseKey: 'CHEMICAL',
      translations: { new: 'CHEMICAL.ACTIONS.NEW' },
      typeInfo: { clazz: 'text-warning', name: 'CHEMICAL.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideReport: false },
      menu: {
        list: {
          id: 'chemical-multiple_name',
          parent: 'menu-safety-safety',
          after: 'suggestion-multiple_name',
        },
        shouldAddNewAsHiddenMenu: true,
      },
      statDefs: [{ statKey: 'CHEMICAL_STAT_COUNT_TENANT', class: 'yellow' }],
    },
  },
  pages: {
    // The component is loaded when the function is called, not together with this declaration.
    list: () => import('./ChemicalProductList.vue'),
    record: () => import('./ChemicalProductPage.vue'),
  },
  renderers: { CHEMICAL: recordLink() },
  labels: {
    chemicalHazardType: { prefix: 'CHEMICAL.GHS.HAZARD_TYPE' },
    chemicalPhysicalState: { prefix: 'CHEMICAL.GHS.PHYSICAL_STATE' },
    ghsPictogram: { prefix: 'CHEMICAL.GHS.PICTOGRAM' },
  },
  fieldKinds: {
    chemical: {
      input: () => import('./ChemicalProductSelect.vue'),
      show: showReferences,
      // Of a field's options, baseQuery alone is handed on here.
      props: ({ baseQuery }) => ({ baseQuery }),
    },
  },
})
