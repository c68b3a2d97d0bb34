import type { LifeCycle } from '@/framework/records/buttons/stateMachine'

/** Trainees get published courses only. Which other states there are is the server's choice. */
export const publishCycle: LifeCycle = {
  next: { Published: ['Draft'] },
  others: ['Published'],
  actions: { Published: 'LMS_COURSE.ACTIONS.PUBLISH', Draft: 'LMS_COURSE.ACTIONS.WITHDRAW' },
}
