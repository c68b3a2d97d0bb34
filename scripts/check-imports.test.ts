/*
 * Pins down the rules for imports between source folders, using small made-up sources.
 * `importFault` judges one import by its two paths. `folderCycles`, `eagerWeight` and
 * `importTimeCalls` take a map from path to code and answer with a list of faults, empty when
 * there are none.
 */
import { expect, test } from 'vitest'
import { eagerWeight, folderCycles, importFault, importsOf, importTimeCalls } from './check-imports'

// The third value is the fault, or `undefined` for an allowed import. Another feature can be named
// by its folder or its `index`, and the shell is held to that too.
test.each([
  ['framework/menu/a.ts', 'core/b', undefined],
  ['core/http/a.ts', 'offline/b', 'core may not import from offline'],
  ['catalog/menu/a.ts', 'ui/b', 'catalog may not import from ui'],
  ['features/risk/a.ts', 'features/risk/forms/b', undefined],
  ['features/risk/a.ts', 'features/incidents/index', undefined],
  ['features/risk/a.ts', 'features/incidents', undefined],
  [
    'features/risk/a.ts',
    'features/incidents/incident/rules',
    'another feature is used through its index.ts only',
  ],
  [
    'shell/main/start.ts',
    'features/incidents/incident/rules',
    'another feature is used through its index.ts only',
  ],
])('%s importing %s', (from, to, fault) => {
  expect(importFault({ from, to })).toBe(fault)
})

test('finds static, type, re-exported, bare and lazy imports', () => {
  const code = [
    `import { a,\n  b } from '@/core/a'`,
    `import type { C } from '../b'`,
    `export * from './c'`,
    `import '@/ui/d.css'`,
    `const lazy = () => import('./e.vue')`,
    `import vue from 'vue'`,
  ].join('\n')
  // Paths are resolved from `core/http`, so `../b` becomes `core/b`, while the bare `vue` drops
  // out.
  expect(importsOf('core/http/x.ts', code).map(({ to }) => to)).toEqual([
    'core/a',
    'core/b',
    'core/http/c',
    'ui/d.css',
    'core/http/e.vue',
  ])
})

const sources = (files: Record<string, string>) => new Map(Object.entries(files))

test('a cycle between folders of the framework is found, however long, but not through tests', () => {
  // Lists lead to the table and the table to the router; only the test file leads back.
  const oneWay = {
    'framework/lists/a.ts': `import { b } from '../table/b'`,
    'framework/table/b.ts': `import { c } from '@/framework/router/c'`,
    'framework/lists/other.ts': `import { c } from '../router/c'`,
    'framework/router/c.test.ts': `import { a } from '../lists/a'`,
  }
  expect(folderCycles(sources(oneWay))).toEqual([])
  const faults = folderCycles(
    sources({ ...oneWay, 'framework/router/d.ts': `import type { A } from '../lists/a'` }),
  )
  // A type import is enough to close the circle. There are two ways round, directly and through
  // the table, but one fault.
  expect(faults).toEqual([expect.stringContaining('framework/router/d.ts imports framework/lists/a')])
})

// `dialog.ts` alone gives no fault; reaching its `Score.vue` eagerly from an `index.ts` or a
// `module.ts` does. `vue` passes where `fabric` doesn't, and `rules.ts` may import the dialog.
test.each([
  ['features/risk/index.ts', `export { default as Score } from './Score.vue'`, 1],
  ['features/risk/index.ts', `export const Score = lazyPart(() => import('./Score.vue'))`, 0],
  ['features/risk/index.ts', `export { openScore } from './dialog'`, 1],
  ['features/risk/a/module.ts', `import { openScore } from '../dialog'`, 1],
  ['features/risk/a/module.ts', `import type { Score } from '../dialog'`, 0],
  ['features/risk/a/module.ts', `const open = lazy(() => import('../dialog'), 'openScore')`, 0],
  ['features/risk/a/module.ts', `import { ref } from 'vue'\nimport { Canvas } from 'fabric'`, 1],
  ['features/risk/a/rules.ts', `import { openScore } from '../dialog'`, 0],
])('%s with %s is too heavy %i times', (file, code, count) => {
  const dialog = `import Score from './Score.vue'`
  expect(eagerWeight(sources({ 'features/risk/dialog.ts': dialog, [file]: code }))).toHaveLength(count)
})

test('a feature that registers on import is refused', () => {
  // `g()` runs only when `f` is called, and the call in the test file isn't counted, so one fault
  // is left.
  const files = {
    'features/risk/score.ts': `registerFieldKind('score', {})\nexport function f() {\n  g()\n}`,
    'features/risk/score.test.ts': `test('a', () => {})`,
  }
  expect(importTimeCalls(sources(files))).toEqual([expect.stringContaining('registerFieldKind()')])
})
