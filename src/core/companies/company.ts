import { shallowRef } from 'vue'
import { referenceService } from '@/core/records/referenceService'
import type { EntityReference, JobContractScope, ReferenceItem, TulanRecord } from '@/core/records/types'
import { uniqueById } from '@/core/tenants/managingEntity'
import type { Job } from './job'

declare module '@/core/context' {
  interface PageContext {
    company: Company
  }
}

interface Contact {
  nameSurname?: string
  phone?: string
  fax?: string
  cellphone?: string
  email?: string
}

export interface Address {
  countryId?: string
  continentId?: string
  provinceId?: string
  districtId?: string
  addressText?: string
  phone?: string
  fax?: string
  contact?: Pick<Contact, 'nameSurname' | 'cellphone'>
  geolocation?: { latitude?: number; longitude?: number }
}

/** A workplace that the tenant looks after. */
export interface CompanyRecord extends TulanRecord {
  /** False: the personnel system may delete it when it no longer names the company. */
  persistedEvenIfDeleteIsTriggeredByIntegrator?: boolean
  vknNo?: string
  /** The employer's number with the social security institution. */
  sgkNo?: string
  naceCode?: Partial<ReferenceItem>
  /** In place of the code itself, in some answers. */
  naceCodeId?: string
  naicsCode?: Partial<ReferenceItem>
  establishmentType?: 'PRIVATE' | 'GOVERNMENT_LOCAL' | 'GOVERNMENT_STATE'
  warningClassification?: string
  totalEmployeeCount?: number
  contact?: Contact
  address?: Address
  /** Read apart, and never sent with it. */
  jobs?: Job[]
}

/** What screens and menu entries ask about a company's jobs. */
export interface CompanyQuestions {
  hasJobs(): boolean
  hasContractScope(scopeId: string): boolean
  /** Jobs under a contract whose scope has to do with the concept. */
  getJobsRelatedToConcept(concept: string): Job[]
  hasConceptContracted(concept: string): boolean
  getUsersAssignedToConcept(concept: string): EntityReference[]
}

export type Company = CompanyRecord & CompanyQuestions

const scopes = shallowRef<readonly JobContractScope[]>([])
/** Until the scopes are here, no concept counts as contracted. */
export async function loadScopes(): Promise<void> {
  if (scopes.value.length) return
  const found = await referenceService.getJobContractScopes().catch(() => [])
  if (found.length) scopes.value = found
}

const scopeOf = ({ jobContract }: Job) => jobContract?.contractScopeRef?._id

const questions: CompanyQuestions & ThisType<Company> = {
  hasJobs() {
    return !!this.jobs?.length
  },
  hasContractScope(scopeId) {
    return !!this.jobs?.some((job) => scopeOf(job) === scopeId)
  },
  getJobsRelatedToConcept(concept) {
    const related = scopes.value.filter(({ relatedConcepts }) => relatedConcepts?.includes(concept))
    return (this.jobs ?? []).filter((job) => related.some(({ _id }) => _id === scopeOf(job)))
  },
  hasConceptContracted(concept) {
    return this.getJobsRelatedToConcept(concept).length > 0
  },
  getUsersAssignedToConcept(concept) {
    const assignments = this.getJobsRelatedToConcept(concept).flatMap((job) => job.jobAssignments ?? [])
    return uniqueById(assignments.flatMap(({ userRef }) => userRef ?? []))
  },
}

/** Menu conditions see own members only; not being enumerable, these are neither copied nor sent. */
const members = Object.fromEntries(
  Object.entries(questions).map(([name, value]) => [name, { value, configurable: true }]),
)

/** Makes the company answer questions about its jobs. */
export function instrumentCompany<Kind extends CompanyRecord>(company: Kind): Kind & CompanyQuestions {
  void loadScopes()
  for (const { properties } of company.jobs ?? [])
    if (properties?.visitOverrideInMins)
      properties.visitOverrideInMins = Number.parseInt(String(properties.visitOverrideInMins), 10)
  return Object.defineProperties(company, members) as Kind & CompanyQuestions
}
