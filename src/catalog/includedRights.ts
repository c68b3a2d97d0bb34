import type { RightId } from './rights.ts'

/** Whoever sees the trainings of these people sees the videos in them, too. */
const trainingsWithVideos: RightId[] = ['SUBCONTRACTOR_JOB_REMOTE_TRAINING_LIST', 'VELSHARE_TRAINING_LIST']

/** By right: others that include it. */
export const includedRights: Partial<Record<string, readonly RightId[]>> = {
  VIDEO_RESOURCE_LIST: trainingsWithVideos,
  VIDEO_RESOURCE_READ: trainingsWithVideos,
}
