/*
 * Checks against a fake server that lookups are filled independently of each other, and that the
 * remaining lists are read only on demand.
 */
import { expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { loadLookups, lookups, nameIn } from './lookups'

it('has what arrived, whatever failed', async () => {
  const item = { _id: '01.11', name: 'Cereals' }
  // One list fails, to show that it stays empty while the others arrive.
  const { seen } = testServer(({ path }) =>
    path.endsWith('subdivisions') ? { status: 500 } : { body: [item] },
  )
  page.releaseVersion = '5.1'
  sharedConstants.setConstants('tr', 'tr-TR')
  loadLookups()
  await vi.waitFor(() => expect(lookups.countries).toEqual({ '01.11': item }))
  expect(lookups).toMatchObject({ naceCodes: { '01.11': item }, videos: { '01.11': item }, subdivisions: {} })
  // The requests follow the order of the wanted lists.
  expect(seen.map(({ path }) => path.replace('tulan/reference/', ''))).toEqual([
    'videos/applicable',
    'nacecodes-as-list',
    'subdivisions',
    'activity-permission-codes',
    'countries',
    'resource-categories/filtered',
  ])

  // Other lists are read for the first name that is shown.
  const name = () => nameIn('immunizations', { _id: '01.11', name: 'Tahıl' })
  // Until the list arrives, the entry's own name is shown.
  expect([name(), name()]).toEqual(['Tahıl', 'Tahıl'])
  await vi.waitFor(() => expect(name()).toBe('Cereals'))
  // Six lists at the start and one for immunizations: asking repeatedly for the name doesn't read
  // its list again.
  expect(seen).toHaveLength(7)
})
