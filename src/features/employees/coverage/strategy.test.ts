/*
 * Checks what scopeOf lists for each kind of requirement strategy, given the companies and
 * departments at hand.
 */
import { expect, test } from 'vitest'
import {
  byCompanies,
  byCompanyScale,
  byDepartment,
  byGroups,
  type RequirementStrategy,
  scopeOf,
} from './strategy'

const dock = { _id: 'c1', name: 'Dock' }
const mill = { _id: 'c2', name: 'Mill' }

// The order of the ids is kept and an id without a known place is dropped: c2, unseen, c1 gives
// Mill, then Dock. A kind without its list gives an empty scope.
test.each<[RequirementStrategy | undefined, object[]]>([
  [undefined, []],
  [{ _class: byGroups }, []],
  [
    { _class: `com.example${byGroups}`, dynamicGroupRefs: [{ _id: 'g', name: 'Welders' }] },
    [{ name: 'Welders' }],
  ],
  [{ _class: byCompanies, companyIds: ['c2', 'unseen', 'c1'] }, [{ name: 'Mill' }, { name: 'Dock' }]],
  [{ _class: byCompanyScale, companyIds: ['c1'] }, [{ name: 'Dock' }]],
  [{ _class: byDepartment, departmentIds: ['unseen', 'd1'] }, [{ name: 'Paint', within: 'Dock' }]],
])('the scope of %j', (strategy, scope) => {
  const places = {
    companies: { c1: dock, c2: mill },
    departments: { d1: { name: 'Paint', companyRef: dock } },
  }
  expect(scopeOf(strategy, places)).toEqual(scope)
})
