/*
 * Declares the checklist-spec module to the framework, with its list, record and import pages,
 * menus, renderer and labels. It also extends two framework interfaces, so that the preview place
 * and the CHECKLIST_SPEC renderer are known to the type checker. The import page is tied together
 * by one state name, used both by its menu item and by its state.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import {
  type ChecklistSpec,
  checklistSpecClass,
  type ChecklistSpecItem,
  checklistSpecItemClass,
} from './checklistSpec'

/**
 * Sections shown in this place receive the template together with its questions, because the
 * template itself holds only references to them.
 */
declare module '@/framework/sections/sections' {
  interface SectionPlaces {
    /** In the dialog that shows a template, saved or not, as an inspection. */
    'checklistSpec.preview': { checklistSpec: ChecklistSpec; questions: ChecklistSpecItem[] }
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    CHECKLIST_SPEC: true
  }
}

/**
 * The menu item and the state must use the same name, or the menu would point to a state that this
 * module does not define.
 */
const importState = 'managing-entity.checklist-spec-import'

/**
 * The question types begin with a dot, so the label key is joined without one:
 * ".DateFieldDataType" becomes "CHECKLIST_SPEC.TYPE.DateFieldDataType". A type stored without its
 * dot would give a different key.
 */
export default defineModule({
  definition: {
    moduleName: 'checklist-spec',
    primaryEntity: { class: checklistSpecClass, stateParent: 'managing-entity' },
    ui: {
      icon: 'fa-clipboard-list',
      translations: { import: 'CHECKLIST_SPEC.IMPORT' },
      overrides: { isOwnableEntity: true },
      list: {
        dateIntervalEnabled: true,
        hideUserFilter: true,
        showArchivementFilter: true,
        hideReport: true,
      },
      typeInfo: {
        href: 'checklist-spec',
        clazz: 'text-primary',
        name: 'CHECKLIST_SPEC.NAME',
        extra: [{ keys: [checklistSpecItemClass], href: '', name: 'CHECKLIST_SPEC.ITEM_NAME' }],
      },
      menu: {
        list: {
          id: 'checklist_spec-multiple_name',
          parent: 'menu-general-document-document',
          permission: 'OPERATION_LIST',
        },
        shouldAddNewAsHiddenMenu: false,
        customItems: [
          {
            id: 'checklist_spec-import',
            label: 'CHECKLIST_SPEC.IMPORT',
            parent: 'menu-import-import/menu-import-safety',
            sref: importState,
            icon: 'fa-clipboard-list',
            module: 'CHECKLIST',
            permission: 'CHECKLIST_SPEC_CREATE',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./ChecklistSpecList.vue'),
    record: () => import('./ChecklistSpecPage.vue'),
    // Belongs to the import entry under states, which gives this page its state name and header.
    import: () => import('./ChecklistSpecImport.vue'),
    // A function, so each new template gets an array of its own and sections added to one do not
    // turn up in the next.
    newRecord: () => ({ sections: [] }),
    states: {
      import: {
        name: importState,
        data: {
          pageHeader: {
            title: 'CHECKLIST_SPEC.IMPORT_TITLE',
            titleSmall: 'CHECKLIST_SPEC.IMPORT_DESCRIPTION',
          },
        },
      },
    },
  },
  renderers: { CHECKLIST_SPEC: recordLink({ maxLength: Infinity }) },
  labels: {
    checklistChoiceTypes: { prefix: 'CHECKLIST_SPEC.CHOICE_TYPES', empty: '' },
    checklistChoiceEffects: { prefix: 'CHECKLIST_SPEC.CHOICE_EFFECTS', empty: '' },
    checklistFieldTypes: { keyOf: (type) => `CHECKLIST_SPEC.TYPE${type}`, empty: '' },
  },
})
