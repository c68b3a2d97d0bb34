/*
 * Runs the choosing and opening of a lesson's video against a spied `queryById`, so that lengths
 * come from answers queued with `ofLength`. The tests pass an item through `beginVideo` or
 * `chooseVideo` and read the fields that these settle on it. One queued answer serves one read, so
 * it has to be there before the call that reads. A `videoRef` that carries its length is settled
 * without a read.
 */
import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { entityService } from '@/core/records/entityService'
import { LmsVideoItem } from '../course/lmsItemModel'
import { beginVideo, chooseVideo, setAttendanceInterval, switchAttendanceCheck } from './videoAttendance'

const readVideo = vi.spyOn(entityService, 'queryById')
const ofLength = (seconds: number) =>
  readVideo.mockResolvedValueOnce({ _id: 'film', durationInMilliseconds: seconds * 1000 })

const itemOf = (fields: Partial<LmsVideoItem> = {}) =>
  reactive<LmsVideoItem>({ _class: LmsVideoItem, id: 'item', videoRef: null, ...fields })

// An expected `undefined` means that the fields were never written: a video too short for checks
// gets neither a null interval nor an empty list. At 1500 s an interval of 600 fits twice, at 900
// s once.
it.each([
  { seconds: 280, intervalSec: undefined, checkpoints: undefined },
  { seconds: 301, intervalSec: 300, checkpoints: 1 },
  { seconds: 900, intervalSec: 600, checkpoints: 1 },
  { seconds: 1500, intervalSec: 600, checkpoints: 2 },
])('a chosen video of $seconds s is checked as its length allows', async (expected) => {
  const item = itemOf()
  ofLength(expected.seconds)
  await chooseVideo(item, { _id: 'film' })
  expect(item.minViewDurationSec).toBe(expected.seconds)
  expect(item.attendanceIntervalSec).toBe(expected.intervalSec)
  expect(item.attendanceGateSpecs?.length).toBe(expected.checkpoints)
})

it('checks that the author has switched off stay off', async () => {
  const item = itemOf()
  ofLength(1500)
  await chooseVideo(item, { _id: 'film' })
  switchAttendanceCheck(item, false)
  // 1200 s would be long enough for checks, so only the remembered switch keeps them away. The
  // other id matters too: `chooseVideo` returns at once for the same one.
  ofLength(1200)
  await chooseVideo(item, { _id: 'another' })
  expect(item).toMatchObject({ attendanceIntervalSec: null, attendanceGateSpecs: [] })
  // Also when the stored item is opened again.
  const stored = itemOf({
    videoRef: { _id: 'film', durationInMilliseconds: 1_500_000 },
    attendanceGateSpecs: [],
  })
  // `beginVideo` resets the remembered switch, so here the empty list alone speaks for the author.
  await beginVideo(stored)
  expect(stored.attendanceIntervalSec).toBeUndefined()
})

it.each([
  { stored: 'nothing', fields: {}, intervalSec: 600, minimum: 1500 },
  {
    stored: 'a part',
    fields: { segmentStartSec: 0, segmentEndSec: 700 },
    intervalSec: undefined,
    minimum: 700,
  },
])('opening a long video of which $stored is said', async ({ fields, intervalSec, minimum }) => {
  const item = itemOf({ videoRef: { _id: 'film', durationInMilliseconds: 1_500_000 }, ...fields })
  await beginVideo(item)
  expect(item.attendanceIntervalSec).toBe(intervalSec)
  expect(item.minViewDurationSec).toBe(minimum)
})

it('another video is played as a whole', async () => {
  const videoRef = { _id: 'long', durationInMilliseconds: 1_500_000 }
  const item = itemOf({ videoRef, segmentStartSec: 300, segmentEndSec: 600, minViewDurationSec: 300 })
  ofLength(120)
  await chooseVideo(item, { _id: 'film' })
  expect(item).toMatchObject({ segmentStartSec: null, segmentEndSec: null, minViewDurationSec: 120 })
})

it('an unreadable length changes nothing that was stored', async () => {
  const stored = {
    videoRef: { _id: 'film' },
    minViewDurationSec: 90,
    attendanceIntervalSec: 600,
    attendanceGateSpecs: [null, null],
  }
  const item = itemOf(stored)
  // The failed read becomes null and the length stays unknown. `setAttendanceInterval` then
  // returns before it writes, so even the 300 asked for below leaves 600 and both checkpoints.
  readVideo.mockRejectedValueOnce(new Error('offline'))
  await beginVideo(item)
  setAttendanceInterval(item, 300)
  expect(item).toMatchObject(stored)
})

it('nobody has to watch longer than the video is', async () => {
  const item = itemOf({
    videoRef: { _id: 'film', durationInMilliseconds: 1_500_000 },
    minViewDurationSec: 2000,
  })
  await beginVideo(item)
  expect(item.minViewDurationSec).toBe(1500)
})
