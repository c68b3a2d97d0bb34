/*
 * Checks that component look-ups in compiled templates turn into imports, using the project's real
 * declarations and a short made-up piece of compiled code.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { importComponents, readComponents } from './vite-components.ts'

const components = readComponents()
const compiled = ['record-page', 'v-btn', 'v-card'].map((tag) => `_resolveComponent("${tag}")`).join()

// The type check skips declaration files, and a wrong path there would only make the component untyped.
test('every declared component exists', () => {
  // Declared paths start with @, which stands for src, and are looked up from the working
  // directory.
  const missing = [...components.values()].filter((path) => !existsSync(path.replace('@', 'src')))
  expect(missing).toEqual([])
})

test('a page imports the components that it uses, and no others', () => {
  const code = importComponents(compiled, '/app/src/features/a/APage.vue', components)
  expect(code.match(/import .*?;/g)).toEqual([
    expect.stringContaining('/RecordPage.vue'),
    expect.stringContaining('/PressButton'),
  ])
  expect(code).toContain('_resolveComponent("v-card")')
})

test('the lower layers have to write their imports', () => {
  expect(() => importComponents(compiled, '/app/src/ui/Dialog.vue', components)).toThrow('<record-page>')
})
