/*
 * Mounts the machinery picker against a test server and checks the small text of an option: it
 * names the company when machines of all companies are listed, and leaves it out when the field is
 * bound to one.
 */
import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { registerModules } from '@/framework/declaration/registerModules'
import { testField } from '@/framework/fields/testField'
import { useRealTexts } from '@/ui/testTexts'
import './MachinerySelectWithNameLike.vue'
import machineryModule from './module'

registerModules({ machineryModule })
enableAutoUnmount(afterEach)

const companyRef = { _id: 'c1', name: 'Mill' }
const forklift = { _id: 'm1', name: 'Forklift', internalUniqueName: 'F-1', state: 'GOOD', companyRef }

test.each([
  ['all companies', {}, 'F-1 · Good · Mill'],
  ['one company', { company: companyRef }, 'F-1 · Good'],
])('machines of %s show what tells them apart', async (_, settings, details) => {
  await useRealTexts('en')
  // Both cases get the same forklift, so only the settings can make the texts differ.
  testServer(() => ({ body: { list: [forklift] } }))
  const field = testField('machinery-select-multiple', [], settings)
  const input = await vi.waitFor(() => field.view.get('input:not([type=hidden])'))
  await input.trigger('focus')
  await input.trigger('keydown', { key: 'ArrowDown' })
  // Looked up in the whole document, not in the mounted view as the input is.
  await vi.waitFor(() => expect(document.querySelector('[role=option] small')?.textContent).toBe(details))
})
