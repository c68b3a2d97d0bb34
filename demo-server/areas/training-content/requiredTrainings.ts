import { defineArea } from '../../areas.ts'
import type { Reference, User } from '../../context.ts'
import { notFound } from '../../refusal.ts'
import type { Store, StoredRecord } from '../../records/store.ts'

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
  const own = idsOfTrainee(store, employee)
  const watched = new Set(
    store
      .all('video-event')
      .filter(({ completed, createdByRef }) => completed && own.has(idOf(createdByRef) ?? ''))
      .map(({ videoRef }) => idOf(videoRef)),
  )
  const videos = (spec.relatedVideoResources ?? [])
    .map(({ _id }) => store.get('video-resource', _id))
    .filter((video) => !!video)
  const neededResources = videos.filter(({ _id }) => !watched.has(_id))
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

const onlineTrainingsOf = (store: Store, { ownerId }: StoredRecord) =>
  store
    .all<Spec>('custom-training-spec')
    .filter((spec) => spec.remoteTraining && !spec.archived && spec.ownerId === ownerId)

const calls = '#courseCalls'

/** The course then stands among the trainings of the employee. */
export const callToCourse = (store: Store, courseId: string, employeeId: string): StoredRecord =>
  store.put(calls, { _id: `${courseId} ${employeeId}` })

/** The courses that an employee was called to or has begun. */
function courseStatusOf(store: Store, employee: StoredRecord) {
  const own = idsOfTrainee(store, employee)
  const runs = store
    .all('lms-enrollment')
    .filter(({ traineeRef, authoringPreview }) => !authoringPreview && own.has(idOf(traineeRef) ?? ''))
  return store
    .all('lms-course')
    .filter(({ state, archived }) => state === 'Published' && !archived)
    .flatMap(({ _id, _class, name }) => {
      const ofCourse = runs.filter(({ lmsCourseRef }) => idOf(lmsCourseRef) === _id)
      if (!ofCourse.length && !store.get(calls, `${_id} ${employee._id}`)) return []
      const isDone = ofCourse.some(({ enrollmentStatus }) => enrollmentStatus === 'COMPLETED')
      const course = { _id, _class, name }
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
  store: Store,
  employee: StoredRecord,
  specs: Spec[] = onlineTrainingsOf(store, employee),
) {
  const trainings = specs.map((spec) => {
    const result = sufficiencyOf(store, employee, spec)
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

export function trainingResultOf(
  store: Store,
  employee: StoredRecord,
  specId: string,
  specs: Spec[] = onlineTrainingsOf(store, employee),
) {
  const spec = specs.find(({ _id }) => _id === specId)
  if (!spec) throw notFound()
  return sufficiencyOf(store, employee, spec)
}

export default defineArea({
  routes(app, { store }) {
    const employeeOf = ({ employeeRef }: User) => {
      const employee = store.get('employee', idOf(employeeRef) ?? '')
      if (!employee) throw notFound()
      return employee
    }
    app.get('/tulan/velshare/remote-training-status', (c) =>
      c.json(trainingStatusOf(store, employeeOf(c.var.user))),
    )
    app.get('/tulan/velshare/employee-training-spec-sufficiency-result/:id', (c) =>
      c.json(trainingResultOf(store, employeeOf(c.var.user), c.req.param('id'))),
    )
  },
})
