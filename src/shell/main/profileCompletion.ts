import { shallowRef } from 'vue'
import { myrest } from '@/core/http/myrest'
import type { SessionUser } from '@/core/session/sessionUser'

/** How far the tenant has come: no company yet, none that the user works for, or all there. */
export type ProfileCompletionState = 'NoCompanyDefined' | 'NoUserAssignment' | 'FullSetReadyToGo'

/** Missing until it is known, for good if it can't be read. */
export const profileCompletionState = shallowRef<ProfileCompletionState>()

async function countCompanies(scope: string, params?: object): Promise<number | undefined> {
  const answer = await myrest<{ count?: number } | null>({
    method: 'GET',
    root: 'tulan',
    segments: ['stats', 'COMPANY', scope],
    params,
  })
  return answer.ok ? answer.data?.count : undefined
}

export async function readProfileCompletion(user: SessionUser): Promise<ProfileCompletionState | undefined> {
  if (user.isSubcontractorUser()) return undefined
  const [all, authorized] = await Promise.all([
    countCompanies('ALL'),
    countCompanies('AUTHORIZED', { relatedUserId: user._id }),
  ])
  if (all === undefined || authorized === undefined) return undefined
  if (all === 0) profileCompletionState.value = 'NoCompanyDefined'
  else profileCompletionState.value = authorized === 0 ? 'NoUserAssignment' : 'FullSetReadyToGo'
  return profileCompletionState.value
}
