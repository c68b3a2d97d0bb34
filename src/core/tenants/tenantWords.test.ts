/*
 * Checks that the first managing entity decides the words: the second row holds an ordinary
 * organization too and still gets the facility words.
 */
import { expect, it } from 'vitest'
import { useRealTexts } from '@/ui/testTexts'
import { SessionUser } from '../session/sessionUser'
import { tenantWord, useTenantWords } from './tenantWords'

it.each([
  [['.ManagingOrganization'], 'Firma', 'Sözleşmeler'],
  [['.ManagingSelfOrganization', '.ManagingOrganization'], 'Tesis', 'İş kapsamları'],
  [[], 'Firma', 'Sözleşmeler'],
])('%j calls its companies "%s" and its contracts "%s"', async (classes, company, contracts) => {
  await useRealTexts('tr')
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  const tenants = classes.map((_class) => ({ _id: _class, _class }))
  // With no tenants the variant is undefined, so the third row falls back to the company words.
  user.setManagingEntities(tenants, {})
  useTenantWords(user)
  expect([tenantWord('COMPANY'), tenantWord('CONTRACTS')]).toEqual([company, contracts])
})
