/*
 * Checks how a `SessionUser` answers questions about rights, modules, record ownership and
 * tenants, mostly as tables of a condition and its expected answer. `userWith` builds the user for
 * the first three, and the tenant cases go through `setManagingEntities` with lists of their own.
 * Console methods and `page.appInfo` are shared by all cases, so hooks reset them around each one.
 * The last case also puts a test server behind the requests.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { ModuleCondition, ModuleId, RightCondition, RightId } from '@/catalog'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import type { TenantRecord, TenantUser } from '../tenants/managingEntity'
import { SessionUser, type OwnedRecord, type PermissionsMap, type Profile } from './sessionUser'

/**
 * Has the same id as the profiles below, because `setManagingEntities` looks up the user's own
 * record by the account's id. The constructor copies the account, so what a case sets on it
 * doesn't reach this constant.
 */
const account = { _id: 'u1', name: 'Ayşe Demir', roleRefs: [{ _id: 'MANAGER' }] }
const provider: TenantRecord = { _id: 't1', _class: '.ManagingOrganization' }
const plant: TenantRecord = {
  _id: 't2',
  _class: 'com.halvestor.tulan.model.managingentity.ManagingSelfOrganization',
}

/**
 * The modules belong to the second tenant, so a module check must look beyond the first. With no
 * user lists there is no own record to merge, and the profile's fields stay as given.
 */
function userWith(permissionsMap?: PermissionsMap, modules: string[] = [], profile: Partial<Profile> = {}) {
  const user = new SessionUser({ _id: 'u1', account, ...profile })
  user.account.permissionsMap = permissionsMap
  const activeModules = modules.map((_id) => ({ module: { _id } }))
  user.setManagingEntities([plant, { ...provider, activeModules }], {})
  return user
}

const logged = { error: vi.spyOn(console, 'error'), warn: vi.spyOn(console, 'warn') }
beforeEach(() => {
  // The reset clears the calls of the case before, but drops the silent implementation too, so
  // that has to be set again after it.
  for (const log of Object.values(logged)) log.mockReset().mockImplementation(() => {})
})
afterEach(() => {
  page.appInfo = undefined
})

describe('rights', () => {
  // `false` means that the server knows the right and the user lacks it. Only a key that is absent
  // counts as unknown and is logged.
  const rights = {
    JOB_CREATE: true,
    ZONE_LIST: true,
    ZONE_CREATE: false,
    SUBCONTRACTOR_JOB_REMOTE_TRAINING_LIST: true,
    VIDEO_RESOURCE_LIST: false,
    VIDEO_RESOURCE_CREATE: false,
  }

  // `VIDEO_RESOURCE_LIST` is `false` in the map and still holds, because `includedRights` lets the
  // training right stand in for it. An empty `anyOf` and a missing condition both refuse.
  it.each<[RightCondition | undefined, boolean]>([
    ['JOB_CREATE', true],
    ['ZONE_CREATE', false],
    // Comes with the trainings of subcontractors.
    ['VIDEO_RESOURCE_LIST', true],
    ['VIDEO_RESOURCE_CREATE', false],
    [{ anyOf: ['ZONE_CREATE', 'ZONE_LIST'] }, true],
    [{ allOf: ['ZONE_CREATE', 'ZONE_LIST'] }, false],
    [{ allOf: ['JOB_CREATE', { not: 'ZONE_CREATE' }] }, true],
    [{ allOf: [{ anyOf: ['JOB_CREATE', 'ZONE_LIST'] }, 'ZONE_CREATE'] }, false],
    [{ not: { allOf: ['JOB_CREATE', 'ZONE_CREATE'] } }, true],
    [{ anyOf: [] }, false],
    [undefined, false],
  ])('%j: %s', (condition, holds) => {
    expect(userWith(rights).hasPermissions(condition)).toBe(holds)
    expect(logged.error).not.toHaveBeenCalled()
  })

  it('tells developers of an id that the server does not know', () => {
    // Every plain object inherits `constructor`, so a bare lookup in the map would find a function
    // and grant the right. The own-key check makes it unknown instead.
    expect(userWith(rights).hasPermissions('constructor' as RightId)).toBe(false)
    expect(logged.error.mock.calls).toEqual([
      [
        'Unknown permission ID (not in server response): "constructor" — check for typo or nonexistent right.',
      ],
    ])
    // Without a map the answer is false before any key is looked up, so the count of logged errors
    // stays at one.
    expect(userWith().hasPermission('ZONE_LIST')).toBe(false)
    expect(logged.error).toHaveBeenCalledOnce()
  })
})

