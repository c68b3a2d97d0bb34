import { expect, test } from 'vitest'
import { SessionUser, type Profile } from '@/core/session/sessionUser'
import { headerParts, userLinks } from './headerRules'

function userWith(role: string, modules: string[] = [], profile: Partial<Profile> = {}): SessionUser {
  const user = new SessionUser({ _id: 'u1', account: { _id: 'a1', roleRefs: [{ _id: role }] }, ...profile })
  const rights = modules.map((id) => [`MODULE_${id.toUpperCase()}`, true])
  user.account.permissionsMap = { MODULE_PHARMA: false, ...Object.fromEntries(rights) }
  user.setManagingEntities([{ _id: 't1', activeModules: modules.map((_id) => ({ module: { _id } })) }], {})
  return user
}

const modules = ['MULTI_LANGUAGE', 'TASKMANAGEMENT']
const manager = userWith('MANAGER', modules)
const employee = userWith('VELSHARE_USER', modules)
const subcontractor = userWith('SUBCONTRACTOR_REPRESENTATIVE', modules, { _class: '.SubcontractorUser' })
const full = ['menu', 'search', 'companies', 'languages', 'recorder', 'help', 'notifications']

test.each<[string, SessionUser, object, string[]]>([
  ['a manager', manager, {}, full],
  ['a manager without further modules', userWith('MANAGER'), {}, full.filter((part) => part !== 'languages')],
  ['a pharma user', userWith('MANAGER', [...modules, 'pharma']), {}, full.filter((part) => part !== 'help')],
  ['an employee', employee, {}, []],
  ['a subcontractor', subcontractor, {}, ['notifications']],
  ['a gate guard', userWith('SECURITY', modules), { onlySecurity: true }, ['notifications']],
  ['a manager without connection', manager, { isOnline: false }, ['menu']],
])('the header of %s', (_, user, circumstances, parts) => {
  const shown = Object.entries(headerParts(user, { isOnline: true, ...circumstances }))
  expect(shown.filter(([, isShown]) => isShown).map(([part]) => part)).toEqual(parts)
})

test.each<[string, SessionUser, boolean, string[]]>([
  ['a manager', manager, false, ['user.main', 'tasks', 'password-change']],
  [
    'a manager with a phone',
    manager,
    true,
    ['help', 'notifications', 'user.main', 'tasks', 'password-change'],
  ],
  ['an employee with a phone', employee, true, ['help', 'user.main', 'home.velshare', 'password-change']],
  ['a subcontractor', subcontractor, false, ['password-change']],
])('the own menu of %s', (_, user, isNarrow, states) => {
  expect(userLinks(user, isNarrow).map(({ state }) => state)).toEqual(states)
})
