/*
 * Declares the operation module: menu, statistics, pages, renderers, and two field kinds, one for
 * references to operations and one for the steps of an import row. The kinds are typed by merging
 * into the framework's interfaces and get their behaviour in the `fieldKinds` object at the end.
 * References are shown through `showOperation`, which turns each into a link with its step behind
 * it.
 */
import type { TulanRecord } from '@/core/records/types'
import { defineModule } from '@/framework/declaration/defineModule'
import { showReferences } from '@/framework/fields/showReferences'
import { label } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { html } from '@/ui/html'
import { operationClass, type OperationReference, type OperationStep } from './operation'

/**
 * The keys here must match those under `fieldKinds` below: this side gives the value types, the
 * other the input component and the shown text.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /**
     * The value is a list, as one record may refer to several operations and steps. `entity` is
     * the record that holds the field, and the input takes its owner from it.
     */
    operation: FieldType<OperationReference[], { entity?: object }>
    /** The steps of a row of the import. */
    operationSteps: FieldType<OperationStep[]>
  }
}

/**
 * Makes both renderer names known to the type checker; the `renderers` object below holds the
 * functions for them.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    OPERATION: true
    OPERATION_REGULARITY: true
  }
}

/**
 * The menu entry's `sref` and the name of the import state both use this constant, so the entry
 * can't point to a state of another name.
 */
const importState = 'managing-entity.operation-import'

/**
 * Made to be passed to `map`, which supplies the index as `place`. The stored reference is given
 * the operation class as its type before `showReferences` makes the link.
 */
const showOperation = ({ operationRef, operationStepRef: step }: OperationReference, place: number) => {
  const link = showReferences({ ...operationRef, type: operationClass })
  // The break comes before every reference but the first, so none trails at the end. Two
  // references, to Dye and to the step Weld of Steel, give Dye, a break, then Steel - Weld.
  // Without a step nothing follows the link.
  return html`${place > 0 && html`<br />`}${link}${step && ` - ${step.name}`}`
}

export default defineModule({
  definition: {
    moduleName: 'operation',
    primaryEntity: { class: operationClass },
    ui: {
      icon: 'fa-project-diagram',
      translations: { import: 'OPERATION.BULK_IMPORT' },
      typeInfo: { clazz: 'text-primary', name: 'OPERATION.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, hideUserFilter: true, hideCompanyFilter: true },
      menu: {
        list: {
          id: 'operation-multiple_name',
          parent: 'menu-general-classification',
          after: 'tag-multiple_name',
        },
        customItems: [
          {
            id: 'operation-import',
            label: 'OPERATION.IMPORT',
            parent: 'menu-import-import/risk-management',
            after: 'risk-import-title',
            sref: importState,
            permission: { allOf: ['UI_GENERAL_CREATE', 'OPERATION_CREATE'] },
            class: 'title',
          },
        ],
      },
      statDefs: [
        {
          statKey: 'OPERATION_STAT_COUNT_TENANT',
          beforeStat: 'RISK.MULTIPLE_NAME',
          class: 'orange',
          countPath: { address: 'OPERATION/AUTHORIZED', addRelatedUser: true, includeDurationScope: false },
        },
      ],
    },
  },
  pages: {
    // The pages are imported inside functions, so a component is loaded only when its function is
    // called.
    list: () => import('./OperationList.vue'),
    record: () => import('./OperationPage.vue'),
    import: () => import('./OperationImport.vue'),
    states: {
      new: {
        data: { pageHeader: { title: 'OPERATION.NAME', titleSmall: 'OPERATION.DETAIL', isOnPage: true } },
      },
      import: {
        name: importState,
        data: { pageHeader: { title: 'OPERATION.IMPORT', titleSmall: 'OPERATION.BULK_DESCRIPTION' } },
      },
    },
  },
  renderers: {
    OPERATION: recordLink({ maxLength: 500 }),
    OPERATION_REGULARITY: label('OPERATION.REGULARITY'),
  },
  contributions: { preCacheTasks: { OPERATION: operationClass } },
  labels: { operationRegularity: { prefix: 'OPERATION.REGULARITY', empty: 'FORMS.UNKNOWN' } },
  fieldKinds: {
    operation: {
      input: () => import('./OperationSelect.vue'),
      // Narrows the loosely typed `entity` to a record and passes on just its owner. Without an
      // entity `ownerId` is undefined.
      props: ({ entity }) => ({ ownerId: (entity as TulanRecord | undefined)?.ownerId }),
      show: (references) => html`${references.map(showOperation)}`,
    },
    operationSteps: {
      input: () => import('./StepNamesInput.vue'),
      // Steps appear by name in their stored order, so Cut and Weld become `Cut; Weld`.
      show: (steps) => steps.map(({ name }) => name).join('; '),
    },
  },
})
