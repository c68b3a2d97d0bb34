/*
 * Declares the menu entries and the dashboard tile for companies, and the icons and names by which
 * company records and their containers are shown. It is data built once on loading, apart from the
 * visible conditions, which are functions of the user. Module conditions decide between the
 * entries for one company and those for several.
 */
import type { RightCondition } from '@/catalog'
import { companyPage } from '@/catalog/menu/targets'
import type { TypeInfoEntry } from '@/core/records/typeInfo'
import type { Module } from '@/framework/declaration/defineModule'
import type { CustomMenuEntry } from '@/framework/modules/definition'

/**
 * Required makes all three parts mandatory, so leaving one out of companyEntries does not compile.
 */
type Entries = Required<Pick<Module, 'menuItems' | 'tiles' | 'typeInfo'>>

/**
 * Spread first in the entries that use it, so that an entry can still set an icon or class of its
 * own.
 */
const entry = { icon: 'fa-industry', class: 'title' }
const creation: RightCondition = { allOf: ['COMPANY_CREATE', 'UI_GENERAL_CREATE'] }

/**
 * In the last entry companyPage is spread after label, index, icon and class, so what it returns
 * wins over those, but not over parent.
 */
const menuItems: CustomMenuEntry[] = [
  {
    ...entry,
    label: 'COMPANY.MULTIPLE',
    id: 'company-multiple',
    index: 0,
    module: 'MULTICOMPANY',
    sref: 'companies',
    parent: 'company-management',
  },
  {
    ...entry,
    label: 'COMPANY.SINGLE_NAME',
    id: 'company-single_name-management',
    // A user without managing entities does not get the entry, even where the module condition
    // holds.
    visible: ({ user }) => user.managingEntities.length > 0,
    module: { not: 'MULTICOMPANY' },
    sref: 'companies',
    parent: 'company-management',
  },
  {
    ...entry,
    label: 'COMPANY.NEW_OF',
    id: 'company-new_of',
    module: { allOf: [{ anyOf: ['SAFETY', 'HEALTHCARE'] }, 'MULTICOMPANY'] },
    permission: creation,
    sref: 'managing-entity.new-company-wizard-hse',
    parent: 'company-management',
    after: 'menu-general-company-new_contract',
  },
  {
    ...entry,
    label: 'COMPANY.SINGLE_NAME',
    id: 'company-single_name-root',
    visible: ({ user }) => user.managingEntities.length > 0,
    module: { not: 'MULTICOMPANY' },
    sref: 'companies',
    after: 'company-management',
  },
  {
    ...entry,
    label: 'COMPANY.IMPORT',
    id: 'company-import',
    index: 0,
    module: { allOf: [{ anyOf: ['SAFETY', 'HEALTHCARE'] }, 'MULTICOMPANY'] },
    permission: creation,
    sref: 'managing-entity.company-import',
    parent: 'menu-import-import',
  },
  {
    ...entry,
    label: 'COMPANY.NEW_OF',
    id: 'company-new_of',
    hiddenOnMenu: true,
    module: { allOf: ['PHARMA', 'MULTICOMPANY'] },
    permission: creation,
    sref: 'new-company-wizard-pharma',
  },
  {
    label: 'COMPANY.INFO',
    index: 0,
    icon: 'fa-briefcase',
    class: 'title',
    ...companyPage('company.main'),
    parent: 'export-company-name/COMPANY.ABOUT',
  },
]

/**
 * Part of the lookup keys and of the text keys alike, so a change here needs the translations to
 * follow.
 */
const containers = 'com.halvestor.tulan.company.container'

/**
 * Makes one entry that can be found by the full class name, by the name with a leading dot or by
 * the bare name. With textOf a container borrows the text of another:
 * ManagingEntityCompaniesCompanyContainer keeps its own keys but gets the text key that ends in
 * AbstractCompanyContainer.
 */
const container = (name: string, { textOf = name, icon = 'fa-ball-pile' } = {}) => ({
  keys: [`${containers}.${name}`, `.${name}`, name],
  info: { icon, clazz: 'text-success', name: `COMPANY.CONTAINER.TYPES.${containers}.${textOf}` },
})

/**
 * The first entry gives the general type and both company classes the same look and an href; the
 * containers have no href.
 */
const typeInfo: { keys: string[]; info: TypeInfoEntry }[] = [
  {
    keys: [
      'COMPANY',
      'com.halvestor.tulan.model.company.HseCompany',
      'com.halvestor.tulan.model.company.PharmaCompany',
    ],
    info: { href: 'company', icon: 'fa-industry', clazz: 'text-success', name: 'SEARCH.GROUP.COMPANY' },
  },
  container('AllCompaniesCompanyContainer'),
  container('CompanyBucketCompanyContainer'),
  container('LocatedContinentCompaniesCompanyContainer'),
  container('LocatedCountryCompaniesCompanyContainer'),
  container('LocatedProvinceCompaniesCompanyContainer'),
  container('WarningClassificationCompaniesCompanyContainer'),
  container('ManagingEntityCompaniesCompanyContainer', { textOf: 'AbstractCompanyContainer' }),
  container('OrganizationalUnitCompanyContainer', { icon: 'fa-sitemap' }),
]

/** Where the page shows and offers companies. */
export const companyEntries: Entries = {
  menuItems,
  tiles: [
    {
      name: 'COMPANY.MULTIPLE_NAME',
      context: 'DASHBOARD',
      module: 'MULTICOMPANY',
      state: { name: 'companies' },
      icon: 'fa-industry',
      type: 'count',
      class: 'dgreen',
      countPath: { address: 'COMPANY/AUTHORIZED', addRelatedUser: true },
      permissions: [{ name: 'COMPANY_STAT_COUNT_USER', condition: true }],
    },
  ],
  typeInfo,
}
