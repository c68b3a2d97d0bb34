// Rules and components, then whole flows in a real browser against a fresh build: all, or those of the areas named.
import { existsSync, readFileSync } from 'node:fs'
import { basename, join, relative } from 'node:path'
import { filesIn, isInScope, scopeOf } from './scope.mjs'
import { buildInto, findChromium, install, readCommandLine, run, runCaptured, runFolder } from './setup.mjs'

const { values, positionals } = readCommandLine({
  allowPositionals: true,
  options: { grep: { type: 'string', short: 'g' }, unit: { type: 'boolean' }, flows: { type: 'boolean' } },
})
/**
 * An empty scope stands for everything: chosen then skips its scope check, and the file names are
 * not passed on to the test runners.
 */
const scope = scopeOf(positionals)
install()
const chosen = (pattern, ...folders) =>
  filesIn(...folders).filter((file) => pattern.test(file) && (!scope.length || isInScope(file, scope)))
/**
 * With --flows this list stays empty, as the next one does with --unit, and an empty list later
 * counts as a part that succeeded.
 */
const unitFiles = values.flows ? [] : chosen(/\.test\.ts$/, 'src', 'demo-server', 'scripts')
const flowFiles = values.unit ? [] : chosen(/\.spec\.ts$/, 'tests')
// The walk over all states visits those that the chosen features declare.
const features = values.unit ? [] : scope.filter((path) => /^src\/features\/[^.]+$/.test(path))
/**
 * A pattern with one alternative per feature folder: src/features/drills becomes
 * features/drills(/|$). The ending keeps it from also matching a longer name such as
 * features/drills-old.
 */
const walk = features.map((path) => `${path.slice('src/'.length)}(/|$)`).join('|')
if (walk) flowFiles.push('tests/walk/walk.spec.ts')

const folder = runFolder()
const dist = join(folder, 'dist')
const phone = join(folder, 'phone')
const unitReport = join(folder, 'units.json')
const flowReport = join(folder, 'flows.json')

const runUnits = () =>
  run('npx', [
    'vitest',
    'run',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile.json=${unitReport}`,
    ...(values.grep ? ['--testNamePattern', values.grep] : []),
    ...(scope.length ? unitFiles : []),
  ])

/**
 * Takes builds that are already running. Their output is printed one after the other once all have
 * ended, so that it doesn't mix. If one failed, the result is false and Playwright isn't started.
 */
async function runFlows(building) {
  const builds = await Promise.all(building)
  for (const { output } of builds) process.stdout.write(output)
  const ok = builds.every((build) => build.ok)
  // A name given with --grep may belong to unit tests only, so finding no flow for it is not an
  // error.
  const filters = [
    ...(values.grep ? ['--grep', values.grep, '--pass-with-no-tests'] : []),
    ...(scope.length ? flowFiles : []),
  ]
  // Screenshots of failures outlive the run.
  const results = `--output=.cache/test-results/${basename(folder)}`
  // A WALK that is set in the environment wins over the pattern derived from the scope.
  const env = {
    WALK: process.env.WALK ?? walk,
    CHROMIUM: findChromium(),
    DIST_FOLDER: dist,
    PHONE_FOLDER: phone,
    PLAYWRIGHT_JSON_OUTPUT_FILE: flowReport,
  }
  return ok && run('npx', ['playwright', 'test', results, ...filters], env)
}

const buildPhone = () =>
  runCaptured('node', ['scripts/build-phone.mjs', phone], {
    PHONE_SHELL: 'simulated',
    VITE_PHONE_SERVERS: 'http://127.0.0.1:* ws://127.0.0.1:*',
  })
const needsPhone = flowFiles.some((file) => file.startsWith('tests/phone/'))
/**
 * The builds start here, before the unit tests, and are awaited only in runFlows. Without flow
 * files this is 0, which flowsRan takes as success.
 */
const building = flowFiles.length && [
  runCaptured('npx', buildInto(dist)),
  ...(needsPhone ? [buildPhone()] : []),
]
const unitsRan = !unitFiles.length || runUnits()
const flowsRan = !building || (await runFlows(building))

let passed = 0
let failed = 0
if (existsSync(unitReport)) {
  const report = JSON.parse(readFileSync(unitReport, 'utf8'))
  passed += report.numPassedTests
  // The flows' output came after theirs, and is long.
  for (const { name, status, message, assertionResults } of report.testResults) {
    if (status !== 'failed') continue
    const tests = assertionResults.filter((test) => test.status === 'failed')
    // A test file can fail without a failed test, for example when an import throws. It then
    // counts as one failure.
    failed += tests.length || 1
    console.error(`\nFailed: ${relative('.', name)}\n${message}`)
    for (const { fullName, failureMessages } of tests)
      console.error(`${fullName}\n${failureMessages.join('\n')}`)
  }
}
if (existsSync(flowReport)) {
  const { stats } = JSON.parse(readFileSync(flowReport, 'utf8'))
  // A flaky flow failed first and passed on a retry, so it counts as passed.
  passed += stats.expected + stats.flaky
  failed += stats.unexpected
}
if (!unitsRan || !flowsRan) console.error(`Failed: ${unitsRan ? 'the build or the flows' : 'the unit tests'}`)
console.log(`${passed} passed, ${failed} failed`)
// At least one test must have passed: a --grep that matches nothing ends with 1, although both
// parts report success.
process.exit(unitsRan && flowsRan && passed ? 0 : 1)
