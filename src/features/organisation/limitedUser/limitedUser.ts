import { entityService } from '@/core/records/entityService'
import { put, remove } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'

/** Somebody who may read, and not change, the records of some companies. */
export interface LimitedUser extends TulanRecord {
  ownerIds?: string[]
  account: { givenName?: string; surname?: string; email?: string; phone?: string }
  companyRefs?: EntityReference[]
}

export const limitedUserService = {
  ofCompany: (limitedUserCompanyId: string): Promise<LimitedUser[]> =>
    entityService.queryList('user', {
      includeLimitedUsers: true,
      onlyLimitedUsers: true,
      limitedUserCompanyId,
    }),
  save: (data: LimitedUser): Promise<LimitedUser> => put('user/limited-user', { data }),
  /** Asks first. */
  deactivate: ({ _id }: LimitedUser): Promise<unknown> => remove(['user/limited-user', _id]),
}
