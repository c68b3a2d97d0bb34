import { expect, test } from 'vitest'
import type { PpeStrategy } from './ppeSpec'
import { byCompanies, byDepartment, byGroups, normaliseStrategy, scopeOf } from './strategy'

const dock = { _id: 'c1', name: 'Dock' }
const mill = { _id: 'c2', name: 'Mill' }

test.each<[string, PpeStrategy, object | undefined]>([
  ['one of no kind is dropped', { dynamicGroupRefs: [dock] }, undefined],
  [
    'the chosen department replaces the stored one',
    { _class: byDepartment, departmentIds: ['d1'], department: { _id: 'd2' } },
    expect.objectContaining({ departmentIds: ['d2'] }),
  ],
  [
    'a department that could not be shown stays',
    { _class: byDepartment, departmentIds: ['d1'] },
    { _class: byDepartment, departmentIds: ['d1'] },
  ],
  [
    "companies that the user can't see stay",
    { _class: byCompanies, companyIds: ['c1', 'unseen'], companies: [mill] },
    expect.objectContaining({ companyIds: ['c2', 'unseen'] }),
  ],
])('saving a strategy: %s', (_, requirementStrategy, sent) => {
  const spec = { requirementStrategy }
  normaliseStrategy(spec, [dock, mill])
  expect(spec.requirementStrategy).toEqual(sent)
})

test.each<[PpeStrategy | undefined, object[]]>([
  [undefined, []],
  [{ _class: byGroups }, []],
  [
    { _class: `com.example${byGroups}`, dynamicGroupRefs: [{ _id: 'g', name: 'Welders' }] },
    [{ name: 'Welders' }],
  ],
  [{ _class: byCompanies, companyIds: ['c2', 'unseen', 'c1'] }, [{ name: 'Mill' }, { name: 'Dock' }]],
  [{ _class: byDepartment, departmentIds: ['unseen', 'd1'] }, [{ name: 'Paint', within: 'Dock' }]],
])('the scope of %j', (strategy, scope) => {
  const places = {
    companies: { c1: dock, c2: mill },
    departments: { d1: { name: 'Paint', companyRef: dock } },
  }
  expect(scopeOf(strategy, places)).toEqual(scope)
})
