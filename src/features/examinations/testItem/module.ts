/*
 * Registers the tests of employees with the framework: menu entries, pages that are imported on
 * demand, breadcrumbs, cell renderers and the `loinc` field kind. The two `declare module` blocks
 * make the names known to the type checker, and `renderers` and `fieldKinds` further down supply
 * what stands behind the same names, so both have to change together. Cells and the field alike
 * take the names of tests from `testName`.
 */
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { emptyCell } from '@/framework/renderers/markup'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import { clock } from '@/ui/clock'
import { html } from '@/ui/html'
import { type TestCode, testItemClass, testName } from './testItem'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    /** Tests by their LOINC codes; a single one unless `multi`. */
    loinc: FieldType<TestCode | TestCode[], { multi?: boolean }>
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EXAMINATION_TEST_ITEM: true
    EXAMINATION_TEST_ITEM_CODE: true
    EXAMINATION_TEST_ITEM_CODES: true
  }
}

/** One name a line. */
const testNames: RendererKind<TestCode | TestCode[] | null | undefined> = (codes, type) => {
  // Wrapping and flattening makes one list of each shape: null gives [], a single code [code], and
  // an array its own members.
  const names = [codes ?? []].flat().map(testName)
  // One code without a name empties the whole cell, so "A" and "" give the empty cell and not "A"
  // with a gap.
  if (!names.length || names.includes('')) return emptyCell(type)
  // Markup is for display alone; the other render types get plain text on one line, such as "A,
  // B".
  return type === 'display'
    ? html`${names.map((name, index) => html`${index > 0 && html`<br />`}${name}`)}`
    : names.join(', ')
}

/**
 * The menu entry leads to this state by its name, so both have to use the same one.
 */
const newTest = 'employee.examination-test-item-new'

/**
 * A function, because the trail must start again each time a state is entered; the states then add
 * the employee and their own last item.
 */
const addList = () =>
  breadcrumbService.addRootItem('EXAMINATION_TEST_ITEM.MULTIPLE_NAME', 'examination-test-items')

const importHeader = {
  data: {
    pageHeader: {
      title: 'EXAMINATION_TEST_ITEM.UPLOAD',
      titleSmall: 'EXAMINATION_TEST_ITEM.DESCRIPTION_EXCEL',
    },
  },
}

export default defineModule({
  definition: {
    moduleName: 'examination-test-item',
    primaryEntity: { class: testItemClass, entityPath: 'examination-test-item' },
    ui: {
      icon: 'fa-vial',
      translations: { import: 'EXAMINATION_TEST_ITEM.UPLOAD' },
      typeInfo: {
        clazz: 'text-info',
        name: 'FORMS.ADMISSION_REGISTER.CLASS_NAME.EXAMINATIONTESTITEM',
        keys: ['EXAMINATION_TEST'],
      },
      list: { dateIntervalEnabled: true },
      menu: {
        list: {
          id: 'menu-healthcare-test_item-test_items',
          label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEMS',
          icon: 'fa-vials',
          parent: 'menu-healthcare-healthcare/menu-healthcare-test_item-test_item',
          after: 'menu-healthcare-test_item-test_item_specs',
        },
        companyList: {
          id: 'menu-healthcare-test_item-test_items',
          label: 'MENU.HEALTHCARE.TEST_ITEM.TEST_ITEMS',
          permission: 'MANDATORY_EXAMINATION_CREATE',
          parent: 'export-company-name/menu-healthcare-healthcare',
          after: 'psychotechnic_exam-multiple_name',
        },
        import: {
          id: 'examination_test_item-import',
          label: 'EXAMINATION_TEST_ITEM.IMPORT',
          icon: 'fa-vials',
          permission: 'MANDATORY_EXAMINATION_CREATE',
          parent: 'menu-import-import/menu-healthcare-healthcare',
        },
        new: {
          label: 'MENU.HEALTHCARE.TEST_ITEM.NEW_TEST_ITEM',
          sref: newTest,
          // Opened where there is no employee, the menu entry passes `employeeId` as undefined.
          params: ({ employee }) => ({ employeeId: employee?._id }),
          permission: { allOf: ['MANDATORY_EXAMINATION_CREATE', 'UI_GENERAL_CREATE'] },
        },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./TestItemList.vue'),
    record: () => import('./TestItemPage.vue'),
    import: () => import('./TestItemImport.vue'),
    // The clock is read for each new record, not once when the module loads. `completed` is left
    // out, so a new test counts as a request, and `dueDate` is what gives it its day.
    newRecord: () => ({ creationDate: clock.now(), dueDate: clock.now(), anomalyFound: false }),
    states: {
      edit: {
        onEnter: ({ employee }) =>
          addList().addEmployee(employee).addCustomItem('EXAMINATION_TEST_ITEM.NAME'),
      },
      new: {
        name: newTest,
        onEnter: ({ employee }) => addList().addEmployee(employee).addCustomItem('EXAMINATION_TEST_ITEM.NEW'),
      },
      import: importHeader,
      companyImport: importHeader,
    },
  },
  renderers: {
    EXAMINATION_TEST_ITEM: recordLink({ maxLength: 45, onlyNamed: true }),
    // `testName` ends in an empty text, not in undefined, when it finds no name, so it takes `||`
    // to get to the empty cell; `??` would let the empty text through.
    EXAMINATION_TEST_ITEM_CODE: (code: TestCode | undefined, type) => testName(code) || emptyCell(type),
    EXAMINATION_TEST_ITEM_CODES: testNames,
  },
  fieldKinds: {
    loinc: {
      input: () => import('./LoincSelect.vue'),
      // The value is a single code or, with `multi`, a list; wrapping and flattening treats both
      // the same, and the names are plain text with a line for each.
      show: (codes) => [codes].flat().map(testName).join('\n'),
    },
  },
})
