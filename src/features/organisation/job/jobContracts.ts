import type { JobContract } from '@/core/companies/job'
import { referenceService } from '@/core/records/referenceService'
import type { JobContractScope } from '@/core/records/types'

export interface JobContractLists {
  contracts: JobContract[]
  scopes: JobContractScope[]
}

export async function readJobContracts(): Promise<JobContractLists> {
  const contracts = await referenceService.getJobContracts()
  return { contracts, scopes: await referenceService.getJobContractScopes() }
}

/** A contract that the list lacks goes by its id. */
export const contractName = ({ contracts }: JobContractLists, id: string): string =>
  contracts.find(({ _id }) => _id === id)?.name ?? id

/** The roles that may serve a contract; none if it or its scope is unknown. */
export function rolesOfContract({ contracts, scopes }: JobContractLists, id: string | undefined): string[] {
  const scopeId = contracts.find(({ _id }) => _id === id)?.contractScopeRef?._id
  return scopes.find(({ _id }) => _id === scopeId)?.supportedManagingRoles ?? []
}
