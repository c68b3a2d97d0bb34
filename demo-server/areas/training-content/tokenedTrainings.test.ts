// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { issueToken } from '../../session/contentTokens.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

/**
 * The first request gives the client its session. Without it, content is refused with an empty
 * body, as a test below shows.
 */
async function visitor() {
  const client = server.newClient()
  await client.get('tulan-status/info')
  return client
}
const content = (token: string, path: string) => `tulan/tokened-content/${token}/${path}`

// A token opens only the kind of page it was issued for. A guessed token is answered like one of
// the wrong kind, while an expired one is told apart. The last row has a valid token, but its path
// is not among those served to tokens.
test.each([
  ['sample-trainee', 'employee-training', 200, undefined],
  ['sample-trainee', 'employee-info', 401, 'TOKEN_NOT_SUITABLE'],
  ['sample-employee', 'employee-info', 200, undefined],
  ['sample-employee', 'employee-training', 401, 'TOKEN_NOT_SUITABLE'],
  ['sample-worker', 'subcontractor-employee-info', 200, undefined],
  ['sample-worker', 'employee-info', 401, 'TOKEN_NOT_SUITABLE'],
  ['sample-expired', 'employee-training', 401, 'TOKEN_EXPIRED'],
  ['guessed', 'employee-training', 401, 'TOKEN_NOT_SUITABLE'],
  ['sample-trainee', 'company/query', 404, 'NO_DATA_FOUND'],
])('the token %s asked for %s answers %i', async (token, path, status, Def) => {
  const answer = await (await visitor()).get(content(token, path))
  expect(answer.status).toBe(status)
  if (Def) expect(answer.data).toMatchObject({ Def })
})

test('without a session the refusal is empty', async () => {
  const answer = await server.newClient().get(content('sample-trainee', 'employee-training'))
  expect(answer).toMatchObject({ status: 401, data: '' })
})

test("a trainee reaches neither another one's quiz nor videos of other trainings", async () => {
  const { store } = server.get()
  const client = await visitor()
  const trainings = (await client.get(content('sample-trainee', 'employee-training'))).data
  const [{ neededResources }] = trainings as [{ neededResources: StoredRecord[] }]
  const [video] = neededResources
  // A copy under a new id that no training refers to. It is in the store, so the 404s below come
  // from the check on the trainee's own videos and not from a missing record.
  const other = store.put('video-resource', { ...video!, _id: 'f'.repeat(24) })
  const playback = (id: string) => client.get(content('sample-trainee', `video-resource/${id}/playback-url`))
  expect((await playback(video!._id)).status).toBe(200)
  expect((await playback(other._id)).status).toBe(404)
  const watched = { videoRef: { _id: other._id }, completed: true }
  expect((await client.post(content('sample-trainee', 'video-event'), watched)).status).toBe(404)

  const noted = { _id: 'e'.repeat(24), videoRef: { _id: video!._id }, completed: true }
  // Sending the same id twice must succeed both times and leave one record, so that a client can
  // repeat a request.
  for (const _time of [1, 2])
    expect((await client.post(content('sample-trainee', 'video-event'), noted)).status).toBe(200)
  expect(store.all('video-event').filter(({ _id }) => _id === noted._id)).toHaveLength(1)

  // Names a quiz spec but no training, which is not enough to be given its questions.
  const anyQuiz = { quizSpecRef: { _id: store.all('quiz-spec')[0]!._id } }
  expect((await client.post(content('sample-trainee', 'create-quiz'), anyQuiz)).status).toBe(404)
  const wish = { relatedEntityRef: { _id: 'TDK' } }
  const { data: quiz } = await client.post(content('sample-trainee', 'create-quiz'), wish)
  // A valid token of somebody else, so the refusal is about whose quiz it is. The other person
  // tries first, while the quiz is still unsaved; the trainee's own attempt then shows that the
  // quiz itself was in order.
  const token = issueToken(store, { type: 'EMPLOYEE_TRAINING', person: store.all('employee')[3]! })
  expect((await client.post(content(token, 'save-quiz'), quiz)).status).toBe(404)
  expect((await client.post(content('sample-trainee', 'save-quiz'), quiz)).status).toBe(200)
})
