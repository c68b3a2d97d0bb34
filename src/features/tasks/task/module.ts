import type { Job } from '@/core/companies/job'
import { pageContext } from '@/core/context'
import { get, otherwise } from '@/core/records/requests'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { listParams, ofThisPage, regionParams } from '@/framework/lists/listParams'
import type { LazyComponent, SettledValues, StateDef } from '@/framework/router/stateDef'
import { companyQuery } from '@/framework/states/companyQuery'
import type { SimpleTask, TaskVariable } from './task'

declare module '@/framework/sections/contributions' {
  interface Contributions {
    /**
     * The first step of a task's wizard by its form key, or by the part before the key's dot; "preventive" is
     * the corrective actions of any task. Each gets `TaskStepProps` and may call `useWizardStep`. A form key
     * that leaves steps out, or needs other data, also declares the state `task.wizard.<key>`.
     */
    taskSteps: LazyComponent
  }
}
declare module '@/framework/wizard/wizard' {
  interface StepPayload {
    /** Sent just before the task is completed. */
    taskVariables?: TaskVariable | TaskVariable[]
    /** Stored with the task at once. */
    taskFormContent?: object
  }
}
declare module '@/framework/router/stateDef' {
  interface StateData {
    /** Key of what a document task asks for; the task's own texts say it for kinds without a state. */
    documentName?: string
    /** The document of the task is one of the company, too. */
    shouldBeAddedToCompanyDocuments?: boolean
  }
  interface StateValues {
    task: SimpleTask
    relatedJobs: Job[]
    /** The job whose process the task belongs to. */
    selectedJob: Job | undefined
  }
}
declare module '@/core/context' {
  interface PageContext {
    task: SimpleTask
  }
}
declare module '@/ui/events' {
  interface AppEvents {
    TaskReassign: undefined
    TaskReschedule: undefined
  }
}

/** Every state adds the whole trail, because a move between steps doesn't enter `task` again. */
function onEnter({ task }: SettledValues): void {
  pageContext.task = task
  breadcrumbService
    .reset()
    .addCompany(task.company ?? task.companyRef)
    .addRootItem('BREADCRUMB.TASKS', 'tasks')
    .addEntityName(task, 'task', { taskId: task._id })
}

const taskPage = () => import('./taskPage')
const formStep = () => import('./steps/FormStep.vue')
const documents = () => import('./steps/TaskDocuments.vue')
const preventives = () => import('./steps/TaskPreventives.vue')
const titled = (title: string) => ({ pageHeader: { title, isOnPage: true } })
const action: StateDef['resolve'] = { action: ({ params }) => params.action }

/** A kind of document that tasks ask for; their form key is "DOC." and the kind. */
const documentTask = (kind: string, data?: StateDef['data']): StateDef => ({
  name: `task.wizard.DOC.${kind}`,
  url: `/${kind.toLowerCase()}`,
  data: { documentName: `TASK.DOCUMENT.${kind}`, ...data },
})

