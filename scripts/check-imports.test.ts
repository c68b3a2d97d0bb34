import { expect, test } from 'vitest'
import { importFault, importsOf } from './check-imports'

test.each([
  ['framework/menu/a.ts', 'core/b', undefined],
  ['core/http/a.ts', 'offline/b', 'core may not import from offline'],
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
  expect(importsOf('core/http/x.ts', code).map(({ to }) => to)).toEqual([
    'core/a',
    'core/b',
    'core/http/c',
    'ui/d.css',
    'core/http/e.vue',
  ])
})
