/*
 * Declares the router states for the list of companies, the pages of one company, its edit form
 * and the wizard for a new one. The abstract state company loads the company with its logo and
 * audit, and the states below it build on these values. While loading, values reach each other as
 * promises and have to be awaited; onEnter gets them settled. There showCompany publishes the
 * company in pageContext. The edit form stands outside that state and reads a record of its own.
 */
import { reactive } from 'vue'
import type { Company, CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { type FoundAssignment, jobApprovalService } from '@/core/companies/jobService'
import { pageContext } from '@/core/context'
import { isRecord } from '@/core/http/calls'
import { knownUser, page } from '@/core/page'
import { entityService } from '@/core/records/entityService'
import { NoRecord, otherwise } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { ManagingEntity } from '@/core/tenants/managingEntity'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { StoredDocument } from '@/framework/documents/documents'
import { listParams, ofThisPage, regionParams } from '@/framework/lists/listParams'
import { EntityNotSpecified } from '@/framework/router/missingRecord'
import type { PendingValues, SettledValues, StateDef } from '@/framework/router/stateDef'
import { companyQuery } from '@/framework/states/companyQuery'
import { aliasState } from '@/framework/states/redirects'
import type { AuditReport } from './auditRisk'
import { companyLogoQuery, currentLogo, readLogos, setLogo } from './header/companyLogo'

/**
 * Adds the values resolved here to the router's shared type, so that loaders, guards and onEnter
 * can use them without casts.
 */
declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** What a page of a company was opened for, if it was something within the company. */
    zone: TulanRecord | null | undefined
    location: TulanRecord | null | undefined
    /** The company, department or zone whose jobs a page of a company is about. */
    jobOwningEntity: EntityReference | null
    auditReport: AuditReport | undefined
    companyLogo: StoredDocument | undefined
    /**
     * Undefined when there is nothing to accept; the guard of company.approve relies on that.
     */
    jobAndAssignment: FoundAssignment | undefined
  }
}

/** Without an id the user's only company is meant, if there is just one. */
async function idOfCompany(id?: string): Promise<string | undefined> {
  if (id) return id
  // The chooser reads them again, and tells of a failure.
  const [only, ...others] = await companyService
    .getAuthorizedCompanies({ onlyNameAndId: true })
    .catch(otherwise([]))
  // No company and several are refused alike: of two, one lands in others. A failed read that fell
  // back to the empty list ends here, too.
  if (!only || others.length) throw new EntityNotSpecified('company')
  return only._id
}

/** The personnel system deletes only companies that were given over to it. */
function withDefaults<Kind extends CompanyRecord>(company: Kind): Kind {
  // Changes the record it is given and returns the same one. Only null and undefined are filled
  // in, so a stored false survives.
  if (page.user!.isModuleEnabled('INTEGRATION_HR'))
    company.persistedEvenIfDeleteIsTriggeredByIntegrator ??= true
  return company
}

async function loadCompany(id: string | undefined): Promise<Company> {
  // withDefaults and readAudit use page.user without a check, so the user has to be known before
  // the company is there.
  await knownUser()
  // Reactive because the pages share this one object and change it in place.
  return reactive(withDefaults(await companyService.getCompany(await idOfCompany(id)))) as Company
}

/** JSON, as it is or encoded for an address; anything else names nothing. */
export function readReference(text = ''): EntityReference | null {
  try {
    // Text that begins with a brace is parsed undecoded, since a percent sign in it may be no
    // escape: decoding a name such as "50% full" would throw. Failures of decoding and of parsing
    // both end in the catch as null.
    const reference: unknown = JSON.parse(text.startsWith('{') ? text : decodeURIComponent(text))
    return isRecord(reference) ? (reference as unknown as EntityReference) : null
  } catch {
    return null
  }
}

/** The record alone, read anew: nobody else sees what is typed until it is saved. */
async function readCompany(id: string | undefined): Promise<CompanyRecord> {
  const company = await entityService.findById<CompanyRecord>('company', id)
  // Makes the move fail for a missing record instead of opening the form without one.
  if (!company) throw new NoRecord()
  return withDefaults(company)
}

async function readAudit({ _id }: Company): Promise<AuditReport | undefined> {
  // Without the module no request is made; to auditRiskOf the undefined is the same as no costs,
  // so all its amounts are 0.
  if (!page.user!.isModuleEnabled('AUDIT')) return undefined
  // Takes the first report of the answer, or undefined from an empty list. The fallback is there
  // so that a failed audit read need not keep the company's pages from opening.
  const [first] = await entityService
    .queryList<AuditReport>('audit', { companyIds: [_id!] })
    .catch(otherwise([]))
  return first
}

const header = () => import('./header/CompanyHeader.vue')

/**
 * The query needs the company itself, so its promise is awaited first. This serves both company
 * and company-detail, each with the company that it resolves.
 */
const companyLogo = async ({ company }: PendingValues) =>
  currentLogo(await readLogos(companyLogoQuery(await company)).catch(otherwise([])))

/** Menu entries and the top of the page tell which company the user is at. */
function showCompany({ company, companyLogo }: SettledValues): void {
  // Comes before the company is published, so that readers of pageContext find the logo in place.
  setLogo(company, companyLogo)
  pageContext.company = company
}

/**
 * The record has no _id yet, which is how saveCompany tells a new company from a stored one. The
 * empty objects let fields within naceCode and contact be set without a check.
 */
