import { afterEach, expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import type { SessionUser } from '@/core/session/sessionUser'
import { topMenuService } from '../menu/topMenuService'
import { rendererService } from '../renderers/rendererService'
import { href } from '../router/router'
import { statDefs } from '../tiles/statDefs'
import { typeInfo } from '../typeInfo/typeInfo'
import { defineFeature, defineModule } from './feature'
import { labelService } from './labels'
import { registerFeatures } from './registerFeatures'

const drillClass = 'com.halvestor.tulan.model.drill.Drill'
const component = { render: () => null }

/**
 * Only the address of the edit state is set by hand; list state, rights and links are left to be
 * derived.
 */
const drill = defineModule(
  {
    moduleName: 'drill',
    primaryEntity: { class: drillClass },
    ui: {
      icon: 'fa-bullhorn',
      typeInfo: { clazz: 'text-danger', name: 'DRILL.NAME' },
      menu: { list: { parent: 'menu-safety-safety', label: 'DRILL.MULTIPLE_NAME' } },
      statDefs: [{ name: 'DRILL.MULTIPLE_NAME' }],
    },
  },
  { record: component, states: { edit: { url: '/exercise/:drillId' } } },
)

afterEach(() => vi.restoreAllMocks())

test('what a feature declares is there for the page', () => {
  const faults = registerFeatures([
    defineFeature({
      modules: [drill],
      labels: { drillResult: { prefix: 'DRILL.RESULTS', empty: 'FORMS.UNKNOWN' } },
      states: [{ name: 'root', abstract: true }],
    }),
  ])
  expect(faults).toEqual([])

  // The stub grants every module and permission, so no right can hide the entry that is looked up
  // next.
  page.user = {
    isModuleEnabled: () => true,
    hasPermissions: () => true,
    menuStyle: 'Package',
  } as unknown as SessionUser
  const entry = topMenuService.items
    .flatMap(({ subItems = [] }) => subItems)
    .find(({ label }) => label === 'DRILL.MULTIPLE_NAME')
  expect(entry).toMatchObject({ sref: 'drills', permission: 'DRILL_LIST' })

  // Being last holds because the feature has no tiles of its own, which would be pushed after
  // those of its modules.
  expect(statDefs.at(-1)).toMatchObject({ name: 'DRILL.MULTIPLE_NAME', state: { name: 'drills' } })
  expect(typeInfo.getDetailAddress({ type: drillClass, _id: '7' })).toBe('drill/7')
  expect(String(rendererService.Renderer('DRILL')('7', 'display', { name: 'Fire' }))).toContain('#/drill/7')
  // The given url changes the router's address only; the type info and the rendered link above
  // still say `drill/7`.
  expect(href('drill', { drillId: '7' })).toBe('#/exercise/7')
  expect(labelService.label('drillResult', '')).toBe('FORMS.UNKNOWN')
})

test('a wrong declaration is named and the rest works', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The module and the state `drill` are there from the first test, so both are refused, while
  // `after` still gets its address.
  const faults = registerFeatures([
    { modules: [drill], states: [{ name: 'drill', parent: 'root' }] },
    { states: [{ name: 'after', parent: 'root', url: '/after' }] },
  ])
  expect(faults).toEqual([
    expect.stringContaining('Module "drill"'),
    expect.stringContaining('State "drill"'),
  ])
  expect(report).toHaveBeenCalledTimes(2)
  expect(href('after')).toBe('#/after')
})
