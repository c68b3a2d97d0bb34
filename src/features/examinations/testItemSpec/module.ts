/*
 * Registers the list, page, menu entries and breadcrumbs of the requirements that say which tests
 * are needed. A requirement may have no name, so its link and its breadcrumb both go through
 * `specName`, which falls back to the names of its tests.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type ExaminationTestItemSpec, specName, testItemSpecClass } from './testItemSpec'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EXAMINATION_TEST_ITEM_SPEC: true
  }
}

/**
 * Shared by the type's label and the root breadcrumb, so that both read the same.
 */
const name = 'EXAMINATION_TEST_ITEM_SPEC.MULTIPLE_NAME'

export default defineModule({
  definition: {
    moduleName: 'examination-test-item-spec',
    primaryEntity: { class: testItemSpecClass, entityPath: 'examination-test-item-spec' },
    ui: {
      icon: 'fa-vials',
      typeInfo: { clazz: 'text-danger', name },
      list: { dateIntervalEnabled: true, hideReport: true },
      menu: {
        list: {
          id: 'menu-healthcare-test_item-test_item_specs',
          label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEM_SPECS',
          parent: 'menu-healthcare-healthcare/menu-healthcare-test_item-test_item',
        },
        new: {
          label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEM_SPEC_NEW',
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./TestItemSpecList.vue'),
    record: () => import('./TestItemSpecPage.vue'),
    // A function, so that each new record has a list of its own and adding a code to one can't
    // reach another.
    newRecord: () => ({ codes: [] }),
    states: {
      edit: {
        // The last item carries the record's id as its parameter. A requirement without a name but
        // with tests A and B is titled "A, B" there.
        onEnter: ({ record }) =>
          breadcrumbService
            .addRootItem(name, 'examination-test-item-specs')
            .addCustomItem(specName(record), 'examination-test-item-spec', {
              examinationTestItemSpecId: record._id,
            }),
      },
    },
  },
  renderers: {
    EXAMINATION_TEST_ITEM_SPEC: recordLink<ExaminationTestItemSpec>({ maxLength: 45, name: specName }),
  },
})
