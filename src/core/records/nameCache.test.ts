/*
 * Takes the name cache from a list that was never read, through a full read, to the read that
 * missing names set off inside a Vue effect.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { watchEffect } from 'vue'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { clock } from '@/ui/clock'
import { nameCache } from './nameCache'

let server: ReturnType<typeof testServer>
beforeEach(() => {
  clearCache()
  server = testServer()
})

it('shows the names of a table as they arrive, and asks once for those it lacks', async () => {
  expect(nameCache.get('ManagingUser', 'u1')).toBeNull()
  // A miss asks the server only once the list has been read.
  expect(server.seen).toEqual([])

  server.answer = () => ({ body: [{ id: 'u1', name: 'Ayşe İnce' }, { id: 'u2' }] })
  await nameCache.refresh('ManagingUser')
  let shown: (string | null)[] = []
  const stop = watchEffect(() => {
    shown = ['u1', 'u2', 'u3'].map((id) => nameCache.get('ManagingUser', id))
  })
  expect(shown).toEqual(['Ayşe İnce', null, null])

  server.answer = () => ({ body: [{ id: 'u3', name: 'Can Er' }] })
  await vi.waitFor(() => expect(shown).toEqual(['Ayşe İnce', null, 'Can Er']))
  // One name stays unknown, which must not ask on and on.
  await clock.wait(20)
  stop()
  const request = 'tulan/name-list/ManagingUser'
  // The first request is the explicit refresh; the second serves `u2` and `u3` together, both
  // missed in one run of the effect.
  expect(server.seen.map(({ path }) => path)).toEqual([request, request])
  expect(nameCache.select2search('ManagingUser', 'ince')).toEqual([{ id: 'u1', text: 'Ayşe İnce' }])
  // The typed text is matched literally, so `.*` finds no name.
  expect(nameCache.select2search('ManagingUser', '.*')).toEqual([])
})
