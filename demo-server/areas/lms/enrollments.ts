/*
 * Lets trainees begin, continue and complete courses, either signed in or through a content token,
 * and fills in sample runs. Both channels share the heartbeat and progress routes and differ in
 * how they find out who the trainee is. Each request about an existing run first checks that it is
 * the trainee's own, and then leaves the change to the run logic. The state lives in the store, so
 * the separate run objects of the two channels see the same records.
 */
import type { Context, Hono } from 'hono'
import type { EntityQuery } from '../../../src/offline/queryMatcher.ts'
import {
  ClickContinueAttendanceCourseItem,
  lmsItemIdOf,
  lmsItemTypeOf,
  LmsQuizItem,
  type LmsCourseItem,
  type LmsItemProgress,
} from '../../../src/features/lms/course/lmsItemModel.ts'
import { getFlattenedItems } from '../../../src/features/lms/playback/frames.ts'
import { defineArea, type SeedContext } from '../../areas.ts'
import type { Env, Reference, User } from '../../context.ts'
import { selectRecords } from '../../records/query.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { at, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { personOf } from '../../session/contentTokens.ts'
import { addTakenQuiz, type QuizInfo } from '../training-content/quizzes.ts'
import { isWorker } from '../subcontractors/workerTrainings.ts'
import { progressOf, removeRecordsOf, Runs } from './runs.ts'

type Fields = Record<string, unknown>
/**
 * The reference says who takes the course. The owner is compared with that of the course when a
 * run begins.
 */
interface Trainee {
  ref: Reference
  ownerId?: unknown
}

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** What both channels have in common: who is asking differs. */
function addRunRoutes(app: Hono<Env>, base: string, runs: Runs, traineeOf: (c: Context<Env>) => Trainee) {
  app.post(`${base}/lms-enrollment/heartbeat`, async (c) => {
    const { enrollmentId, activeMillisIncrement } = await c.req.json<Fields>()
    // The ownership check comes first, so nobody can add time to the run of another trainee.
    const run = runs.own(traineeOf(c).ref._id, String(enrollmentId))
    return c.json(runs.beat(run, activeMillisIncrement))
  })
  app.post(`${base}/lms-progress`, async (c) => {
    const action = await c.req.json<LmsItemProgress>()
    // An action without an enrollment reference finds no run and is refused like one for somebody
    // else's.
    return c.json(runs.act(runs.own(traineeOf(c).ref._id, idOf(action.enrollmentRef)), action))
  })
}

/** Employees who sign in take courses as employees, everybody else as a user. */
function signedInTrainee(c: Context<Env>): Trainee {
  const { user, records } = c.var
  // A user without an employee reference is looked up with an empty id. If no employee is found,
  // the run belongs to the user record itself.
  const employee = records.find('employee', idOf((user as User).employeeRef) ?? '')
  return { ref: employee ? refTo('employee', employee) : refTo('user', user), ownerId: user.ownerIds[0] }
}

/**
 * A course that is both published and archived has been superseded. The result is assumed to
 * exist, so the courses must be filled in before this is called.
 */
const firstRevisionOf = (store: Store, ownerId: string) =>
  store.all('lms-course').find((one) => one.state === 'Published' && one.archived && one.ownerId === ownerId)!

/** The quiz at the end of the course, by the trainee who is done. */
function addSampleQuiz(context: SeedContext): void {
  const [site] = context.sites
  const items = getFlattenedItems(firstRevisionOf(context.store, site.ownerId))
  const { quizInfo } = items.find((item) => item._class === LmsQuizItem)!
  // The same employee, at index 5, is the first of the two who get a sample run, so that run can
  // find this quiz.
  const trainee = refTo('employee', site.employees[5]!)
  const info = quizInfo as QuizInfo
  addTakenQuiz(context, site, { trainee, info, startTime: at(80, 11), minutes: 3 })
}

