/*
 * Declares the machines of firms to the framework: list, record and import pages, menu entry,
 * breadcrumbs, link renderer, and the sections shown on a firm's and on a job's page. The record
 * page lies below its firm, so a link with only a machine's id enters through an alias state at
 * the root, where `pageOfMachinery` finds the firm and redirects. Components and value readers are
 * imported by functions, so they load when they are first needed.
 */
import { defineModule, everybody, lazy, section } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'
import { aliasState, openWithout } from '@/framework/states/redirects'
import { addMachinery, addMachineries } from './machineryCrumbs'
import { type SubcontractorMachinery, subcontractorMachineryClass } from './subcontractorMachinery'

/**
 * Adds the key under `renderers` below to the known kinds; `machineryColumns` uses the same key
 * for its name column.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    SUBCONTRACTOR_MACHINERY: true
  }
}

/**
 * Types the value that `onEnter` of the edit page takes, so the breadcrumb gets a machine and not
 * an unknown record.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    subcontractorMachinery: SubcontractorMachinery
  }
}

/**
 * Both `lazy` calls share this import and pick their function by its name as a string, so renaming
 * an export there means changing it here.
 */
const values = () => import('./machineryValues')
const name = 'SUBCONTRACTOR.SUBCONTRACTOR_MACHINERIES'
/**
 * `pageOfMachinery` and `addMachineries` write the same state name out themselves; all of them
 * have to change together.
 */
const listState = 'subcontractor-machineries'

export default defineModule({
  definition: {
    moduleName: 'subcontractor-machinery',
    primaryEntity: {
      class: subcontractorMachineryClass,
      sref: listState,
      listState,
      stateParent: 'subcontractor',
    },
    ui: {
      icon: 'fa-forklift',
      // They are imported for one firm, on a page of their own.
      overrides: { isExcelImportable: false },
      typeInfo: { clazz: 'text-primary', name },
      list: { dateIntervalEnabled: false },
      menu: {
        customItems: [
          {
            id: 'menu-subcontractor-subcontractor_machineries',
            parent: 'menu-subcontractor-subcontractor',
            after: 'menu-subcontractor-subcontractor_employee_documents',
            label: name,
            sref: listState,
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    // The list has its own root label, while the other pages here take the default of
    // `addMachineries`.
    list: () => import('./SubcontractorMachineryList.vue'),
    record: () => import('./SubcontractorMachineryPage.vue'),
    states: {
      list: { onEnter: () => addMachineries('MACHINERY.CONTRACTOR') },
      edit: {
        name: 'subcontractor.machinery',
        url: '/subcontractor-machinery/:machineryId?justSavedMachinery',
        resolve: {
          record: lazy(values, 'readMachinery'),
          // Route parameters are text, so only the exact word 'true' counts; without the parameter
          // the result is false.
          justSaved: ({ params }) => params.justSavedMachinery === 'true',
        },
        data: {
          pageHeader: {
            title: 'SUBCONTRACTOR_MACHINERY.NAME',
            titleSmall: 'SUBCONTRACTOR_MACHINERY.DETAIL',
            isOnPage: true,
          },
        },
        // Runs with the record already resolved, since the breadcrumb needs its name and id.
        onEnter: ({ subcontractorMachinery }) => addMachinery(subcontractorMachinery),
        ...openWithout('machineryId', () => listState),
      },
      new: {
        name: 'subcontractor.new-machinery',
        url: '/new-machinery',
        data: {
          pageHeader: {
            title: 'SUBCONTRACTOR_MACHINERY.NEW',
            titleSmall: 'SUBCONTRACTOR_MACHINERY.NEW_DESCRIPTION',
            isOnPage: true,
          },
        },
        // There is no record to name yet, so the last item is a fixed label.
        onEnter: () =>
          addMachineries().addCustomItem('SUBCONTRACTOR_MACHINERY.NEW', 'subcontractor.new-machinery'),
      },
    },
  },
  states: [
    {
      name: 'subcontractor.subcontractor-machinery-import',
      url: '/machinery-import',
      component: () => import('./SubcontractorMachineryImport.vue'),
      data: {
        pageHeader: {
          title: 'SUBCONTRACTOR_MACHINERY.UPLOAD',
          titleSmall: 'SUBCONTRACTOR_MACHINERY.IMPORT_FROM_EXCEL',
        },
        createPermission: 'SUBCONTRACTOR_MACHINERY_CREATE',
      },
      // Same trail as for a new machine: the list of all machines as root, then a fixed label that
      // leads back to this state.
      onEnter: () =>
        addMachineries().addCustomItem(
          'SUBCONTRACTOR_MACHINERY.BULK',
          'subcontractor.subcontractor-machinery-import',
        ),
    },
    // Links know a machine, but not its firm.
    aliasState({
      name: 'subcontractor-machinery-for-redirection',
      parent: 'root',
      url: '/subcontractor-machinery/:subcontractorMachineryId',
      redirectTo: lazy(values, 'pageOfMachinery'),
    }),
  ],
  renderers: { SUBCONTRACTOR_MACHINERY: recordLink({ onlyNamed: true }) },
  sections: [
    section('subcontractor.sections', () => import('./FirmMachineries.vue'), {
      order: 40,
      module: 'SUBCONTRACTOR_MACHINERY',
      permission: 'SUBCONTRACTOR_MACHINERY_LIST',
    }),
    section('subcontractorJob.machineries', () => import('./JobMachineries.vue'), {
      module: 'SUBCONTRACTOR_MACHINERY',
      permission: everybody,
    }),
  ],
})
