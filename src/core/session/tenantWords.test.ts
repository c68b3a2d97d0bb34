/*
 * Checks that the first of a user's tenants alone decides the wording, and that a user without
 * tenants gets the words of a service provider.
 */
import { afterEach, expect, it } from 'vitest'
import { page } from '@/core/page'
import { addTexts } from '@/ui/translate'
import { SessionUser } from './sessionUser'
import { tenantWord } from './tenantWords'
import texts from './texts/tr.json'

afterEach(() => {
  page.user = undefined
})

// In the second row `osgb` is false for the first tenant; the `.ManagingOrganization` after it has
// no say.
it.each([
  [['.ManagingOrganization'], 'Firma', 'Sözleşmeler'],
  [['.ManagingSelfOrganization', '.ManagingOrganization'], 'Tesis', 'İş kapsamları'],
  [[], 'Firma', 'Sözleşmeler'],
])('%j calls its companies "%s" and its contracts "%s"', (classes, company, contracts) => {
  addTexts('tr', texts)
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  const tenants = classes.map((_class) => ({ _id: _class, _class }))
  user.setManagingEntities(tenants, {})
  page.user = user
  expect([tenantWord('COMPANY'), tenantWord('CONTRACTS')]).toEqual([company, contracts])
})
