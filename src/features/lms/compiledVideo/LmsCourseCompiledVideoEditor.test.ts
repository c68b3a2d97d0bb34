/*
 * Mounts the editor on a course with one video and expects it to settle the interval and the
 * number of checkpoints by itself, without any input. The same values have to arrive in the record
 * and in the item of the section's list.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { afterEach, expect, it } from 'vitest'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import { type LmsCompiledVideo, type LmsCourse, LmsVideoItem } from '../course/lmsItemModel'
import LmsCourseCompiledVideoEditor from './LmsCourseCompiledVideoEditor.vue'

enableAutoUnmount(afterEach)

/**
 * The shared logical key is all that ties the record to its item.
 */
const courseWith = (video: LmsCompiledVideo): LmsCourse => ({
  compiledVideos: [video],
  sections: [
    {
      sectionId: 's',
      contentItems: [
        { _class: LmsVideoItem, id: 'v', compiledVideoLogicalKey: video.compiledVideoLogicalKey },
      ],
    },
  ],
})

// Checkpoints stand only within the video: 1500 s at 600 s gives 600 and 1200, at 300 s it gives
// 300 to 1200, since 1500 is the end. A stored 120 gives way to 600, while 300 is kept.
it.each([
  { duration: 1500, stored: undefined, interval: 600, checkpoints: 2 },
  { duration: 1500, stored: 120, interval: 600, checkpoints: 2 },
  { duration: 1500, stored: 300, interval: 300, checkpoints: 4 },
  { duration: 240, stored: undefined, interval: 300, checkpoints: 0 },
])(
  'a video of $duration s with the interval $stored is checked every $interval s',
  async ({ duration, stored, interval, checkpoints }) => {
    const course = reactive(
      courseWith({
        compiledVideoLogicalKey: 'key',
        videoRef: { _id: 'film', duration } as LmsCompiledVideo['videoRef'],
        attendanceIntervalSec: stored,
      }),
    )
    // Read through the reactive course, so it is the proxy that the editor's changes go through.
    const compiledVideo = course.compiledVideos![0]!
    mount(LmsCourseCompiledVideoEditor, {
      props: { compiledVideo, course, beingEdited: true, suppressEditableFields: true },
      global: { plugins: [vuetify, texts] },
    })
    await flushPromises()
    expect(compiledVideo.attendanceIntervalSec).toBe(interval)
    expect(compiledVideo.gateSpecs).toHaveLength(checkpoints)
    // What the course plays is the item in its list.
    const item = course.sections![0]!.contentItems![0] as LmsVideoItem
    expect(item.attendanceIntervalSec).toBe(interval)
    expect(item.attendanceGateSpecs).toHaveLength(checkpoints)
  },
)
