/*
 * Makes the stored records of tenants and users, filling in defaults for what the caller leaves
 * out. Both functions settle the id first, since it is needed in more than one place of the
 * record, and write it after the sent fields so that an undefined `_id` among them can't blank it.
 * The caller's remaining fields are spread over the defaults and replace them.
 */
import type { Reference, User } from '../context.ts'
import { moduleIds } from './modules.ts'
import { activeModulesOf } from '../areas/administration/moduleCatalogue.ts'
import { applicableContracts } from '../areas/organisation/workLists.ts'
import { roles } from './roles.ts'
import { newRecordId } from '../records/recordIds.ts'
import type { Store, StoredRecord } from '../records/store.ts'

export interface Tenant extends StoredRecord {
  _class: string
  name: string
  ownerId: string
  activeModules: { module: Reference }[]
  permittedRoles: Reference[]
  defaultUserRole: Reference
  /** Ways to organise the work that the tenant may use, by the kind of record. */
  applicableEventContractRefs: { Job?: Reference[] }
  applicationName: string
  countryOfOriginId: string
  languageId: string
}

export interface NewTenant {
  _id?: string
  name: string
  /** A service provider has client companies; any other organisation manages itself. */
  serviceProvider?: boolean
  countryOfOriginId?: string
  languageId?: string
  [field: string]: unknown
}

export function createTenant(store: Store, { serviceProvider, ...fields }: NewTenant): Tenant {
  const _id = fields._id ?? newRecordId()
  // A default yields even to a field sent as undefined, so a field has to be left out to keep its
  // default. `serviceProvider` was taken out before and only picks the `_class`; it isn't stored.
  // `ownerId` is the tenant's own id unless another is sent.
  return store.put<Tenant>('managing-entity', {
    _class: serviceProvider ? '.ManagingOrganization' : '.ManagingSelfOrganization',
    ownerId: _id,
    activeModules: activeModulesOf(moduleIds),
    permittedRoles: roles.map(({ _id, name }) => ({ _id, name, type: '.Role' })),
    defaultUserRole: { _id: 'DEFAULT_USER_MANAGED_MANENT', name: 'Default User', type: '.Role' },
    applicableEventContractRefs: { Job: applicableContracts.map(({ _id, name }) => ({ _id, name })) },
    jobAccountabilityScope: { _class: '.SelfAccountable' },
    applicationName: 'Tasmolinde',
    countryOfOriginId: '792',
    languageId: 'tr',
    creationDate: Date.now(),
    ...fields,
    _id,
  })
}

export interface NewUser {
  _id?: string
  _class?: string
  languageId?: string
  ownerIds: string[]
  givenName: string
  surname: string
  email: string
  phone?: string
  roles: string[]
  passwordExpirationDate?: number
  [field: string]: unknown
}

export function createUser(store: Store, user: NewUser): User {
  const { givenName, surname, email, phone, passwordExpirationDate, roles: roleIds, ...fields } = user
  const _id = fields._id ?? newRecordId()
  const name = `${givenName} ${surname}`.trim()
  // An id that isn't among `roles`, such as `SYSTEM_ADMIN`, gets itself as its name.
  const roleRefs = roleIds.map((id) => ({
    _id: id,
    name: roles.find((role) => role._id === id)?.name ?? id,
    type: '.Role',
  }))
  // Role ids are kept twice: as plain ids in `managingRoles`, which `isDelegated` and `isOperator`
  // read, and with names in the account. The email, phone and password expiry go into the account
  // alone, which shares the user's id.
  return store.put<User>('user', {
    _class: '.ManagingUser',
    name,
    givenName,
    surname,
    managingRoles: roleIds,
    languageId: 'tr',
    archived: false,
    creationDate: Date.now(),
    workDedication: { _class: '.FullTimeWorkDedication' },
    preferences: { uiPreferences: {} },
    properties: {},
    ...fields,
    _id,
    account: {
      _class: '.Account',
      _id,
      name,
      givenName,
      surname,
      email,
      phone,
      active: true,
      roleRefs,
      passwordExpirationDate,
    },
  })
}
