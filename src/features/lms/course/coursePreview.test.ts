/*
 * Holds `previewCourse` to leaving the course alone when its viewer stops viewing before the
 * stored one arrives.
 */
import { expect, it } from 'vitest'
import { testServer } from '@/core/http/testServer'
import { previewCourse } from './coursePreview'

const server = testServer(() => ({ body: { _id: 'course', name: 'Stored' } }))

it('a preview that is slow to come takes nothing from who edits the course by then', async () => {
  const course = { _id: 'course', name: 'Fire' }
  let isViewed = true
  const preview = previewCourse(course, () => isViewed)
  // The call has only reached its first wait, so this still precedes the answer.
  isViewed = false
  course.name = 'Fire safety'
  await preview
  expect(course.name).toBe('Fire safety')
  // Only the course was read; no run was posted.
  expect(server.seen).toHaveLength(1)
})
