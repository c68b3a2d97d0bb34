// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

test('a report goes only to those who may read it, and by mail only from them', async () => {
  const admin = await server.signIn('admin')
  const { data } = await admin.post('tulan/near-miss/query', { pageSize: 1 })
  const [{ _id }] = (data as { list: [StoredRecord] }).list
  const report = `tulan/near-miss/${_id}/pdf`
  expect((await admin.get(report)).headers.get('Content-Type')).toBe('application/pdf')

  const mail = (client: typeof admin, report: string) =>
    client.post('tulan/report-mail', { report, recipients: ['a@b.example'] })
  const stranger = await server.signIn('plant')
  // The first sender may not read the report, the second address leads to another host, and the
  // third stays below `rest` but is no PDF.
  const refused = [mail(stranger, report), mail(admin, '//b.example/x'), mail(admin, 'account')]
  for (const answer of refused) expect((await answer).status).toBe(404)
  // This has to come before the mail that succeeds, as the outbox keeps what was sent: one mail at
  // the end means that the three refused ones left nothing.
  expect(server.get().outbox).toEqual([])

  await mail(admin, report)
  expect(server.get().outbox).toMatchObject([{ to: 'a@b.example' }])
})
