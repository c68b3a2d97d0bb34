/*
 * Opens a quiz from the state's params as a selfService quiz.
 */
import { openQuiz } from '@/features/training-content'
import type { PendingValues } from '@/framework/router/stateDef'

export const openOwnQuiz = ({ params }: PendingValues) => openQuiz(params, { kind: 'selfService' })
