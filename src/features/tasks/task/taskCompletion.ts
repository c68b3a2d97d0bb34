import { type InjectionKey, shallowReactive } from 'vue'
import type { StepPayload } from '@/framework/wizard/wizard'
import { attempt } from '@/ui/attempt'
import type { SimpleTask, TaskVariable } from './task'
import { taskService } from './taskService'

export interface TaskCompletion {
  readonly status: 'open' | 'running' | 'failed' | 'completed'
  /** Somebody else has completed it before what was entered here could be stored. */
  readonly isOvertaken: boolean
  collect(payload?: StepPayload): void
  /** Stores what a step has so far, for a task that is left before the step is completed. */
  keep(content: object): void
  /** Never rejects. Another call after a failure sends only what is missing. */
  completeTask(): Promise<void>
}

export const taskCompletionKey: InjectionKey<TaskCompletion> = Symbol('task completion')

/** Gathers what the steps of a task's wizard give, and completes the task once all of it is stored. */
export function taskCompletion(task: SimpleTask): TaskCompletion {
  let variables: TaskVariable[] = []
  let unsentContent: string | undefined
  let sending = Promise.resolve()

  async function storeContent(): Promise<void> {
    const value = unsentContent
    if (value === undefined) return
    await taskService.updateVariables(task._id, [{ name: 'formContent', value, scope: 'TASK' }])
    if (unsentContent === value) unsentContent = undefined
  }

  async function storeAndComplete(): Promise<void> {
    await sending
    await storeContent()
    if (variables.length) await taskService.updateVariables(task._id, variables)
    variables = []
    if (await taskService.complete(task._id)) task.state = 'Completed'
  }

  /** Only the server knows when the task ended, and whether a colleague has completed it meanwhile. */
  async function readOutcome(): Promise<void> {
    const stored = await taskService.find(task._id)
    if (stored) Object.assign(task, { state: stored.state, endTime: stored.endTime })
  }

  const completion = shallowReactive({
    status: (task.state === 'Completed' ? 'completed' : 'open') as TaskCompletion['status'],
    isOvertaken: false,
    collect({ taskVariables = [], taskFormContent }: StepPayload = {}): void {
      variables = variables.concat(taskVariables)
      if (!taskFormContent) return
      task.formContent = unsentContent = JSON.stringify(taskFormContent)
      sending = sending.then(() => attempt(storeContent))
    },
    keep(taskFormContent: object): void {
      const isStored = unsentContent === undefined && task.formContent === JSON.stringify(taskFormContent)
      if (!isStored) completion.collect({ taskFormContent })
    },
    async completeTask(): Promise<void> {
      if (completion.status === 'running' || completion.status === 'completed') return
      completion.status = 'running'
      await attempt(storeAndComplete)
      const reading = attempt(readOutcome)
      if (task.state !== 'Completed') await reading
      completion.status = task.state === 'Completed' ? 'completed' : 'failed'
      const isUnsent = !!variables.length || unsentContent !== undefined
      completion.isOvertaken = completion.status === 'completed' && isUnsent
    },
  })
  return completion
}
