/*
 * Checks how a creation whose answer was lost still finds its record. The test server answers only
 * the query, so create has to recognise its record among this user's recent ones by comparing
 * contents. Ids that have been answered once are remembered in the module and in sessionStorage,
 * which is why a second identical creation must fail, also after a reload.
 */
import { expect, it, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { entityService } from './entityService'

const zone = { _class: 'com.halvestor.tulan.model.company.Zone', name: 'Depot', zoneType: '' }
/**
 * The owner carries an id, so only that id is compared: the stored reference may lack the
 * description and name another type.
 */
const ofIncident = {
  ...zone,
  relatedEntityRef: { _id: 'i1', _class: '.Incident', type: 'ACCIDENT', description: 'A fall' },
}
const withPlaces = { ...zone, locations: [{ _id: 'l1' }] }

// Columns: title, whether it is found, what is sent, and what the stored record has beyond or
// instead of the defaults. For the much older one, 9e6 less the tolerance of 3.6e6 is 5.4e6, and a
// record made at 7 lies before that.
it.each<[string, boolean, object, object]>([
  ['what the server has completed', true, withPlaces, { locations: [{ _id: 'l1', name: 'Hall' }] }],
  [
    'one that was sent with its owner',
    true,
    ofIncident,
    { relatedEntityRef: { _id: 'i1', type: '.Incident' } },
  ],
  ['one of another owner', false, ofIncident, { relatedEntityRef: { _id: 'i2', type: '.Incident' } }],
  ['one that a colleague works on already', true, { ...zone, state: 'Open' }, { state: 'ActionPlanned' }],
  [
    'one whose action has to be approved',
    true,
    { ...zone, action: { state: 'Open' } },
    { action: { state: 'AwaitingApproval' } },
  ],
  ['a class by its short name', true, zone, { _class: '.Zone' }],
  ['a record without what was empty', true, { ...zone, closed: false, tags: [] }, {}],
  ['the time of the server', true, { ...zone, creationDate: 5 }, { creationDate: 7 }],
  ['one that is much older', false, { ...zone, creationDate: 9e6 }, { creationDate: 7 }],
  ['another text', false, zone, { name: 'Yard' }],
  ['another class', false, zone, { _class: '.Area' }],
  ['a longer list', false, withPlaces, { locations: [{ _id: 'l1' }, { _id: 'l2' }] }],
  ['a missing value', false, { ...zone, floor: 2 }, {}],
  ['a figure that was zero', false, { ...zone, floor: 0 }, { floor: 2 }],
  ['what was left unticked', false, { ...zone, closed: false }, { closed: true }],
])('a new record whose answer was lost is found: %s: %s', async (what, isFound, sent, stored) => {
  // Without a user the search gives an empty list and sends no query.
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  // The title serves as the id, because answered ids outlive a case: a shared one would be passed
  // over from the second case on.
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

it('one whose creation was answered is not the lost one, also after a reload', async () => {
  const template = { name: 'Wall chart', templateRiskDataScope: 'FilledForm' }
  const stored = { _id: 'answered', ...template }
  testServer(() => ({ body: stored }))
  await entityService.create<object>('risk-assessment-print-template', template)

  // Empties the module cache, so that the next import builds its set of answered ids from
  // sessionStorage alone.
  vi.resetModules()
  const reloaded = await import('./entityService')
  const { page } = await import('@/core/page')
  page.user = new SessionUser({ _id: 'me', account: { _id: 'me' } })
  const server = testServer(({ path }) => (path.endsWith('/query') ? { body: { list: [stored] } } : null))
  const create = () => reloaded.entityService.create<object>('risk-assessment-print-template', template)
  await expect(create()).rejects.toThrow()
  expect(server.seen[1]!.body).toMatchObject({ templateRiskDataScope: 'FilledForm' })
})
