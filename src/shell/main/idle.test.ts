import { afterEach, expect, test, vi } from 'vitest'
import { confirm } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { watchIdle } from './idle'

vi.mock('@/ui/dialogs/dialogs', { spy: true })
vi.useFakeTimers()
afterEach(() => vi.useRealTimers())

test('forms can keep their drafts before the page is read again', async () => {
  const steps: string[] = []
  events.on('saveEntityToLocalStorageAfterLogout', () => steps.push('keep drafts'))
  vi.spyOn(location, 'reload').mockImplementation(() => steps.push('reload'))
  vi.mocked(confirm).mockResolvedValue(true)
  watchIdle()
  await vi.advanceTimersByTimeAsync(1_201_000)
  expect(steps).toEqual(['keep drafts'])
  await vi.advanceTimersByTimeAsync(1000)
  expect(steps).toEqual(['keep drafts', 'reload'])
})
