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

/** What an employee has done of an online training, and still has to do. */
export function sufficiencyOf(store: Store, employee: StoredRecord, spec: Spec) {
  const accounts = store.all<User>('user').filter(({ employeeRef }) => idOf(employeeRef) === employee._id)
  const own = new Set([employee._id, ...accounts.map(({ _id }) => _id)])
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

/** One result for each online training of an employee, or for each of other trainings. */
export function trainingStatusOf(
  store: Store,
  employee: StoredRecord,
  specs: Spec[] = onlineTrainingsOf(store, employee),
) {
  return specs.map((spec) => {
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
