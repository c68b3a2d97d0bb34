/*
 * Checks how types lead to entries, directly or through aliases, and how an entry and a reference
 * make a page address. The table is set once for the whole file, and two tests add entries under
 * keys of their own.
 */
import { expect, it, vi } from 'vitest'
import { navigation } from '@/core/http/hooks'
import { typeInfo } from './typeInfo'

const employee = 'com.halvestor.tulan.model.employee.Employee'
const lowLevelTerm = 'com.halvestor.tulan.model.meddra.LowLevelTerm'
/**
 * Plain quotes, so the placeholders stay as text for `getTypeInfo` to fill.
 */
const formItem =
  'form//${entityArrayItem.parentId}?formInputItemFocus=${entityArrayItem.formInputItemFocus}&entityId=${entityArrayItem.entityId}'

typeInfo.setTable({
  valueMap: {
    EMPLOYEE: { href: 'employee', icon: 'fa-user', uniqueName: 'internal' },
    FORM_INPUT_ITEM: { href: formItem },
    UNIT: { href: 'unit-home?regionCode=${id}&regionName=${name}&durationScope=${durationScope}' },
    THIRD_PARTY_PERSON: { href: '#' },
    STD_GROUP: { icon: 'fa-users' },
    [lowLevelTerm]: { href: 'list/adverse-reactions?LLT=${id}' },
  },
  keyMap: { [employee]: 'EMPLOYEE', HrPolicy: 'Policy' },
})

// A unique name may have ten characters: the one with ten is shown, the one with eleven is not. An
// internal name wins at any length.
it.each([
  [{ internalUniqueName: 'P-000000012345', uniqueName: '12345' }, 'P-000000012345'],
  [{ uniqueName: '1234567890' }, '1234567890'],
  [{ uniqueName: '12345678901' }, undefined],
])('an employee with %j is shown as %j', (record, uniqueName) => {
  expect(typeInfo.getTypeInfo(employee, record)).toEqual({ href: 'employee', icon: 'fa-user', uniqueName })
})

// Takes two steps: HrPolicy leads to Policy, which `setTypeInfo` has made an alias of POLICY.
it('finds a subclass whose base class shares the entry of another key', () => {
  typeInfo.setTypeInfo(['POLICY', 'Policy'], { icon: 'fa-child' })
  expect(typeInfo.getTypeInfo('HrPolicy')?.icon).toBe('fa-child')
})

// Index 1 makes B the main key, so replacing the entry of B alone changes what A and C show.
it('lets several keys share the entry of the main one, until it is replaced', () => {
  typeInfo.setTypeInfo(['A', 'B', 'C'], { icon: 'fa-a' }, 1)
  typeInfo.setTypeInfo('B', { icon: 'fa-b' })
  const icons = ['A', 'B', 'C', 'D'].map((type) => typeInfo.getTypeInfo(type)?.icon)
  expect(icons).toEqual(['fa-b', 'fa-b', 'fa-b', undefined])
})

// An address with a query gets no id appended, and a missing value such as `durationScope` becomes
// empty text. "#", no href and an unknown type all open nothing.
it.each([
  [{ type: employee, _id: 'e1' }, 'employee/e1'],
  [{ type: employee, _id: 'A/1?b#c' }, 'employee/A%2F1%3Fb%23c'],
  [{ type: lowLevelTerm, _id: 'l1' }, 'list/adverse-reactions?LLT=l1'],
  [
    {
      type: 'FORM_INPUT_ITEM',
      _id: 'i1',
      entityArrayItem: { parentId: 'p1', formInputItemFocus: 'f2', entityId: 'e3' },
    },
    'form//p1?formInputItemFocus=f2&entityId=e3',
  ],
  [
    { type: 'UNIT', _id: 'u1', name: 'Ar-Ge & Üretim' },
    'unit-home?regionCode=u1&regionName=Ar-Ge%20%26%20%C3%9Cretim&durationScope=',
  ],
  [{ type: 'THIRD_PARTY_PERSON', _id: 't1' }, undefined],
  [{ type: 'STD_GROUP', _id: 's1' }, undefined],
  [{ type: 'UNKNOWN', _id: 'x1' }, undefined],
])('the page of %j is %s', (reference, address) => {
  const open = vi.spyOn(navigation, 'open').mockImplementation(() => {})
  // Spying again on the same method gives the same mock, which still holds the calls of earlier
  // cases.
  open.mockClear()
  typeInfo.gotoEntityDetailPage(reference)
  expect(open.mock.calls).toEqual(address ? [[address]] : [])
})
