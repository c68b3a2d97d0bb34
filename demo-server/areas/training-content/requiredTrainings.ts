/*
 * Works out from stored viewings, quizzes and enrollments which online trainings and courses an
 * employee still has to do. trainingStatusOf takes the specs that apply, judges each with
 * sufficiencyOf and appends the courses in the same shape, while trainingResultOf judges a single
 * spec from the same list. No result is stored, so a new viewing or quiz counts at the next read.
 * The routes here serve the employee of the signed-in user; other callers can pass an employee and
 * specs of their own.
 */
import { defineArea } from '../../areas.ts'
import type { Reference, Services, User } from '../../context.ts'
import { notFound } from '../../refusal.ts'
import { Records } from '../../records/records.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { requiredEmployees } from '../employees/employeeGroups.ts'

interface Spec extends StoredRecord {
  relatedVideoResources?: Reference[]
  quizRequired?: boolean
}

interface Quiz extends StoredRecord {
  relatedActor?: Reference
  quizInfo?: { relatedEntityRef?: Reference }
  relatedEntityRef?: Reference
  passed?: boolean
}

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

/** The employee, and their accounts. */
const idsOfTrainee = (store: Store, { _id }: StoredRecord) =>
  new Set([
    _id,
    ...store
      .all<User>('user')
      .filter(({ employeeRef }) => idOf(employeeRef) === _id)
      .map((user) => user._id),
  ])

/** What an employee has done of an online training, and still has to do. */
export function sufficiencyOf(store: Store, employee: StoredRecord, spec: Spec) {
  // A viewing or quiz may name the employee or one of their accounts, so both kinds of id count as
  // the trainee's own.
  const own = idsOfTrainee(store, employee)
  const watched = new Set(
    store
      .all('video-event')
      .filter(({ completed, createdByRef }) => completed && own.has(idOf(createdByRef) ?? ''))
      .map(({ videoRef }) => idOf(videoRef)),
  )
  // References to videos that the store no longer has are dropped, since nobody could watch them.
  // Of three references with one missing and one watched, one video stays needed and one is
  // completed. With no videos at all, videosCompleted is true.
  const videos = (spec.relatedVideoResources ?? [])
    .map(({ _id }) => store.get('video-resource', _id))
    .filter((video) => !!video)
  const neededResources = videos.filter(({ _id }) => !watched.has(_id))
  // One passed quiz is enough, and a later failed one does not undo it. The entity named on the
  // quiz itself goes before the one in its quizInfo.
  const quizCompleted = store
    .all<Quiz>('quiz')
    .some(
      ({ passed, relatedActor, quizInfo, relatedEntityRef }) =>
        passed &&
        own.has(idOf(relatedActor) ?? '') &&
        idOf(relatedEntityRef ?? quizInfo?.relatedEntityRef) === spec._id,
    )
  return {
    relatedSpec: spec,
    neededResources,
    completedResourcesList: videos
      .filter(({ _id }) => watched.has(_id))
      .map((video) => ({ ...video, completed: true })),
    videosCompleted: !neededResources.length,
    quizRequired: !!spec.quizRequired,
    quizCompleted,
  }
}

/** Those whom a training or a course applies to. */
export function employeesInScope(records: Records, { requirementStrategy }: StoredRecord): StoredRecord[] {
  const strategy = requirementStrategy as { _class?: string } | undefined
  // A training without a strategy, or with one that has no class, applies to every employee; other
  // classes are left to requiredEmployees.
  const isForAll = !strategy?._class || strategy._class.includes('CompanyScale')
  return isForAll ? records.query('employee', { notPaged: true }) : requiredEmployees(records, strategy)
}

function onlineTrainingsOf(services: Services, { _id, ownerId }: StoredRecord): Spec[] {
  // Trainees themselves may not see who is in a group.
  const records = new Records(services, { ownerIds: [ownerId], managingRoles: ['ADMIN'] } as unknown as User)
  // The cheap filter comes first, because the scope of each remaining spec is worked out as a
  // whole list of employees just to look for one.
  return records
    .all<Spec>('custom-training-spec')
    .filter((spec) => spec.remoteTraining && !spec.archived)
    .filter((spec) => employeesInScope(records, spec).some((employee) => employee._id === _id))
}

