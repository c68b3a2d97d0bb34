import type { ModuleId } from '@/catalog'
import { knownUser } from '@/core/page'
import { post } from '@/core/records/requests'
import type { ReferenceItem } from '@/core/records/types'
import type { ManagingEntity } from '@/core/tenants/managingEntity'
import { classToDisplayName } from '@/framework/formats'
import { byName } from '@/framework/lists/byName'
import { entityInterfacesService } from '@/framework/modules/entityInterfacesService'
import { roleIdOf } from './delegation'

type Role = { _id?: string; id?: string }
type Tenant = Partial<Pick<ManagingEntity, '_id' | 'activeUsers' | 'allUsers' | 'defaultUserRole'>>

export interface DelegatableType {
  entityClass: string
  entityName: string
  listRightId: string
}

const delegatable = ['AuthorizationDelegationOwningEntity', 'ModifyAuthorizationDelegationOwningEntity']

async function delegatableTypes(): Promise<DelegatableType[]> {
  const [user, metadata] = await Promise.all([knownUser(), entityInterfacesService.getAllMetadata()])
  return Object.entries(metadata).flatMap(([entityClass, { interfaces, registry }]) => {
    if (!registry || !interfaces.some((name) => delegatable.includes(name))) return []
    const { listRightId } = (registry.authorizationRights ?? registry) as { listRightId?: string | null }
    const module = registry.requiredModuleId as ModuleId | null
    if (!listRightId || (module && !user.isModuleEnabled(module))) return []
    return { entityClass, entityName: registry.entityName || entityClass.split('.').at(-1)!, listRightId }
  })
}

/** The right itself, and the one that allows everything with such records. */
const rightsToList = ({ listRightId }: DelegatableType) => [
  ...new Set([listRightId, listRightId.replace(/_LIST$/, '_ALL')]),
]

/** The ids of the roles that hold a right, by tenant and right. A failed answer is asked for again. */
const roleIndex = new Map<string, Set<string | undefined>>()
const keyOf = (tenantId: string, rightId: string) => `${tenantId} ${rightId}`

async function indexRoles(tenantId: string, rightId: string): Promise<void> {
  if (roleIndex.has(keyOf(tenantId, rightId))) return
  const roles = await post<Role[] | null>(['reference/roles-with-right', tenantId], {
    data: { value: rightId, name: 'rightId' },
    showError: false,
  })
  roleIndex.set(keyOf(tenantId, rightId), new Set(roles?.map(roleIdOf)))
}

async function loadListRightRoleIndex(tenant?: Tenant): Promise<DelegatableType[]> {
  const tenantId = tenant?._id
  if (!tenantId) return []
  const types = await delegatableTypes()
  await Promise.all([...new Set(types.flatMap(rightsToList))].map((right) => indexRoles(tenantId, right)))
  return types
}

function rolesOf(tenant: Tenant, person?: { _id: string } | null, role?: Role | null): string[] {
  if (!role && !person) return []
  const user = (tenant.activeUsers ?? tenant.allUsers)?.find(({ _id }) => _id === person?._id)
  const own = role ? [roleIdOf(role)] : (user?.managingRoles ?? [])
  return [...own, tenant.defaultUserRole?._id].filter((id) => id !== undefined)
}

/**
 * Finds the record types that can be delegated to somebody: those that one of their roles may list.
 *
 * @example await authorizationDelegationGranteeEntityFilterService.filterEntityClassesForGrantee(tenant, person)
 */
export const authorizationDelegationGranteeEntityFilterService = {
  loadListRightRoleIndex,

  async filterEntityClassesForGrantee(
    tenant: Tenant | undefined,
    person?: { _id: string } | null,
    role?: Role | null,
  ): Promise<ReferenceItem[]> {
    const tenantId = tenant?._id
    const roleIds = tenantId ? rolesOf(tenant, person, role) : []
    if (!tenantId || !roleIds.length) return []
    const isHeld = (right: string) => roleIds.some((id) => roleIndex.get(keyOf(tenantId, right))?.has(id))
    const types = (await loadListRightRoleIndex(tenant)).filter((type) => rightsToList(type).some(isHeld))
    return byName(
      types.map(({ entityClass }) => ({ _id: entityClass, name: classToDisplayName(entityClass) })),
    )
  },
}
