import type { Trainee } from '@/features/training-content'
import { useState } from '@/framework/router/router'
import type { LmsPlayerApi } from '../playerApi'

/** Who takes the course, as its videos and quizzes need to know it. */
export function courseTrainee({ identifierToken: tokenId }: LmsPlayerApi): Trainee {
  if (!tokenId) return { kind: 'user' }
  const isOfSubcontractor = useState().name.includes('subcontractor-lms-course')
  return { kind: isOfSubcontractor ? 'subcontractorToken' : 'employeeToken', tokenId }
}
