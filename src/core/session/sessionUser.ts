import type { ModuleCondition, ModuleId, RightCondition, RightId } from '@/catalog'
import { includedRights } from '@/catalog/includedRights'
import type { EntityReference } from '@/core/records/types'
import { idsOf, meets } from '@/core/session/access/conditions'
import { holdsSelfServiceRole } from '@/core/session/access/userNcrRoleControl'
import {
  ManagingEntity,
  uniqueById,
  type TenantRecord,
  type TenantUser,
  type UserLists,
} from '../tenants/managingEntity'

/** Right id to whether the user holds it. */
export type PermissionsMap = Record<string, boolean>

export interface Account {
  _id: string
  name?: string
  email?: string
  roleRefs?: EntityReference[]
  passwordExpirationDate?: number
  permissionsMap?: PermissionsMap
}

export interface Preferences {
  uiPreferences?: { sidebarClosed?: boolean }
  finishedProductTours?: string[]
  [group: string]: unknown
}

/** The signed-in user as the server keeps it. */
export interface Profile {
  _id: string
  /** ".ManagingUser", ".LimitedUser", ".SubcontractorUser", or a full class name. */
  _class?: string
  name?: string
  /** Address of the user's picture. */
  photoUrl?: string
  account: Account
  languageId?: string
  /** Ids of the tenants that the user belongs to. */
  ownerIds?: string[]
  /** Ids of the roles. */
  managingRoles?: string[]
  /** The user's own employee record. */
  employeeRef?: EntityReference
  companyRefs?: EntityReference[]
  preferences?: Preferences
  properties?: Record<string, unknown>
  /** Present when the session acts as another account. */
  accountOverride?: unknown
  /** How the safety menus are arranged. */
  menuStyle?: 'Package' | 'Cartridge'
}

export interface OwnedRecord {
  createdByRef?: Partial<EntityReference>
  assigneeRefs?: unknown
}

/** Not offered when a user's roles are chosen. */
const specialRoles = ['SUBCONTRACTOR_REPRESENTATIVE', 'VELSHARE_USER']

// Ids that come from the server's records are not always in upper case.
const moduleRight = (id: ModuleId) => `MODULE_${id.toUpperCase()}` as RightId

function cached(answers: Map<string, boolean>, condition: ModuleCondition, answer: () => boolean): boolean {
  const key = JSON.stringify(condition)
  if (!answers.has(key)) answers.set(key, answer())
  return answers.get(key)!
}

/** The signed-in user, with the rights, the tenants and their users. */
export class SessionUser implements Profile, UserLists {
  declare readonly _id: string
  declare readonly _class?: string
  declare readonly name?: string
  declare readonly photoUrl?: string
  declare readonly account: Account
  declare languageId?: string
  declare readonly ownerIds?: string[]
  declare readonly managingRoles?: string[]
  declare readonly employeeRef?: EntityReference
  declare readonly companyRefs?: EntityReference[]
  declare preferences?: Preferences
  declare properties?: Record<string, unknown>
  declare readonly accountOverride?: unknown
  readonly menuStyle: 'Package' | 'Cartridge' = 'Package'

  /** Rights or tenants could not be read, so the client offers less than the user may do. */
  isIncomplete = false
  managingEntities: ManagingEntity[] = []
  /** The active users of all tenants. */
  allActiveUsers: TenantUser[] = []
  /** The archived users of all tenants. */
  allUsers: TenantUser[] = []

  private readonly parsedModulesCache = new Map<string, boolean>()
  private readonly parsedModuleRightsCache = new Map<string, boolean>()

  constructor(
    /** As the server sent it, while the fields of this object may change. */
    readonly profile: Profile,
  ) {
    Object.assign(this, profile, { account: { ...profile.account } })
  }

  hasRole(roleId: string): boolean {
    return !!this.managingRoles?.includes(roleId)
  }

  /** An ordinary employee, who sees the self-service screens only. */
  isEmployeeUser(): boolean {
    return holdsSelfServiceRole(this)
  }

  isSecurityUser(): boolean {
    return !!this.account.roleRefs?.some((role) => role._id === 'SECURITY')
  }

  isSubcontractorUser(): boolean {
    return !!this._class?.includes('Subcontractor')
  }

  isLimitedUser(): boolean {
    return !!this._class?.includes('Limited')
  }

  isRolesFixed(): boolean {
    return this.profile._class !== '.ManagingUser'
  }

  getPermittedRoles(): EntityReference[] {
    const roles = this.managingEntities.flatMap((tenant) => tenant.permittedRoles ?? [])
    return uniqueById(roles).filter((role) => !specialRoles.includes(role._id))
  }

  getDefaultUserRole(): EntityReference | undefined {
    return this.managingEntities[0]?.defaultUserRole
  }

  getApplicationName(): string | undefined {
    return this.managingEntities.find((tenant) => tenant.applicationName)?.applicationName
  }

