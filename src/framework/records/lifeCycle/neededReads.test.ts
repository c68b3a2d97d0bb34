/*
 * Checks that a failed read stops a save once the user declines another try, while a refused one
 * neither stops it nor asks.
 */
import { expect, test, vi } from 'vitest'
import { confirm } from '@/ui/dialogs/dialogs'
import { useNeededReads } from './neededReads'

vi.mock('@/ui/dialogs/dialogs', () => ({ confirm: vi.fn(async () => false) }))

test.each([
  ['could not be read holds the save back', false],
  ['the user may not see is left out', true],
])('what %s', async (_, isRefused) => {
  const needed = useNeededReads()
  needed.add({ isLoading: false, hasFailed: true, isRefused, reload: async () => {} })
  const arrival = needed.arrive().then(
    () => 'saved',
    () => 'given up',
  )
  expect(await arrival).toBe(isRefused ? 'saved' : 'given up')
  expect(vi.mocked(confirm).mock.calls.length).toBe(isRefused ? 0 : 1)
  // Both cases share the mock: without this, the second would count the first one's call.
  vi.mocked(confirm).mockClear()
})
