import { i18nService } from '@/core/i18n/i18nService'
import type { EntityQuery, EntityReference, TulanRecord } from '@/core/records/types'

export const contractorContractClass = 'com.halvestor.tulan.model.contractor.ContractorContract'

/** Work that a company of the tenant does on another tenant's site. */
export interface ContractorContract extends TulanRecord {
  /** The other tenant. */
  contractingEntityRef?: EntityReference
  /** Its company where the work is done, as the server offered it. */
  contractingCompanyRef?: TulanRecord
  contractingDepartmentRef?: EntityReference
  startDate?: number
  endDate?: number
  numberOfEmployees?: number
  tags?: EntityReference[]
}

interface OtherCompany extends TulanRecord {
  sgkNo?: string
}

/** The number of an ordinary workplace has so many digits; that of a subcontractor's has more. */
const workplaceNumberLength = 23

export const isOwnWorkplace = ({ sgkNo }: OtherCompany): boolean =>
  !!sgkNo && sgkNo.length <= workplaceNumberLength

/** "managingEntityIsPrincipal": the tenant's contracts. "notFromEntityCompanyRef": those of the record's company. */
export type ExcludedContracts = 'managingEntityIsPrincipal' | 'notFromEntityCompanyRef'

/** Which contracts a record may name; none while it lacks the company that they depend on. */
export function choiceQuery(
  excluded: ExcludedContracts | undefined,
  { ownerId, companyRef }: TulanRecord = {},
): EntityQuery | undefined {
  if (excluded === 'managingEntityIsPrincipal') return { ownerIds: [ownerId] }
  if (excluded !== 'notFromEntityCompanyRef') return {}
  return companyRef && { companyIds: [companyRef._id] }
}

export const displayNameOf = ({ uniqueName, name = '' }: Pick<TulanRecord, 'uniqueName' | 'name'>): string =>
  uniqueName ? `${uniqueName} - ${name}` : name

export function byDisplayName(contracts: readonly ContractorContract[]): ContractorContract[] {
  const { compare } = new Intl.Collator(i18nService.locale)
  return contracts.toSorted((one, other) => compare(displayNameOf(one), displayNameOf(other)))
}
