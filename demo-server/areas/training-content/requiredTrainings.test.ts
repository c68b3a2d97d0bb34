/*
 * Signs in as an employee and checks how stored records change the answer of the training status
 * route, then asks a file route for byte ranges. One test turns a viewing from open to completed,
 * the next rewrites the strategy of a training and reads which ids remain. The status is fetched
 * over HTTP after each change, because the route computes it from the store at every call.
 */
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

interface Result {
  neededResources: StoredRecord[]
  completedResourcesList: StoredRecord[]
  videosCompleted: boolean
  uncompletedTrainingSpecs: StoredRecord[]
}

test('an employee has watched a video once the viewing is completed', async () => {
  const client = await server.signIn('employee')
  const read = async () => {
    const { data } = await client.get('tulan/velshare/remote-training-status')
    return (data as Result[])[0]!
  }
  const before = await read()
  // At least two videos must still be needed here: one gets an open viewing, the other a completed
  // one.
  const [video, other] = before.neededResources
  const { data } = await client.post('tulan/video-event', { videoRef: { _id: video!._id }, completed: false })
  const event = data as StoredRecord
  await client.post('tulan/video-event', { videoRef: { _id: other!._id }, completed: true })
  const { _id: userId } = event.createdByRef as StoredRecord
  // Both videos are asked for, but only the open viewing may come back. A list of two would fail
  // the match, since arrays are compared by length too.
  const query = { createdByActorIds: [userId], completed: false, videoIds: [video!._id, other!._id] }
  const { data: open } = await client.post('tulan/video-event/query', query)
  expect(open).toMatchObject({ list: [{ _id: event._id }] })

  // An open viewing leaves its video needed, while the completed one has removed the other.
  expect((await read()).neededResources).toEqual([video])
  await client.put('tulan/video-event', { ...event, completed: true })
  const after = await read()
  expect(after).toMatchObject({ neededResources: [], videosCompleted: true })
  // The quiz is still to be passed.
  expect(after.uncompletedTrainingSpecs).toEqual(before.uncompletedTrainingSpecs)
})

test('an employee gets the online trainings that apply to them', async () => {
  const { store } = server.get()
  const client = await server.signIn('employee')
  const read = async () => {
    const { data } = await client.get('tulan/velshare/remote-training-status')
    return (data as { relatedSpec: StoredRecord }[]).map(({ relatedSpec }) => relatedSpec._id)
  }
  const spec = store.get('custom-training-spec', 'TDK')!
  const [group] = store.all('custom-employee-group')
  // Spreads the spec as first read, so each call replaces the strategy of the call before. The
  // class lacks "CompanyScale", as the training would otherwise apply to everyone whatever else
  // the strategy says.
  const onlyFor = (strategy: object) =>
    store.put('custom-training-spec', { ...spec, requirementStrategy: { _class: '.Other', ...strategy } })
  const everywhere = store
    .all('company-container')
    .find(({ _class }) => String(_class).includes('AllCompanies'))!

  expect(await read()).toContain('TDK')
  onlyFor({ dynamicGroupRefs: [{ _id: group!._id }] })
  store.put('custom-employee-group', { ...group!, query: { nameLike: 'Nobody' }, additionalEmployeeIds: [] })
  expect(await read()).not.toContain('TDK')
  onlyFor({ stdGroupSpecRef: { _id: 'NO_SUCH_TEAM' } })
  expect(await read()).not.toContain('TDK')
  onlyFor({ companyContainerRefs: [{ _id: everywhere._id }] })
  expect(await read()).toContain('TDK')
})

// Both ends of a range count, so 0-3 is four bytes. The size is left out of the expected headers,
// which are matched as parts.
test.each([
  ['bytes=0-3', 206, 4, 'bytes 0-3/'],
  ['bytes=-5', 206, 5, 'bytes '],
  ['bytes=99999999-', 416, 0, 'bytes */'],
])('a player gets the part %s of a file: %i', async (range, status, length, told) => {
  const address = `${server.get().url}/rest/sample-video/file/five-steps.webm`
  const answer = await fetch(address, { headers: { Range: range } })
  expect(answer.status).toBe(status)
  expect((await answer.arrayBuffer()).byteLength).toBe(length)
  expect(answer.headers.get('Content-Range')).toContain(told)
})
