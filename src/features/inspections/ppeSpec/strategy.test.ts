/*
 * Checks which ids normaliseStrategy leaves in a definition, with dock and mill as the companies
 * offered to the user.
 */
import { expect, test } from 'vitest'
import type { PpeStrategy } from './ppeSpec'
import { byCompanies, byDepartment } from '@/features/employees'
import { normaliseStrategy } from './strategy'

const dock = { _id: 'c1', name: 'Dock' }
const mill = { _id: 'c2', name: 'Mill' }

// In the last row only Mill is chosen: c1 is offered but not chosen, so it goes, while `unseen` is
// not among the offered ones and is appended after c2. The strategy keeps its `companies` or
// `department` too, hence objectContaining.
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
  // normaliseStrategy changes the definition in place and returns nothing, so the result is read
  // back from `spec`.
  const spec = { requirementStrategy }
  normaliseStrategy(spec, [dock, mill])
  expect(spec.requirementStrategy).toEqual(sent)
})
