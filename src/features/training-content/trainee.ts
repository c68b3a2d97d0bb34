import type { RestCall } from '@/core/http/types'

/**
 * Who takes trainings on a page. It decides where its requests go and which pages come next,
 * for the player, the lists of trainings, the quizzes and the courses alike.
 */
export interface Trainee {
  kind: 'user' | 'selfService' | 'employeeToken' | 'subcontractorToken'
  /** The content token that opened the page; without one the trainee is signed in. */
  tokenId?: string
}

interface TraineeStates {
  trainings?: string
  videos?: string
  quiz?: string
  course?: string
}

/** Names of the pages that lead a trainee through a training. */
export const traineeStates: Record<Trainee['kind'], TraineeStates> = {
  user: {},
  selfService: {
    trainings: 'velshare-remote-training',
    videos: 'velshare-watch-training-videos',
    quiz: 'velshare-quiz',
    course: 'velshare-lms-course',
  },
  employeeToken: {
    trainings: 'employee-training',
    videos: 'watch-training-videos',
    quiz: 'employee-quiz',
    course: 'lms-course',
  },
  subcontractorToken: {
    trainings: 'subcontractor-employee-training',
    videos: 'subcontractor-watch-training-videos',
    quiz: 'subcontractor-employee-quiz',
    course: 'subcontractor-lms-course',
  },
}

type Address = Pick<RestCall, 'root' | 'segments'>

/** Where a trainee's requests go; each answer is spread into the call. */
export function traineeAddresses({ kind, tokenId }: Trainee) {
  const at = (...segments: string[]): Address => ({ root: 'tulan', segments })
  const content = (...segments: string[]) => at('tokened-content', tokenId!, ...segments)
  const ofSubcontractor = kind === 'subcontractorToken'
  const employee = ofSubcontractor ? 'subcontractor-employee' : 'employee'

  return {
    trainings: () => (tokenId ? content(`${employee}-training`) : at('velshare', 'remote-training-status')),
    training: (specId: string) =>
      tokenId
        ? content(`${employee}-training-spec-sufficiency-result`, specId)
        : at('velshare', 'employee-training-spec-sufficiency-result', specId),
    playbackUrl: (videoId: string) =>
      tokenId
        ? content('video-resource', videoId, 'playback-url')
        : at('video-resource', 'playback-url', videoId),
    /** Where it is noted that a video was watched. */
    videoEvents: () => (tokenId ? content('video-event') : at('video-event')),
    createQuiz: () => {
      if (tokenId) return content(ofSubcontractor ? 'subcontractor-employee-create-quiz' : 'create-quiz')
      return kind === 'selfService' ? at('velshare', 'create-quiz') : at('quiz', 'create-quiz')
    },
    saveQuiz: () => {
      if (tokenId) return content('save-quiz')
      return kind === 'selfService' ? at('velshare', 'save-quiz') : at('quiz')
    },
    /** A quiz that was handed in. */
    quiz: (quizId: string) => (tokenId ? content('quiz', quizId) : at('quiz', quizId)),
    /** The picture of a quiz question. */
    picture: (questionId: string) => {
      const picture = ['binary-resource', 'query-by-owner-entity', 'medium', questionId]
      return tokenId ? content(...picture) : at('resource', ...picture)
    },
  }
}
