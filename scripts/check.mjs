// Types, lint, format and texts.
import { install, run } from './setup.mjs'

install()
const checks = [
  ['types', 'npx', ['vue-tsc', '--noEmit']],
  ['lint', 'npx', ['oxlint', '--deny-warnings']],
  ['imports', 'node', ['--import', 'tsx', 'scripts/check-imports.ts']],
  ['format', 'npx', ['oxfmt', '--check']],
  ['texts', 'node', ['--import', 'tsx', 'scripts/check-texts.ts']],
]
const failed = checks.filter(([, command, parameters]) => !run(command, parameters)).map(([name]) => name)
if (failed.length) {
  console.error(`Failed: ${failed.join(', ')}`)
  process.exit(1)
}
console.log('All checks passed.')
