/*
 * Declares inspections to the application: their pages, states, menu entries, link renderer and
 * offline task. Page components and reads are imported on demand, so declaring the module doesn't
 * load them. A link to a single answer takes a detour: its state loads the item, and a guard then
 * sends the user to the inspection that the item belongs to, with the question to focus on. The
 * two record states build their breadcrumbs on entry, from the record or company they are given.
 */
import { entityService } from '@/core/records/entityService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, everybody, lazy, section } from '@/framework/declaration/defineModule'
import { createLink, emptyCell } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { aliasState } from '@/framework/states/redirects'
import { t } from '@/ui/translate'
import {
  type Inspection,
  type InspectionChecklistItem,
  inspectionClass,
  inspectionItemClass,
} from './inspection'

/**
 * Merges the name into the renderer types, so that a column can ask for 'INSPECTION' as
 * inspectionColumns does. The function behind it is registered under renderers below; the two
 * names must match.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    INSPECTION: true
  }
}

/**
 * Gives the guard below the type of what the proxy state resolves. It includes null, so the guard
 * has to allow for an item that wasn't found.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    inspectionChecklistItem: InspectionChecklistItem | null
  }
}

/**
 * Shared by the new form and the offline task, which each pick an export by its name in a string.
 * Renaming newInspection or preCacheChecklists means changing that string as well.
 */
const reads = () => import('./inspectionReads')
/**
 * A function, because each state adds its own crumbs to the trail that it gets.
 */
const trail = () => breadcrumbService.addRootItem('INSPECTION.ALL', 'inspections')
/**
 * Spread first in each menu entry, so that an entry can replace a part, as the company list does
 * with the label.
 */
const entry = { label: 'INSPECTION.MULTIPLE_NAME', permission: 'INSPECTION_LIST' } as const
/**
 * Used by the new state and by its alias, so that both accept the same inspectionTemplate
 * parameter.
 */
const newUrl = '/inspection-new?inspectionTemplate'

const inspectionLink: RendererKind<string | undefined, Inspection> = (value, type, row) => {
  // Without an id there is no address to link to.
  if (!row?._id) return emptyCell(type)
  // An empty string is passed over like a missing value: with value '' and no name, a row with
  // uniqueName 'A-7' is shown as 'A-7'.
  const name = value || row.name || row.uniqueName || t('UNDEFINED')
  return type === 'display'
    ? createLink({ address: ['inspection', row._id], name, archived: row.archived })
    : name
}

/**
 * States are tied together by name. 'inspection-proxy-state' occurs as the link for items, as the
 * state and as what the guard watches, so these have to change together.
 */
export default defineModule({
  definition: {
    moduleName: 'inspection',
    stateNamingConvention: 'camelCase',
    primaryEntity: { class: inspectionClass, requiredModuleId: 'CHECKLIST' },
    ui: {
      icon: 'fa-clipboard-list-check',
      translationBaseKey: 'INSPECTION',
      translations: { new: 'INSPECTION.ACTIONS.NEW' },
      typeInfo: {
        href: 'inspection',
        clazz: 'text-success',
        name: 'INSPECTION.NAME',
        extra: [
          {
            keys: [inspectionItemClass],
            href: 'inspection-proxy-state',
            clazz: 'text-primary',
            name: 'CHECKLIST_SPEC.QUESTION',
          },
        ],
      },
      list: { dateIntervalEnabled: true, hideReport: false, userQueryField: 'createdByIds' },
      menu: {
        list: [
          {
            ...entry,
            id: 'inspection-multiple_name-safety',
            parent: 'menu-safety-safety/inspection-menu_parent',
            after: 'ncr_set-multiple_name',
          },
          {
            ...entry,
            id: 'inspection-multiple_name-observation',
            parent: 'inspection-observation',
            after: 'ncr-multiple_name-observation',
          },
        ],
        companyList: {
          ...entry,
          id: 'inspection-company',
          label: 'INSPECTION.COMPANY_CHECKLISTS',
          parent: 'export-company-name/menu-safety-safety',
          after: 'RISK_ASSESSMENT.COMPANY',
        },
        new: { permission: 'INSPECTION_CREATE' },
        shouldAddNewAsHiddenMenu: true,
      },
    },
  },
  pages: {
    list: () => import('./InspectionList.vue'),
    record: () => import('./InspectionPage.vue'),
    newRecord: lazy(reads, 'newInspection'),
    states: {
      edit: {
        url: '/inspection/:inspectionId?justSaved&inspectionChecklistIdToFocus',
        resolve: { record: ({ params }) => entityService.queryById('inspection', params.inspectionId) },
        data: {
          pageHeader: {
            title: 'INSPECTION.NAME',
            titleSmall: 'INSPECTION.DETAILED_INFORMATION',
            isOnPage: true,
          },
        },
        // Uses the record resolved above. One without a uniqueName gets the general name as its
        // crumb.
        onEnter: ({ record }) =>
          trail()
            .addCompanyList(record.companyRef, 'INSPECTION.MULTIPLE_NAME', 'company.list.inspections')
            .addCustomItem(record.uniqueName ?? 'INSPECTION.NAME', 'inspection', {
              inspectionId: record._id,
            }),
      },
      new: {
        url: newUrl,
        data: {
          pageHeader: { title: 'INSPECTION.NEW', titleSmall: 'PAGE_HEADER.NEW_DESCRIPTION', isOnPage: true },
        },
        onEnter: ({ company }) =>
          trail()
            .addCompanyList(company, 'INSPECTION.MULTIPLE_NAME', 'company.list.inspections')
            .addCustomItem('INSPECTION.NEW', 'company.newInspection', { companyId: company._id }),
      },
    },
  },
  states: [
    aliasState({ name: 'company.inspection-new', url: newUrl, redirectTo: 'company.newInspection' }),
    {
      name: 'inspection-proxy-state',
      parent: 'root',
      url: '/inspection-proxy-state/:inspectionChecklistItemId',
      resolve: {
        // Loaded for the guard alone, which needs the item to know its inspection.
        inspectionChecklistItem: ({ params }) =>
          entityService.findById<InspectionChecklistItem>(
            'inspection-checklist-item',
            params.inspectionChecklistItemId,
          ),
      },
    },
  ],
  guards: [
    {
      entering: 'inspection-proxy-state',
      // Has to run after the resolve, as it reads the item. An item 'b' of inspection 'a' leads to
      // inspection 'a' with 'b' to focus on; without an item or its inspectionRef the result is
      // false, and no target is given.
      afterResolve: ({ inspectionChecklistItem: item }) =>
        !!item?.inspectionRef && {
          state: 'inspection',
          params: {
            inspectionId: item.inspectionRef._id,
            inspectionChecklistIdToFocus: item._id,
            justSaved: null,
          },
        },
    },
  ],
  renderers: { INSPECTION: inspectionLink },
  sections: [
    section('checklistSpec.preview', () => import('./InspectionPreview.vue'), { permission: everybody }),
  ],
  contributions: { preCacheTasks: { CHECKLIST: lazy(reads, 'preCacheChecklists') } },
})
