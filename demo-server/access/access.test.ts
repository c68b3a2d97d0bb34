// @vitest-environment node
import { expect, test } from 'vitest'
import { recordTypes } from '../records/recordTypes.ts'
import { sampleUserId } from '../seed/accounts.ts'
import { useServer } from '../testing/testServer.ts'
import { recordsOnlyRole } from './roles.ts'

const server = useServer()

/** Trainees see how far they are themselves. */
const openToAll = ['lms-progress/query']

test('a list is refused without the right to it, however it is asked for', async () => {
  const { store } = server.get()
  const user = store.get('user', sampleUserId('safety'))!
  store.put('user', { ...user, managingRoles: [recordsOnlyRole._id] })
  const client = await server.signIn('safety')
  const forms = ['query', 'query/report-with-companyquery']
  const open: string[] = []
  for (const [path, { rights }] of recordTypes) {
    // Only the role's own pattern is asked here, so a list right that the role holds merely
    // through `includedRights` isn't skipped, and its open list would show up below.
    if (!rights.list || recordsOnlyRole.gives(rights.list)) continue
    const answers = await Promise.all(forms.map((form) => client.post(`tulan/${path}/${form}`, {})))
    for (const [index, { status }] of answers.entries())
      if (status !== 403) open.push(`${path}/${forms[index]}`)
  }
  // The exact match works both ways: `lms-progress` must not answer 403 to its plain query, while
  // its report form has to be refused like the others.
  expect(open).toEqual(openToAll)
  expect((await client.get('tulan/stats/REALIZEDINCIDENT/ALL')).status).toBe(403)
}, 60_000)
