import { expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { authorizationDelegationGranteeEntityFilterService as filter } from './granteeEntityFilter'

vi.mock('@/core/page', async (original) => ({
  ...(await original<object>()),
  knownUser: async () => ({ isModuleEnabled: (id: string) => id !== 'OFF' }),
}))
vi.mock('@/framework/formats', () => ({ classToDisplayName: (name: string) => name }))
vi.mock('@/framework/modules/entityInterfacesService', () => {
  const type = (listRightId: string | null, requiredModuleId?: string) => ({
    interfaces: ['AuthorizationDelegationOwningEntity'],
    registry: { authorizationRights: { listRightId }, requiredModuleId },
  })
  const metadata = {
    Zone: type('ZONE_LIST'),
    Drill: type('DRILL_LIST'),
    Note: type('NOTE_LIST'),
    SwitchedOff: type('ZONE_LIST', 'OFF'),
    WithoutRight: type(null),
    NotDelegatable: { ...type('ZONE_LIST'), interfaces: [] },
  }
  return { entityInterfacesService: { getAllMetadata: async () => metadata } }
})

const holders: Record<string, object[]> = {
  ZONE_LIST: [{ _id: 'SAFETY' }],
  DRILL_ALL: [{ id: 'DOCTOR' }],
  NOTE_LIST: [{ _id: 'STANDARD' }],
}
const answer = ({ body }: { body: unknown }) => ({ body: holders[(body as { value: string }).value] ?? [] })
const tenant = {
  _id: 't',
  defaultUserRole: { _id: 'STANDARD' },
  activeUsers: [{ _id: 'doctor', managingRoles: ['DOCTOR'] }],
}

it.each([
  ['a role', undefined, { _id: 'SAFETY' }, ['Note', 'Zone']],
  ['a person with the wider right only', { _id: 'doctor' }, undefined, ['Drill', 'Note']],
  ['nobody', undefined, undefined, []],
])('offers %s what may be listed', async (_name, person, role, types) => {
  testServer(answer)
  const options = await filter.filterEntityClassesForGrantee(tenant, person, role)
  expect(options.map(({ _id }) => _id)).toEqual(types)
})

it('does not take a failure for "no role", and asks again', async () => {
  const server = testServer(() => ({ status: 500 }))
  const read = () => filter.filterEntityClassesForGrantee({ _id: 'other' }, null, { _id: 'SAFETY' })
  await expect(read()).rejects.toBeDefined()
  server.answer = answer
  expect(await read()).toEqual([{ _id: 'Zone', name: 'Zone' }])
})