describe('modules', () => {
  // Together with the active modules SAFETY and LMS this gives each outcome: SAFETY is active and
  // permitted, LMS active without its right, PHARMA permitted but not active.
  const rights = { MODULE_SAFETY: true, MODULE_ROOTCAUSE: true, MODULE_PHARMA: true, MODULE_LMS: false }

  it.each<[ModuleCondition, boolean]>([
    ['SAFETY', true],
    ['safety' as ModuleId, true],
    ['LMS', false],
    ['PHARMA', false],
    [{ anyOf: ['SAFETY', 'LMS'] }, true],
    [{ allOf: ['SAFETY', 'LMS'] }, false],
    [{ not: 'PHARMA' }, true],
    [{ allOf: [{ not: 'INCIDENT_OSHA' }, 'SAFETY'] }, true],
    [{ not: 'SAFETY' }, false],
  ])('%j: %s', (condition, isEnabled) => {
    expect(userWith(rights, ['SAFETY', 'LMS']).isModuleEnabled(condition)).toBe(isEnabled)
  })

  it('need a right that the server knows', () => {
    const user = userWith(rights, ['PPE'])
    expect(user.isModuleEnabledForManagingEntities('PPE')).toBe(true)
    expect(user.isModuleEnabled('PPE')).toBe(false)
    expect(logged.warn.mock.calls).toEqual([
      [
        'Runtime validation: Module right(s) not present in server response:',
        { moduleName: 'PPE', missingRightIds: ['MODULE_PPE'], callStack: expect.any(String) },
      ],
    ])
    // The first answer was stored under the condition's JSON, and a stored false counts as an
    // answer, so the rights are not examined again and no second warning appears.
    user.isModuleEnabled('PPE')
    expect(logged.warn).toHaveBeenCalledOnce()
  })

  it('stay as they were first found, also when the tenants are read again', () => {
    const user = userWith(rights)
    expect(user.isModuleEnabled('SAFETY')).toBe(false)
    // New tenants don't empty the caches. "SAFETY" keeps its stored false, while the `anyOf` form
    // has another JSON key and is worked out afresh from the new tenants.
    user.setManagingEntities([{ ...provider, activeModules: [{ module: { _id: 'SAFETY' } }] }], {})
    expect([user.isModuleEnabled('SAFETY'), user.isModuleEnabled({ anyOf: ['SAFETY'] })]).toEqual([
      false,
      true,
    ])
  })
})

// The order of the checks shows in the last three rows. The employee match comes before the look
// at assignees, so it wins even in assignee mode; the match with the user's own id comes after it.
// `assigneeRefs` counts as soon as it is set, so an empty array is enough.
it.each<[string, OwnedRecord | undefined, boolean, { right?: RightId; isAssigneeMode?: boolean }?]>([
  ['no record', undefined, false],
  ['nobody made it', {}, true],
  ['a machine made it', { createdByRef: { _id: 'm1', type: 'com.halvestor.Machine' } }, true],
  ['the user made it', { createdByRef: { _id: 'u1' } }, true],
  ['somebody else made it', { createdByRef: { _id: 'u2' } }, false],
  ['the right covers it', { createdByRef: { _id: 'u2' } }, true, { right: 'NCR_MODIFY_CREATEDBY_ALL' }],
  ['the right is not held', { createdByRef: { _id: 'u2' } }, false, { right: 'NCR_LIST' }],
  [
    'the user made it as an employee',
    { createdByRef: { _id: 'e1' }, assigneeRefs: [] },
    true,
    { isAssigneeMode: true },
  ],
  ['it has assignees', { createdByRef: { _id: 'u1' }, assigneeRefs: [] }, false, { isAssigneeMode: true }],
  ['it waits for assignees', { createdByRef: { _id: 'u1' } }, true, { isAssigneeMode: true }],
])('a record is the user’s own: %s', (_name, record, isOwn, { right, isAssigneeMode } = {}) => {
  const user = userWith({ NCR_MODIFY_CREATEDBY_ALL: true, NCR_LIST: false }, [], {
    employeeRef: { _id: 'e1' },
  })
  expect(user.ownedByOrAuthorizedTo(record, right, isAssigneeMode)).toBe(isOwn)
})

it.each([
  ['.ManagingUser', ['NCR_CREATION_ROLE', 'MANAGER'], { isEmployeeUser: true, isRolesFixed: false }],
  ['.LimitedUser', ['SECURITY'], { isLimitedUser: true, isSecurityUser: true, isRolesFixed: true }],
  ['.SubcontractorUser', ['SECURITY_CHIEF'], { isSubcontractorUser: true, isRolesFixed: true }],
  [undefined, undefined, { isRolesFixed: true }],
])('a %s with the roles %j', (_class, roles, expected) => {
  // Replaces the shared account's MANAGER role even when it is undefined, so the last row really
  // has no roles.
  const roleRefs = roles?.map((_id) => ({ _id }))
  const user = new SessionUser({ _id: 'u1', _class, account: { ...account, roleRefs } })
  const questions = [
    'isEmployeeUser',
    'isSecurityUser',
    'isSubcontractorUser',
    'isLimitedUser',
    'isRolesFixed',
  ] as const
  const answers = questions.map((question) => [question, user[question]()])
  // Fills in false for each question, so a row names just what is true of its user, and an
  // unexpected true fails the case.
  const none = Object.fromEntries(questions.map((question) => [question, false]))
  expect(Object.fromEntries(answers)).toEqual({ ...none, ...expected })
})

