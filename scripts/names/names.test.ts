/*
 * Tries the name checks on snippets and small definitions written in place, most of them in tables
 * of cases. File names such as 'a.ts' needn't exist: they only steer how a snippet is read and
 * appear in the result. Not everything is made up, though: the icon cases use the installed font's
 * metadata, and the module cases run against the real catalogue.
 */
import { expect, test } from 'vitest'
import type { ModuleDefinition } from '@/framework/modules/definition'
import { enrichModule } from '@/framework/modules/enrichModule'
import { listsIn, namesInCode } from './codeNames.ts'
import { missingIcons } from './icons.ts'
import { checkMentions, type Mention } from './mentions.ts'
import { menuNames } from './menuNames.ts'
import { checkModule } from './moduleChecks.ts'

test.each([
  ['a.ts', "go(isNew ? 'zones' : 'zone', { zoneId })", 'state zones:1, state zone:1'],
  ['a.ts', "const next = 'zones'\nvoid go(next)", 'state zones:1'],
  ['a.ts', "// go('gone')\nlist.includes('x'); state.includes('company.**')", 'state company:2'],
  ['a.ts', "x = { sref: 'company.main({companyId: id})' }", 'state company.main:1'],
  ['a.ts', "x = { redirectTo(t) { if (t) return 'a'; return undefined } }", 'state a:1'],
  [
    'a.ts',
    "crumbs.addCompanies().addCompanyList(company, 'A.B', 'company.list.a')",
    'state company.list.a:1',
  ],
  ['features/a.ts', "x = [{ state: 'Open' }, { state: 'zone' }]", 'state zone:1'],
  [
    'a.ts',
    "column('A.B', 'name', 'ZONE', { stateLabels: 'taskState' })",
    'renderer ZONE:1, label taskState:1',
  ],
  [
    'A.vue',
    `<template>\n<ui-sref to="a" @click="go('b')" />\n<x-y v-if="z" filter="c" to="#d" /></template>`,
    'state a:2, state b:2, label c:3',
  ],
])('finds the names in %s: %s', (file, code, expected) => {
  // `where` reads 'a.ts:2'; cutting off the file's length leaves ':2'.
  const found = namesInCode(file, code).map(
    ({ kind, name, where }) => `${kind} ${name}${where.slice(file.length)}`,
  )
  expect(found.join(', ')).toBe(expected)
})

test('finds the parameters that a state is given', () => {
  // A spread has no key, so `...more` adds no parameter. An `sref` takes its parameters from the
  // `srefOpts` beside it.
  const code = "go('zone', { zoneId, ...more }); x = { sref: 'zones', srefOpts: { companyId: 1 } }"
  expect(namesInCode('a.ts', code).map(({ params }) => params)).toEqual([['zoneId'], ['companyId']])
  const link = '<template><ui-sref to="zone" :params="{ zoneId }" /></template>'
  expect(namesInCode('a.vue', link)[0]?.params).toEqual(['zoneId'])
})

test('finds the codes that a field offers with a label', () => {
  // The pattern for lists ends at the closing bracket, so `as const` after it does no harm.
  const lists = new Map(listsIn("export const vehicleTypes = ['BUS', 'CAR'] as const"))
  const codesOf = (items: string) =>
    namesInCode('a.vue', `<template><x filter="type" ${items} /></template>`, lists)[0]?.codes
  expect(codesOf(':button-items="vehicleTypes"')).toEqual(['BUS', 'CAR'])
  expect(codesOf(`:list="isOld ? ['BUS'] : ['TRAM']"`)).toEqual(['BUS', 'TRAM'])
  // A list that is only known at run time gives an empty array, whereas a field without such a
  // prop has undefined codes.
  expect(codesOf(':list="read.data"')).toEqual([])
})

test('a name that nothing declares is a problem, with the most alike ones', () => {
  const none = new Set<string>()
  const known = { state: new Set(['zones', 'drills']), menu: none, link: none, label: none, renderer: none }
  const mentions = ['zones', 'zoens'].map((name): Mention => ({ kind: 'state', name, where: 'a.ts:1' }))
  // 'zoens' shares the pairs 'zo' and the final 's' with 'zones', which gives 2 / 10, but only the
  // final 's' with 'drills', which gives 1 / 11. Hence the order.
  expect(checkMentions(mentions, known)).toEqual(["a.ts:1: Unknown state 'zoens'. Nearest: zones, drills"])
})