const newCompany = (tenant: ManagingEntity | undefined): Company =>
  companyService.instrumentCompany(
    withDefaults<CompanyRecord>({
      _class: 'com.halvestor.tulan.model.company.HseCompany',
      ownerId: tenant?._id,
      naceCode: {},
      contact: {},
    }),
  )

export const companyStates: StateDef[] = [
  {
    name: 'companies',
    parent: 'root',
    url: '/companies?regionName&regionCode&companyQuery',
    params: { searched: listParams.searched, ...regionParams },
    component: () => import('./CompanyList.vue'),
    resolve: companyQuery,
    data: { pageHeader: { title: 'COMPANY.MULTIPLE_NAME_ALT', titleSmall: 'COMPANY.DESCRIPTION' } },
    onEnter: () => breadcrumbService.addCompanies(),
  },
  // The parent of every page that is about one company.
  {
    name: 'company',
    parent: 'root',
    abstract: true,
    url: '/company/:companyId',
    params: { zoneId: ofThisPage, locationId: ofThisPage, jobOwningEntityRef: ofThisPage },
    component: () => import('./CompanyContext.vue'),
    views: { 'header@': header },
    resolve: {
      // Zone and location are requested only when the parameters name them; otherwise the value is
      // undefined at once.
      zone: ({ params }) => (params.zoneId ? entityService.findById('zone', params.zoneId) : undefined),
      location: ({ params }) =>
        params.locationId ? entityService.findById('location', params.locationId) : undefined,
      jobOwningEntity: ({ params }) => readReference(params.jobOwningEntityRef),
      company: ({ params }) => loadCompany(params.companyId),
      // Waits for the company instead of using the parameter, because without an id in the address
      // only loadCompany finds out which one is meant.
      auditReport: async ({ company }) => readAudit(await company),
      companyLogo,
    },
    onEnter: showCompany,
  },
  {
    name: 'company.main',
    url: '?jobApprovalForJobId',
    component: () => import('./CompanyPage.vue'),
    resolve: { jobApprovalForJobId: ({ params }) => params.jobApprovalForJobId },
    onEnter: ({ company }) => breadcrumbService.addCompanies().addCompany(company),
  },
  {
    name: 'company.approve',
    url: '/approve',
    component: () => import('./CompanyApproval.vue'),
    resolve: {
      // Looks among the jobs that came with the company, for the signed-in user; no further read
      // of the company is needed.
      jobAndAssignment: async ({ company }) =>
        jobApprovalService.getFirstUnapprovedAssignment((await company).jobs, page.user!),
    },
    onEnter: ({ company }) => breadcrumbService.addCompanies().addCompany(company),
  },
  {
    name: 'company.resources',
    url: '/resource/:category/:action',
    component: () => import('./CompanyDocuments.vue'),
    resolve: {
      category: ({ params }) => params.category,
      action: ({ params }) => params.action,
    },
    data: {
      pageHeader: { title: 'PAGE_HEADER.RESOURCES.TITLE', titleSmall: 'COMPANY.DESCRIPTION_LIST' },
    },
    onEnter: ({ company }) =>
      breadcrumbService.addCompanyList(company, 'BREADCRUMB.DOCUMENTS', 'company.resources'),
  },
  {
    name: 'company.list',
    abstract: true,
    url: '/list',
    params: listParams,
    resolve: {
      // The lists work on several companies, so the one company is passed as a list of one.
      companies: async ({ company }) => [await company],
      // Replaces the zone of the parent state, so that a list is about the whole company.
      zone: () => undefined,
    },
  },
  aliasState({
    name: 'company-detail',
    parent: 'root',
    url: '/company-detail/:companyId',
    // The id "new" leads to the wizard and a missing id to the list of companies; with any other
    // id the form opens.
    redirectTo(transition) {
      const { companyId } = transition.params()
      if (companyId === 'new') return 'managing-entity.new-company-wizard-hse'
      return companyId ? undefined : 'companies'
    },
    component: () => import('./CompanyForm.vue'),
    views: { 'header@': header },
    resolve: {
      // Does not go through loadCompany, which would share its object and fill in a missing id;
      // redirectTo has already sent visits without an id elsewhere.
      company: async ({ params }) => companyService.instrumentCompany(await readCompany(params.companyId)),
      companyLogo,
      beingEdited: () => true,
    },
    data: { pageHeader: { title: 'COMPANY.UPDATING', titleSmall: 'COMPANY.ENTER_DETAIL', isOnPage: true } },
    onEnter(values) {
      // This state hangs below root, so the onEnter of company does not run for it and the logo
      // and pageContext have to be set here.
      showCompany(values)
      const { company } = values
      breadcrumbService
        .addCompanies()
        .addCompany(company)
        .addCustomItem('COMPANY.UPDATING', 'company-detail', { companyId: company._id })
    },
  }),
  {
    name: 'managing-entity.new-company-wizard-hse',
    url: '/wiz/new-company-hse',
    component: () => import('../setup/NewCompanyWizard.vue'),
    views: { 'breadcrumb@': null },
    resolve: { company: async ({ managingEntity }) => newCompany(await managingEntity) },
    data: {
      sidebar: { disabled: true },
      pageHeader: { title: 'COMPANY.NEW', titleSmall: 'COMPANY.ENTER_INFOS' },
      createPermission: 'COMPANY_CREATE',
    },
  },
]
