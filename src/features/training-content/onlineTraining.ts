import type { EntityReference, TulanRecord } from '@/core/records/types'

/** What the records of online trainings look like, for authors and trainees alike. */

export type VideoProvider = 'YOUTUBE' | 'VIMEO' | 'BUNNY' | 'OTHER'

export interface VideoResource extends TulanRecord {
  description?: string
  /** Missing where the video was uploaded to the video host. */
  url?: string
  videoProvider?: VideoProvider
  durationInMilliseconds?: number
  /** The video host's own id of the video. */
  bunnyVideoId?: string
  /** The trainee it was handed to has watched it. */
  completed?: boolean
}

/** Somebody has watched a video, or has begun to. */
export interface OfflineTrainingVideoEvent extends TulanRecord {
  startDate?: number
  endDate?: number
  completed: boolean
  videoRef: EntityReference
  relatedSpecRef: EntityReference
  /** The trainee; the server knows who opened a content token. */
  createdByRef?: EntityReference
  /** The live session that it was watched in. */
  sessionRef?: EntityReference
}

/** The quiz of a training, as the training keeps it. */
export interface TraineeQuizInfo {
  quizSpecRef?: EntityReference
  relatedEntityRef?: EntityReference
  numberOfQuestion?: number
  requiredScore?: number
}

/** A training or a course, as its trainee gets it. */
export interface TraineeContent extends TulanRecord {
  type?: string
  description?: string
  quizInfo?: TraineeQuizInfo
}

/** What a trainee still has to do, and has done. The overview is a list of these, a training's page has one. */
export interface TrainingSufficiencyResult {
  relatedSpec?: TraineeContent
  /** Of the page that was opened with a content token. */
  tokenId?: string
  neededResources?: VideoResource[]
  completedResourcesList?: VideoResource[]
  videosCompleted?: boolean
  quizRequired?: boolean
  quizCompleted?: boolean
  uncompletedTrainingSpecs?: (TraineeContent | null)[]
  completedTrainingSpecs?: (TraineeContent | null)[]
  uncompletedLmsCourses?: (TraineeContent | null)[]
  completedLmsCourses?: (TraineeContent | null)[]
}