/** Two trainees took the first revision of a course: one is done, the other stopped on the way. */
function addSampleRuns({ store, sites: [{ employees, ownerId }] }: SeedContext): void {
  const course = firstRevisionOf(store, ownerId)
  const items = getFlattenedItems(course)
  for (const [index, trainee] of employees.slice(5, 7).entries()) {
    // The first trainee begins at 80, the second at 75. From then on this variable is the clock of
    // the run.
    let now = at(80 - 5 * index, 10)
    // Each look at the clock moves it on by a second, so successive events get rising times
    // without waiting.
    const runs = new Runs(store, () => (now += 1000))
    const run = runs.start(course, { ref: refTo('employee', trainee) })
    // The quiz has to be stored already, which is why the seed of the quiz comes before that of
    // the enrollments. A trainee without one simply gets no match.
    const quiz = store
      .all('quiz')
      .find(({ relatedActor, relatedEntityRef }) => !relatedEntityRef && idOf(relatedActor) === trainee._id)
    const act = (item: LmsCourseItem, fields: object = {}) => {
      const itemRef = { _id: lmsItemIdOf(item)! }
      runs.act(run, { _class: lmsItemTypeOf(item)!.progressClass, itemRef, ...fields })
    }
    const take = (item: LmsCourseItem) => {
      const performed = item._class === LmsQuizItem ? quiz : undefined
      // The clock jumps to the start of the quiz before the item is entered and to its end before
      // it is completed, so the progress agrees with the quiz record. Other items take two
      // minutes: entered at T, they are completed with 2 * minute + 1000 ms of active time.
      if (performed) now = Number(performed.startTime)
      act(item)
      now = performed ? Number(performed.endTime) : now + 2 * minute
      const performedQuizRef = performed && refTo('quiz', performed)
      act(item, { runtimeActionHint: 'STEP_COMPLETED', performedQuizRef })
    }
    // If the course has no such check, this is -1, which equals no place, and the detour below is
    // left out.
    const missed = items.findIndex((item) => item._class === ClickContinueAttendanceCourseItem)
    // The first trainee, at index 0, goes through all items; the second stops after one.
    for (const [place, item] of items.slice(0, index ? 1 : undefined).entries()) {
      // The trainee misses the check at first. Half a minute after entering, it fails, the item
      // before it is rolled back and taken again, and only then is the check passed. The check
      // must not be the first item, since the one before it is needed.
      if (place === missed) {
        const video = items[place - 1]!
        act(item)
        now += minute / 2
        act(item, { runtimeActionHint: 'CHECKPOINT_FAILED', runtimeOutcomeHint: 'FAILURE' })
        act(video, { runtimeActionHint: 'SEGMENT_ROLLBACK' })
        take(video)
      }
      take(item)
    }
    // The run is read again because the object from the start still has a completed count of 0,
    // and completing writes back the whole object that it is given.
    if (!index) runs.complete(store.get('lms-enrollment', run._id)!)
  }
}

export default defineArea({
  afterRemove: { 'lms-enrollment': ({ _id }, { store }) => removeRecordsOf(store, _id) },

  routes(app, { store }) {
    const runs = new Runs(store)
    addRunRoutes(app, '/tulan', runs, signedInTrainee)

    app.post('/tulan/lms-enrollment', async (c) => {
      const { lmsCourseRef, trainingSessionRef, authoringPreview } = await c.req.json<Fields>()
      // Trying out a course as its author needs a right of its own; taking it as a trainee
      // doesn't.
      if (authoringPreview) c.var.records.demand('LMS_ENROLLMENT_CREATE')
      const beginning = {
        courseId: idOf(lmsCourseRef),
        trainingSessionRef,
        authoringPreview: !!authoringPreview,
      }
      return c.json(runs.begin(signedInTrainee(c), beginning))
    })
    app.put('/tulan/lms-enrollment', async (c, next) => {
      const sent = await c.req.json<Fields>()
      // Administrators send the whole record.
      if (sent.enrollmentStatus !== 'COMPLETED' || sent.lmsCourseRef) return next()
      // Only a bare completion gets here. Whole records, recognised by their course reference,
      // have gone on to the next route.
      return c.json(runs.complete(runs.own(signedInTrainee(c).ref._id, String(sent._id))))
    })
    // Without the right to read those of others, trainees see how far they are themselves.
    app.post('/tulan/lms-progress/query', async (c, next) => {
      const { records } = c.var
      if (records.holds('LMS_PROGRESS_LIST')) return next()
      const { _id } = signedInTrainee(c).ref
      // The records are narrowed to the trainee's own runs before the query is applied, so naming
      // another enrollment in the query yields nothing.
      const own = store
        .all('lms-enrollment')
        .filter(({ traineeRef }) => idOf(traineeRef) === _id)
        .flatMap((run): StoredRecord[] => progressOf(store, run._id))
      return c.json({ list: selectRecords(own, await c.req.json<EntityQuery>()) })
    })
  },

  tokenRoutes(app, { store }) {
    const runs = new Runs(store)
    const traineeOf = (c: Context<Env>): Trainee => {
      // The person may be an employee or a subcontractor's worker, and the reference must name the
      // right collection for each.
      const person = personOf(c, store, 'EMPLOYEE_TRAINING', 'SUBCONTRACTOR_EMPLOYEE_TRAINING')
      const path = isWorker(person) ? 'subcontractor-employee' : 'employee'
      return { ref: refTo(path, person), ownerId: person.ownerId }
    }
    addRunRoutes(app, '', runs, traineeOf)

    app.post('/lms-enrollment', async (c) => {
      const { lmsCourseRef, trainingSessionRef } = await c.req.json<Fields>()
      // The preview flag isn't read from the request here, so runs begun through a token are never
      // previews.
      return c.json(runs.begin(traineeOf(c), { courseId: idOf(lmsCourseRef), trainingSessionRef }))
    })
    app.put('/lms-enrollment', async (c) => {
      const { _id } = await c.req.json<Fields>()
      return c.json(runs.complete(runs.own(traineeOf(c).ref._id, String(_id))))
    })
    app.get('/lms-progress/by-enrollment/:id', (c) => {
      // The run is checked before its progress is listed, so a foreign or unknown id gives a 404
      // and not an empty list.
      const run = runs.own(traineeOf(c).ref._id, c.req.param('id'))
      return c.json(progressOf(store, run._id))
    })
  },

  seeds: {
    courseQuiz: { after: ['courses'], fill: addSampleQuiz },
    enrollments: { after: ['courseQuiz'], fill: addSampleRuns },
  },
})