/**
 * The type under which calls are kept. The id joins course and employee, as in "c1 e1", so a
 * second call replaces the first. courseStatusOf builds the same id to find it, so both templates
 * must change together.
 */
const calls = '#courseCalls'

/** The course then stands among the trainings of the employee. */
export const callToCourse = (store: Store, courseId: string, employeeId: string): StoredRecord =>
  store.put(calls, { _id: `${courseId} ${employeeId}` })

/** The courses that an employee was called to or has begun. */
function courseStatusOf(store: Store, employee: StoredRecord) {
  const own = idsOfTrainee(store, employee)
  // Previews by authors are left out, or trying out a course would make it count as begun or
  // completed.
  const runs = store
    .all('lms-enrollment')
    .filter(({ traineeRef, authoringPreview }) => !authoringPreview && own.has(idOf(traineeRef) ?? ''))
  return store
    .all('lms-course')
    .filter(({ state, archived }) => state === 'Published' && !archived)
    .flatMap(({ _id, _class, name }) => {
      const ofCourse = runs.filter(({ lmsCourseRef }) => idOf(lmsCourseRef) === _id)
      // An enrollment without a call is enough to list the course, and so is a call without an
      // enrollment. With neither, the empty array makes flatMap drop it.
      if (!ofCourse.length && !store.get(calls, `${_id} ${employee._id}`)) return []
      // One completed run suffices, even if another is still open.
      const isDone = ofCourse.some(({ enrollmentStatus }) => enrollmentStatus === 'COMPLETED')
      const course = { _id, _class, name }
      // Has the keys of a training result, so that both fit in one list. Completion is told by
      // videosCompleted and the two course lists; the quiz flags stay false even for a completed
      // course.
      return {
        relatedSpec: course as Spec,
        neededResources: [],
        completedResourcesList: [],
        videosCompleted: isDone,
        quizRequired: false,
        quizCompleted: false,
        uncompletedTrainingSpecs: [],
        completedTrainingSpecs: [],
        uncompletedLmsCourses: isDone ? [] : [course],
        completedLmsCourses: isDone ? [course] : [],
      }
    })
}

/** One result for each online training of an employee, or for each of other trainings, and for each course. */
export function trainingStatusOf(
  services: Services,
  employee: StoredRecord,
  specs: Spec[] = onlineTrainingsOf(services, employee),
) {
  const { store } = services
  const trainings = specs.map((spec) => {
    const result = sufficiencyOf(store, employee, spec)
    // The quiz counts only where the spec requires one: all videos watched and a required quiz not
    // passed leaves the training uncompleted, while without that requirement the videos alone
    // decide.
    const isDone = result.videosCompleted && (!result.quizRequired || result.quizCompleted)
    return {
      ...result,
      uncompletedTrainingSpecs: isDone ? [] : [spec],
      completedTrainingSpecs: isDone ? [spec] : [],
      uncompletedLmsCourses: [],
      completedLmsCourses: [],
    }
  })
  return [...trainings, ...courseStatusOf(store, employee)]
}

/**
 * Searches only the specs that apply to the employee, so the id of a training meant for others is
 * answered like an unknown one. Courses are not found here.
 */
export function trainingResultOf(
  services: Services,
  employee: StoredRecord,
  specId: string,
  specs: Spec[] = onlineTrainingsOf(services, employee),
) {
  const spec = specs.find(({ _id }) => _id === specId)
  if (!spec) throw notFound()
  return sufficiencyOf(services.store, employee, spec)
}

export default defineArea({
  routes(app, services) {
    // A user who is linked to no stored employee gets "not found" from both routes, not an empty
    // list.
    const employeeOf = ({ employeeRef }: User) => {
      const employee = services.store.get('employee', idOf(employeeRef) ?? '')
      if (!employee) throw notFound()
      return employee
    }
    app.get('/tulan/velshare/remote-training-status', (c) =>
      c.json(trainingStatusOf(services, employeeOf(c.var.user))),
    )
    app.get('/tulan/velshare/employee-training-spec-sufficiency-result/:id', (c) =>
      c.json(trainingResultOf(services, employeeOf(c.var.user), c.req.param('id'))),
    )
  },
})
