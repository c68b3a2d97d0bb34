import type { LifeCycle } from '@/framework/records/buttons/stateMachine'

/** Of actions and of their items. Only its task takes an action out of "AwaitingTaskCompletion". */
export const actionCycle: LifeCycle = {
  next: { Open: ['Completed'], Completed: ['Open'] },
  actions: { Completed: 'PREVENTIVE.ACTIONS.COMPLETE', Open: 'PREVENTIVE.ACTIONS.REOPEN' },
}
