import type { Address } from '@/core/companies/company'
import type { TulanRecord } from '@/core/records/types'

export const selfManagingClass = 'com.halvestor.tulan.model.managingentity.ManagingSelfOrganization'
export const serviceProviderClass = 'com.halvestor.tulan.model.managingentity.ManagingOrganization'

export interface Role {
  _id: string
  name?: string
}

/** A variant of a workflow. */
export interface EventContract {
  _id: string
  name?: string
  /** Class of the records whose work it organises. */
  eventOwner?: string
}

export interface MachineActor {
  _id: string
  _class: string
  ownerId: string
  name?: string
  administrators?: { email?: string; permittedToViewDetailLog: boolean }[]
}

export interface IntegrationProperties {
  readableIdentifier?: string
  password?: string
  /** An administrator's e-mail address. */
  actor?: string
  machineActors?: MachineActor[]
}

export interface AuthenticationProperties {
  passwordConfiguration?: {
    strategyType?: string
    passwordExpirationInMonths?: number
    restrictChangeToLastXPasswords?: number
  }
  authenticationServiceId?: string
  mfaProperties?: { authType?: string; applicableUserTypes?: string[]; applicableChannels?: string[] }
}

/** A tenant as the operator of the service edits it. */
export interface Tenant extends TulanRecord {
  dedicatedServerUrl?: string
  groupId?: string
  hasIntegration?: boolean
  integrationProperties?: IntegrationProperties
  authenticationProperties?: AuthenticationProperties
  /** By the short name of the class that they are for, such as "Job". */
  applicableEventContractRefs?: Record<string, EventContract[]>
  countryOfOriginId?: string
  languageId?: string
  address?: Address
  permittedRoles?: Role[]
  defaultUserRole?: Role
  passive?: boolean
  activeModules?: { module?: { _id: string } }[]
}

export interface TenantRow extends Tenant {
  userCount?: number
  employeeCount?: number
  archivedEmployeeCounts?: number
}

export interface Smtp {
  host?: string
  port?: number
  sslMethod?: string
  username?: string
  password?: string
  fromEmail?: string
  fromName?: string
}

export interface MailTransportConfig {
  _id?: string
  ownerId?: string
  _class?: string
  smtp?: Smtp
}