  createRef(): EntityReference & { type: string } {
    return { _id: this.account._id, name: this.account.name, type: 'MANAGING_USER' }
  }

  getUser(id: string): TenantUser | undefined {
    return this.allActiveUsers.find((user) => user._id === id)
  }

  getManagingEntity(id: string): ManagingEntity | undefined {
    return this.managingEntities.find((tenant) => tenant._id === id)
  }

  /** Adds the users of every tenant to the lists of `target`. */
  populateActiveUsers(target: UserLists): void {
    for (const tenant of this.managingEntities) tenant.populateActiveUsers(target)
  }

  /** Takes over what the server says of the tenants; users it no longer names stay in the lists. */
  setManagingEntities(tenants: TenantRecord[], users: Record<string, TenantUser[]>): void {
    this.managingEntities = tenants.map((tenant) => new ManagingEntity(tenant, users[tenant._id]))
    const read: Required<UserLists> = { allActiveUsers: [], allUsers: [] }
    this.populateActiveUsers(read)
    const ids = new Set([...read.allActiveUsers, ...read.allUsers].map((user) => user._id))
    const isGone = (user: TenantUser) => !ids.has(user._id)
    this.allActiveUsers = [...read.allActiveUsers, ...this.allActiveUsers.filter(isGone)]
    this.allUsers = [...read.allUsers, ...this.allUsers.filter(isGone)]
    Object.assign(this, this.getUser(this.account._id), { account: this.account })
  }

  hasPermission(id: RightId): boolean {
    const map = this.account.permissionsMap
    if (!map) return false
    if (Object.hasOwn(map, id)) return !!map[id] || !!includedRights[id]?.some((other) => map[other])
    console.error(
      `Unknown permission ID (not in server response): "${id}" — check for typo or nonexistent right.`,
    )
    return false
  }

  /**
   * Whether the user's rights meet the condition; false without one.
   * @example
   * user.hasPermissions({ anyOf: ['EMPLOYEE_LIST', 'EMPLOYEE_READ'] })
   */
  hasPermissions(condition?: RightCondition | null): boolean {
    return !!condition && meets(condition, (id) => this.hasPermission(id))
  }

  /** Whether the lists that this right is for open. Administrators see them all. */
  mayList(rightId?: RightId | null): boolean {
    return !rightId || this.hasRole('ADMIN') || this.hasPermission(rightId)
  }

  /** True when a tenant works with the module. */
  checkForSingleModule(id: ModuleId): boolean {
    const wanted = id.toUpperCase()
    return this.managingEntities.some((tenant) =>
      tenant.activeModules?.some(({ module }) => module?._id.toUpperCase() === wanted),
    )
  }

  /** Like `isModuleEnabled`, but the user's rights don't count. */
  isModuleEnabledForManagingEntities(condition: ModuleCondition): boolean {
    return cached(this.parsedModulesCache, condition, () =>
      meets(condition, (id) => this.checkForSingleModule(id)),
    )
  }

  /**
   * Whether the modules are active in a tenant and the user holds their rights; a negated one needs no right.
   * @example
   * user.isModuleEnabled({ allOf: ['SAFETY', { not: 'PHARMA' }] })
   */
  isModuleEnabled(condition: ModuleCondition): boolean {
    return (
      this.isModuleEnabledForManagingEntities(condition) &&
      cached(this.parsedModuleRightsCache, condition, () => this.hasModuleRights(condition))
    )
  }

  /** For a module that the server names, which the client need not know. */
  hasModuleRight(moduleId: string): boolean {
    return !!this.account.permissionsMap?.[`MODULE_${moduleId.toUpperCase()}`]
  }

  private hasModuleRights(condition: ModuleCondition): boolean {
    this.warnOfMissingRights(condition)
    return meets(
      condition,
      (id) => this.hasPermission(moduleRight(id)),
      () => true,
    )
  }

  private warnOfMissingRights(moduleName: ModuleCondition): void {
    const map = this.account.permissionsMap
    const rights = idsOf(moduleName).map(moduleRight)
    const missingRightIds = rights.filter((id) => map && !Object.hasOwn(map, id))
    if (missingRightIds.length)
      console.warn('Runtime validation: Module right(s) not present in server response:', {
        moduleName,
        missingRightIds,
        callStack: new Error().stack,
      })
  }

  /**
   * Whether the user may treat a record as their own: made by the user, by nobody known or by a machine,
   * or covered by the right. With `isAssigneeMode` a record with assignees is not its maker's any more.
   */
  ownedByOrAuthorizedTo(record?: OwnedRecord | null, rightId?: RightId, isAssigneeMode = false): boolean {
    if (!record) return false
    const { _id: creatorId, type = '' } = record.createdByRef ?? {}
    if (!creatorId || type.includes('Machine')) return true
    if (rightId && this.hasPermission(rightId)) return true
    if (this.employeeRef?._id === creatorId) return true
    if (isAssigneeMode && record.assigneeRefs) return false
    return creatorId === this._id
  }
}
