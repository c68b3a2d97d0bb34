// @vitest-environment node
import { expect, test } from 'vitest'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

/**
 * The tests below read the sample records straight from this server's store and act on it through
 * signed-in clients.
 */
const server = useServer()
const published = () =>
  server
    .get()
    .store.all('lms-course')
    .find(({ state, archived }) => state === 'Published' && !archived)!

// The set drops repeated classes, so 8 counts distinct item types, not items. The estimate is in
// seconds and the required time in milliseconds, hence the factor of 1000.
test('the sample course has every type of item, and enough of them for the time that it asks', () => {
  const { flattenedCourseItems, estimatedMinDurationSec, requiredTotalActiveDurationMs } = published()
  expect(new Set((flattenedCourseItems as StoredRecord[]).map(({ _class }) => _class)).size).toBe(8)
  expect(Number(estimatedMinDurationSec) * 1000).toBeGreaterThanOrEqual(Number(requiredTotalActiveDurationMs))
})

test('a course that trainees have begun is revised, and can go back until they begin the revision', async () => {
  const admin = await server.signIn('admin')
  const { store } = server.get()
  const course = published()
  const isInUse = async () =>
    (await admin.get(`tulan/lms-course/${course._id}/has-non-preview-enrollments`)).data
  // The id of the run is built from the course id, so enrolling twice in one course replaces the
  // first run, and the test can later remove a run by name.
  const enroll = (_id: string, fields: object) =>
    store.put('lms-enrollment', {
      _id: `run of ${_id}`,
      ownerId: course.ownerId,
      lmsCourseRef: { _id },
      ...fields,
    })

  // A preview alone leaves the course unused; the same run stored as a real one makes it count.
  enroll(course._id, { authoringPreview: true })
  expect(await isInUse()).toBe(false)
  enroll(course._id, { authoringPreview: false })
  expect(await isInUse()).toBe(true)

  const revision = (await admin.put('tulan/lms-course/revision', course)).data as StoredRecord
  expect(revision).toMatchObject({ state: 'Draft', revisionNumber: 3, archived: false })
  // No preview flag is given here, and a missing flag counts as a real run. That run belongs to
  // the later revision, so going back is refused with 409 until it is removed. The run of the
  // earlier course itself doesn't stand in the way.
  enroll(revision._id, {})
  expect((await admin.put('tulan/lms-course/revision/rollback', course)).status).toBe(409)
  store.remove('lms-enrollment', `run of ${revision._id}`)
  const back = await admin.put('tulan/lms-course/revision/rollback', course)
  expect(back.data).toMatchObject({ _id: course._id, archived: false })
})

test('trainees see the files and videos of published courses, and no others', async () => {
  const items = published().flattenedCourseItems as Record<string, { _id: string } | undefined>[]
  // Takes the first item that has the field. The sample course must hold both a PDF and a video,
  // or this throws before any request is made.
  const idOf = (field: string) => items.find((item) => item[field])![field]!._id
  const [pdf, video] = [idOf('pdfResourceRef'), idOf('videoRef')]
  const other = server
    .get()
    .store.all('resource/managed-resource')
    .find(({ name }) => name === 'Yıllık çalışma planı.pdf')!._id

  const employee = await server.signIn('employee')
  const visitor = server.newClient()
  await visitor.get('tulan-status/info')
  const content = 'tulan/tokened-content/sample-trainee'
  const statuses = (paths: string[], client = visitor) =>
    Promise.all(paths.map(async (path) => (await client.get(path)).status))

  // The fifth path asks for a file that no course shows. The last one asks for a file that is
  // shown, but names a file's id as the course, so no course is left to search and the answer is
  // 404 as well.
  expect(
    await statuses([
      `${content}/managed-resource/binary/${pdf}/${published()._id}`,
      `${content}/managed-resource/data/${pdf}`,
      `${content}/video-resource/${video}`,
      `${content}/video-resource/${video}/playback-url`,
      `${content}/managed-resource/data/${other}`,
      `${content}/managed-resource/binary/${pdf}/${other}`,
    ]),
  ).toEqual([200, 200, 200, 200, 404, 404])
  // Somebody signed in as an employee reaches the same content through the ordinary addresses,
  // with the same limit on files outside the courses.
  expect(
    await statuses(
      [
        `tulan/resource/binary-resource/${pdf}`,
        `tulan/video-resource/${video}`,
        `tulan/resource/binary-resource/${other}`,
      ],
      employee,
    ),
  ).toEqual([200, 200, 404])
})
