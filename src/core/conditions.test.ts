/*
 * Evaluates expression texts against one hand-made scope and compares the results. The first table
 * covers plain values, the second parameter objects, and the third texts that must yield
 * undefined. All cases share the scope, so the last table also checks that no expression has
 * changed it.
 */
import { expect, it } from 'vitest'
import { evaluate, evaluateObject } from './conditions'

const scope = {
  user: {
    menuStyle: 'Package',
    managingEntities: [{ _class: '.ManagingOrganization' }],
    account: { _id: 'u1' },
  },
  stateParams: { companyId: 'c1' },
  state: { includes: (name: string) => name === 'company.**' },
  deviceDetectorService: {
    // A getter, so `!deviceDetectorService.isPhone` also shows that accessors are read like plain
    // members.
    get isPhone() {
      return true
    },
  },
  export: {
    company: {
      _id: 'c1',
      name: 'Brackwater',
      jobs: ['OCCUPATIONALSAFETY'],
      // Depends on `this`: the `hasContractScope` cases hold only if a function is called on the
      // object it was read from.
      hasContractScope(scopeId: string) {
        return this.jobs.includes(scopeId)
      },
    },
  },
}

it.each([
  ["user.managingEntities[0]._class=='.ManagingOrganization'", true],
  ["user.menuStyle == 'Cartridge'", false],
  ["user.menuStyle !== 'Cartridge'", true],
  ['!deviceDetectorService.isPhone', false],
  ["stateParams.companyId && export.company && !state.includes('company.approve')", true],
  ["state.includes('company.**') && export.company.hasContractScope('OCCUPATIONALSAFETY')", true],
  ["export.company.hasContractScope('OCCUPATIONALHEALTH')", false],
  ['!export.selectedUser.account.active', true],
  ['export.employee.companyRef.name', undefined],
  ['export.employee == null', true],
  ['export.employee.hasJobs()', undefined],
  ['false', false],
  ['false && false || true', true],
  ['false && (false || true)', false],
  ["'ACTIONS.UPDATE'", 'ACTIONS.UPDATE'],
  ["export.company.name + ' \\'A\\' ' + 1", "Brackwater 'A' 1"],
  ["export.selectedUser ? export.selectedUser.commonName : 'Yeni Kullanıcı'", 'Yeni Kullanıcı'],
])('%s is %j', (text, value) => {
  // `toBe` tells undefined from null and false, so a path through a missing record has to give
  // exactly undefined.
  expect(evaluate(text, scope)).toBe(value)
})

it.each([
  ['{companyId: export.company._id}', { companyId: 'c1' }],
  [
    "{companyId:export.company._id, examTypeName:'İşe Giriş'}",
    { companyId: 'c1', examTypeName: 'İşe Giriş' },
  ],
  ['{employeeId:export.employee._id || export.company._id }', { employeeId: 'c1' }],
  [
    "{'filledFormQuery':{includedTemplateIds:['RSKDEG']}}",
    { filledFormQuery: { includedTemplateIds: ['RSKDEG'] } },
  ],
  ['{companyId: }', {}],
  ['export.company.name', {}],
])('%s gives the parameters %j', (text, values) => {
  // `{companyId: }` doesn't parse and `export.company.name` is a string; both end as an empty
  // object.
  expect(evaluateObject(text, scope)).toEqual(values)
})

it.each([
  'user.constructor',
  'user["__proto__"]',
  "state.includes.constructor('return 1')()",
  'user.toString()',
  "user.menuStyle = 'Cartridge'",
  'user.menuStyle user',
  'user.',
  "'open",
  '',
])('%s reaches nothing', (text) => {
  expect(evaluate(text, scope)).toBeUndefined()
  // An assignment must fail in parsing: the lone `=` is left over after the path, so nothing is
  // written.
  expect(scope.user.menuStyle).toBe('Package')
})
