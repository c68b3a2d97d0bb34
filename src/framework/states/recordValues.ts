import type { RecordAddress } from '@/catalog'
import type { Company, CompanyRecord } from '@/core/companies/company'
import { companyService } from '@/core/companies/companyService'
import { entityService } from '@/core/records/entityService'
import { createReference } from '@/core/records/references'
import { NoRecord } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { PendingValues } from '@/framework/router/stateDef'
import type { EnrichedEntity } from '../modules/definition'
import { recordAddress, recordName } from '../modules/names'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** The record of the page. Its screen gets it under the name of its type, as "nearMiss". */
    record: RelatedRecord
    company: Company
    companies: CompanyRecord[]
    employee: RelatedRecord
  }
}

/** A record with what it may refer to. */
export interface RelatedRecord extends TulanRecord {
  title?: string
  locationRef?: EntityReference
  departmentRef?: EntityReference
  zoneRef?: EntityReference
  machineryRef?: EntityReference
  machineryRefs?: EntityReference[]
  employeeRef?: EntityReference
}

/**
 * Resolves by the name of their value. They receive the other values as promises and may return a
 * plain value or a promise.
 */
export type Resolves = Record<string, (values: PendingValues) => unknown>

const related = (address: RecordAddress, field: keyof RelatedRecord & `${string}Ref`): Resolves => ({
  // The address doubles as the name of the value: `related('zone', 'zoneRef')` makes `zone` from
  // the id in `zoneRef`.
  async [address]({ record }) {
    const id = (await record)[field]?._id
    // A page opens without what it only refers to, also when that is gone or the offline device lacks it.
    return id ? entityService.findById(address, id, { showError: false }).catch(() => null) : null
  },
})

/**
 * An interface without an entry here adds nothing, as `Object.assign` skips undefined sources.
 */
const relations: Partial<Record<InterfaceName, Resolves>> = {
  LocationRelatedEntity: related('location', 'locationRef'),
  DepartmentRelatedEntity: related('department', 'departmentRef'),
  ZoneRelatedEntity: related('zone', 'zoneRef'),
  MachineryRelatedEntity: related('machinery', 'machineryRef'),
  MultipleMachineryRelatedEntity: {
    async machineries({ record }) {
      // Drops references that are missing or have no id: `[{ _id: 'a' }, undefined, {}]` gives
      // `['a']`.
      const ids = ((await record).machineryRefs ?? []).flatMap((reference) => reference?._id || [])
      // Without ids there is no request and the list is empty, which differs from the null of a
      // failed one.
      return ids.length
        ? entityService.queryList('machinery', { ids }, { showError: false }).catch(() => null)
        : []
    },
  },
  EmployeeRelatedEntity: related('employee', 'employeeRef'),
}

const ofOneCompany: Resolves = {
  async company({ record }) {
    const { companyRef, companyRefs } = await record
    const reference = companyRef ?? companyRefs?.[0]
    if (!reference?._id) return null
    // If the company can't be fetched, a copy of the reference takes its place, so the screen
    // still has what the record itself says of it.
    return companyService
      .getCompany(reference._id, { showError: false })
      .catch(() => companyService.instrumentCompany({ ...reference }))
  },
  companyRef: async ({ company }) => createReference(await company, 'COMPANY'),
}

const ofSeveralCompanies: Resolves = {
  // Only an edit chooses from them.
  companies: () => companyService.getAuthorizedCompanies({ onlyNameAndId: true }).catch(() => undefined),
  async selectedCompanies({ record, companies }) {
    const { companyRefs = [] } = await record
    // Stays undefined if the companies could not be fetched. References to `a` and `b` with a list
    // of `b` and `c` give just `b`, in the order of the list.
    return (await companies)?.filter(({ _id }) => companyRefs.some((reference) => reference._id === _id))
  },
}

/** What the page of a stored record hands to its screen. */
export function recordValues(entity: EnrichedEntity): Resolves {
  const name = recordName(entity)
  return {
    ...Object.assign({}, ...entity.interfaces.map((type) => relations[type as InterfaceName])),
    ...(entity.isCompanyRelated && ofOneCompany),
    ...(entity.isMultipleCompanyRelated && ofSeveralCompanies),
    async record({ params }) {
      const record = await entityService.findById<RelatedRecord>(recordAddress(entity), params[`${name}Id`])
      // Turns an empty answer into an error, so that values which read fields of the record don't
      // meet undefined.
      if (!record) throw new NoRecord()
      return record
    },
    // The same object as `record`, under the name that the screen declares as its prop.
    [name]: ({ record }) => record,
    isNew: () => false,
    // Only the text 'true' counts; a missing parameter means that the record is viewed.
    beingEdited: ({ params }) => params.beingEdited === 'true',
    justSaved: ({ params }) => params.justSaved === 'true',
  }
}
