import { page } from '@/core/page'
import type { Guard } from '@/framework/router/guards'

/** Self-service users have a card of their own, and see nobody else. */
export const selfServiceGuard: Guard = {
  entering: 'employee',
  beforeResolve({ params: { employeeId } }) {
    const user = page.user!
    if (!user.isEmployeeUser()) return undefined
    const isOwn = !!employeeId && (employeeId === user._id || employeeId === user.employeeRef?._id)
    return isOwn && { state: 'velshare-employee-detail' }
  },
}
