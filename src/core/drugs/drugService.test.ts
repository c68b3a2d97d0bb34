/*
 * Checks how long an answer of the drug list is kept, with `rest` mocked so that its calls can be
 * counted.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { offline } from '@/core/http/hooks'
import { rest } from '@/core/http/myrest'
import { drugs } from './drugService'

vi.mock('@/core/http/myrest')
afterEach(() => vi.restoreAllMocks())

it('reads the drugs once, and again after a failure or what a device without connection said', async () => {
  vi.mocked(rest).mockRejectedValueOnce(new Error('500'))
  expect(await drugs()).toEqual([])
  const isOffline = vi.spyOn(offline, 'isOffline').mockReturnValue(true)
  vi.mocked(rest).mockResolvedValueOnce([])
  expect(await drugs()).toEqual([])
  isOffline.mockReturnValue(false)
  vi.mocked(rest).mockResolvedValueOnce([{ _id: 'd1', name: 'Parol' }])
  expect(await drugs()).toEqual([{ _id: 'd1', name: 'Parol', id: 'd1', text: 'Parol' }])
  await drugs()
  // The failure, the offline answer and the good answer took one call each; the fourth read is
  // served from what was kept.
  expect(rest).toHaveBeenCalledTimes(3)
})
