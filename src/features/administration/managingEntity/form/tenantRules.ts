import { newRecordId } from '@/core/recordId'
import type { EventContract, IntegrationProperties, MailTransportConfig, Smtp } from '../tenant'

const defaultContractIds = ['ISG_SP', 'ISG_ST_1', 'INCIDENT_WO_WF', 'NCR_WO_WF', 'ISS_ST_1', 'ISSD_V']

const withIds = (ids: string[], all: readonly EventContract[]) =>
  ids.flatMap((id) => all.find(({ _id }) => _id === id) ?? [])

export const defaultEventContracts = (all: readonly EventContract[]) => withIds(defaultContractIds, all)

/** The variants that a tenant's map names, as far as they still exist. */
export function eventContractsOf(byOwner: Record<string, EventContract[]>, all: readonly EventContract[]) {
  const ids = Object.values(byOwner).flatMap((contracts) => contracts.map(({ _id }) => _id))
  return withIds(ids, all)
}

export function byEventOwner(contracts: readonly EventContract[]): Record<string, EventContract[]> {
  const byOwner: Record<string, EventContract[]> = {}
  for (const contract of contracts)
    (byOwner[contract.eventOwner?.split('.').at(-1) ?? ''] ??= []).push(contract)
  return byOwner
}

/** The administrator's machine actor, a new one if need be, stands first: its administrator is the one shown. */
export function withMachineActor(properties: IntegrationProperties, ownerId: string): IntegrationProperties {
  const { actor, readableIdentifier, machineActors = [] } = properties
  const own = machineActors.find(({ administrators }) =>
    administrators?.some(({ email }) => email === actor),
  ) ?? {
    _id: newRecordId(),
    _class: 'com.halvestor.tulan.model.OwnedMachineActor',
    ownerId,
    name: readableIdentifier,
    administrators: [{ email: actor, permittedToViewDetailLog: false }],
  }
  return { ...properties, machineActors: [own, ...machineActors.filter((other) => other !== own)] }
}

export const firstAdministrator = ({ machineActors }: IntegrationProperties): string | undefined =>
  machineActors?.[0]?.administrators?.[0]?.email

export type EditedMailTransport = MailTransportConfig & { smtp: Smtp }

export const ensureMailTransportSmtp = (config?: MailTransportConfig | null): EditedMailTransport => ({
  ...config,
  smtp: config?.smtp ?? { port: 587, sslMethod: 'STARTTLS' },
})

/** Without a password the server keeps the one it has. */
export function mailTransportBody({ _id, smtp }: EditedMailTransport, ownerId: string): MailTransportConfig {
  const { host, port, sslMethod, username, fromEmail, fromName, password } = smtp
  return {
    _id,
    ownerId,
    _class: 'com.halvestor.tulan.model.managingentity.config.MailTransportConfigStrategy',
    smtp: { host, port, sslMethod, username, fromEmail, fromName, ...(password && { password }) },
  }
}
