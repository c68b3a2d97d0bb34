import dayjs from 'dayjs'
import { page } from '@/core/page'
import { get, otherwise, post } from '@/core/records/requests'
import { clock } from '@/ui/clock'
import type { ScopeDraft } from './contractSetup'

// A job can be made without any of these answers.

const visitConcepts = new Set(['VISIT_SAFETYSPECIALIST', 'VISIT_DOCTOR', 'VISIT_HEALTH_SUPPORT'])

/** From the month before the start to the second month after it. */
export function capacityWindow(startDate = clock.now()) {
  const start = dayjs(startDate)
  return {
    beginDate: start.subtract(1, 'month').startOf('month').valueOf(),
    endDate: start.add(2, 'month').endOf('month').valueOf(),
  }
}

/** How many minutes a month the company has to be visited under this scope. */
export async function readVisits(draft: ScopeDraft, companyId?: string, startDate?: number): Promise<void> {
  const { supportedManagingRoles: [role] = [], relatedConcepts = [] } = draft.scope
  draft.requiredVisits = {}
  const hasVisits = page.user!.isModuleEnabled('VISIT') && relatedConcepts.some((id) => visitConcepts.has(id))
  if (!role || !hasVisits) return
  const [, monthlyRequiredMinutes] = await Promise.all([
    post(['capacity-plan/role', role], { data: capacityWindow(startDate) }).catch(otherwise(undefined)),
    get<number>(['company/required-visit', companyId, role]).catch(otherwise(undefined)),
  ])
  if (typeof monthlyRequiredMinutes === 'number')
    draft.requiredVisits[role] = { role, monthlyRequiredMinutes }
}

export async function readContractOwners(draft: ScopeDraft, companyId?: string): Promise<void> {
  const { contractId } = draft
  draft.ownerIds = undefined
  if (!contractId) return
  const ids = await get<string[] | null>(['company/contract-owner', companyId, contractId]).catch(
    otherwise([]),
  )
  if (draft.contractId === contractId) draft.ownerIds = ids ?? []
}
