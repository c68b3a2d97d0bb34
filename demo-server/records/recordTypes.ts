import { entityRegistry } from '../../src/catalog/recordTypes/entityRegistry.ts'
import type { EntityRegistryEntry } from '../../src/catalog/recordTypes/recordType.ts'
import type { Records } from './records.ts'
import type { StoredRecord } from './store.ts'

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
  /** Another type that keeps these records; those of this type's class alone are seen here. */
  keptIn?: string
  /** Makes the list from records of other types; then none are kept as this type. */
  gather?(records: Records): StoredRecord[]
}

/** Rights over what others made, for types without rights of their own for it. */
const sharedRights = {
  modifyOthers: 'OTHERUSER_RELATED_DATA_MODIFY',
  deleteOthers: 'OTHERUSER_RELATED_DATA_DELETE',
}

/** Who may see types for which the registry names no right. */
const listRights: Record<string, string> = {
  preventive: 'PREVENTIVE_LIST',
  'employee-health-record': 'EMPLOYEE_HEALTHRELATEDINFO_LIST',
}

function typeOf([className, { interfaces, registry }]: [string, EntityRegistryEntry]): RecordType {
  const rights = registry.authorizationRights
  const path = registry.restBasePath.replace('tulan/', '')
  const list = rights.listRightId ?? listRights[path]
  return {
    path,
    className,
    name: registry.entityName,
    rights: {
      list,
      read: rights.readRightId ?? list,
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
      modifyOthers: 'EMPLOYEE_MODIFY_CREATEDBY_SELF',
    },
  },
]

/** Kinds of records that have an address of their own, by that address. */
export const recordTypes = new Map<string, RecordType>()
for (const type of [...[...entityRegistry].map(typeOf), ...others]) {
  // The first of several classes at one address speaks for it.
  if (!recordTypes.has(type.path)) recordTypes.set(type.path, type)
}

/** The type codes that references carry in place of a class name, by path. */
export const typeCodes: Record<string, string> = {
  company: 'COMPANY',
  employee: 'EMPLOYEE',
  user: 'MANAGING_USER',
  'third-party-person': 'THIRD_PARTY_PERSON',
  'non-conformity': 'NCR',
  preventive: 'PREVENTIVE_ACTION',
  form: 'FILLED_FORM',
  meeting: 'MEETING',
  machinery: 'MACHINERY',
  training: 'TRAINING_SESSION',
  'custom-training-spec': 'TRAINING_SPEC',
  indenture: 'INDENTURE',
}

/** Where the first three letters are those of another type. */
const prefixes: Record<string, string> = {
  'checklist-spec': 'CHK',
  'checklist-spec-item': 'QUE',
  'meeting-content-item': 'ITM',
  question: 'QST',
  quiz: 'QRS',
  immunization: 'PRG',
  'lms-enrollment': 'ENR',
}

/** A record's reference number, such as NCR-2026-0012. */
export function uniqueNameOf(path: string, year: number, number: number): string {
  const name = recordTypes.get(path)?.name ?? ''
  const word = /^[A-Z_]+$/.test(name) ? name : path.split('/').at(-1)!.toUpperCase()
  const prefix = prefixes[path] ?? (name === 'NCRSET' ? 'SET' : word.slice(0, 3))
  return `${prefix}-${year}-${String(number).padStart(4, '0')}`
}
