/*
 * Checks both ways by which a page hears from `Push`: long polling, with messages sent during and
 * between polls, and a socket that asks for the handshake.
 */
import { expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { sampleUserId } from '../seed/accounts.ts'
import { useServer } from '../testing/testServer.ts'

const server = useServer()

test('a polling page gets its own messages, also those from between two polls', async () => {
  const { push } = server.get()
  const poll = (client = server.newClient()) => client.send('GET', 'httpatmosphere')
  expect((await poll()).status).toBe(401)

  const client = await server.signIn('safety')
  const first = poll(client)
  // Sending before the poll is registered would queue the message, and the waiting answer would go
  // untested.
  await expect.poll(() => push.listeners(sampleUserId('safety'))).toBe(1)
  push.send(sampleUserId('doctor'), { type: 'FOREIGN' })
  push.send(sampleUserId('safety'), { type: 'FIRST' })
  // `FIRST` has already emptied the set of waiting polls, so this one is kept in `missed` until
  // the second poll.
  push.send(sampleUserId('safety'), { type: 'SECOND' })
  expect([(await first).data, (await poll(client)).data]).toEqual([{ type: 'FIRST' }, { type: 'SECOND' }])
})

test('a page that asks for the handshake gets it first', async () => {
  const { cookie } = await server.signIn('safety')
  const address = `${server.get().url.replace('http', 'ws')}/wsatmosphere?X-atmo-protocol=true`
  const page = new WebSocket(address, { headers: { cookie } })
  expect(String(await new Promise((resolve) => page.once('message', resolve)))).toMatch(/^[\w-]+\|0\|X\|$/)
  page.close()
})
