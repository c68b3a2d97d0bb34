/*
 * Follows one guard on an abstract parent state through its three answers: refuse, redirect and
 * let pass. It is asked on the first page, on later navigations and again when links are drawn.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { createLink } from '@/framework/renderers/markup'
import { events } from '@/ui/events'
import { textOf } from '@/ui/html'
import { registerGuard } from './guards'
import { go, registerStates, startRouter, useState } from './router'
import UiView from './UiView.vue'

test('a guard refuses or redirects before anything is read, also on the first page', async () => {
  const read = vi.fn()
  const failed = vi.fn()
  events.on('state-change-error', failed)
  registerStates([
    { name: 'home', url: '/home' },
    { name: 'own', url: '/own' },
    { name: 'person', abstract: true, url: '/person/:id', resolve: { person: read } },
    { name: 'person.main', url: '' },
  ])
  registerGuard({
    entering: 'person',
    // 'me' is sent to 'own', 'other' is refused, and another id finds no entry, so undefined lets
    // it pass.
    beforeResolve: ({ params: { id } }) => ({ me: { state: 'own' }, other: false as const })[id!],
  })
  const state = useState()
  location.hash = '#/person/other'
  mount(UiView)
  startRouter()
  // On the first page there is nothing to stay on, so the refusal leads to 'home'.
  await vi.waitFor(() => expect(state.name).toBe('home'))

  expect(await go('person.main', { id: 'other' })).toBe(false)
  expect([state.name, location.hash]).toEqual(['home', '#/home'])
  await go('person.main', { id: 'me' })
  expect(state.name).toBe('own')
  // The guard's hook has priority 1001, ahead of the resolves at 1000.
  expect(read).not.toHaveBeenCalled()
  expect(failed).not.toHaveBeenCalled()

  await go('person.main', { id: 'colleague' })
  expect(state.name).toBe('person.main')

  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const linked = ['me', 'other', 'colleague'].filter((id) => {
    const link = createLink({ address: ['person', id], name: 'Ada' })
    expect(textOf(link)).toBe('Ada')
    return String(link).includes('<a')
  })
  // A redirect still leads somewhere, so just the refused address loses its link.
  expect(linked).toEqual(['me', 'colleague'])
  page.user = undefined
})
