import { lazy } from '@/core/lazy'
import { lazyPart } from '@/core/lazyPart'

/** Asks employees to take an online training or a course, once the author has approved whom that reaches. */
export const callTrainees = lazy(() => import('./trainingCall/callTrainees'), 'callTrainees')

/** Has the server draw a quiz for `NewQuiz`. */
export const createQuiz = lazy(() => import('./quiz/takeQuiz'), 'createQuiz')

/** The same for a page of its own, which may be loaded again. */
export const openQuiz = lazy(() => import('./quiz/takeQuiz'), 'openQuiz')

/** For a quiz that was kept without the addresses of its pictures. */
export const addPictures = lazy(() => import('./quiz/takeQuiz'), 'addPictures')

/** Reads a quiz that was handed in before, for `NewQuiz` with `showQuizResult`. */
export const readTakenQuiz = lazy(() => import('./quiz/takeQuiz'), 'readTakenQuiz')

export { isComplete, isPassed, type Quiz } from './quiz/quiz'
export type { TraineeQuizInfo, TrainingSufficiencyResult, VideoResource } from './onlineTraining'
export type { QuizOwner } from './quizSpec/quizSpec'
export type { Trainee } from './trainee'
export {
  listUncompletedTrainingEntries,
  type RequiredTrainingEntry,
} from './requiredTrainings/requiredTrainingEntryLists'

export const LoggingVideoPlayer = lazyPart(() => import('./player/LoggingVideoPlayer.vue'))
export const NewQuiz = lazyPart(() => import('./quiz/NewQuiz.vue'))
export const RequiredTrainingsPerformer = lazyPart(
  () => import('./requiredTrainings/RequiredTrainingsPerformer.vue'),
)
export const WatchRequiredTrainingVideos = lazyPart(
  () => import('./requiredTrainings/WatchRequiredTrainingVideos.vue'),
)
export const ChooseOrCreateOnlineTrainingResource = lazyPart(
  () => import('./requiredTrainings/ChooseOrCreateOnlineTrainingResource.vue'),
)
export const ChooseOnlineTrainingQuiz = lazyPart(() => import('./quizSpec/ChooseOnlineTrainingQuiz.vue'))
