// @vitest-environment node
import { expect, test } from 'vitest'
import {
  lmsItemIdOf,
  lmsItemTypeOf,
  LmsPdfRangeItem,
  LmsVideoItem,
  type LmsCourseItem,
} from '../../../src/features/lms/course/lmsItemModel.ts'
import type { Reference } from '../../context.ts'
import type { StoredRecord } from '../../records/store.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()
/**
 * Picks the sample course that can be begun: a run can't start on a course that is archived or not
 * published.
 */
const published = () =>
  server
    .get()
    .store.all('lms-course')
    .find(({ state, archived }) => state === 'Published' && !archived)!

/**
 * Builds what a client sends for one step. The progress class is looked up from the item, because
 * the server refuses an action whose class doesn't fit its item.
 */
const actionOn = (
  run: StoredRecord,
  item: LmsCourseItem,
  runtimeActionHint: string,
  fields: object = {},
) => ({
  _class: lmsItemTypeOf(item)!.progressClass,
  enrollmentRef: { _id: run._id },
  itemRef: { _id: lmsItemIdOf(item) },
  runtimeActionHint,
  ...fields,
})

// Follows one run from its start to its end, then checks the training lists and the audit trail.
// The steps build on each other: the counts and the order of events at the end depend on each
// action before them.
test('a run is derived from what its trainee does, and is nobody else’s', async () => {
  const employee = await server.signIn('employee')
  const safety = await server.signIn('safety')
  const { store } = server.get()
  const course = published()
  const items = course.flattenedCourseItems as LmsCourseItem[]
  const begin = async () =>
    (await employee.post('tulan/lms-enrollment', { lmsCourseRef: { _id: course._id } })).data as StoredRecord
  const run = await begin()
  // Beginning again returns the same run instead of a second one, and leaves an event of its own
  // in the trail.
  expect(await begin()).toMatchObject({ _id: run._id, totalItemCount: items.length })
  const act = async (item: LmsCourseItem, hint: string, fields?: object) =>
    (await employee.post('tulan/lms-progress', actionOn(run, item, hint, fields))).data

  const pdf = items.find(({ _class }) => _class === LmsPdfRangeItem)!
  // The PDF is split into two slots, 0 and 1. Completing slot 0 leaves the item in progress; only
  // the last slot, 1, completes it.
  const page = (slot: number) => ({
    runtimePdfPlaybackSlotIndexZeroBasedHint: slot,
    runtimePdfPlaybackSlotCountTotalHint: 2,
  })
  expect(await act(pdf, 'STEP_ENTERED')).toMatchObject({ progressStatus: 'IN_PROGRESS' })
  expect(await act(pdf, 'STEP_COMPLETED', page(0))).toMatchObject({
    progressStatus: 'IN_PROGRESS',
    lastCompletedPdfPlaybackSlotIndex: 0,
  })
  expect(await act(pdf, 'STEP_COMPLETED', page(1))).toMatchObject({ progressStatus: 'COMPLETED' })
  const video = items.find(({ _class }) => _class === LmsVideoItem)!
  // The video is completed and then rolled back, so it is in progress again. Only the PDF still
  // counts, which gives a completed count of 1.
  await act(video, 'STEP_COMPLETED')
  expect(await act(video, 'SEGMENT_ROLLBACK')).toMatchObject({ progressStatus: 'IN_PROGRESS' })
  expect(store.get('lms-enrollment', run._id)).toMatchObject({ completedItemCount: 1 })

  const query = { enrollmentIds: [run._id] }
  // Two items were touched, so there are two progress records, however many actions each of them
  // got.
  expect((await employee.post('tulan/lms-progress/query', query)).data).toMatchObject({ list: [{}, {}] })
  // The run exists, but belongs to another trainee, and the answer is the same 404 as for an
  // unknown run.
  expect((await safety.post('tulan/lms-progress', actionOn(run, pdf, 'STEP_COMPLETED'))).status).toBe(404)
  const end = { _id: run._id, enrollmentStatus: 'COMPLETED' }
  expect((await safety.put('tulan/lms-enrollment', end)).status).toBe(404)
  expect((await employee.put('tulan/lms-enrollment', end)).data).toMatchObject(end)

  // Those who are called to a course, or have begun it, have it among their trainings.
  const trainings = async () => (await employee.get('tulan/velshare/remote-training-status')).data
  expect(await trainings()).toContainEqual(
    expect.objectContaining({ completedLmsCourses: [expect.objectContaining({ _id: course._id })] }),
  )
  const admin = await server.signIn('admin')
  // The function reads the trainee declared below it, which works because it is first called after
  // that declaration.
  const call = async () =>
    (await admin.post(`tulan/lms-course/training-call/perform/${course._id}`, [trainee._id])).data
  const trainee = run.traineeRef as Reference
  expect(await call()).toMatchObject({ numberOfEmployeesTrainingRequired: 0 })
  // Removing straight from the store leaves the events of the run in place, so the trail can still
  // be queried below. Without the run, the same call now counts the trainee as one who needs the
  // training.
  store.remove('lms-enrollment', run._id)
  expect(await call()).toMatchObject({ numberOfEmployeesTrainingRequired: 1 })
  expect(await trainings()).toContainEqual(
    expect.objectContaining({ uncompletedLmsCourses: [expect.objectContaining({ _id: course._id })] }),
  )

  // The two completed pages and the video give three completed steps in a row. The refused
  // requests of the other user left no event, since they failed before anything was noted.
  const trail = (await admin.post('tulan/lms-audit/query', query)).data as { list: StoredRecord[] }
  expect(trail.list.map(({ actionType }) => actionType)).toEqual([
    'ENROLLMENT_STARTED',
    'ENROLLMENT_RESUMED',
    'STEP_ENTERED',
    'STEP_COMPLETED',
    'STEP_COMPLETED',
    'STEP_COMPLETED',
    'SEGMENT_ROLLBACK',
    'ENROLLMENT_COMPLETED',
  ])
})
