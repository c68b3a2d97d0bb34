/*
 * Declares the list, the record page and the import of immunization programmes, with their menu
 * entries, breadcrumbs and renderer. One page component serves new and stored programmes, and the
 * states differ in what they resolve for it. Resolvers await the values they depend on, while
 * onEnter reads them directly and builds the breadcrumb. The states below a company offer that
 * company alone, and the edit state asks for the authorized companies of the record's owner.
 */
import { importPage, onlyTenantId } from '@/catalog/menu/targets'
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Merges with the interface of the renderer service, so that the key under renderers below is a
 * known kind.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    IMMUNIZATION_PROGRAM: true
  }
}

/**
 * Shared by the standard record page and both company states, so a change to the component has to
 * suit them all.
 */
const record = () => import('./ImmunizationProgramPage.vue')
const texts = 'IMMUNIZATION_PROGRAM'
const upload = `${texts}.UPLOAD`
/**
 * Part of the names and addresses of both states for a new programme, below a managing entity and
 * below a company. The menu entry and the breadcrumb point to those names, so they have to stay in
 * step.
 */
const newProgram = 'new-immunization-program'
const branch = 'menu-healthcare-healthcare/menu-healthcare-vaccination'

const importHeader = { pageHeader: { title: upload, titleSmall: `${texts}.IMPORT_DESCRIPTION` } }
/**
 * The title differs between a new and a stored programme; the rest of the header is the same.
 */
const recordHeader = (title: string) => ({
  pageHeader: { title, titleSmall: `${texts}.DETAILED_INFO`, isOnPage: true },
})
/**
 * Begins the breadcrumb with the list of programmes and returns the service's chain, so that each
 * caller appends its own last item.
 */
const addList = () => breadcrumbService.addRootItem(`${texts}.ALL`, 'immunization-programs')

export default defineModule({
  definition: {
    moduleName: 'immunization-program',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.health.vaccination.ImmunizationProgram',
      entityPath: 'immunization-program',
    },
    ui: {
      icon: 'fa-syringe',
      translations: { import: upload, description: `${texts}.DETAILED_INFO` },
      overrides: { isExcelImportable: true, hasCompanyImport: true },
      typeInfo: { clazz: 'text-primary', name: `${texts}.MULTIPLE_NAME_SHORT` },
      states: { companyImport: true },
      list: { dateIntervalEnabled: true, dateQueryField: 'date' },
      menu: {
        customItems: [
          {
            label: `${texts}.MULTIPLE_NAME`,
            id: 'immunization_program-multiple_name',
            sref: 'immunization-programs',
            permission: 'IMMUNIZATION_PROGRAM_LIST',
            class: 'title',
            parent: branch,
            after: 'menu-healthcare-vaccination-vaccinations',
          },
          {
            label: upload,
            id: 'immunization_program-upload',
            ...importPage('immunization'),
            module: 'HEALTHCARE',
            permission: 'IMMUNIZATION_PROGRAM_CREATE',
            class: 'title',
            parent: 'MENU.IMPORT.IMPORT/MENU.HEALTHCARE.HEALTHCARE',
            after: 'MENU.IMPORT.VACCINATION',
          },
          {
            hiddenOnMenu: true,
            label: `${texts}.NEW`,
            sref: `managing-entity.${newProgram}`,
            // The target state lies below managing-entity and so needs an id for that parent,
            // which is worked out from the user.
            params: ({ user }) => ({ managingEntityId: onlyTenantId(user) }),
            permission: 'IMMUNIZATION_PROGRAM_CREATE',
            class: 'title',
          },
        ],
      },
    },
  },
  pages: {
    list: () => import('./ImmunizationProgramList.vue'),
    record,
    import: () => import('./ImmunityImport.vue'),
    states: {
      edit: {
        resolve: {
          // Has to wait for the record, because its ownerId decides which companies are asked for.
          // The record is awaited here, as a resolver may run before it has arrived.
          companies: async (values) =>
            companyService.getAuthorizedCompaniesByQuery(
              { ownerIds: [(await values.record).ownerId] },
              { onlyNameAndId: true },
            ),
        },
      },
      new: { name: `managing-entity.${newProgram}`, url: `/${newProgram}` },
      import: { name: 'immunization-import', url: '/immunization-import', data: importHeader },
      companyImport: {
        name: 'company.immunization-import',
        url: '/immunization-bulk',
        data: importHeader,
        // The void drops the chain that the breadcrumb service returns, so the hook itself returns
        // nothing.
        onEnter: ({ company }) =>
          void breadcrumbService.addCompanyList(company, upload, 'company.immunization-import'),
      },
    },
  },
  states: [
    {
      name: `company.${newProgram}`,
      url: `/${newProgram}`,
      component: record,
      resolve: {
        // The draft has a company but no _id, so strategyKinds treats it as new. From a company
        // with the id c, newStrategy makes companyIds of ['c'] for any kind but groups.
        immunizationProgram: async ({ company }) => ({
          companyRef: createReference(await company, 'COMPANY'),
        }),
        // Wrapped in a list, so the page finds companies in the same shape as when several are
        // resolved.
        companies: async ({ company }) => [await company],
        // The state for a stored programme below uses the same component but resolves neither this
        // flag nor the next.
        isNew: () => true,
        beingEdited: () => true,
      },
      data: { ...recordHeader(`${texts}.NEW`), createPermission: 'IMMUNIZATION_PROGRAM_CREATE' },
      // The item carries the companyId, since its state lies below a company and cannot be
      // addressed without one.
      onEnter: ({ company }) =>
        void addList().addCustomItem(`${texts}.NEW`, `company.${newProgram}`, { companyId: company._id }),
    },
    {
      name: 'company.immunization-program',
      url: '/immunization-program/:immunizationProgramId',
      component: record,
      resolve: {
        record: ({ params }) => entityService.queryById('immunization', params.immunizationProgramId),
        // Hands on the record from the line above under the name that the state for a new
        // programme uses, without asking the server a second time.
        immunizationProgram: (values) => values.record,
        companies: async ({ company }) => [await company],
      },
      data: recordHeader(`${texts}.NAME`),
      // A programme whose name is null or undefined is shown under the general label.
      onEnter: (values) => void addList().addCustomItem(values.record.name ?? `${texts}.NAME`),
    },
  ],
  renderers: { IMMUNIZATION_PROGRAM: recordLink({ onlyNamed: true }) },
})