const taskStates: StateDef[] = [
  {
    name: 'task',
    parent: 'root',
    url: '/task/:taskId',
    component: () => import('./TaskPage.vue'),
    views: { 'header@': () => import('./TaskHeader.vue') },
    resolve: {
      task: lazy(taskPage, 'loadTask'),
      relatedJobs: lazy(taskPage, 'loadRelatedJobs'),
      selectedJob: lazy(taskPage, 'findSelectedJob'),
      company: lazy(taskPage, 'loadCompany') as never,
    },
    data: titled('TASK.PAGE.TASK'),
  },
  {
    name: 'task.view',
    url: '/view/:action',
    views: { workflow: () => import('./TaskProcess.vue'), preventives, resources: documents },
    resolve: action,
    data: titled('TASK.PAGE.VIEW'),
  },
  {
    name: 'task.wizard',
    abstract: true,
    url: '/wiz',
    views: { main: () => import('./TaskWizard.vue') },
    data: titled('TASK.PAGE.WIZARD'),
  },
  {
    name: 'task.wizard.complete',
    url: '/complete',
    component: () => import('./steps/CompletionStep.vue'),
    data: titled('TASK.PAGE.COMPLETE'),
  },
  {
    name: 'task.wizard.resources',
    url: '/resource/:action',
    component: documents,
    resolve: { ...action, isStep: () => true },
    data: titled('TASK.PAGE.RESOURCES'),
  },
  {
    name: 'task.wizard.preventives',
    url: '/preventive/:action',
    component: preventives,
    resolve: action,
    data: titled('TASK.PAGE.PREVENTIVES'),
  },
  { name: 'task.wizard.DOC', url: '/doc', component: formStep, data: { wizardExcludedSteps: ['resource'] } },
  documentTask('SKETCH', { shouldBeAddedToCompanyDocuments: true }),
  documentTask('DIRECTIVE', { shouldBeAddedToCompanyDocuments: true }),
  documentTask('HYGIENE_REPORT'),
  {
    name: 'task.wizard.DOFCRE',
    url: '/dofcre',
    component: formStep,
    data: { wizardExcludedSteps: ['preventive'] },
  },
  {
    name: 'task.wizard.DOFCRE.SAHDEN',
    url: '/sahden',
    views: { 'hint@task.wizard': () => import('./steps/TaskHint.vue') },
    resolve: { taskHint: () => 'TASK.SITE_INSPECTION_HINT' },
  },
  {
    name: 'task.wizard.CONTRACTCR',
    url: '/contractcr',
    component: formStep,
    data: { disableActions: true, wizardExcludedSteps: ['preventive'] },
  },
  {
    name: 'task.wizard.COMPAGENDA',
    url: '/compagenda',
    component: formStep,
    resolve: {
      schedulables: async ({ task }) =>
        get('scheduleable/VISIT/USER', { params: { userId: (await task).assigned } }).catch(
          otherwise(undefined),
        ),
    },
    data: { disableActions: true },
  },
  {
    name: 'task.wizard.DELETEENTITY',
    url: '/deleteentity',
    component: formStep,
    data: { disableActions: true, wizardExcludedSteps: ['preventive', 'resource'] },
  },
  {
    name: 'task.wizard.SIMPLETASK',
    url: '/simpletask',
    component: () => import('./steps/SimpleTaskStep.vue'),
    data: { wizardConf: { taskform: { submit: 'bypass' } } },
  },
  { name: 'task.wizard.form', url: '/form', component: formStep },
]

export default defineModule({
  states: [
    {
      name: 'tasks',
      parent: 'root',
      url: '/tasks?showAllUsers&companyId&companyName&regionName&regionCode&companyQuery&durationScope&chosen',
      params: {
        ...listParams,
        ...regionParams,
        showAllUsers: ofThisPage,
        companyId: ofThisPage,
        companyName: ofThisPage,
        chosen: ofThisPage,
      },
      component: () => import('./TaskList.vue'),
      resolve: companyQuery,
      data: {
        pageHeader: { title: 'PAGE_HEADER.TASKS.TITLE', titleSmall: 'PAGE_HEADER.TASKS.DESCRIPTION' },
        showOnlyCurrentUser: false,
        userSearchStartstate: 'LOGGEDINUSER',
        showCalendar: true,
        dateIntervalEnabled: true,
      },
      onEnter: () => breadcrumbService.addRootItem('BREADCRUMB.TASKS', 'tasks'),
    },
    ...taskStates.map((state) => ({ ...state, onEnter })),
  ],
  tables: { 'com.halvestor.tulan.model.simpletask.SimpleTask': () => import('./EmbeddedTasks.vue') },
  labels: { taskState: { prefix: 'TASK.STATES' } },
  contributions: {
    taskSteps: {
      DOC: () => import('./steps/DocumentStep.vue'),
      DELETEENTITY: () => import('./steps/DeletionStep.vue'),
    },
  },
})
