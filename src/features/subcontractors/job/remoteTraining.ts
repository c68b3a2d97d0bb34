import type { SessionUserLike } from '@/core/page'
import type { EntityReference, TulanRecord } from '@/core/records/types'

export const trainingSpecClass =
  'com.halvestor.tulan.model.subcontractor.training.SubcontractorJobTrainingSpec'

/** The videos and the quiz that a job's employees have to complete. */
export interface TrainingSpec extends TulanRecord {
  relatedVideoResources?: (EntityReference | TulanRecord)[]
  quizInfo?: { quizSpecRef?: EntityReference }
}

/** How far one employee has got. */
export interface RemoteTrainingStatusEntry {
  relatedActor: EntityReference
  completed?: boolean | number
  quizCompleted?: boolean
  neededResources?: { _id: string }[]
  completedResourcesList?: { _id: string }[]
}

export const hasAnyNotCompletedTraining = (
  entries: readonly Pick<RemoteTrainingStatusEntry, 'completed'>[] | undefined,
  user: Pick<SessionUserLike, 'isModuleEnabled'>,
): boolean =>
  user.isModuleEnabled('SUBCONTRACTOR_REMOTE_TRAINING') &&
  !!entries?.some(({ completed }) => completed === false || completed === 0)

/** Whether the employee has completed a video; nothing where it doesn't concern them. */
export function hasCompleted(entry: RemoteTrainingStatusEntry, videoId?: string): boolean | undefined {
  const isIn = (videos: { _id: string }[] = []) => videos.some(({ _id }) => _id === videoId)
  if (isIn(entry.completedResourcesList)) return true
  return isIn(entry.neededResources) ? false : undefined
}
