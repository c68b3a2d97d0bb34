import { expect, it, vi } from 'vitest'
import { rest } from '@/core/http/myrest'
import { drugs } from './drugService'

vi.mock('@/core/http/myrest')

it('reads the drugs once, and again only after a failure', async () => {
  vi.mocked(rest).mockRejectedValueOnce(new Error('500'))
  expect(await drugs()).toEqual([])
  vi.mocked(rest).mockResolvedValueOnce([{ _id: 'd1', name: 'Parol' }])
  expect(await drugs()).toEqual([{ _id: 'd1', name: 'Parol', id: 'd1', text: 'Parol' }])
  await drugs()
  expect(rest).toHaveBeenCalledTimes(2)
})
