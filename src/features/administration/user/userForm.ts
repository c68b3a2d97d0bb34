import { fillIn } from '@/core/records/fillIn'
import type { EntityReference } from '@/core/records/types'
import type { SessionUser } from '@/core/session/sessionUser'
import { uniqueById } from '@/core/tenants/managingEntity'
import { codeText } from '@/ui/translate'
import { fullTime, type ManagingUser, standardUserClass } from './user'

/** With the fields that the form's inputs are bound to. */
export interface EditedUser extends ManagingUser {
  roles?: EntityReference[]
  isFullTime?: boolean
}

export interface LinkedEmployee {
  name?: string
  givenName?: string
  surname?: string
  uniqueName?: string
  cellPhone?: string
  email?: string
}

export const roleChoice = (_id: string): EntityReference => ({ _id, name: codeText(`BACKEND.ROLE.${_id}`) })

export function newUser(session: SessionUser): ManagingUser {
  const [only, ...others] = session.ownerIds ?? []
  const ownerId = only && !others.length ? only : session.managingEntities[0]?._id
  const role = session.getDefaultUserRole()
  return {
    _class: standardUserClass,
    workDedication: { _class: fullTime },
    account: { _class: '.Account' },
    ownerIds: ownerId ? [ownerId] : [],
    ...(role && { managingRoles: [role._id] }),
  }
}

export function prepareRoles(user: EditedUser): void {
  user.roles = (user.managingRoles ?? []).map(roleChoice)
  user.account.roleRefs &&= uniqueById([...user.account.roleRefs, ...user.roles])
}

/** `managingRoles` stays as it was stored until the next save. */
export const removedRoleIds = ({ managingRoles = [], roles }: EditedUser): string[] =>
  managingRoles.filter((id) => !roles?.some(({ _id }) => _id === id))

/** Makes a standard user of one who could only serve themselves. */
export function convertToStandardUser(user: EditedUser, defaultRole?: EntityReference): void {
  user._class = standardUserClass
  user.account.roleRefs = []
  if (defaultRole) user.managingRoles = [defaultRole._id]
  prepareRoles(user)
}

/**
 * Takes over the details of the chosen employee, if there is one, in place of those of the one chosen before. An
 * address or phone number that was typed stays.
 */
export function copyEmployee(
  user: EditedUser,
  employee: LinkedEmployee = {},
  before: LinkedEmployee = {},
): void {
  const { account } = user
  const properties = { ...user.properties }
  const { givenName, surname, uniqueName: tckimlik, cellPhone: phone, email } = employee
  // The user is this person, whatever was typed.
  const replaced = (field: keyof LinkedEmployee, now: string | undefined) =>
    employee[field] ? now : before[field]
  fillIn(user, { name: employee.name }, { name: replaced('name', user.name) })
  fillIn(
    account,
    { givenName, surname, phone, email },
    {
      givenName: replaced('givenName', account.givenName),
      surname: replaced('surname', account.surname),
      phone: before.cellPhone,
      email: before.email,
    },
  )
  fillIn(properties, { tckimlik }, { tckimlik: replaced('uniqueName', properties.tckimlik) })
  user.properties = properties
}

/** The user stays in all of the tenants. */
export const withUnitFirst = (ownerIds: readonly string[] = [], unitId: string): string[] => [
  ...new Set([unitId, ...ownerIds]),
]

/** Tenants that aren't on offer to the editor stay; the first is the user's unit, and may be one of them. */
export function withTenants(
  ownerIds: readonly string[] = [],
  offered: readonly string[],
  chosen: string[],
): string[] {
  const hidden = ownerIds.filter((id) => !offered.includes(id))
  return [...new Set(hidden[0] === ownerIds[0] ? [...hidden, ...chosen] : [...chosen, ...hidden])]
}

/** What is sent; the form stays as it was typed. */
export function userToSave(user: EditedUser, tenantIds: string[], typedPassword?: string): EditedUser {
  const removed = removedRoleIds(user)
  const { account, employeeRef, ...fields } = user
  return {
    ...fields,
    ...(user.employeeRelated && { employeeRef }),
    account: {
      ...account,
      roleRefs:
        account.roleRefs &&
        uniqueById([...account.roleRefs.filter(({ _id }) => !removed.includes(_id)), ...(user.roles ?? [])]),
    },
    ownerIds: user.ownerIds?.length ? user.ownerIds : tenantIds,
    managingRoles: user.roles?.map(({ _id }) => _id) ?? [],
    cellPhone: account.phone,
    ...(typedPassword && { properties: { ...user.properties, medulaPassword: typedPassword } }),
  }
}
