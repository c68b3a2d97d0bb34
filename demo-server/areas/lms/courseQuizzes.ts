/*
 * Answers requests for a quiz that a trainee has already handed in, and tells whether a quiz about
 * to be taken matches one that a published course asks for. Both routes go through the same
 * lookup, which yields a quiz only if it has ended and belongs to the trainee. The signed-in route
 * passes the request on when nothing is found, while the token route ends with a refusal.
 */
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { notFound } from '../../refusal.ts'
import { personOf } from '../../session/contentTokens.ts'
import type { QuizInfo } from '../training-content/quizzes.ts'

/** Whether one of the courses asks just this quiz: trainees can't make it shorter, or easier to pass. */
export const isAskedIn = (courses: StoredRecord[], sent: QuizInfo): boolean =>
  !sent.relatedEntityRef &&
  courses
    .filter(({ state }) => state === 'Published')
    .flatMap((course) => getFlattenedItems(course))
    .some((item) => {
      // Not every item carries a quiz, so those without one are skipped. The spec, the number of
      // questions and the required score must all be equal: if a course asks 10 questions, a sent
      // quiz with 5 matches nothing.
      const asked = 'quizInfo' in item ? item.quizInfo : undefined
      return (
        !!asked?.quizSpecRef &&
        asked.quizSpecRef._id === sent.quizSpecRef?._id &&
        asked.numberOfQuestion === sent.numberOfQuestion &&
        asked.requiredScore === sent.requiredScore
      )
    })

/** What a trainee has handed in, for when they come back to that step of the course. */
function takenBy(store: Store, traineeId: string, quizId: string): StoredRecord | undefined {
  // A quiz without an end time counts as not found, just like one of somebody else.
  const quiz = store.get('quiz', quizId)
  return quiz?.endTime && (quiz.relatedActor as Reference)._id === traineeId ? quiz : undefined
}

export default defineArea({
  routes(app, { store }) {
    app.get('/tulan/quiz/:id', (c, next) => {
      const { user } = c.var
      // A quiz may be kept under the employee or under the user, so both ids are tried, the
      // employee's first. Without an employee the empty string stands in.
      const own = [(user.employeeRef as Reference | undefined)?._id ?? '', user._id]
        .map((traineeId) => takenBy(store, traineeId, c.req.param('id')))
        .find((quiz) => quiz)
      return own ? c.json(own) : next()
    })
  },
  tokenRoutes(app, { store }) {
    app.get('/quiz/:id', (c) => {
      const { _id } = personOf(c, store, 'EMPLOYEE_TRAINING', 'SUBCONTRACTOR_EMPLOYEE_TRAINING')
      const quiz = takenBy(store, _id, c.req.param('id'))
      if (!quiz) throw notFound()
      return c.json(quiz)
    })
  },
})
