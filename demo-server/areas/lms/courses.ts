/*
 * Keeps the derived fields of courses up to date, moves courses between revisions and hands out
 * the files and videos that courses show. After each create or update, the items are flattened and
 * the least duration is estimated again from the stored record. Going back to a revision depends
 * on the enrollments kept in the store. The token routes first narrow the courses to those of the
 * trainee's owner, then look for the content in them.
 */
import { estimateMinCourseSeconds } from '../../../src/features/lms/playback/durations.ts'
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { personOf } from '../../session/contentTokens.ts'
import { answerFile } from '../documents/resources.ts'
import { isShownIn } from './courseContent.ts'

const path = 'lms-course'

/** What the server itself keeps of a course: its items as they are played, and how long that takes at least. */
export const derivedFields = (course: object) => ({
  flattenedCourseItems: getFlattenedItems(course),
  estimatedMinDurationSec: estimateMinCourseSeconds(course),
})

/**
 * Runs after the record has been stored, so the course must exist under its id by now.
 */
function derive(course: StoredRecord, { store }: { store: Store }): void {
  // Another area may have added items to the course since it was sent.
  const stored = store.get(path, course._id)!
  // The derived fields are spread last, so they replace whatever values a client sent for them.
  store.put(path, { ...stored, ...derivedFields(stored) })
}

/** Trainees have begun the course; what an author tried out doesn't count. */
const isInUse = (store: Store, courseId: string) =>
  store
    .all('lms-enrollment')
    .some(
      ({ lmsCourseRef, authoringPreview }) =>
        !authoringPreview && (lmsCourseRef as Reference | undefined)?._id === courseId,
    )

/** Back to an earlier revision, as long as nobody has begun a later one. */
function rollBack(records: Records, store: Store, id: string): StoredRecord {
  // A course without an original id is itself the first of its revisions, so its own id finds the
  // others. Archived ones are included because a superseded revision would otherwise be left out.
  // A missing revision number counts as 1.
  const course = records.get(path, id)
  const later = records
    .query(path, { withOriginalId: course.originalEntityId ?? id, includeArchiveds: true })
    .filter(({ revisionNumber }) => Number(revisionNumber ?? 1) > Number(course.revisionNumber ?? 1))
  // Going back from revision 3 to 2 checks the runs of 3 only; runs of 2 don't matter. One run
  // that isn't a preview is enough for the 409, and nothing has been changed by then.
  if (later.some(({ _id }) => isInUse(store, _id))) throw new Refusal(409, 'OPERATION_NOT_ALLOWED')
  return records.rollBack(path, id)
}

export default defineArea({
  defaults: { [path]: () => ({ state: 'Draft', revisionNumber: 1, archived: false }) },
  afterCreate: { [path]: (course, _records, services) => derive(course, services) },
  afterUpdate: { [path]: (course, _before, _records, services) => derive(course, services) },

  routes(app, { store }) {
    app.get(`/tulan/${path}/:id/has-non-preview-enrollments`, (c) => {
      const { _id } = c.var.records.get(path, c.req.param('id'))
      return c.json(isInUse(store, _id))
    })
    app.put(`/tulan/${path}/revision`, async (c) => {
      const course = await c.req.json<StoredRecord>()
      // Trainees get it once its author has published it again.
      return c.json(c.var.records.revise(path, { ...course, state: 'Draft' }))
    })
    app.put(`/tulan/${path}/revision/rollback`, async (c) => {
      const { _id } = await c.req.json<StoredRecord>()
      return c.json(rollBack(c.var.records, store, _id))
    })
    // Trainees may not read all videos.
    app.get('/tulan/video-resource/:id', (c, next) => {
      // A video that a course shows is answered here. For any other, the request goes on to the
      // next matching route, which decides by its own rules.
      const { records } = c.var
      const id = c.req.param('id')
      return isShownIn(records.all(path), id) ? c.json(records.get('video-resource', id)) : next()
    })
  },

  tokenRoutes(app, { store }) {
    const kinds = ['EMPLOYEE_TRAINING', 'SUBCONTRACTOR_EMPLOYEE_TRAINING'] as const
    // Without a course id, all courses of the owner are searched; with one, at most that course is
    // left, and only if the owner is the same.
    const coursesOf = ({ ownerId }: StoredRecord, courseId?: string) =>
      store.all(path).filter((course) => course.ownerId === ownerId && (!courseId || course._id === courseId))

    // Only the binary address names a course. For the data address the course id stays undefined,
    // so the file may be in any of the owner's courses.
    for (const address of ['binary/:id/:courseId', 'data/:id'])
      app.get(`/managed-resource/${address}`, (c) => {
        const { id = '', courseId } = c.req.param() as { id?: string; courseId?: string }
        const courses = coursesOf(personOf(c, store, ...kinds), courseId)
        return answerFile(
          c,
          store,
          isShownIn(courses, id) ? store.get('resource/managed-resource', id) : undefined,
        )
      })
    app.get('/video-resource/:id', (c) => {
      const id = c.req.param('id')
      // This is false if no course shows the video and undefined if the store lacks it; both end
      // in the same 404.
      const video = isShownIn(coursesOf(personOf(c, store, ...kinds)), id) && store.get('video-resource', id)
      if (!video) throw notFound()
      return c.json(video)
    })
  },
})
