/*
 * Runs the real registration over small made-up modules and then asks the registries themselves
 * what arrived: menu, tiles, type info, renderers, router, labels and contributions. Those
 * registries are shared by the tests and nothing here empties them, so a later test registers on
 * top of what an earlier one left. Faults are compared as the list that `registerModules` returns.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import { topMenuService } from '../menu/topMenuService'
import { rendererService } from '../renderers/rendererService'
import { contributionsTo } from '../sections/contributions'
import { href } from '../router/router'
import { statDefs } from '../tiles/statDefs'
import { typeInfo } from '../typeInfo/typeInfo'
import { defineModule } from './defineModule'
import { labelService } from '../modules/labels'
import { registerModules } from './registerModules'

const drillClass = 'com.halvestor.tulan.model.drill.Drill'
const component = { render: () => null }

/**
 * Little is spelled out here: the state `drills`, the permission `DRILL_LIST` and the detail
 * address checked below are derived from the definition. Only the edit state brings a url of its
 * own.
 */
const drill = defineModule({
  definition: {
    moduleName: 'drill',
    primaryEntity: { class: drillClass },
    ui: {
      icon: 'fa-bullhorn',
      typeInfo: { clazz: 'text-danger', name: 'DRILL.NAME' },
      menu: { list: { parent: 'menu-safety-safety', label: 'DRILL.MULTIPLE_NAME' } },
      statDefs: [{ name: 'DRILL.MULTIPLE_NAME' }],
    },
  },
  pages: { record: component, states: { edit: { url: '/exercise/:drillId' } } },
  labels: { drillResult: { prefix: 'DRILL.RESULTS', empty: 'FORMS.UNKNOWN' } },
})

/**
 * Merges into the interface for type checking alone, so that `sampleSteps` is accepted as a point
 * to contribute to.
 */
declare module '../sections/contributions' {
  interface Contributions {
    sampleSteps: string
  }
}

afterEach(() => vi.restoreAllMocks())

test('what a module declares is there for the page', () => {
  const faults = registerModules({ drill, shell: { states: [{ name: 'root', abstract: true }] } })
  expect(faults).toEqual([])

  page.user = {
    isModuleEnabled: () => true,
    hasPermissions: () => true,
    mayList: () => true,
    managingEntities: [],
    menuStyle: 'Package',
  } as unknown as SessionUser
  const entry = topMenuService.items
    .flatMap(({ subItems = [] }) => subItems)
    .find(({ label }) => label === 'DRILL.MULTIPLE_NAME')
  expect(entry).toMatchObject({ sref: 'drills', permission: 'DRILL_LIST' })

  // The tile is the last one because tiles are pushed in module order and `shell`, which follows
  // `drill`, declares none.
  expect(statDefs.at(-1)).toMatchObject({ name: 'DRILL.MULTIPLE_NAME', state: { name: 'drills' } })
  expect(typeInfo.getDetailAddress({ type: drillClass, _id: '7' })).toBe('drill/7')
  expect(String(rendererService.Renderer('DRILL')('7', 'display', { name: 'Fire' }))).toContain('#/drill/7')
  // The state `drill` took its url from the override, so `:drillId` filled with 7 gives
  // `#/exercise/7`, while the detail address in the type info keeps the form `drill/7`.
  expect(href('drill', { drillId: '7' })).toBe('#/exercise/7')
  expect(labelService.label('drillResult', '')).toBe('FORMS.UNKNOWN')
})

test('a wrong declaration is named and the rest works', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The first test registered this same definition without a fault, and owners are remembered for
  // one call only. The two faults of `a` therefore come out of the registration itself, which
  // meets what is already there.
  const faults = registerModules({
    a: {
      ...drill,
      states: [{ name: 'drill', parent: 'root' }],
      contributions: { sampleSteps: { DOC: 'a' } },
    },
    b: {
      states: [{ name: 'after', parent: 'root', url: '/after' }],
      labels: drill.labels,
      contributions: { sampleSteps: { DOC: 'b', FORM: 'b' } },
    },
    c: { pages: { record: component } },
  })
  // Faults follow the paths, and within a module the order in which `registerModule` goes through
  // its parts: definition, states, labels, contributions.
  expect(faults).toEqual([
    expect.stringContaining('a: Module "drill"'),
    expect.stringContaining('a: State "drill"'),
    'b: Label "drillResult": already declared in a',
    'b: Contribution to "sampleSteps" "DOC": already declared in a',
    'c: has pages but no definition',
  ])
  expect(report).toHaveBeenCalledTimes(faults.length)
  expect(href('after')).toBe('#/after')
  // Each key is a subject of its own: `b` loses DOC to `a`, but its FORM still gets in.
  expect(Object.fromEntries(contributionsTo('sampleSteps'))).toEqual({ DOC: 'a', FORM: 'b' })
})

test('an import page makes its type importable, and is a fault where the definition says otherwise', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const zone = {
    moduleName: 'zone',
    primaryEntity: { class: 'com.halvestor.tulan.model.company.Zone' },
  } as const
  // Both have an import page. `location` says nothing about imports and becomes importable through
  // the page; the `false` of `zone` outweighs the page, so no import state is built and the page
  // is refused.
  const faults = registerModules({
    location: {
      definition: {
        moduleName: 'location',
        primaryEntity: { class: 'com.halvestor.tulan.model.company.Location' },
        ui: {},
      },
      pages: { import: component },
    },
    zone: {
      definition: { ...zone, ui: { overrides: { isExcelImportable: false } } },
      pages: { import: component },
    },
  })
  expect(href('location-import')).toBe('#/location-import')
  expect(faults).toEqual([expect.stringMatching(/^zone: .*import page/)])
})

test('menu entries find their neighbours whatever the order of the modules', () => {
  const entry = (id: string, after: string) => ({ menuItems: [{ id, sref: id, parent: 'chain', after }] })
  // Paths decide the order, so `third` is placed before the `second` it wants to follow exists.
  // The neighbour `not-built` never turns up, and `first` is shown all the same.
  registerModules({
    a: entry('third', 'second'),
    b: entry('second', 'first'),
    c: entry('first', 'not-built'),
  })
  const chain = topMenuService.items.find(({ id }) => id === 'chain')
  expect(chain?.subItems?.map(({ id }) => id)).toEqual(['first', 'second', 'third'])
})
