/*
 * Shows that the page context follows the page that is really open: a failed navigation gives back
 * the earlier context, and a page without an employee clears it.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { clearPageContext, pageContext } from '@/core/context'
import { followPageRecords } from './pageRecords'
import { go, registerStates, startRouter, useState } from './router'
import UiView from './UiView.vue'

test('a page that did not open leaves nobody behind for whom the next record would be made', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  registerStates([
    { name: 'home', url: '/home' },
    {
      name: 'person',
      abstract: true,
      url: '/person/:id',
      resolve: { employee: async ({ params }) => ({ _id: params.id }) },
      onEnter({ employee }) {
        clearPageContext()
        Object.assign(pageContext, { employee })
      },
    },
    { name: 'person.main', url: '' },
    { name: 'person.file', url: '/file', resolve: { file: () => Promise.reject(new Error('500')) } },
  ])
  // Its hooks have to be in place before the first navigation starts.
  followPageRecords()
  mount(UiView)
  startRouter()
  const state = useState()
  await go('person.main', { id: 'shown' })
  await vi.waitFor(() => expect(state.name).toBe('person.main'))

  // A page may put more there once it is open.
  Object.assign(pageContext, { form: 'shown' })
  // The parent is entered first and puts 'other' into the context; then `file` fails. The copy
  // taken at the start brings back 'shown' and also `form`, which was added after opening.
  expect(await go('person.file', { id: 'other' })).toBe(false)
  expect([state.params.id, pageContext]).toEqual(['shown', { employee: { _id: 'shown' }, form: 'shown' }])
  await go('person.main', { id: 'other' })
  expect(pageContext.employee?._id).toBe('other')
  await go('home')
  expect(pageContext.employee).toBeUndefined()
})
