/*
 * Declares the stock items to the framework: their record class, menu entries, pages and the
 * renderer that links to them. The declaration holds only keys and import functions, so it doesn't
 * load the page components itself.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Adds the kind to the renderer service's interface by declaration merging. It exists for the type
 * checker only and has the same key as the entry under renderers.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    STOCK_ITEM: true
  }
}

/**
 * Used as a parent by itself in the main menu, and behind a prefix in the company and import
 * menus.
 */
const health = 'menu-healthcare-healthcare'
const label = 'STOCK_ITEM.MULTIPLE_NAME'
/**
 * The main and the company list share this id under different parents.
 */
const id = 'menu-logistic-stock_items'

export default defineModule({
  definition: {
    moduleName: 'stock-item',
    primaryEntity: { class: 'com.halvestor.tulan.model.logistics.stock.StockItem' },
    ui: {
      icon: 'fa-first-aid',
      translationBaseKey: 'STOCK_ITEM',
      translations: { new: 'STOCK_ITEM.ACTIONS.NEW', import: 'STOCK_ITEM.IMPORT.TITLE' },
      typeInfo: { clazz: 'text-primary', name: 'STOCK_ITEM.NAME' },
      list: { dateIntervalEnabled: true, hideReport: false },
      menu: {
        list: { id, label, parent: health, after: 'menu-healthcare-chronic-chronics' },
        companyList: {
          id,
          label,
          parent: `export-company-name/${health}`,
          after: 'psychotechnic_exam-multiple_name',
        },
        import: {
          id: 'stock_item-upload',
          label: 'STOCK_ITEM.IMPORT.TITLE',
          parent: `menu-import-import/${health}`,
          after: 'examination_policlinic-upload',
          permission: 'UI_GENERAL_CREATE',
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./StockItemList.vue'),
    record: () => import('./StockItemPage.vue'),
    import: () => import('./StockItemImport.vue'),
  },
  renderers: { STOCK_ITEM: recordLink({ onlyNamed: true }) },
})
