/*
 * Runs the soak from the command line: reads the number of writes and the seed, builds the client
 * unless DIST_FOLDER is set, opens a server and a browser, and prints the events and faults that
 * soak returns. RUN_FOLDER has to be set.
 */
import { randomInt } from 'node:crypto'
import { join } from 'node:path'
import { buildClient } from '../../tests/samples/buildClient.ts'
import { openSession } from '../session.ts'
import { readCommandLine, readNumber } from '../setup.mjs'
import { soak } from './soak.ts'

const { values } = readCommandLine({
  options: { writes: { type: 'string', default: '1000' }, seed: { type: 'string' } },
})
const writes = readNumber('--writes', values.writes, { from: 1 })
/**
 * A drawn seed lies between 0 and 999999. It is printed so that it can be passed again with
 * --seed.
 */
const seed = values.seed === undefined ? randomInt(1_000_000) : readNumber('--seed', values.seed)
console.log(`${writes} writes, seed ${seed}`)

const folder = process.env.RUN_FOLDER!
if (!process.env.DIST_FOLDER) await buildClient(join(folder, 'dist'))
const { server, browser, close } = await openSession(folder)
const start = Date.now()
try {
  const options = { server, browser, writes, seed, otherPhones: 2, longestPhoto: 30_000 }
  const { faults, events, made, failure } = await soak({ ...options, log: console.log })
  console.log(`${Math.round((Date.now() - start) / 1000)} s with`)
  for (const [name, count] of Object.entries(events)) console.log(`  ${name}: ${count}`)
  // The count is complete, but at most ten names are printed.
  for (const [name, found] of Object.entries(faults))
    console.log(`${name}: ${found.length}${found.length ? ` (${found.slice(0, 10).join(', ')})` : ''}`)
  if (failure) console.log(`Ended after ${made} writes, with some perhaps still on the phone:`, failure)
  // Setting the code instead of calling process.exit lets the finally block still close the
  // session.
  process.exitCode = failure || Object.values(faults).flat().length ? 1 : 0
} finally {
  await close()
}
