import { expect, test } from 'vitest'
import type { Tenant } from '../tenant'
import {
  changeManualPrescription,
  changeStandardUserType,
  setDefaultRoles,
  stdUserAbleToCreateCompanies,
} from './tenantRoles'
import {
  byEventOwner,
  defaultEventContracts,
  eventContractsOf,
  firstAdministrator,
  withMachineActor,
} from './tenantRules'

const items = (...ids: string[]) => ids.map((_id) => ({ _id }))
const idsOf = (list: { _id: string }[] = []) => list.map(({ _id }) => _id)
const [creator, managed] = ['DEFAULT_USER', 'DEFAULT_USER_MANAGED_MANENT'] as const
const roles = items('VELSIGN_ONLY', 'COORDINATOR', creator, 'SECURITY', 'DOCTOR', managed)

test('a new tenant gets the default roles, and each switch keeps one role of its own', () => {
  const tenant: Tenant = { permittedRoles: [] }
  setDefaultRoles(tenant, roles)
  expect(idsOf(tenant.permittedRoles)).toEqual(['COORDINATOR', 'DOCTOR', managed, 'VELSIGN_ONLY'])
  expect(tenant.defaultUserRole?._id).toBe(managed)

  changeStandardUserType(tenant, roles, true)
  changeManualPrescription(tenant, roles, true)
  expect(idsOf(tenant.permittedRoles)).toEqual(['COORDINATOR', 'DOCTOR', 'VELSIGN_ONLY', creator])
  changeStandardUserType(tenant, roles, false)
  changeManualPrescription(tenant, roles, false)
  expect(idsOf(tenant.permittedRoles)).toEqual(['COORDINATOR', 'DOCTOR', managed])
})

test.each([
  [creator, [creator], true],
  [managed, [creator, managed], false],
  ['DOCTOR', [creator], true],
  [undefined, [], false],
])('default role %s, permitted %j: standard users create companies: %s', (_id, permitted, expected) => {
  const tenant = { defaultUserRole: _id ? { _id } : undefined, permittedRoles: items(...permitted) }
  expect(stdUserAbleToCreateCompanies(tenant)).toBe(expected)
})

test('variants travel by their owner, and those that are gone are dropped', () => {
  const all = [
    { _id: 'ISSD_V', eventOwner: 'com.halvestor.tulan.model.job.Job' },
    { _id: 'NCR_WO_WF', eventOwner: 'NonConformity' },
    { _id: 'OTHER', eventOwner: 'NonConformity' },
    { _id: 'ISG_SP', eventOwner: 'com.halvestor.tulan.model.job.Job' },
  ]
  const chosen = defaultEventContracts(all)
  expect(idsOf(chosen)).toEqual(['ISG_SP', 'NCR_WO_WF', 'ISSD_V'])
  expect(byEventOwner(chosen)).toEqual({ Job: [all[3], all[0]], NonConformity: [all[1]] })
  expect(eventContractsOf({ Job: items('GONE', 'ISG_SP'), Other: items('OTHER') }, all)).toEqual([
    all[3],
    all[2],
  ])
})

test('an administrator gets one machine actor, however often the account is saved, and is the one shown', () => {
  const once = withMachineActor({ actor: 'a@example.org', readableIdentifier: 'hr' }, 't1')
  expect(withMachineActor(once, 't1').machineActors).toMatchObject([{ name: 'hr', ownerId: 't1' }])
  const changed = withMachineActor({ ...once, actor: 'b@example.org' }, 't1')
  const changedBack = withMachineActor({ ...changed, actor: 'a@example.org' }, 't1')
  expect([changed, changedBack].map(firstAdministrator)).toEqual(['b@example.org', 'a@example.org'])
  expect(changedBack.machineActors).toHaveLength(2)
})
