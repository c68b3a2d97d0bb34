import { textOf, type StoredRecord } from '../../records/store.ts'

/**
 * Whether one of the courses shows a file or a video. Whoever takes a course sees them, without the right to
 * read all files; texts name theirs only in an address.
 */
export const isShownIn = (courses: StoredRecord[], id: string): boolean =>
  /^[\da-f]{24}$/.test(id) &&
  courses.some((course) => course.state === 'Published' && textOf(course).includes(id))
