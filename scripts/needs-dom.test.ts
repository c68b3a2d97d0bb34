/*
 * Runs the finder on small files in a temporary folder, which plays the part of the source root
 * behind '@/'.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { domFinder } from './needs-dom.ts'

const folder = mkdtempSync(join(tmpdir(), 'needs-dom-'))
afterAll(() => rmSync(folder, { recursive: true }))
writeFileSync(join(folder, 'page.ts'), 'export const title = document.title')
writeFileSync(join(folder, 'screen.ts'), "export * from '@/page'")
// Neither the comment nor the type import may count, and the import of itself must not loop.
writeFileSync(
  join(folder, 'rule.ts'),
  "// Not window.name.\nimport type { Page } from './page'\nimport './rule'",
)

test.each([
  ["import { rule } from './rule'", false],
  ["import { title } from './screen'", true],
  ["await import('@/page')", true],
  ["import List from './List.vue'", true],
])('%s', (code, expected) => {
  writeFileSync(join(folder, 'one.test.ts'), code)
  // A finder remembers what it has read, so each case, which rewrites the same file, needs a new
  // one.
  expect(domFinder(folder)(join(folder, 'one.test.ts'))).toBe(expected)
})
