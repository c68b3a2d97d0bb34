/*
 * Declares quizzes to the framework: their list and record pages, how they are linked, and the
 * label for whether one was passed.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { recordLink } from '@/framework/renderers/recordLinks'

/**
 * Merges the `QUIZ` key into the renderer service's types; it adds nothing at run time.
 */
declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    QUIZ: true
  }
}

export default defineModule({
  definition: {
    moduleName: 'quiz',
    primaryEntity: {
      class: 'com.halvestor.tulan.model.remotetraining.quiz.Quiz',
      sref: 'quiz-list',
      listState: 'quiz-list',
    },
    ui: {
      icon: 'fa-file',
      typeInfo: { keys: ['QUIZ'], clazz: 'text-success', name: 'QUIZ.MULTIPLE_NAME' },
      list: {
        dateIntervalEnabled: true,
        dateMonthFilter: 6,
        hideUserFilter: true,
        hideCompanyFilter: true,
        hideReport: true,
      },
      states: { new: false },
    },
  },
  pages: {
    // Both pages are imported only when these functions are called.
    list: () => import('./QuizList.vue'),
    record: () => import('./QuizPage.vue'),
  },
  renderers: { QUIZ: recordLink({ name: ({ uniqueName }) => uniqueName, onlyNamed: true }) },
  labels: {
    quizSuccessStatus: {
      // Compares with the text 'true'; other values get the same label as an empty one.
      keyOf: (passed) => `QUIZ.STATUS.${passed === 'true' ? 'SUCCESS' : 'FAILED'}`,
      empty: 'QUIZ.STATUS.FAILED',
    },
  },
})
