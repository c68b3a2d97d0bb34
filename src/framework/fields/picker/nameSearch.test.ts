import { expect, test, vi } from 'vitest'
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
  expect((await findByName('press')).map(({ groupName }) => groupName)).toEqual(['Incidents', 'Permits'])
})
