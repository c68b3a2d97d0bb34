// @vitest-environment node
import { expect, test } from 'vitest'
import type { Reference } from '../../context.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

/** Follows a link as its receiver does, who has no account. */
async function open(link: string) {
  const visitor = server.newClient()
  // Opens the session that the content routes require.
  await visitor.get('tulan-status/info')
  // The token must stand at the very end of the link. If the pattern does not match, the text
  // "undefined" is sent as the token and the checks on the answer fail.
  const token = /\/tokened#\/employee-training\/([\w-]+)$/.exec(link)?.[1]
  return visitor.get(`tulan/tokened-content/${token}/employee-training`)
}

test('whoever is called to a training gets a link of their own that opens it', async () => {
  const { store, outbox } = server.get()
  const client = server.newClient()
  await client.signIn('admin')
  const call = await client.post('tulan/custom-training-spec/training-call/perform/TDK', [])
  expect(call.status).toBe(200)
  const links = outbox.map(({ secret }) => secret)
  // With a single link the next check, that all differ, would prove nothing.
  expect(links.length).toBeGreaterThan(1)
  expect(new Set(links).size).toBe(links.length)
  // The array must match in length, so the link lists this training and nothing else.
  expect(await open(links[0]!)).toMatchObject({ status: 200, data: [{ relatedSpec: { _id: 'TDK' } }] })

  // Needs a seeded session that is synchronous and not yet completed, with at least one attendee.
  const session = store.all('training').find(({ remoteTrainingInfo, completed }) => {
    return !completed && (remoteTrainingInfo as { synchronous?: boolean } | undefined)?.synchronous
  })!
  const [attendee] = session.attendeeRefs as Reference[]
  const live = await client.post('tulan/training/create-sync-training', {
    trainingSessionId: session._id,
    callTypes: { SMS: [attendee!._id] },
  })
  // Here the link is taken from the answer itself, not from the outbox.
  const { callResultsForTrainees } = live.data as { callResultsForTrainees: { url: string }[] }
  expect((await open(callResultsForTrainees[0]!.url)).status).toBe(200)
})
