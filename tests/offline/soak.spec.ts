/*
 * Runs the soak script with 60 writes and a fixed seed, and expects neither a failure nor a
 * recorded fault. Certain events must have happened too, since a run without them would pass
 * without having tried them.
 */
import { soak } from '../../scripts/soak/soak.ts'
import { heldStill } from '../clock.ts'
import { expect } from '../fixtures.ts'
import { test } from '../samples/sampleClient.ts'

test('through cuts, reloads and changes of the user every write is stored once', async ({
  server,
  browser,
}) => {
  // Two minutes on a quiet machine.
  test.setTimeout(600_000)
  const { faults, events, failure } = await soak({
    server,
    browser: heldStill(browser),
    writes: 60,
    seed: 16,
    otherPhones: 1,
    longestPhoto: 5000,
  })
  expect(failure).toBeUndefined()
  // Kinds of fault with an empty list are dropped, so a failing run shows just those that
  // occurred.
  expect(Object.entries(faults).filter(([, numbers]) => numbers.length)).toEqual([])
  expect(Object.keys(events)).toEqual(
    expect.arrayContaining([
      'writes cut after the server had stored them',
      'sign-ins of the other user',
      'records that a colleague changed',
    ]),
  )
})
