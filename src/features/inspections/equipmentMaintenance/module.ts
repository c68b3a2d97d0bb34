/*
 * Declares the periodic inspections of machines to the framework: menu entries, pages, router
 * states and a renderer. A new inspection is made below a machine's state, whose pending machinery
 * supplies its owner, company and first reference. Lists and imports exist both in general and for
 * one company, and what those states share is kept in constants above the declaration. Several
 * states build their breadcrumbs on entry.
 */
import { companyPage, importPage } from '@/catalog/menu/targets'
import { createReference } from '@/core/records/references'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'
import { recordLink } from '@/framework/renderers/recordLinks'
import type { PendingValues } from '@/framework/router/stateDef'
import { addMachine } from '../machinery/machineryCrumbs'
import { type EquipmentMaintenance, equipmentMaintenanceClass } from './equipmentMaintenance'

/**
 * Makes the renderer's key known to the type checker; the renderer itself is registered at the end
 * under the same key.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    EQUIPMENT_MAINTENANCE: true
  }
}

/**
 * Runs while the state is still resolving, so machinery has to be awaited before its fields are
 * read. If the machine cannot be read, the new record fails with it.
 */
async function newMaintenance({ machinery }: PendingValues): Promise<EquipmentMaintenance> {
  const machine = await machinery
  return {
    _class: equipmentMaintenanceClass,
    type: equipmentMaintenanceClass,
    ownerId: machine.ownerId,
    companyRef: machine.companyRef,
    stemmingEntityRefs: [createReference(machine, 'MACHINERY')],
    external: true,
    state: 'GOOD',
  }
}

const title = 'EQUIPMENT_MAINTENANCE.TITLE'
/**
 * Spread into both import states, which then differ in name and, for a company, in breadcrumbs.
 */
const ofImport = {
  url: '/maintenance-import',
  data: {
    pageHeader: {
      title: 'EQUIPMENT_MAINTENANCE.UPLOAD',
      titleSmall: 'EQUIPMENT_MAINTENANCE.IMPORT.DESCRIPTION',
    },
  },
}

/**
 * The list appears in two places of the menu, so place goes into the id to keep the two apart:
 * 'safety' gives machinery-periodic-safety.
 */
const listEntry = (place: string, parent: string, after?: string): CustomMenuEntry => ({
  id: `machinery-periodic-${place}`,
  parent,
  after,
  label: 'MACHINERY.PERIODIC',
  sref: 'equipmentMaintenances',
  class: 'title',
})
/**
 * Shared by the entries for entering and importing inspections. satisfies checks the shape while
 * keeping the exact type for the spreads.
 */
const forCreators = {
  module: { allOf: ['MACHINERY', 'EQUIPMENTMAINTENANCE'] },
  permission: { allOf: ['UI_GENERAL_CREATE', 'EQUIPMENT_MAINTENANCE_CREATE'] },
  class: 'title',
} satisfies Partial<CustomMenuEntry>

export default defineModule({
  definition: {
    moduleName: 'equipment-maintenance',
    primaryEntity: { class: equipmentMaintenanceClass, stateParent: 'machinery' },
    ui: {
      icon: 'fa-wrench',
      translations: { import: 'EQUIPMENT_MAINTENANCE.UPLOAD' },
      typeInfo: { clazz: 'text-primary', name: 'EQUIPMENT_MAINTENANCE.MULTIPLE_NAME' },
      list: { dateIntervalEnabled: true, userQueryField: 'supervisedByUser' },
      menu: {
        customItems: [
          listEntry('safety', 'menu-safety-safety', 'machinery-multiple_name_work_eq'),
          listEntry('nested', 'machinery-multiple_name_work_eq'),
          {
            label: 'MACHINERY.NEW_PERIODIC',
            sref: 'machinery.new-equipment-maintenance',
            // Without a machine at hand the id is undefined instead of an error.
            params: ({ machinery }) => ({ machineryId: machinery?._id }),
            testId: 'menu-item-machinery.new-equipment-maintenance({machineryId:export.machinery._id})',
            hiddenOnMenu: true,
            ...forCreators,
          },
          {
            id: 'menu-import-eq_periodic_inspection',
            parent: 'MENU.IMPORT.IMPORT/MACHINERY.NAME_WORK_EQ',
            after: 'MENU.IMPORT.EQ',
            label: 'MENU.IMPORT.EQ_PERIODIC_INSPECTION',
            ...importPage('maintenance'),
            ...forCreators,
          },
          {
            id: 'machinery-periodic_company',
            parent: 'export-company-name/menu-safety-safety',
            after: 'machinery-company_work_eq_plural_name',
            label: 'MACHINERY.PERIODIC_COMPANY',
            ...companyPage('company.list.equipmentMaintenances'),
            testId: 'menu-item-company.list.equipmentMaintenances',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./EquipmentMaintenanceList.vue'),
    record: () => import('./EquipmentMaintenancePage.vue'),
    import: () => import('./EquipmentMaintenanceImport.vue'),
    states: {
      list: {
        url: '/equipment-maintenance',
        data: { pageHeader: { title, titleSmall: 'EQUIPMENT_MAINTENANCE.DESCRIPTION' } },
      },
      companyList: {
        url: '/equipment-maintenances',
        data: { pageHeader: { title, titleSmall: 'COMPANY.DESCRIPTION_LIST' } },
      },
      edit: {
        // The general list comes first, then the company's, taken from the opened record.
        onEnter: ({ record }) =>
          breadcrumbService
            .addRootItem('EQUIPMENT_MAINTENANCE.ALL', 'equipmentMaintenances')
            .addCompanyRefItem(
              record,
              'EQUIPMENT_MAINTENANCE.MULTIPLE_NAME',
              'company.list.equipmentMaintenances',
            ),
      },
      new: {
        name: 'machinery.new-equipment-maintenance',
        url: '/equipmentMaintenance/new',
        resolve: { record: newMaintenance },
        // Here the machine is already resolved, unlike in newMaintenance, so its _id can be read
        // directly. It goes along as machineryId because the crumb's state lies below the machine.
        onEnter: ({ machinery }) =>
          addMachine(machinery).addCustomItem(
            'EQUIPMENT_MAINTENANCE.NEW',
            'machinery.new-equipment-maintenance',
            { machineryId: machinery._id },
          ),
      },
      import: { name: 'maintenance-import', ...ofImport },
      companyImport: {
        name: 'company.maintenance-import',
        ...ofImport,
        // The trail runs from the company's machine list to the import itself.
        onEnter: ({ company }) =>
          breadcrumbService
            .addCompanyList(company, 'MACHINERY.MULTIPLE_NAME', 'company.list.machineries')
            .addCustomItem('EQUIPMENT_MAINTENANCE.UPLOAD', 'company.maintenance-import'),
      },
    },
  },
  renderers: { EQUIPMENT_MAINTENANCE: recordLink({ maxLength: 500 }) },
})
