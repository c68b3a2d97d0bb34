// Types, lint, format and every `scripts/check-*.ts`, side by side: of everything, or of the areas named.
import { filesIn, scopeOf } from './scope.mjs'
import { install, readCommandLine, runCaptured } from './setup.mjs'

const scope = scopeOf(readCommandLine({ allowPositionals: true }).positionals)
install()
if (scope.length) console.log(`Checking ${scope.join(', ')}`)

const checks = {
  types: ['node', ['--max-old-space-size=8192', '--import', 'tsx', 'scripts/types.mjs', ...scope]],
  lint: ['npx', ['oxlint', '--deny-warnings', '--no-error-on-unmatched-pattern', ...scope]],
  format: ['npx', ['oxfmt', '--check', '--no-error-on-unmatched-pattern', ...scope]],
}
// Unused files, exports and packages show only in the whole.
if (!scope.length) checks.unused = ['npx', ['knip']]
// These compare areas with each other, so they always look at the whole project.
for (const file of filesIn('scripts')) {
  const [, name] = /^scripts\/check-([\w-]+)\.ts$/.exec(file) ?? []
  if (name) checks[name] = ['node', ['--import', 'tsx', file]]
}

const failed = []
await Promise.all(
  Object.entries(checks).map(async ([name, [command, parameters]]) => {
    const { ok, output, seconds } = await runCaptured(command, parameters)
    console.log(`${ok ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)`)
    if (ok) return
    console.log(output)
    failed.push(name)
  }),
)
console.log(failed.length ? `Failed: ${failed.join(', ')}` : 'All checks passed.')
process.exitCode = failed.length ? 1 : 0
