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

/** The user is this person, whatever was typed. */
const identity = ['name', 'givenName', 'surname', 'uniqueName'] as const
const details = [...identity, 'cellPhone', 'email'] as const
export type LinkedEmployee = { [Detail in (typeof details)[number]]?: string }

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
 * Takes over the details of the chosen employee in place of those of the one chosen before. Without one, what stood
 * there comes back. An address or phone number that was typed stays.
 */
export function detailsFromEmployee(user: EditedUser): (employee?: LinkedEmployee) => void {
  let own: LinkedEmployee = {}
  let filledIn: LinkedEmployee | undefined
  return (employee) => {
    const { account, properties } = user
    const person: LinkedEmployee = {
      ...account,
      name: user.name,
      uniqueName: properties?.tckimlik,
      cellPhone: account.phone,
    }
    if (!filledIn) own = { ...person }
    const offered: LinkedEmployee = {}
    for (const detail of details) offered[detail] = employee?.[detail] || own[detail]
    const before = { ...filledIn }
    for (const detail of identity) if (employee?.[detail]) before[detail] = person[detail]
    fillIn(person, offered, before)

    const { name, givenName, surname, uniqueName: tckimlik, cellPhone: phone, email } = person
    user.name = name
    user.properties = { ...properties, tckimlik }
    Object.assign(account, { givenName, surname, phone, email })
    filledIn = employee && offered
  }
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
