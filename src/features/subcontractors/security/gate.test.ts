/*
 * Checks that an answer fetched ahead serves a later question just while it is fresh.
 */
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { clock } from '@/ui/clock'
import { askEarly, askGate } from './gate'

test('the answer for a page that never opened lets nobody in later', async () => {
  const server = testServer(() => ({ body: [] }))
  const now = vi.spyOn(clock, 'now').mockReturnValue(0)
  askEarly('subcontractor-employee')
  await askGate('subcontractor-employee')
  expect(server.seen).toHaveLength(1)

  askEarly('subcontractor-employee')
  now.mockReturnValue(60_000)
  await askGate('subcontractor-employee')
  // 60,000 ms is past the 10,000 allowed, so the early answer is dropped and a third request goes
  // out.
  expect(server.seen).toHaveLength(3)
  now.mockRestore()
})
