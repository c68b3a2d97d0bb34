import type { RightId } from '@/catalog'
import { myrest } from '@/core/http/myrest'
import { page } from '@/core/page'
import type { EntityReference } from '@/core/records/types'

/** A user as the tenants list their users. */
export interface TenantUser {
  _id: string
  _class?: string
  name?: string
  archived?: boolean
  /** Ids of the roles. */
  managingRoles?: string[]
  account?: { _id?: string; name?: string; email?: string; active?: boolean }
  employeeRef?: EntityReference
  properties?: Record<string, unknown>
}

export interface TenantRecord {
  _id: string
  name?: string
  /** ".ManagingOrganization" or ".ManagingSelfOrganization", or the full name of either. */
  _class?: string
  activeModules?: { module?: EntityReference; activationDate?: number }[]
  permittedRoles?: EntityReference[]
  defaultUserRole?: EntityReference
  applicationName?: string
  countryOfOriginId?: string | number
  /** ".OutsourceAccountable" where the tenant serves its companies under paid contracts. */
  jobAccountabilityScope?: { _class?: string }
  /** The contracts that it may use, by the kind of record; older tenants have "JOB" for "Job". */
  applicableEventContractRefs?: Record<string, EntityReference[] | undefined>
}

/** Users of several tenants, each one once. */
export interface UserLists {
  allActiveUsers?: TenantUser[]
  /** The archived ones. */
  allUsers?: TenantUser[]
}

/** The first record of every id. */
export function uniqueById<Item extends { _id: string }>(items: Item[]): Item[] {
  const byId = new Map<string, Item>()
  for (const item of items) if (!byId.has(item._id)) byId.set(item._id, item)
  return [...byId.values()]
}

/** A tenant: an OHS service provider with client companies, or an organisation managing itself. */
export class ManagingEntity {
  declare readonly _id: string
  declare readonly name?: string
  declare readonly _class?: string
  declare readonly activeModules?: TenantRecord['activeModules']
  declare readonly permittedRoles?: EntityReference[]
  declare readonly defaultUserRole?: EntityReference
  declare readonly applicationName?: string
  declare readonly countryOfOriginId?: string | number
  declare languageId?: string
  declare readonly jobAccountabilityScope?: TenantRecord['jobAccountabilityScope']
  declare readonly applicableEventContractRefs?: TenantRecord['applicableEventContractRefs']

  /** A service provider. */
  readonly osgb: boolean
  /** All but the archived ones, which `populateActiveUsers` takes out. */
  allUsers: TenantUser[]
  activeUsers: TenantUser[] = []
  partyList: EntityReference[] = []
  private readonly rightsMap = new Map<string, Promise<TenantUser[]>>()

  constructor(record: TenantRecord, users: TenantUser[] = []) {
    Object.assign(this, record)
    this.osgb = !!record._class?.includes('.ManagingOrganization')
    this.allUsers = users
  }

  isTurkey(): boolean {
    return this.isIn('792')
  }
  isUSA(): boolean {
    return this.isIn('840')
  }

  private isIn(country: string): boolean {
    return String(this.countryOfOriginId || page.appInfo?.defaultCountryId) === country
  }

  getUser(id: string): TenantUser | undefined {
    return this.activeUsers.find((user) => user._id === id)
  }

  getUsers(): TenantUser[] {
    return this.activeUsers
  }

  getUsersForRole(roleId: string): TenantUser[] {
    return this.getUsersForRoles([roleId])
  }

  /** The users with a role whose id contains one of the given ids. */
  getUsersForRoles(roleIds: string[]): TenantUser[] {
    return this.allUsers.filter((user) =>
      user.managingRoles?.some((role) => roleIds.some((id) => role.includes(id))),
    )
  }

  /** The users who hold a right through one of their roles; none when the server can't tell. */
  getUsersWithRight(rightId: RightId): Promise<TenantUser[]> {
    const known = this.rightsMap.get(rightId) ?? this.readUsersWithRight(rightId)
    this.rightsMap.set(rightId, known)
    return known
  }

  private async readUsersWithRight(rightId: RightId): Promise<TenantUser[]> {
    const { ok, data: roles } = await myrest<EntityReference[] | null>({
      method: 'POST',
      root: 'tulan',
      segments: ['reference', 'roles-with-right', this._id],
      data: { value: rightId, name: 'rightId' },
    })
    if (ok && Array.isArray(roles)) return uniqueById(roles.flatMap((role) => this.getUsersForRole(role._id)))
    this.rightsMap.delete(rightId)
    return []
  }

  getParty(id: string): EntityReference | undefined {
    return this.partyList.find((party) => party._id === id)
  }

  /** Adds the users to the lists of `target`, and takes the archived ones out of `allUsers`. */
  populateActiveUsers(target: UserLists): void {
    const archived = this.allUsers.filter((user) => user.archived)
    this.allUsers = this.allUsers.filter((user) => !user.archived)
    this.activeUsers = [...this.allUsers]
    target.allActiveUsers = uniqueById([...(target.allActiveUsers ?? []), ...this.activeUsers])
    target.allUsers = uniqueById([...(target.allUsers ?? []), ...archived])
  }
}
