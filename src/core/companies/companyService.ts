import type { ModuleId } from '@/catalog'
import { i18nService } from '@/core/i18n/i18nService'
import { knownUser } from '@/core/page'
import { referenceService } from '@/core/records/referenceService'
import { get, NoRecord, post } from '@/core/records/requests'
import type { EntityQuery, EntityReference, ReferenceItem } from '@/core/records/types'
import type { SessionUser } from '@/core/session/sessionUser'
import { type Company, type CompanyRecord, instrumentCompany, loadScopes } from './company'
import { jobApprovalService, jobService } from './jobService'

interface Wanted {
  onlyNameAndId?: boolean
}

interface Authorized extends Wanted {
  nameLikeness?: string
  memberOfHierarchyGroupId?: string
  /** Companies come with fields that lists leave out. */
  doNotStripFields?: boolean
}

/** Everybody gets a list of their own, to sort and shorten. */
async function listOf<Item>(read: Promise<Item[] | null>): Promise<Item[]> {
  return [...((await read) ?? [])]
}

/** Rejects when the company can't be read; `jobs` are missing when only these can't be. */
async function getCompany(id: string | undefined, options: { showError?: boolean } = {}): Promise<Company> {
  const scopes = loadScopes()
  const company = await get<CompanyRecord | null>(['company', id], options)
  if (!company) throw new NoRecord()
  const jobs = await jobService.query({ jobOwningEntityIds: [company._id!] }).catch(() => undefined)
  await scopes
  // The request cache gives the same objects to everyone.
  return instrumentCompany(structuredClone({ ...company, jobs }))
}

/** The items that the companies' addresses name, by name. */
const placesBy =
  (field: keyof NonNullable<CompanyRecord['address']>, getPlaces: () => Promise<ReferenceItem[]>) =>
  async (companies: readonly CompanyRecord[]): Promise<ReferenceItem[]> => {
    const ids = new Set(companies.map(({ address }) => address?.[field]))
    const { compare } = new Intl.Collator(i18nService.locale)
    const places = await listOf(getPlaces())
    return places.filter(({ _id }) => ids.has(_id)).toSorted((one, other) => compare(one.name, other.name))
  }

const classOf = (name: string) => `com.halvestor.tulan.model.company.${name}`
const company = classOf('HseCompany')
const owners = [company, 'COMPANY', classOf('PharmaCompany'), 'PHARMACOMPANY']
/** Parts of a company that have jobs of their own where the module is active. */
const owningParts: { module: ModuleId; type: string }[] = [
  { module: 'DEPARTMENT_JOB', type: classOf('Department') },
  { module: 'ZONE_JOB', type: classOf('Zone') },
]

export const companyService = {
  /** The companies that the user may see. */
  getAuthorizedCompanies({ doNotStripFields, ...params }: Authorized = {}): Promise<CompanyRecord[]> {
    return listOf(
      get('company/authorized', { params: { ...params, ...(doNotStripFields && { doNotStripFields }) } }),
    )
  },
  /** Those of them that a query chooses. */
  getAuthorizedCompaniesByQuery: (data: EntityQuery, params: Wanted = {}): Promise<CompanyRecord[]> =>
    listOf(post('company/authorized', { params, data })),

  getCompany,
  instrumentCompany,

  async isUnapprovedJobsForCurrentUserPresentWithinCompany({ jobs }: CompanyRecord): Promise<boolean> {
    return !!jobApprovalService.getFirstUnapprovedAssignment(jobs, await knownUser())
  },

  getSelectableProvinces: placesBy('provinceId', () => referenceService.getProvinces()),
  getSelectableCountries: placesBy('countryId', () => referenceService.getCountries()),
  getSelectableContinents: placesBy('continentId', () => referenceService.getContinents()),

  /** The types of records that may own jobs under the referenced one. */
  getJobOwningEntityTypes(user: SessionUser, reference?: Partial<EntityReference> | null): string[] {
    const type = reference?.type
    const parts = owningParts.filter(
      (part) => (type === company || type === part.type) && user.isModuleEnabled(part.module),
    )
    return [...owners.filter((owner) => owner === type), ...parts.map((part) => part.type)]
  },
}
