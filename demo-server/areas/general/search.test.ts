// @vitest-environment node
import { expect, test } from 'vitest'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('finds records by a part of their name, but none that the user may not list', async () => {
  const found = async (account: string) => {
    const client = await server.signIn(account)
    const { data } = await client.post('tulan/search-everywhere/query', { text: 'KAYNAK' })
    // The first entity stands for its whole group. The assertion on it holds because search drops
    // groups without entities.
    return (data as { entities: { name: string }[] }[]).flatMap(({ entities }) => entities[0]!.name)
  }
  // The text is sent in capitals and the names are not, so this also covers the folding of case on
  // both sides.
  expect(await found('admin')).toEqual(expect.arrayContaining(['Kaynak', 'Kaynak Atölyesi']))
  expect(await found('security')).toEqual([])
})

test('leaves out parts of records and what the tenant has no module for', async () => {
  const found = async (account: string, text: string) => {
    const client = await server.signIn(account)
    const { data } = await client.post('tulan/search-everywhere/query', { text })
    // The type tells the record class of a hit; results whose entities carry no type are told
    // apart by the class of the group.
    return (data as { _class: string; entities: { type: string }[] }[]).map(
      ({ _class, entities }) => entities[0]?.type ?? _class,
    )
  }
  const types = await found('admin', 'yangın')
  expect(types).toContain('com.halvestor.tulan.model.checklist.spec.ChecklistSpec')
  expect(types).not.toContain('com.halvestor.tulan.model.checklist.spec.ChecklistSpecItem')
  // Both accounts send the same text, so the difference lies in the account and its tenant, not in
  // the wording.
  expect(await found('plant', 'quality')).not.toEqual([])
  expect(await found('pharma', 'quality')).toEqual([])
})

test('names its groups by texts that the client has', async () => {
  const client = await server.signIn('pharma')
  const { data } = await client.post('tulan/search-everywhere/query', { text: 'dergi' })
  // The second name is derived from the path pharma/literature-scan, whose hyphen has to become an
  // underscore.
  expect((data as { name: string }[]).map(({ name }) => name)).toEqual(
    expect.arrayContaining(['CRAWL_BUCKET.MULTIPLE_NAME', 'LITERATURE_SCAN.MULTIPLE_NAME']),
  )
})
