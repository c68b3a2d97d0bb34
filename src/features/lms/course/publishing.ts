import type { LifeCycle } from '@/framework/records/buttons/stateMachine'

/** Trainees get published courses only. */
export const publishCycle: LifeCycle = {
  next: { Draft: ['Published'], Published: ['Draft'] },
  actions: { Published: 'LMS_COURSE.ACTIONS.PUBLISH', Draft: 'LMS_COURSE.ACTIONS.WITHDRAW' },
}
