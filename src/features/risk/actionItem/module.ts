/*
 * Declares the action items to the framework: their record class, how they are named and told
 * apart, the date to filter by, their menu entries and their pages. It has no logic of its own;
 * the texts are translation keys, and the class comes from the constant beside the record's type.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { actionItemClass } from './actionItem'

/**
 * Type information only, merged into the interface of the renderer service; nothing of it remains
 * at run time.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ACTION_ITEM: true
  }
}

/**
 * Names the type and both list menus, so a change here shows in all three.
 */
const label = 'ACTION_ITEM.MULTIPLE_NAME'

export default defineModule({
  definition: {
    moduleName: 'action-item',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: actionItemClass },
    ui: {
      icon: 'fa-tasks',
      translations: { new: 'ACTION_ITEM.ACTIONS.NEW', import: 'ACTION_ITEM.ACTIONS.IMPORT' },
      typeInfo: {
        clazz: 'text-info',
        name: label,
        tellApart: ['uniqueName', { field: 'state', label: 'taskState' }, 'companyRef'],
      },
      list: {
        hideReport: false,
        availableDateFields: [{ queryField: 'dueDate', name: 'FORMS.DUE1_DATE', isDay: true }],
      },
      menu: {
        list: {
          id: 'action_item-multiple_name',
          label,
          parent: 'menu-safety-safety',
          after: 'preventive-list-safety',
        },
        companyList: { label, parent: 'export-company-name/menu-safety-safety', after: 'preventive-company' },
        import: {
          label: 'ACTION_ITEM.ACTIONS.IMPORT',
          parent: 'menu-import-import/menu-safety-safety',
          after: 'menu-import-preventive',
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    // Passed as functions, so a component is imported only when its function is called.
    list: () => import('./ActionItemList.vue'),
    record: () => import('./ActionItemPage.vue'),
    import: () => import('./ActionItemImport.vue'),
  },
})
