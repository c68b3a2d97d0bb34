/*
 * Checks that an icon's name becomes classes for which the installed Font Awesome stylesheet has a
 * rule, and that the complete set is imported only when a name lies outside the build's list.
 */
import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { iconClass } from './icons'

test.each([
  ['fa-bell', 'fas fa-bell'],
  ['fa fa-flask', 'fa fa-flask'],
  ['far fa-clock', 'far fa-clock'],
  ['fa-forklift', 'fas fa-truck-ramp-box'],
])('%s', (name, classes) => {
  expect(iconClass(name)).toBe(classes)
  const font = readFileSync('node_modules/@fortawesome/fontawesome-free/css/all.css', 'utf8')
  expect(font).toContain(`.${classes.split(' ')[1]} {`)
})

test('the complete set is loaded only for an icon that the build lacks', async () => {
  const load = vi.fn(() => ({}))
  vi.doMock('./allIcons.css', load)
  vi.stubEnv('BUILT_ICONS', 'fa-bell fa-truck-ramp-box')
  // `icons` reads BUILT_ICONS once, while loading, so a copy imported after the stub and this
  // reset is needed to see it.
  vi.resetModules()
  const built = await import('./icons')
  for (const name of ['far fa-bell', 'fa-forklift']) built.iconClass(name)
  await vi.dynamicImportSettled()
  expect(load).not.toHaveBeenCalled()
  built.iconClass('fa-otter')
  await vi.dynamicImportSettled()
  expect(load).toHaveBeenCalled()
})
