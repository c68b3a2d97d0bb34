/*
 * Checks for which tenant a third-party person is created when the user has one tenant or two. The
 * mocked `openForm` saves at once and reports success, so the whole flow runs without a form.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { page } from '@/core/page'
import { SessionUser } from '@/core/session/sessionUser'
import { openForm } from '@/ui/dialogs/dialogs'
import { openNewPerson } from './newPerson'

vi.mock('@/ui/dialogs/dialogs')
vi.mocked(openForm).mockImplementation(async ({ onSave }) => {
  await onSave()
  return true
})
/**
 * The workplace belongs to `second`. The create request gets its own body back with an id, which
 * `openNewPerson` needs for its reference.
 */
const server = testServer(({ path, body }) => ({
  body:
    path === 'tulan/company/mill' ? { _id: 'mill', ownerId: 'second' } : { _id: 'p', ...(body as object) },
}))
beforeEach(() => {
  clearCache()
  server.seen.length = 0
})

test.each([
  [['first', 'second'], 'second'],
  [['first'], 'first'],
])('with the tenants %j, a visitor of a workplace is made for the %s', async (ownerIds, expected) => {
  page.user = new SessionUser({ _id: 'u', account: { _id: 'u' }, ownerIds })
  const company = { _id: 'mill', name: 'Mill', type: 'COMPANY' }
  await openNewPerson({ allowThirdPartySelection: true, name: 'Hans', company })
  expect(server.seen.at(-1)).toMatchObject({ method: 'POST', body: { name: 'Hans', ownerId: expected } })
})
