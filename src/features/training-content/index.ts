import { lazy } from '@/core/lazy'

/** Asks employees to take an online training or a course, once the author has approved whom that reaches. */
export const callTrainees = lazy(() => import('./trainingCall/callTrainees'), 'callTrainees')
