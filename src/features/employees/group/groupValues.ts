/*
 * Supplies the values that group routes resolve before their pages show: a blank group, the opened
 * group, and the companies to offer. Functions that depend on the route take its pending values as
 * promises and await only what they need. The opened group is also left in the shared page
 * context.
 */
import { companyService } from '@/core/companies/companyService'
import { pageContext } from '@/core/context'
import type { PendingValues } from '@/framework/router/stateDef'
import { type EmployeeGroup, newEmployeeGroup } from './employeeGroup'

declare module '@/core/context' {
  interface PageContext {
    customEmployeeGroup: EmployeeGroup
  }
}

/** The ids in a JSON list of companies or of ids; none for any other text. */
function idsIn(text: string | undefined): unknown[] {
  try {
    return (JSON.parse(text ?? '[]') as { _id?: string }[]).map((entry) => entry._id ?? entry)
  } catch {
    return []
  }
}

export async function newGroup({ managingEntity, companies, params }: PendingValues): Promise<EmployeeGroup> {
  const wanted = idsIn(params.companies)
  // Without ids in the address the companies are not awaited at all. With ids ["a","x"] and
  // companies a and b, the new group gets only a.
  const companyIds = wanted.length ? (await companies).map(({ _id }) => _id!) : []
  const group = newEmployeeGroup(
    (await managingEntity)?._id,
    companyIds.filter((id) => wanted.includes(id)),
  )
  return { ...group, type: undefined, createdByRef: undefined }
}

export async function openedGroup({ record }: PendingValues): Promise<EmployeeGroup> {
  // The context and the caller get the same object, so a change made through one shows in the
  // other.
  return (pageContext.customEmployeeGroup = await record)
}

export const companiesOfGroup = async ({ record }: PendingValues) =>
  companyService.getAuthorizedCompaniesByQuery(
    { ownerIds: [(await record).ownerId] },
    { onlyNameAndId: true },
  )

export const companyNames = () => companyService.getAuthorizedCompanies({ onlyNameAndId: true })
