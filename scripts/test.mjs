// Rules and components first, then whole flows in a real browser against a fresh build.
import { existsSync, mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium, install, run } from './setup.mjs'

install()
const reports = mkdtempSync(join(tmpdir(), 'tulan-tests-'))
const units = join(reports, 'units.json')
const flows = join(reports, 'flows.json')
const chosen = process.argv.slice(2)
// A name may fit tests of one kind only.
const filter = chosen.length ? [...chosen, '--pass-with-no-tests'] : []

const unitsRan = run('npx', [
  'vitest',
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=${units}`,
  ...filter,
])
const flowsRan =
  run('npx', ['vite', 'build', '--bypass-lock', '--logLevel', 'warn']) &&
  run('npx', ['playwright', 'test', ...filter], {
    CHROMIUM: findChromium(),
    PLAYWRIGHT_JSON_OUTPUT_FILE: flows,
  })

let passed = 0
let failed = 0
if (existsSync(units)) {
  const report = JSON.parse(readFileSync(units, 'utf8'))
  passed += report.numPassedTests
  failed +=
    report.numFailedTests +
    report.testResults.filter((file) => file.status === 'failed' && !file.assertionResults.length).length
}
if (existsSync(flows)) {
  const { stats } = JSON.parse(readFileSync(flows, 'utf8'))
  passed += stats.expected + stats.flaky
  failed += stats.unexpected
}
console.log(`${passed} passed, ${failed} failed`)
process.exit(unitsRan && flowsRan && passed ? 0 : 1)
