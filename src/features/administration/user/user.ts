import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { Preferences } from '@/core/session/sessionUser'

export const standardUserClass = '.ManagingUser'
export const fullTime = '.FullTimeWorkDedication'
export const partTime = '.PartTimeWorkDedication'

export interface WorkDedication {
  _class?: string
  /** Of part-time users. */
  totalMinutesPerMonth?: number
  /** What an import gives in place of the minutes. */
  totalHoursPerWeek?: number
}

/** What a user signs in with. */
export interface UserAccount {
  _id?: string
  _class?: string
  name?: string
  givenName?: string
  surname?: string
  email?: string
  phone?: string
  roleRefs?: EntityReference[]
  /** "OAUTH" for those who sign in through a provider. */
  authenticationType?: string
  active?: boolean
  /** Frozen. */
  archived?: boolean
}

export interface UserProperties {
  /** The national identity number. */
  tckimlik?: string
  certificateNumber?: string
  diplomaNo?: string
  medulaBranchCode?: string
  /** Never shown, and never kept on the device. */
  medulaPassword?: string
  [other: string]: unknown
}

/** A user of one or more tenants. */
export interface ManagingUser extends TulanRecord {
  account: UserAccount
  commonName?: string
  photoUrl?: string
  /** Ids of the roles. */
  managingRoles?: string[]
  /** Ids of the tenants; the first one is the user's unit. */
  ownerIds?: string[]
  workDedication?: WorkDedication
  languageId?: string
  employeeRelated?: boolean
  employeeRef?: EntityReference
  cellPhone?: string
  properties?: UserProperties
  preferences?: Preferences
}

export type StoredUser = ManagingUser & { _id: string }