// The second case hangs an entry under 'added', which a later placement brings, so the order of
// placements must not matter. In the third, 'menu-inner' exists, but below 'top' and not at the
// root, so the path is unknown.
test.each([
  ['top/MENU.INNER', undefined, []],
  ['top/added', 'MENU.INNER', []],
  ['menu-inner', undefined, ['main/menu-inner']],
  ['top/iner', 'gone', ['main/top/iner', 'gone']],
])('an entry under %s after %s', (parent, after, unknown) => {
  const builtIn = {
    main: [{ id: 'top', label: 'MENU.TOP', subItems: [{ label: 'MENU.INNER' }] }],
    additional: [],
    hidden: [],
  }
  // The type 'append' selects the main tree, hence 'main/' in the expected paths.
  const common = { type: 'append' as const, where: 'module.ts', states: [] }
  const { known, mentions } = menuNames(builtIn, [
    { ...common, config: { label: 'A.MENU' }, parent, after },
    { ...common, config: { id: 'added', label: 'B.MENU' }, parent: 'top' },
  ])
  // No entry here has an `sref`, so the mentions are only parents and `after` names.
  expect(mentions.map(({ name }) => name).filter((name) => !known.has(name))).toEqual(unknown)
})

/**
 * Only `class` is given. The complete case expects no problems, so `enrichModule` has to fill in
 * the other required fields, and the empty tile `{}` is reported for its class alone.
 */
const tile = { class: 'blue' } as const
test.each<[string, ModuleDefinition['ui'], string[]]>([
  ['is complete', { statDefs: [tile] }, []],
  [
    'is importable without an entry',
    { overrides: { isExcelImportable: true } },
    ["Menu config missing 'import' section (required for ExcelImportable entities)"],
  ],
  [
    'has an import label without a text',
    { overrides: { isExcelImportable: true }, menu: { import: { label: 'ZONE.GONE' } } },
    ["Import menu label translation key 'ZONE.GONE' does not exist in zone/texts/tr.json"],
  ],
  [
    'has faulty tiles',
    {
      statDefs: [
        {},
        { ...tile, permissions: [{ name: 'ZONE_LIST' } as never] },
        { ...tile, state: { name: 'zone' } },
      ],
    },
    [
      "StatDef #1: Missing required field 'class'",
      "StatDef #2: Permission 'ZONE_LIST' missing 'condition' field (must be boolean)",
      "StatDef #3: 'zone' is the page of one record; give 'listState'",
    ],
  ],
  [
    'lacks derived texts',
    { translations: { multipleName: 'ZONE.GONE' }, menu: { shouldAddNewAsHiddenMenu: true } },
    [
      "Missing required translation key 'ZONE.GONE' in zone/texts/tr.json",
      "Missing required translation key 'ZONE.ACTIONS.NEW' in zone/texts/tr.json (required for hidden new menu item)",
    ],
  ],
])('a module that %s', (_, ui, problems) => {
  const module = enrichModule({
    moduleName: 'zone',
    primaryEntity: { class: 'com.halvestor.tulan.model.company.Zone' },
    ui,
  })
  // English has every text and Turkish only the names, so the expected lines speak of tr.json
  // alone. As `exists` is true for any path, no missing file or folder is reported.
  const hasText = (key: string, language: string) => language === 'en' || /\.(MULTIPLE_)?NAME$/.test(key)
  expect(checkModule({ folder: 'zone', module, menu: ui.menu }, { exists: () => true, hasText })).toEqual(
    problems,
  )
})

// A wrong style counts as missing: the free font has the flask only as solid and the apple only as
// a brand. In the last case 'fa-times' is an alias and 'fa-spin' a modifier, while `fa-${name}`
// isn't matched, since a letter or digit must follow the hyphen.
test.each([
  ["icon: 'fa-bel'", ['fa-bel']],
  ["'far fa-flask', 'fas fa-apple'", ['far fa-flask', 'fas fa-apple']],
  ["'fa-times fa-spin', 'far fa-clock', 'fab fa-apple', 'fa-forklift', `fa-${name}`", []],
])('icons that nobody would see in %s', (code, missing) => expect(missingIcons(code)).toEqual(missing))
