// @vitest-environment node
import { expect, test } from 'vitest'
import {
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  type LmsCourse,
} from '../../../src/features/lms/course/lmsItemModel.ts'
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import { useServer } from '../../testing/testServer.ts'

const server = useServer()

// Goes through the server twice: once to see how a video is cut up, and once to see which ids
// survive a change of the interval.
test('a video with attendance checks is stored in parts, which keep their ids', async () => {
  const client = await server.signIn('admin')
  const { data: video } = await client.post('tulan/video-resource', {
    name: 'Lecture',
    url: 'https://example.com/lecture.mp4',
    durationInMilliseconds: 1_500_000,
  })
  // The logicalKey ties this checkpoint to its id, so the test can move it to another place later
  // on.
  const quiz = {
    _class: QuizUserAttendanceCheckpointCourseItem,
    logicalKey: 'k1',
    presentWithinSec: 90,
    quizInfo: null,
  }
  const item: LmsVideoItem = {
    _class: LmsVideoItem,
    id: 'v1',
    _id: 'v1',
    // Its length is known from the video's record only.
    videoRef: { _id: (video as { _id: string })._id, name: 'Lecture' },
    attendanceIntervalSec: 600,
    attendanceGateSpecs: [null, quiz],
    minViewDurationSec: 150,
  }
  const created = await client.post('tulan/lms-course', {
    name: 'Long course',
    sections: [{ sectionId: 's1', contentItems: [item] }],
  })
  const { data } = await client.get(`tulan/lms-course/${(created.data as LmsCourse)._id}`)
  const course = data as LmsCourse
  const played = getFlattenedItems(course)
  // The 1500 seconds are cut at 600 and 1200. The first gate is null, so no checkpoint stands at
  // 600; the quiz follows at 1200 and the closing check at the end. The minimum of 150 seconds is
  // shared by length: 150 * 600 / 1500 = 60 and 150 * 300 / 1500 = 30.
  expect(played).toMatchObject([
    { segmentStartSec: 0, segmentEndSec: 600, minViewDurationSec: 60 },
    { segmentStartSec: 600, segmentEndSec: 1200 },
    { _class: QuizUserAttendanceCheckpointCourseItem, presentWithinSec: 90 },
    { segmentStartSec: 1200, segmentEndSec: 1500, minViewDurationSec: 30 },
    { presentWithinSec: 60 },
  ])

  const [stored] = course.sections![0]!.contentItems as LmsVideoItem[]
  // Cuts now fall at each 300 seconds, which makes five segments, and the quiz moves from 1200 to
  // 300.
  Object.assign(stored!, { attendanceIntervalSec: 300, attendanceGateSpecs: [quiz, null, null, null] })
  // The course is sent back with its old parts still in the list; the server must replace them,
  // not add to them.
  await client.put('tulan/lms-course', course)
  const { data: after } = await client.get(`tulan/lms-course/${course._id}`)
  const now = getFlattenedItems(after as LmsCourse)
  // Five segments, the quiz and the closing check.
  expect(now).toHaveLength(7)
  // The quiz has moved forward.
  expect([now[0]?.id, now[1]?.id, now.at(-1)?.id]).toEqual([played[0]?.id, played[2]?.id, played.at(-1)?.id])
  expect(Object.keys((after as LmsCourse).compiledVideoItemIdPool!)).toHaveLength(7)
})

test('the sample course stops its trainees after five minutes', () => {
  const course = server
    .get()
    .store.all('lms-course')
    .find(({ name }) => name === 'Forklift operatörleri için güvenlik') as LmsCourse
  const played = getFlattenedItems(course)
  // An empty object asks only that an item is there, and the array must have exactly four.
  expect(played).toMatchObject([
    { segmentEndSec: 300 },
    { validationField: 'SURNAME' },
    { segmentEndSec: 330 },
    {},
  ])
  expect(course.estimatedMinDurationSec).toBe(450)
})
