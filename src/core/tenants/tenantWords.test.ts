import { expect, it } from 'vitest'
import { addTexts } from '@/ui/translate'
import { SessionUser } from '../session/sessionUser'
import { tenantWord, useTenantWords } from './tenantWords'
import texts from '../session/texts/tr.json'

it.each([
  [['.ManagingOrganization'], 'Firma', 'Sözleşmeler'],
  [['.ManagingSelfOrganization', '.ManagingOrganization'], 'Tesis', 'İş kapsamları'],
  [[], 'Firma', 'Sözleşmeler'],
])('%j calls its companies "%s" and its contracts "%s"', (classes, company, contracts) => {
  addTexts('tr', texts)
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  const tenants = classes.map((_class) => ({ _id: _class, _class }))
  user.setManagingEntities(tenants, {})
  useTenantWords(user)
  expect([tenantWord('COMPANY'), tenantWord('CONTRACTS')]).toEqual([company, contracts])
})
