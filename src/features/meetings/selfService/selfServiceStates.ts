/*
 * Lists the router states of the self-service pages, which module.ts hands to defineModule. A
 * page's code is imported only when its component function is called. Values from the address
 * reach a page through resolve, under the name of the parameter, while the quiz is prepared by a
 * function that is itself loaded on demand.
 */
import { everybody } from '@/catalog/conditions'
import { lazy } from '@/core/lazy'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import type { StateDef } from '@/framework/router/stateDef'

/**
 * The two states with a dot in their name have no parent entry; the others hang under root.
 */
export const selfServiceStates: StateDef[] = [
  {
    name: 'home.velshare',
    url: 'velshare',
    component: () => import('./VelshareHome.vue'),
    data: { pageHeader: { title: 'PAGE_HEADER.COCKPIT.TITLE' }, hideHeaderSearch: true },
  },
  {
    name: 'company.new-submission',
    url: '/velshare/new-submission',
    component: () => import('./VelshareSubmission.vue'),
    // What can be reported follows from the tenant's modules.
    data: { pageHeader: { title: 'VELSHARE.NEW_SUBMISSION' }, createPermission: everybody },
  },
  {
    name: 'velshare-employee-detail',
    parent: 'root',
    url: '/velshare/employee-detail',
    component: () => import('./VelshareEmployeeDetail.vue'),
    data: { pageHeader: { title: 'VELSHARE.EMPLOYEE_CARD' } },
  },
  {
    name: 'velshare-submission-list',
    parent: 'root',
    url: '/velshare/submission-list/:listScope',
    // The last segment of the address picks the list, and resolve passes it to the page unchanged.
    component: () => import('./SubmissionListPage.vue'),
    resolve: { listScope: ({ params }) => params.listScope },
    data: { pageHeader: { title: 'VELSHARE.SUBMISSION_LIST' } },
  },
  {
    name: 'velshare-preventive-list',
    parent: 'root',
    url: '/velshare/preventive-list',
    component: () => import('./PreventiveListPage.vue'),
    data: { pageHeader: { title: 'PREVENTIVE.MULTIPLE_NAME' } },
  },
  {
    name: 'velshare-notifications',
    parent: 'root',
    url: '/velshare/notifications',
    component: () => import('./NotificationsPage.vue'),
    data: { pageHeader: { title: 'NOTIFICATION.MULTIPLE_NAME' }, dateIntervalEnabled: true },
    // Runs on entering the state, and uses the same text key as the page header.
    onEnter: () => breadcrumbService.addRootItem('NOTIFICATION.MULTIPLE_NAME', 'notifications'),
  },
  {
    name: 'velshare-remote-training',
    parent: 'root',
    url: '/velshare/remote-training',
    component: () => import('./TrainingsPage.vue'),
    data: { pageHeader: { title: 'VELSHARE.TRAININGS' } },
  },
  {
    name: 'velshare-watch-training-videos',
    parent: 'root',
    url: '/velshare-training-videos/:trainingSpecId/',
    // This state and the course below set no page header here, unlike the other states.
    component: () => import('./TrainingVideosPage.vue'),
    resolve: { trainingSpecId: ({ params }) => params.trainingSpecId },
  },
  {
    name: 'velshare-lms-course',
    parent: 'root',
    url: '/velshare-lms-course/:lmsCourseId/',
    component: () => import('./CoursePage.vue'),
    resolve: { lmsCourseId: ({ params }) => params.lmsCourseId },
  },
  {
    name: 'velshare-quiz',
    parent: 'root',
    url: '/velshare-quiz/',
    params: { quizInfo: null },
    // quizInfo isn't part of the url, so it has to come with the navigation; its default is null.
    // openOwnQuiz gets it among the params, and ownQuiz is loaded only when the quiz is resolved.
    component: () => import('./QuizPage.vue'),
    resolve: { quiz: lazy(() => import('./ownQuiz'), 'openOwnQuiz') },
    data: { pageHeader: { title: 'QUIZ.NAME' } },
  },
]
