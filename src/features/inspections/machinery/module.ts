/*
 * Declares the machinery module to the framework: its menu entries, page states, breadcrumbs,
 * renderers, labels and field kinds. The type declarations at the top extend framework interfaces,
 * so that the names registered below are known with their value types. On the way to a machine's
 * page, the abstract `machinery` state resolves the machine and its company and puts both into the
 * page context; the edit page then builds its breadcrumb from that machine. Pages, inputs and
 * value readers are loaded by dynamic import, whereas breadcrumbs and `typeTitle` are imported
 * directly.
 */
import type { RightCondition } from '@/catalog'
import { companyPage, importPage } from '@/catalog/menu/targets'
import { pageContext } from '@/core/context'
import type { EntityReference } from '@/core/records/types'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { showReferences } from '@/framework/fields/showReferences'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { namedLabel } from '@/framework/renderers/factories'
import { recordLink } from '@/framework/renderers/recordLinks'
import { type Machinery, machineryClass, type MachineryType } from './machinery'
import { addMachine, addMachineLists } from './machineryCrumbs'
import type { MachinerySelectSettings } from './machinerySearch'
import { typeTitle } from './typeTitle'

/**
 * Interface merging adds these kinds to the framework's own. The keys have to match `fieldKinds`
 * at the end of the module; the second type argument names the settings a field of that kind
 * accepts. The two select kinds share their settings and differ in holding one reference or a
 * list.
 */
declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    'machinery-type': FieldType<MachineryType>
    'machinery-select': FieldType<EntityReference, MachinerySelectSettings>
    'machinery-select-multiple': FieldType<EntityReference[], MachinerySelectSettings>
  }
}

/**
 * The same three keys are registered under `renderers` below; a renderer added there needs its key
 * here as well.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    MACHINERY: true
    MACHINERYTYPE: true
    MACHINERY_STATE: true
  }
}

/**
 * Types the value that `readMachinery` resolves, so that `onEnter` handlers receive a `Machinery`
 * under this name.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    machinery: Machinery
  }
}

/**
 * Lets the abstract state's `onEnter` store the machine in the shared page context with its type.
 */
declare module '@/core/context' {
  interface PageContext {
    machinery: Machinery
  }
}

/**
 * A function rather than an import, so the readers are fetched when a state first needs one.
 * `lazy` picks the export by its name as a string, so renaming a function in that module means
 * changing the string here too.
 */
const values = () => import('./machineryValues')

/**
 * Shared by the general list and the company's list, which replaces `titleSmall` with its own.
 */
const ofList = { title: 'PAGE_HEADER.EQUIPMENTS.TITLE', titleSmall: 'PAGE_HEADER.EQUIPMENTS.DESCRIPTION' }
/**
 * Used by the abstract state and by the edit page, so both show the same header.
 */
const ofRecord = {
  title: 'PAGE_HEADER.EQUIPMENT.TITLE',
  titleSmall: 'PAGE_HEADER.EQUIPMENT.DESCRIPTION',
  isOnPage: true,
}

/**
 * The same link to all machines appears in several menus, so the place goes into the id to keep
 * the entries apart: 'safety' gives `machinery-multiple_name_work_eq-safety`. Without `after`, the
 * entry names no neighbour to follow.
 */
const listEntry = (place: string, parent: string, after?: string): CustomMenuEntry => ({
  id: `machinery-multiple_name_work_eq-${place}`,
  parent,
  after,
  label: 'MACHINERY.MULTIPLE_NAME_WORK_EQ',
  sref: 'machineries',
  class: 'title',
})

/**
 * Both rights are required, for the import entry as well as for the entry of a new machine.
 */
const toCreate: RightCondition = { allOf: ['UI_GENERAL_CREATE', 'MACHINERY_CREATE'] }

/**
 * Makes both select kinds from one component; `multiple` is the only difference between them.
 */
const select = (multiple: boolean) => ({
  // Loaded when such a field is first shown, while `showReferences` is available at once for
  // reading.
  input: () => import('./MachinerySelectWithNameLike.vue'),
  show: showReferences,
  // The area fields hand their record to every kind.
  props: (settings: object) => ({ ...settings, entity: undefined, multiple }),
})

