import { expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { entityService } from './entityService'

const zone = { _class: 'com.halvestor.tulan.model.company.Zone', name: 'Depot', zoneType: '' }
const withPlaces = { ...zone, locations: [{ _id: 'l1' }] }

it.each<[string, boolean, object, object]>([
  ['what the server has completed', true, withPlaces, { locations: [{ _id: 'l1', name: 'Hall' }] }],
  ['a class by its short name', true, zone, { _class: '.Zone' }],
  ['a record without what was empty', true, { ...zone, closed: false, tags: [] }, {}],
  ['the time of the server', true, { ...zone, creationDate: 5 }, { creationDate: 7 }],
  ['another text', false, zone, { name: 'Yard' }],
  ['another class', false, zone, { _class: '.Area' }],
  ['a longer list', false, withPlaces, { locations: [{ _id: 'l1' }, { _id: 'l2' }] }],
  ['a missing value', false, { ...zone, floor: 2 }, {}],
  ['a figure that was zero', false, { ...zone, floor: 0 }, { floor: 2 }],
  ['what was left unticked', false, { ...zone, closed: false }, { closed: true }],
])('a new record whose answer was lost is found: %s: %s', async (what, isFound, sent, stored) => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const server = testServer(({ path }) =>
    path.endsWith('/query') ? { body: [{ _id: what, _class: '.Zone', name: 'Depot', ...stored }] } : null,
  )
  const created = entityService.create<object>('zone', sent)
  if (isFound) expect(await created).toMatchObject({ _id: what })
  else await expect(created).rejects.toMatchObject({ status: 0 })
  expect(server.seen[1]!.body).toMatchObject({ createdByActorIds: ['me'] })

  // The next one with the same contents is another record.
  await expect(entityService.create<object>('zone', sent)).rejects.toThrow()
})

it('a record that was answered before a reload is not the missing one', async () => {
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const stored = ['answered', 'missing'].map((_id) => ({ _id, name: 'Depot' }))
  testServer(({ path }) => ({ body: path.endsWith('/query') ? stored : stored[0] }))
  await entityService.create('zone', { name: 'Depot' })
  vi.resetModules()
  vi.doMock('@/core/page', () => ({ page }))
  const { findCreated } = await import('./findCreated')
  expect(await findCreated('zone', { name: 'Depot' })).toMatchObject({ _id: 'missing' })
})
