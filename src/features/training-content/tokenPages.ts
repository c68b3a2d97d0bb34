/*
 * Declares three pages for each kind of token: the list of trainings, the videos of one training,
 * and its quiz. State names double as the first part of the URL and come from `traineeStates`, so
 * links made from that table match the pages. The resolvers build a `Trainee` from the route's
 * token and let `traineeAddresses` decide where to ask.
 */
import { rest } from '@/core/http/myrest'
import type { Params, StateDef } from '@/framework/router/stateDef'
import type { Quiz } from './quiz/quiz'
import { type Trainee, traineeAddresses, traineeStates } from './trainee'

/** The way of somebody without an account through their trainings. Each page reads anew what the token opens. */
function pagesOf(kind: 'employeeToken' | 'subcontractorToken', employeeAddress: string): StateDef[] {
  // The names are optional in their type; both token kinds define all three, which the assertions
  // below rely on.
  const { trainings, videos, quiz } = traineeStates[kind]
  const traineeOf = ({ tokenId }: Params): Trainee => ({ kind, tokenId })
  const trainee = ({ params }: { params: Params }) => traineeOf(params)
  return [
    {
      name: trainings!,
      parent: 'root',
      url: `/${trainings}/:tokenId`,
      resolve: {
        trainee,
        // Builds the trainee from `params` itself instead of using the `trainee` resolved beside
        // it.
        results: ({ params }) =>
          rest<object[]>({ method: 'GET', ...traineeAddresses(traineeOf(params)).trainings() }),
      },
      component: () => import('./requiredTrainings/RequiredTrainingsPerformer.vue'),
      data: { pageHeader: { title: 'TOKENED_CONTENT.TRAININGS' } },
    },
    {
      name: videos!,
      parent: 'root',
      url: `/${videos}/:trainingSpecId/token/:tokenId`,
      resolve: {
        trainee,
        result: ({ params }) =>
          rest<object>({
            method: 'GET',
            ...traineeAddresses(traineeOf(params)).training(params.trainingSpecId!),
          }),
      },
      component: () => import('./requiredTrainings/WatchRequiredTrainingVideos.vue'),
      data: { overview: trainings },
    },
    {
      name: quiz!,
      parent: 'root',
      url: `/${quiz}/:tokenId`,
      params: { quizInfo: null },
      resolve: {
        trainee,
        // Loaded on demand, so that the quiz code isn't fetched with the route table. `params`
        // also carries the `quizInfo` that isn't part of the URL and is null unless it was passed
        // along.
        async quiz({ params }) {
          const { openQuiz } = await import('./quiz/takeQuiz')
          return openQuiz(params, traineeOf(params))
        },
      },
      component: () => import('./quiz/NewQuiz.vue'),
      data: {
        pageHeader: { title: 'QUIZ.NAME' },
        overview: trainings,
        // Gives, for example, "employee/" and the id of the quiz's actor; without an actor the
        // result is undefined.
        mainPage: (values: { quiz: Quiz }) => {
          const trainee = values.quiz.relatedActor?._id
          return trainee && `${employeeAddress}/${trainee}`
        },
      },
    },
  ]
}

export default [
  ...pagesOf('employeeToken', 'employee'),
  ...pagesOf('subcontractorToken', 'subcontractor-employee'),
]
