import { uniqueById } from '@/core/tenants/managingEntity'
import { findText } from '@/ui/translate'
import type { Role, Tenant } from '../tenant'

const companyCreator = 'DEFAULT_USER'
const managedUser = 'DEFAULT_USER_MANAGED_MANENT'
const manualPrescription = 'VELSIGN_ONLY'
const defaultRoleIds = ['DOCTOR', 'SAFETY_SPECIALIST', 'COORDINATOR', 'LIMITED_USER', 'HEALTH_SUPPORT']

const permits = ({ permittedRoles }: Tenant, id: string) => !!permittedRoles?.some(({ _id }) => _id === id)
const without = (roles: readonly Role[] = [], ...ids: string[]) =>
  roles.filter(({ _id }) => !ids.includes(_id))

/** Representatives get their accounts on the page of their firm. */
export const excludeRoles = (roles?: readonly Role[]): Role[] =>
  without(roles, 'SUBCONTRACTOR_REPRESENTATIVE')

/** In the user's language, where the client knows the role. */
export const roleName = ({ _id, name }: Role): string => findText(`BACKEND.ROLE.${_id}`) ?? name ?? _id

export const stdUserAbleToCreateCompanies = (tenant: Tenant): boolean =>
  tenant.defaultUserRole && [companyCreator, managedUser].includes(tenant.defaultUserRole._id)
    ? tenant.defaultUserRole._id === companyCreator
    : permits(tenant, companyCreator)

export const isManualPrescriptionPermitted = (tenant: Tenant): boolean => permits(tenant, manualPrescription)

export function changeStandardUserType(
  tenant: Tenant,
  all: readonly Role[],
  createsCompanies: boolean,
): void {
  const role = all.find(({ _id }) => _id === (createsCompanies ? companyCreator : managedUser))
  if (!role) return
  tenant.defaultUserRole = role
  tenant.permittedRoles = [...without(tenant.permittedRoles, companyCreator, managedUser), role]
}

export function changeManualPrescription(tenant: Tenant, all: readonly Role[], isPermitted: boolean): void {
  tenant.permittedRoles = isPermitted
    ? uniqueById([...(tenant.permittedRoles ?? []), ...all.filter(({ _id }) => _id === manualPrescription)])
    : without(tenant.permittedRoles, manualPrescription)
}

export function setDefaultRoles(tenant: Tenant, all: readonly Role[]): void {
  const defaults = all.filter(({ _id }) => defaultRoleIds.includes(_id))
  tenant.permittedRoles = uniqueById([...(tenant.permittedRoles ?? []), ...defaults])
  changeStandardUserType(tenant, all, false)
  changeManualPrescription(tenant, all, true)
}
