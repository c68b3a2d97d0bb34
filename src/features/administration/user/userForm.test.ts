import { beforeAll, expect, it } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import {
  convertToStandardUser,
  detailsFromEmployee,
  type EditedUser,
  prepareRoles,
  removedRoleIds,
  userToSave,
  withTenants,
  withUnitFirst,
} from './userForm'

beforeAll(() => useRealTexts('en'))

function doctor(): EditedUser {
  const user = {
    _id: 'u',
    managingRoles: ['DOCTOR', 'MANAGER'],
    account: { phone: '532', roleRefs: [{ _id: 'OTHER' }, { _id: 'DOCTOR' }] },
    properties: { medulaPassword: 'stored' },
    employeeRef: { _id: 'e' },
  }
  prepareRoles(user)
  return user
}

it('a removed role leaves the account, whose other roles stay, and the form is not touched', () => {
  const user = doctor()
  user.roles = user.roles!.slice(1)
  const before = structuredClone(user)
  const sent = userToSave(user, ['t'])
  expect(sent).toMatchObject({ managingRoles: ['MANAGER'], ownerIds: ['t'], cellPhone: '532' })
  expect(sent.account.roleRefs!.map(({ _id }) => _id)).toEqual(['OTHER', 'MANAGER'])
  expect(sent.employeeRef).toBeUndefined()
  expect(user).toEqual(before)

  user.roles.push({ _id: 'NURSE', name: 'Nurse' })
  expect(userToSave(user, []).account.roleRefs!.map(({ _id }) => _id)).toEqual(['OTHER', 'MANAGER', 'NURSE'])
})

it.each([
  [undefined, 'stored'],
  ['', 'stored'],
  ['typed', 'typed'],
])('with %j in the password field %j is sent', (typed, sent) => {
  expect(userToSave(doctor(), [], typed).properties?.medulaPassword).toBe(sent)
})

it('a converted user starts anew with the default role, and has lost none', () => {
  const user = { ...doctor(), _class: '.EmployeeUser' }
  convertToStandardUser(user, { _id: 'DEFAULT_USER' })
  expect(user._class).toBe('.ManagingUser')
  expect(user.account.roleRefs).toMatchObject([{ _id: 'DEFAULT_USER' }])
  expect(removedRoleIds(user)).toEqual([])
})

it('an employee fills in only the contact details that are missing', () => {
  const user = doctor()
  detailsFromEmployee(user)({ givenName: 'Ada', uniqueName: '1', cellPhone: '555', email: 'ada@example.org' })
  expect(user.account).toMatchObject({ givenName: 'Ada', phone: '532', email: 'ada@example.org' })
  expect(user.properties).toEqual({ medulaPassword: 'stored', tckimlik: '1' })
})

it('what an employee has filled in goes with them, and what stood there or was typed stays', () => {
  const user: EditedUser = { name: 'Eda Er', account: { surname: 'Er' }, properties: { tckimlik: '7' } }
  const fillIn = detailsFromEmployee(user)
  fillIn({ name: 'Ada Su', givenName: 'Ada', surname: 'Su', uniqueName: '1', email: 'ada@example.org' })
  fillIn({ name: 'Can Ak', givenName: 'Can', surname: 'Ak', cellPhone: '555' })
  expect(user).toMatchObject({ name: 'Can Ak', properties: { tckimlik: '7' } })
  expect(user.account).toEqual({ givenName: 'Can', surname: 'Ak', phone: '555', email: undefined })

  user.account.email = 'eda@example.org'
  fillIn()
  expect(user).toMatchObject({ name: 'Eda Er', properties: { tckimlik: '7' } })
  expect(user.account).toEqual({ surname: 'Er', email: 'eda@example.org' })
})

it('choosing a unit drops no tenant', () => {
  expect(withUnitFirst(['a', 'b'], 'b')).toEqual(['b', 'a'])
})

it.each([
  [['a', 'hidden'], ['b'], ['b', 'hidden']],
  [
    ['hidden', 'a'],
    ['a', 'b'],
    ['hidden', 'a', 'b'],
  ],
  [['a'], ['b', 'a'], ['b', 'a']],
])('of the tenants %j those that are not on offer stay', (ownerIds, chosen, expected) => {
  expect(withTenants(ownerIds, ['a', 'b'], chosen)).toEqual(expected)
})