export default defineModule({
  definition: {
    moduleName: 'machinery',
    primaryEntity: { class: machineryClass, sref: 'machineries', listState: 'machineries' },
    ui: {
      icon: 'fa-forklift',
      translations: {
        new: 'ACTIONS.NEW.WORK_EQ',
        import: 'MACHINERY.TITLE_UPLOAD',
        description: 'PAGE_HEADER.EQUIPMENTS.DESCRIPTION',
      },
      typeInfo: {
        href: 'machinery',
        clazz: 'text-primary',
        name: 'MACHINERY.MULTIPLE_NAME',
        tellApart: ['internalUniqueName', { field: 'state', label: 'machineryState' }, 'companyRef'],
      },
      list: { dateIntervalEnabled: true },
      statDefs: [
        {
          name: 'MACHINERY.NAME',
          context: 'DASHBOARD',
          countPath: { address: 'MACHINERY/ALL' },
          beforeStat: 'TRAINING',
          class: 'blue',
          permissions: [{ name: 'MACHINERY_STAT_COUNT_USER', condition: true }],
        },
      ],
      menu: {
        customItems: [
          listEntry('company', 'company-management', 'zone-menu'),
          listEntry('safety', 'menu-safety-safety', 'meeting-multiple_name'),
          listEntry('nested', 'machinery-multiple_name_work_eq'),
          {
            id: 'menu-import-eq',
            parent: 'MENU.IMPORT.IMPORT/MACHINERY.NAME_WORK_EQ',
            label: 'MENU.IMPORT.EQ',
            ...importPage('machinery'),
            permission: toCreate,
            class: 'title',
          },
          {
            label: 'MACHINERY.NEW_WORK_EQ',
            ...companyPage('company.newMachinery'),
            permission: toCreate,
            class: 'title',
            hiddenOnMenu: true,
          },
          {
            id: 'machinery-company_work_eq_name',
            parent: 'export-company-name/company-about',
            after: 'zone-company',
            label: 'MACHINERY.COMPANY_WORK_EQ_NAME',
            ...companyPage('company.list.machineries'),
            testId: 'menu-item-company.list.machineries',
            class: 'title',
          },
          {
            parent: 'export.company.name/MENU.SAFETY.SAFETY',
            after: 'INSPECTION.COMPANY_CHECKLISTS',
            label: 'MACHINERY.COMPANY_WORK_EQ_PLURAL_NAME',
            ...companyPage('company.list.machineries'),
            testId: 'menu-item-company.list.machineries({companyId:export.company._id})',
            icon: 'fa-wrench',
            class: 'title',
          },
        ],
      },
    },
  },
  states: [
    {
      name: 'machinery',
      parent: 'root',
      abstract: true,
      url: '/machinery/:machineryId',
      resolve: { machinery: lazy(values, 'readMachinery'), company: lazy(values, 'readCompany') },
      data: { pageHeader: ofRecord },
      // Pages below this state can read both records from the shared context. Entering another
      // machine overwrites the two fields and leaves the rest of the context alone.
      onEnter: ({ machinery, company }) => Object.assign(pageContext, { machinery, company }),
    },
  ],
  parents: { machinery: { address: 'machinery', field: 'machineryRef', type: 'MACHINERY' } },
  pages: {
    // Each page is a dynamic import of its own, so opening the list doesn't load the record page
    // or the import.
    list: () => import('./MachineryList.vue'),
    record: () => import('./MachineryPage.vue'),
    import: () => import('./MachineryImport.vue'),
    newRecord: lazy(values, 'newMachineryFields'),
    states: {
      list: { data: { pageHeader: ofList } },
      companyList: { data: { pageHeader: { ...ofList, titleSmall: 'COMPANY.DESCRIPTION_LIST' } } },
      edit: {
        name: 'machinery.main',
        url: '?justSaved',
        data: { pageHeader: ofRecord },
        // The machine comes from the `machinery` state, which has resolved it by the time this
        // runs; the trail needs its name, id and company.
        onEnter: ({ machinery }) => addMachine(machinery),
      },
      new: {
        data: {
          pageHeader: {
            title: 'PAGE_HEADER.EQUIPMENT.NEW_TITLE',
            titleSmall: 'PAGE_HEADER.NEW_DESCRIPTION',
            isOnPage: true,
          },
        },
        // A new machine has no name or id to show yet, so the trail ends in a fixed item that
        // leads back to this form. `company._id` is read directly, so the state needs a resolved
        // company.
        onEnter: ({ company }) =>
          addMachineLists(company).addCustomItem('ACTIONS.NEW.WORK_EQ', 'company.newMachinery', {
            companyId: company._id,
          }),
      },
      import: {
        data: { pageHeader: { title: 'MACHINERY.TITLE_UPLOAD', titleSmall: 'MACHINERY.DESCRIPTION_BULK' } },
      },
      companyImport: {
        data: {
          pageHeader: {
            title: 'MACHINERY.TITLE_IMPORT_WORK_EQ',
            titleSmall: 'MACHINERY.DESCRIPTION_WORK_EQ',
          },
        },
      },
    },
  },
  renderers: {
    MACHINERY: recordLink({ maxLength: 500 }),
    MACHINERYTYPE: recordLink({ address: null }),
    MACHINERY_STATE: namedLabel('machineryState', {
      tones: { GOOD: 'success', MINOR_DEFECT: 'warning', SEVERE_DEFECT: 'error' },
    }),
  },
  labels: {
    machineryTypeGroupFilter: { prefix: 'MACHINERY.REPORT', empty: 'FORMS.UNKNOWN' },
    machineryState: { prefix: 'MACHINERY.STATE', empty: 'FORMS.UNKNOWN' },
  },
  fieldKinds: {
    'machinery-type': { input: () => import('./MachineryTypeSelect.vue'), show: typeTitle },
    'machinery-select': select(false),
    'machinery-select-multiple': select(true),
  },
})
