/*
 * Declares the module for equipment issues: its list and import entries in the menu, its pages and
 * states, and the breadcrumbs that are set when a state is entered. The list entry appears under
 * two menu parents, built by `listEntry`, and the page headers are constants shared between
 * states. `addList` starts the trail both for the list and for an opened record.
 */
import { importPage } from '@/catalog/menu/targets'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import { ppeItemAlias, ppeItemClass } from './ppeItem'

/**
 * Lets the type checker accept `PPE_ITEM` as a renderer name; the `renderers` object at the end
 * provides it.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    PPE_ITEM: true
  }
}

/**
 * Shared by the edit and the new state, so both show the same header.
 */
const ofRecord = {
  pageHeader: { title: 'PPE_SPEC.MULTIPLE_NAME', titleSmall: 'PPE_SPEC.DEFINITION', isOnPage: true },
}
/**
 * Shared by the general import and the import within a company.
 */
const ofImport = { pageHeader: { title: 'PPE_ITEM.IMPORTING', titleSmall: 'PPE_ITEM.IMPORT_FROM_EXCEL' } }

/**
 * Returns what the breadcrumb service gives back, so that the edit state can chain the record's
 * own entry onto it.
 */
const addList = () => breadcrumbService.addRootItem('PPE_ITEM.NAME_ALT', 'ppe-items')

/**
 * `place` goes into both the entry's id and the id of the entry it follows: `safety` gives
 * `ppe_item-name-safety`, set after `ppe_spec-name-safety`. The two calls therefore need different
 * places to keep the ids distinct.
 */
const listEntry = (place: string, parent: string): CustomMenuEntry => ({
  id: `ppe_item-name-${place}`,
  parent,
  after: `ppe_spec-name-${place}`,
  label: 'PPE_ITEM.NAME',
  sref: 'ppe-items',
  module: 'EMPLOYEE',
  permission: 'PPE_ITEM_LIST',
  class: 'title',
})

/**
 * The list works with `givenAt` for its dates, the day of the handover, instead of the creation
 * date.
 */
export default defineModule({
  definition: {
    moduleName: 'ppe-item',
    primaryEntity: { class: ppeItemClass },
    ui: {
      icon: 'fa-hard-hat',
      translations: { new: 'PPE_ITEM.ACTIONS.NEW', import: 'PPE_ITEM.UPLOAD', description: 'PPE_ITEM.LIST' },
      typeInfo: { keys: [ppeItemAlias], clazz: 'text-success', name: 'PPE_ITEM.TITLE' },
      states: { companyList: false },
      list: {
        dateIntervalEnabled: true,
        dateQueryField: 'givenAt',
        availableDateFields: [{ queryField: 'givenAt', name: 'LIST.GENERAL.DATE' }],
        dateMonthFilter: 6,
        userQueryField: 'createdByRef',
      },
      menu: {
        customItems: [
          listEntry('safety', 'menu-safety-safety/ppe_item-title'),
          listEntry('root', 'ppe_item-title'),
          {
            id: 'ppe_item-import',
            parent: 'MENU.IMPORT.IMPORT/MENU.SAFETY.SAFETY',
            after: 'ACTION_ITEM.ACTIONS.IMPORT',
            label: 'PPE_ITEM.IMPORT',
            ...importPage('ppeItem'),
            module: { allOf: ['PPE', 'EMPLOYEE'] },
            permission: { allOf: ['UI_GENERAL_CREATE', 'PPE_ITEM_CREATE'] },
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    // Each page is loaded on demand through its own import function.
    list: () => import('./PpeItemList.vue'),
    record: () => import('./PpeItemPage.vue'),
    import: () => import('./PpeItemImport.vue'),
    // Waits for the employee, as the new issue takes its company from there; if the employee can't
    // be loaded, this rejects as well. `type` and `createdByRef` are set to undefined explicitly.
    newRecord: async ({ employee }) => ({
      _class: ppeItemAlias,
      type: undefined,
      createdByRef: undefined,
      companyRef: (await employee).companyRef,
    }),
    states: {
      list: { onEnter: addList },
      edit: {
        data: ofRecord,
        // The list has to come first, because the record's name is added behind it. The id goes
        // along as the `ppeItemId` parameter of the `ppe-item` state.
        onEnter: ({ record }) => addList().addEntityName(record, 'ppe-item', { ppeItemId: record._id }),
      },
      new: {
        name: 'employee.ppe-item-new',
        url: '/ppe-item-new?ppeSpecId',
        data: ofRecord,
        // The trail starts at the definitions here and not at the list of issues; the url of this
        // state takes a `ppeSpecId` as well.
        onEnter: () => breadcrumbService.addRootItem('PPE_SPEC.MULTIPLE_NAME', 'ppe-specs'),
      },
      import: { name: 'ppeItem-import', data: ofImport },
      companyImport: {
        name: 'company.ppeItem-import',
        data: ofImport,
        // The company's list comes before the upload entry, which is chained onto it.
        onEnter: ({ company }) =>
          breadcrumbService
            .addCompanyList(company, 'PPE_ITEM.NAME_ALT', 'ppe-items')
            .addCustomItem('PPE_ITEM.UPLOAD', 'company.ppeItem-import'),
      },
    },
  },
  renderers: { PPE_ITEM: recordLink() },
})
