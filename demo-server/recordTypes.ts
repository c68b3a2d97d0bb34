import { entityRegistry } from '../src/framework/modules/registry/entityRegistry.ts'
import type { EntityRegistryEntry } from '../src/framework/modules/registry/recordType.ts'

export type Operation =
  | 'list'
  | 'read'
  | 'create'
  | 'modifyOwn'
  | 'modifyOthers'
  | 'deleteOwn'
  | 'deleteOthers'

export interface RecordType {
  /** REST path below `tulan/`. */
  path: string
  /** Class given to records that come without one. */
  className: string
  /** Type code, which is also the stem of the type's translation keys. */
  name: string
  /** Right that an operation needs; one without an entry is open to every user of the tenant. */
  rights: Partial<Record<Operation, string>>
  /** New records without a reference number get one. */
  numbered?: boolean
}

/** Rights over what others made, for types without rights of their own for it. */
const sharedRights = {
  modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY',
  deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE',
}

function typeOf([className, { interfaces, registry }]: [string, EntityRegistryEntry]): RecordType {
  const rights = registry.authorizationRights
  return {
    path: registry.restBasePath.replace('tulan/', ''),
    className,
    name: registry.entityName,
    rights: {
      list: rights.listRightId ?? undefined,
      read: rights.readRightId ?? undefined,
      create: rights.createRightId ?? undefined,
      modifyOwn: rights.modifyOwnedOrAssignedRightId ?? undefined,
      modifyOthers: rights.modifyOthersRightId ?? sharedRights.modifyOthers,
      deleteOwn: rights.deleteOwnedRightId ?? undefined,
      deleteOthers: rights.deleteOthersRightId ?? sharedRights.deleteOthers,
    },
    numbered: interfaces.includes('GeneratedUniquelyNameable'),
  }
}

/** Types that the registry leaves out. */
const others: RecordType[] = [
  {
    path: 'company',
    className: 'com.halvestor.tulan.model.company.HseCompany',
    name: 'COMPANY',
    rights: {
      ...sharedRights,
      create: 'COMPANY_CREATE',
      modifyOwn: 'COMPANY_MODIFY_CREATEDBY_SELF',
      deleteOwn: 'COMPANY_DELETE_CREATEDBY_SELF',
    },
  },
  {
    path: 'employee',
    className: 'com.halvestor.tulan.model.employee.Employee',
    name: 'EMPLOYEE',
    rights: {
      ...sharedRights,
      list: 'EMPLOYEE_READ',
      read: 'EMPLOYEE_READ',
      create: 'EMPLOYEE_CREATE',
      modifyOwn: 'EMPLOYEE_MODIFY_CREATEDBY_SELF',
    },
  },
]

/** Kinds of records that have an address of their own, by that address. */
export const recordTypes = new Map<string, RecordType>()
for (const type of [...[...entityRegistry].map(typeOf), ...others]) {
  // The first of several classes at one address speaks for it.
  if (!recordTypes.has(type.path)) recordTypes.set(type.path, type)
}
