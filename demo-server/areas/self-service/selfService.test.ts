// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

// Both accounts send the same query, so any difference in the answer comes from who is asking.
test('reminders for one person are read by that person only', async () => {
  const [reminder] = server
    .get()
    .store.all('summary')
    .filter(({ isPersonal }) => isPersonal)
  // Asking by these ids matters, because a query without them hides personal reminders from
  // everybody.
  const relatedEntityIds = (reminder!.relatedEntities as StoredRecord[]).map(({ _id }) => _id)
  const found = async (account: string) => {
    const { data } = await (await server.signIn(account)).post('tulan/summary/query', { relatedEntityIds })
    return (data as { list: StoredRecord[] }).list.map(({ _id }) => _id)
  }
  expect(await found('employee')).toEqual([reminder!._id])
  // Another person gets an empty list rather than a refusal.
  expect(await found('safety')).toEqual([])
})
