import type { Method, RestCall } from '@/core/http/types'
import { get, send } from '@/core/records/requests'
import type { TenantUser } from '@/core/tenants/managingEntity'
import type { Params } from '@/framework/router/stateDef'
import { userService } from '../user/userService'
import type { NewUser } from './form/newUser'
import type { IntegrationProperties, MailTransportConfig, Role, Tenant, TenantRow } from './tenant'

const admin = <Answer>(
  method: Method,
  segments: (string | undefined)[],
  data?: object,
  options?: Partial<RestCall>,
) => send<Answer>({ method, root: 'admin', segments, data, ...options })

const users = (id: string, options?: Partial<RestCall>) =>
  admin<TenantUser[]>('GET', ['managing-entity', id, 'users'], undefined, options)

/** What the operator of the service does with tenants. Every call rejects when it fails. */
export const tenantAdminService = {
  list: () => admin<TenantRow[]>('GET', ['managingEntity']),
  users,
  roles: () => admin<Role[]>('GET', ['roles-with-rights']),
  getManagingEntityGroupIds: async () => (await get<string[] | null>('managing-entity/group-ids')) ?? [],

  create: (managingOrganization: Tenant) => admin<Tenant>('PUT', ['create-mngorg'], { managingOrganization }),
  update: (tenant: Tenant) => admin<Tenant>('POST', ['mngorg'], tenant),
  delete: (id: string) => admin('DELETE', ['managingEntity', id]),
  deactivate: (id: string) => admin('DELETE', ['managingEntity', 'deactivate', id]),
  reactivate: (id: string) => admin('POST', ['managingEntity', 'reactivate', id]),
  addUser(user: NewUser) {
    const readUsers = () => users(user.ownerId, { showError: false })
    return admin('PUT', ['mnguser'], user, userService.forNewAccount(user.email!, readUsers))
  },

  setIntegration: (id: string, properties: IntegrationProperties) =>
    admin<IntegrationProperties>('PUT', ['set-integration-props', id], properties),

  /** Nothing for a tenant that sends through the server's own transport. */
  mailTransport: (id: string) =>
    admin<MailTransportConfig | null>('GET', ['managing-entity', id, 'mail-transport-config']),
  saveMailTransport: (id: string, config: MailTransportConfig) =>
    admin<MailTransportConfig | null>('PUT', ['managing-entity', id, 'mail-transport-config'], config),
  sendMailTransportTest: (id: string, recipientEmail: string) =>
    admin('POST', ['managing-entity', id, 'mail-transport', 'test'], { recipientEmail }),
}

export const readTenant = ({ params }: { params: Params }): Promise<Tenant> =>
  admin('GET', ['managingEntity', params.managingEntityId])