describe('tenants', () => {
  const ids = (users: TenantUser[]) => users.map((user) => user._id)
  // u4 is active in both tenants and u2 archived in both, which tests that nobody is listed twice.
  // The third tenant of `build` has no entry here and must end up with an empty list.
  const users = {
    t1: [
      { _id: 'u1', name: 'Ayşe', managingRoles: ['DOCTOR'], account: { _id: 'a-different-one' } },
      { _id: 'u2', archived: true, managingRoles: ['DOCTOR'] },
      { _id: 'u3', archived: true },
      { _id: 'u4', managingRoles: ['CHIEF_DOCTOR', 'MANAGER'] },
    ],
    t2: [{ _id: 'u4' }, { _id: 'u2', archived: true }, { _id: 'u5' }],
  }
  const build = () => {
    const user = new SessionUser({ _id: 'u1', account })
    user.setManagingEntities([provider, plant, { _id: 't3', _class: '.ManagingSelfOrganization' }], users)
    return user
  }

  it('give the user their people, each once, and the own record’s fields', () => {
    const user = build()
    expect(ids(user.allActiveUsers)).toEqual(['u1', 'u4', 'u5'])
    // On the user this list holds the archived people, while the tenants' lists of the same name,
    // checked next, hold active ones.
    expect(ids(user.allUsers)).toEqual(['u2', 'u3'])
    expect(user.managingEntities.map((tenant) => [tenant.osgb, ids(tenant.allUsers)])).toEqual([
      [true, ['u1', 'u4']],
      [false, ['u4', 'u5']],
      [false, []],
    ])
    // The own record brings name and roles, but the account is put back last, so `a-different-one`
    // doesn't replace it.
    expect(user).toMatchObject({ name: 'Ayşe', managingRoles: ['DOCTOR'], account: { name: 'Ayşe Demir' } })
  })

  it('read again bring news of those they name and keep the others', () => {
    const user = build()
    user.setManagingEntities([provider], {
      t1: [
        { _id: 'u4', archived: true },
        { _id: 'u1', name: 'Ayşe K.' },
      ],
    })
    // u4 moves to the archived list because the new answer names it. u5, u2 and u3 are not named,
    // so they keep their places behind the fresh entries.
    expect(ids(user.allActiveUsers)).toEqual(['u1', 'u5'])
    expect(ids(user.allUsers)).toEqual(['u4', 'u2', 'u3'])
    expect(user.name).toBe('Ayşe K.')
  })

  it('offer the roles that a user may get', () => {
    const user = new SessionUser({ _id: 'u1', account })
    const roles = (...names: string[]) => names.map((_id) => ({ _id }))
    user.setManagingEntities(
      [
        { ...provider, permittedRoles: roles('MANAGER', 'VELSHARE_USER') },
        { ...plant, permittedRoles: roles('DOCTOR', 'MANAGER'), applicationName: 'Dravenor' },
      ],
      {},
    )
    expect(user.getPermittedRoles()).toEqual(roles('MANAGER', 'DOCTOR'))
    expect(user.getApplicationName()).toBe('Dravenor')
  })

  // The tenant's own country decides, as text or number; the server's default counts only where
  // the tenant has none.
  it.each([
    ['792', undefined, true, false],
    [792, '840', true, false],
    [undefined, '792', true, false],
    ['840', '792', false, true],
    [undefined, undefined, false, false],
  ])('of country %s on a server of %s', (countryOfOriginId, defaultCountryId, isTurkey, isUSA) => {
    const user = new SessionUser({ _id: 'u1', account })
    user.setManagingEntities([{ ...provider, countryOfOriginId }], {})
    // Set after the tenant was built, so the default has to be read when the question is asked.
    page.appInfo = { defaultCountryId }
    const tenant = user.managingEntities[0]!
    expect([tenant.isTurkey(), tenant.isUSA()]).toEqual([isTurkey, isUSA])
  })

  it('find the holders of a right through their roles, asking once', async () => {
    const server = testServer(() => null)
    const [tenant] = build().managingEntities
    expect(await tenant!.getUsersWithRight('ZONE_CREATE')).toEqual([])
    server.answer = () => ({ body: [{ _id: 'MANAGER' }, { _id: 'DOCTOR' }] })
    // The order follows the roles in the answer, not the user list: u4 is a MANAGER, u1 a DOCTOR.
    // u2 is a DOCTOR too, but archived.
    expect(ids(await tenant!.getUsersWithRight('ZONE_CREATE'))).toEqual(['u4', 'u1'])
    await tenant!.getUsersWithRight('ZONE_CREATE')
    // The null answer was not kept, so the second call asked again; the third was served from the
    // answer already received.
    expect(server.seen).toHaveLength(2)
    expect(server.seen[1]).toMatchObject({
      method: 'POST',
      path: 'tulan/reference/roles-with-right/t1',
      body: { value: 'ZONE_CREATE', name: 'rightId' },
    })
  })
})
