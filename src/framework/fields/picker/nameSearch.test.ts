/*
 * Checks `findByName` with `customPostRequest` mocked: how groups get their headings, and which
 * records are left when a search is limited to companies.
 */
import { expect, test, vi } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { entityService } from '@/core/records/entityService'
import { typeInfo } from '@/core/records/typeInfo'
import { addTexts, useTexts } from '@/ui/translate'
import { findByName } from './nameSearch'

test('groups whose own text is missing are called like the records in them', async () => {
  addTexts('en', { INCIDENT: { MULTIPLE_NAME: 'Incidents' }, PERMIT: { LIST: 'Permits' } })
  await useTexts('en')
  typeInfo.setTypeInfo('PERMIT', { name: 'PERMIT.LIST' })
  const group = (name: string, type: string) => ({ name, entities: [{ _id: name, name, type }] })
  vi.spyOn(entityService, 'customPostRequest').mockResolvedValue([
    group('INCIDENT.MULTIPLE_NAME', 'INCIDENT'),
    group('ACTIVITYPERMISSION.MULTIPLE_NAME', 'PERMIT'),
  ])
  // `findText` has nothing for the second group, so its heading comes from the type of its first
  // entity: PERMIT, whose type info leads to the text 'Permits'.
  expect((await findByName('press')).map(({ groupName }) => groupName)).toEqual(['Incidents', 'Permits'])
})

test('of some companies it finds what is theirs, what they share and what belongs to nobody', async () => {
  const records = [
    { _id: 'own', companyRef: { _id: 'c1' } },
    { _id: 'shared', companyRefs: [{ _id: 'c2' }, { _id: 'c1' }] },
    { _id: 'everybody', companyRefs: null },
    { _id: 'others', companyRef: { _id: 'c2' } },
    { _id: 'sharedByOthers', companyRefs: [{ _id: 'c2' }] },
  ]
  // A refused query counts as no records. 'unseen' then has no record to tell whose it is and is
  // dropped, while the answer for 'place' still counts.
  testServer(({ path }) => (path === 'tulan/secret/query' ? { status: 403 } : { body: records }))
  for (const address of ['place', 'secret'])
    typeInfo.setTypeInfo(address, { name: address, address: address as 'zone' })
  const entities = [...records.map(({ _id }) => ({ _id, type: 'place' })), { _id: 'unseen', type: 'secret' }]
  vi.spyOn(entityService, 'customPostRequest').mockResolvedValue([{ name: 'all', entities }])
  // 'Inspected' has no address here, so `searchWithin` adds nothing and the records come from the
  // mocked search.
  const found = await findByName('depot', { classes: ['Inspected'], companyIds: ['c1'] })
  expect(found.map(({ _id }) => _id)).toEqual(['own', 'shared', 'everybody'])
})
