import { readExpression } from '@/core/expressions'
import type { EntityReference } from '@/core/records/types'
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

const constants = ['true', 'false']
const moduleRight = (id: string): string => `MODULE_${id.toUpperCase()}`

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
  declare preferences?: Preferences
  declare properties?: Record<string, unknown>
  declare readonly accountOverride?: unknown
  readonly menuStyle: 'Package' | 'Cartridge' = 'Package'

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

  hasPermission(id: string): boolean {
    const map = this.account.permissionsMap
    if (!map) return false
    if (Object.hasOwn(map, id)) return !!map[id]
    console.error(
      `Unknown permission ID (not in server response): "${id}" — check for typo or nonexistent right.`,
    )
    return false
  }

  /** For right ids joined by "||", "&&", "!" and parentheses; a "," and a list mean "or". */
  hasPermissions(expression?: string | readonly string[] | null): boolean {
    if (!expression) return false
    const text = typeof expression === 'string' ? expression.replaceAll(',', ' || ') : expression.join(' || ')
    if (Object.hasOwn(this.account.permissionsMap ?? {}, text)) return this.hasPermission(text)
    return !!readExpression(text)?.test((id) => this.hasPermission(id))
  }

  /** True when a tenant works with the module. */
  checkForSingleModule(id: string): boolean {
    const wanted = id.toUpperCase()
    return this.managingEntities.some((tenant) =>
      tenant.activeModules?.some(({ module }) => module?._id.toUpperCase() === wanted),
    )
  }

  /** For module ids joined like right ids; the user's rights don't count. */
  isModuleEnabledForManagingEntities(expression: string): boolean {
    const known = this.parsedModulesCache.get(expression)
    if (known !== undefined) return known
    const isEnabled = !!readExpression(expression)?.test((id) => this.checkForSingleModule(id))
    this.parsedModulesCache.set(expression, isEnabled)
    return isEnabled
  }

  /** The modules are active in the tenants, and the user holds their rights; a negated one needs none. */
  isModuleEnabled(expression: string): boolean {
    if (!this.isModuleEnabledForManagingEntities(expression)) return false
    const known = this.parsedModuleRightsCache.get(expression)
    if (known !== undefined) return known
    const isGranted = this.hasModuleRights(expression)
    this.parsedModuleRightsCache.set(expression, isGranted)
    return isGranted
  }

  private hasModuleRights(moduleName: string): boolean {
    const expression = readExpression(moduleName)
    if (!expression) return false
    this.warnOfMissingRights(moduleName, expression.ids)
    return expression.test(
      (id) => (constants.includes(id) ? id === 'true' : this.hasPermission(moduleRight(id))),
      () => true,
    )
  }

  private warnOfMissingRights(moduleName: string, ids: readonly string[]): void {
    const map = this.account.permissionsMap
    const rights = ids.filter((id) => !constants.includes(id)).map(moduleRight)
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
  ownedByOrAuthorizedTo(record?: OwnedRecord | null, rightId?: string, isAssigneeMode = false): boolean {
    if (!record) return false
    const { _id: creatorId, type = '' } = record.createdByRef ?? {}
    if (!creatorId || type.includes('Machine')) return true
    if (rightId && this.hasPermission(rightId)) return true
    if (this.employeeRef?._id === creatorId) return true
    if (isAssigneeMode && record.assigneeRefs) return false
    return creatorId === this._id
  }
}
