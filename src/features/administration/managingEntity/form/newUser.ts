import { createReference } from '@/core/records/references'
import type { Role } from '../tenant'

export interface NewUserRow {
  ownerId: string
  /** The given name. */
  name?: string
  surname?: string
  email?: string
  cellphone?: string
  /** The national identity number. */
  uniqueName?: string
  certificateNumber?: string
  isPartTime?: boolean
  totalMinutesPerMonth?: number
  managingRoles?: Role[]
}

/** The user, with an account, that the server makes of what was entered. */
export function userOf({ managingRoles = [], totalMinutesPerMonth, ...row }: NewUserRow) {
  const { name: givenName, surname, email, cellphone: phone } = row
  return {
    ...row,
    _class: '.ManagingUser',
    givenName,
    ownerIds: [row.ownerId],
    workDedication: row.isPartTime
      ? { _class: '.PartTimeWorkDedication', totalMinutesPerMonth }
      : { _class: '.FullTimeWorkDedication' },
    account: {
      _class: '.Account',
      givenName,
      surname,
      email,
      phone,
      roleRefs: managingRoles.map((role) => createReference(role, '.Role')),
    },
    properties: { tckimlik: row.uniqueName, certificateNumber: row.certificateNumber },
  }
}

export type NewUser = ReturnType<typeof userOf>
