/*
 * Works out which remote trainings a subcontractor's worker needs and how far they have got. The
 * path runs from the worker to the jobs that are not over, from a job to its spec, and from the
 * spec to `sufficiencyOf`. Its results are shaped into one report per job and another per worker,
 * computed from the store on each call.
 */
import type { Reference } from '../../context.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { refTo } from '../../seed/samples.ts'
import { sufficiencyOf } from '../training-content/requiredTrainings.ts'

/**
 * Takes `unknown` because record fields are untyped; an absent reference gives undefined.
 */
const idOf = (reference: unknown) => (reference as Reference | undefined)?._id

export const isWorker = ({ _class }: StoredRecord): boolean =>
  String(_class).includes('SubcontractorEmployee')

const specOf = (store: Store, { trainingSpecRef }: StoredRecord) =>
  store.get('subcontractor-job-training-spec', idOf(trainingSpecRef) ?? '')

/**
 * A passed due date ends a job whatever its state, while a rejected job counts until that date. A
 * job with an undefined `dueDate` is not over, as comparing with NaN is false.
 */
const isOver = ({ jobState, dueDate, archived }: StoredRecord) =>
  !!archived || ['COMPLETED', 'CANCELED'].includes(String(jobState)) || Number(dueDate) < Date.now()

const worksOn = (worker: StoredRecord) => (job: StoredRecord) =>
  ((job.relatedEmployeeRefs ?? []) as Reference[]).some(({ _id }) => _id === worker._id)

/** A worker's present and coming jobs. */
export const jobsOf = (store: Store, worker: StoredRecord): StoredRecord[] =>
  store.all('subcontractor-job').filter((job) => !isOver(job) && worksOn(worker)(job))

/** The remote trainings that a worker's present and coming jobs ask for. */
export function trainingSpecsOf(store: Store, worker: StoredRecord): StoredRecord[] {
  // Jobs without a spec yield an empty list and so vanish here.
  const specs = jobsOf(store, worker)
    .flatMap((job) => specOf(store, job) ?? [])
    .filter(({ archived }) => !archived)
  // Keyed by id, so a spec shared by several jobs appears once, at its first place.
  return [...new Map(specs.map((spec) => [spec._id, spec])).values()]
}

/** How far each worker of a job has got with its remote training; a job without one has no rows. */
export function jobTrainingReport(store: Store, job: StoredRecord) {
  const spec = specOf(store, job)
  if (!spec) return []
  return ((job.relatedEmployeeRefs ?? []) as Reference[]).flatMap(({ _id }) => {
    // A worker whose record is gone gets no row.
    const worker = store.get('subcontractor-employee', _id)
    if (!worker) return []
    // Drops `relatedSpec` from the row and keeps the other results.
    const { relatedSpec: _spec, ...result } = sufficiencyOf(store, worker, spec)
    // The quiz counts only where the spec requires one; otherwise the videos suffice.
    const completed = result.videosCompleted && (!result.quizRequired || result.quizCompleted)
    return { relatedActor: refTo('subcontractor-employee', worker), completed, ...result }
  })
}

/** Every video that a worker has to watch, and when they did. */
export function workerTrainingReport(store: Store, worker: StoredRecord) {
  const results = trainingSpecsOf(store, worker).map((spec) => sufficiencyOf(store, worker, spec))
  // Watched and unwatched videos are joined, and the map below keeps one entry for a video that
  // two specs ask for.
  const videos: StoredRecord[] = results.flatMap((one) => [
    ...one.neededResources,
    ...one.completedResourcesList,
  ])
  const watched = store
    .all('video-event')
    .filter(({ completed, createdByRef }) => completed && idOf(createdByRef) === worker._id)
  const neededResources = [...new Map(videos.map((video) => [video._id, video])).values()].map((video) => {
    // With repeated viewings, the last event in the store's order supplies the completion date.
    const event = watched.findLast(({ videoRef }) => idOf(videoRef) === video._id)
    return {
      ...refTo('video-resource', video),
      uniqueName: video.uniqueName,
      completed: !!event,
      ...(event && { completionDate: event.creationDate }),
    }
  })
  return { neededResources }
}
