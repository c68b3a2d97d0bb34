// `npm run bench` runs too seldom to tell that a screen has changed under a measurement.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Measurement } from '../scripts/bench/measurement.ts'
import { signInTo } from '../scripts/session.ts'
import { heldStill } from './clock.ts'
import { expect, test } from './fixtures.ts'

process.env.BENCH_ONCE = 'true'
// Without it a missing button is waited for until the test's time is up, and isn't named.
test.use({ actionTimeout: 60_000 })
const folder = join(import.meta.dirname, '../scripts/bench')

for (const file of readdirSync(folder).filter((name) => name.endsWith('.bench.ts')))
  test(`${file} still measures`, async ({ server, browser }) => {
    test.slow()
    const { default: measure } = (await import(join(folder, file))) as { default: Measurement }
    const rows = await measure({ server, browser: heldStill(browser), signIn: signInTo(server) })
    expect(Object.keys(rows)).not.toEqual([])
  })
