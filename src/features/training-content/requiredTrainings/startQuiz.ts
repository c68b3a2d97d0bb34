import { createReference } from '@/core/records/references'
import { go } from '@/framework/router/router'
import type { TraineeContent } from '../onlineTraining'
import { type Trainee, traineeStates } from '../trainee'

/** Opens the quiz of a training; a training without one stays as it is. */
export function startQuiz(spec: TraineeContent | undefined, { kind, tokenId }: Trainee): void {
  const state = traineeStates[kind].quiz
  if (!state || !spec?.quizInfo?.quizSpecRef?._id) return
  const quizInfo = { ...spec.quizInfo, relatedEntityRef: createReference(spec) }
  void go(state, { quizInfo, tokenId })
}
