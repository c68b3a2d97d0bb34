// @vitest-environment node
import { expect, test } from 'vitest'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('finds records by a part of their name, but none that the user may not list', async () => {
  const found = async (account: string) => {
    const client = await server.signIn(account)
    const { data } = await client.post('tulan/search-everywhere/query', { text: 'KAYNAK' })
    return (data as { entities: { name: string }[] }[]).flatMap(({ entities }) => entities[0]!.name)
  }
  expect(await found('admin')).toEqual(expect.arrayContaining(['Kaynak', 'Kaynak Atölyesi']))
  expect(await found('security')).toEqual([])
})
