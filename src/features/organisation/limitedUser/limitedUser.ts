import { entityService } from '@/core/records/entityService'
import { put, remove } from '@/core/records/requests'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import { storeChanges } from '@/framework/records/lifeCycle/newest'

/** Somebody who may read, and not change, the records of some companies. */
export interface LimitedUser extends TulanRecord {
  ownerIds?: string[]
  account: { givenName?: string; surname?: string; email?: string; phone?: string }
  companyRefs?: EntityReference[]
}

const send = (data: LimitedUser) => put<LimitedUser>('user/limited-user', { data })

export const limitedUserService = {
  ofCompany: (limitedUserCompanyId: string): Promise<LimitedUser[]> =>
    entityService.queryList('user', {
      includeLimitedUsers: true,
      onlyLimitedUsers: true,
      limitedUserCompanyId,
    }),
  /** `shown` is a stored one before it was edited. */
  save: (data: LimitedUser, shown: LimitedUser): Promise<LimitedUser> =>
    shown._id ? storeChanges('user', shown, data, send) : send(data),
  /** Asks first. */
  deactivate: ({ _id }: LimitedUser): Promise<unknown> => remove(['user/limited-user', _id]),
}
